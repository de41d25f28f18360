// The scripts that run in the hidden page which encodes a voice note: Node has no Opus encoder, and every page has one.
import { OPUS_RATE } from './opus-note.ts';

const BITRATE = 32_000;
/** A tenth of a second. */
const SLICE_FRAMES = OPUS_RATE / 10;
const AFTER_PLAYBACK_MS = 250;

const CONFIG = JSON.stringify({
  codec: 'opus',
  sampleRate: OPUS_RATE,
  numberOfChannels: 1,
  bitrate: BITRATE,
});

/** Names the page's shared functions, and says what it can encode with. */
export const PREPARE = `(async () => {
  globalThis.voiceNote = {
    audio: [],
    toBase64: async (bytes) => {
      const url = await new Promise((resolve) => {
        const reader = new FileReader();
        reader.onload = () => resolve(reader.result);
        reader.readAsDataURL(new Blob([bytes]));
      });
      return url.slice(url.indexOf(',') + 1);
    },
    samples: () => {
      const text = atob(voiceNote.audio.join(''));
      const samples = new Float32Array(text.length / 2);
      for (let index = 0; index < samples.length; index++) {
        const value = text.charCodeAt(index * 2) | (text.charCodeAt(index * 2 + 1) << 8);
        samples[index] = (value >= 0x8000 ? value - 0x10000 : value) / 0x8000;
      }
      return samples;
    },
  };
  const records = (type) => {
    try { return MediaRecorder.isTypeSupported(type); } catch { return false; }
  };
  let encoder = false;
  try { encoder = (await AudioEncoder.isConfigSupported(${CONFIG})).supported === true; } catch {}
  return {
    encoder,
    ogg: records('audio/ogg;codecs=opus'),
    webm: records('audio/webm;codecs=opus'),
    mp4: records('audio/mp4'),
  };
})()`;

export function handOver(base64: string): string {
  return `void voiceNote.audio.push(${JSON.stringify(base64)})`;
}

/** Gives the packets as one piece with their lengths, and the head that the encoder describes them with. */
export function encodeScript(rate: number): string {
  return `(async () => {
  const samples = voiceNote.samples();
  const frames = Math.ceil(samples.length * ${OPUS_RATE} / ${rate});
  const context = new OfflineAudioContext(1, frames, ${OPUS_RATE});
  const buffer = context.createBuffer(1, samples.length, ${rate});
  buffer.copyToChannel(samples, 0);
  const source = new AudioBufferSourceNode(context, { buffer });
  source.connect(context.destination);
  source.start();
  const rendered = (await context.startRendering()).getChannelData(0);
  const packets = [];
  let head = null;
  let failure = null;
  const encoder = new AudioEncoder({
    output: (chunk, metadata) => {
      const bytes = new Uint8Array(chunk.byteLength);
      chunk.copyTo(bytes);
      packets.push(bytes);
      const description = metadata?.decoderConfig?.description;
      if (!head && description) head = new Uint8Array(ArrayBuffer.isView(description) ? description.buffer : description);
    },
    error: (error) => (failure = error),
  });
  encoder.configure(${CONFIG});
  for (let at = 0; at < rendered.length; at += ${SLICE_FRAMES}) {
    const data = rendered.slice(at, at + ${SLICE_FRAMES});
    const timestamp = Math.round((at * 1_000_000) / ${OPUS_RATE});
    const piece = new AudioData({
      format: 'f32-planar', sampleRate: ${OPUS_RATE}, numberOfChannels: 1,
      numberOfFrames: data.length, timestamp, data,
    });
    encoder.encode(piece);
    piece.close();
  }
  await encoder.flush();
  encoder.close();
  if (failure) throw failure;
  return {
    packets: await voiceNote.toBase64(new Blob(packets)),
    lengths: packets.map(({ length }) => length),
    head: head && (await voiceNote.toBase64(head)),
  };
})()`;
}

/** Plays the sound into a recorder, in real time. Gives the recording. */
export function recordScript(rate: number, type: string): string {
  return `(async () => {
  const samples = voiceNote.samples();
  const context = new AudioContext({ sampleRate: ${OPUS_RATE} });
  await context.resume();
  const buffer = context.createBuffer(1, samples.length, ${rate});
  buffer.copyToChannel(samples, 0);
  const sink = context.createMediaStreamDestination();
  const source = new AudioBufferSourceNode(context, { buffer });
  source.connect(sink);
  const recorder = new MediaRecorder(sink.stream, {
    mimeType: ${JSON.stringify(type)}, audioBitsPerSecond: ${BITRATE},
  });
  const pieces = [];
  recorder.ondataavailable = ({ data }) => data.size > 0 && pieces.push(data);
  const stopped = new Promise((resolve) => (recorder.onstop = resolve));
  recorder.start();
  source.onended = () => setTimeout(() => recorder.stop(), ${AFTER_PLAYBACK_MS});
  source.start();
  await stopped;
  await context.close();
  return voiceNote.toBase64(new Blob(pieces));
})()`;
}
