// Mixes a soundtrack and encodes it, before the first frame of the video.
import type { SoundtrackRequest, SoundtrackStats } from '../../../shared/video-render/port-messages.ts';
import { type AudioChoice, pickAudioCodec } from '../encode/audio-codec.ts';
import { SOUND_RATE } from './filters.ts';
import { type MixOptions, mixSoundtrack, SOUND_CHANNELS } from './mixer.ts';

const BLOCK = 4800;
const SECOND_US = 1_000_000;
const USUAL_PACKET = 1024;

/** Times are in samples of `SOUND_RATE`. */
export interface SoundPacket {
  data: Uint8Array;
  pts: number;
  duration: number;
}

export interface EncodedSound {
  codec: AudioChoice['codec'];
  packets: SoundPacket[];
  description?: Uint8Array;
  stats: SoundtrackStats;
}

function toSamples(microseconds: number): number {
  return Math.round((microseconds * SOUND_RATE) / SECOND_US);
}

function blockOf(sound: AudioBuffer, from: number): AudioData {
  const frames = Math.min(BLOCK, sound.length - from);
  const data = new Float32Array(frames * SOUND_CHANNELS);
  for (let channel = 0; channel < SOUND_CHANNELS; channel++) {
    const samples = sound.getChannelData(Math.min(channel, sound.numberOfChannels - 1));
    data.set(samples.subarray(from, from + frames), channel * frames);
  }
  return new AudioData({
    format: 'f32-planar',
    sampleRate: SOUND_RATE,
    numberOfFrames: frames,
    numberOfChannels: SOUND_CHANNELS,
    timestamp: Math.round((from * SECOND_US) / SOUND_RATE),
    data,
  });
}

async function encode(
  sound: AudioBuffer,
  { config }: AudioChoice,
): Promise<Pick<EncodedSound, 'packets' | 'description'>> {
  const packets: SoundPacket[] = [];
  let description: Uint8Array | undefined;
  let fault: DOMException | undefined;
  const encoder = new AudioEncoder({
    output(chunk, metadata) {
      const data = new Uint8Array(chunk.byteLength);
      chunk.copyTo(data);
      packets.push({
        data,
        pts: toSamples(chunk.timestamp),
        duration: toSamples(chunk.duration ?? 0) || USUAL_PACKET,
      });
      const given = metadata?.decoderConfig?.description;
      if (given) description ??= copyOf(given);
    },
    error: (error) => (fault ??= error),
  });
  try {
    encoder.configure(config);
    for (let from = 0; from < sound.length; from += BLOCK) {
      const block = blockOf(sound, from);
      encoder.encode(block);
      block.close();
    }
    await encoder.flush();
  } catch (error) {
    fault ??= error instanceof DOMException ? error : new DOMException(String(error));
  }
  if (fault) throw new Error(`the soundtrack would not encode: ${fault.message}`);
  encoder.close();
  const first = packets[0]?.pts ?? 0;
  for (const packet of packets) packet.pts -= first;
  return { packets, description };
}

export function copyOf(source: AllowSharedBufferSource): Uint8Array {
  return ArrayBuffer.isView(source)
    ? new Uint8Array(source.buffer, source.byteOffset, source.byteLength).slice()
    : new Uint8Array(source).slice();
}

/** Undefined when no audio codec is supported: the video is silent then. */
export async function encodeSoundtrack(
  request: SoundtrackRequest,
  { bitrate, ...options }: MixOptions & { bitrate?: number },
): Promise<EncodedSound | undefined> {
  const began = performance.now();
  const { buffer, ...mixed } = await mixSoundtrack(request, options);
  const choice = await pickAudioCodec(SOUND_RATE, SOUND_CHANNELS, bitrate);
  if (!choice) return undefined;
  const encoded = await encode(buffer, choice);
  const mixMs = Math.round(performance.now() - began);
  return { ...encoded, codec: choice.codec, stats: { ...mixed, codec: choice.codec, mixMs } };
}
