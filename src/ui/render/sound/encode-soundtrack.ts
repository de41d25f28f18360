// Mixes a soundtrack and encodes it as AAC, before the first frame of the video.
import type { EncodedPacket } from 'mediabunny';
import type { SoundtrackRequest, SoundtrackStats } from '../../../shared/video-render/port-messages.ts';
import { SOUND_BITRATE } from '../mp4/audio-entry.ts';
import { SOUND_RATE } from './filters.ts';
import { type MixOptions, mixSoundtrack, SOUND_CHANNELS } from './mixer.ts';

const USUAL_PACKET = 1024;

/** Times are in samples of `SOUND_RATE`. What an encoder puts before the sound has times below zero. */
export interface SoundPacket {
  data: Uint8Array;
  pts: number;
  duration: number;
}

export interface EncodedSound {
  packets: SoundPacket[];
  description?: Uint8Array;
  stats: SoundtrackStats;
}

function toSamples(seconds: number): number {
  return Math.round(seconds * SOUND_RATE);
}

async function encode(
  sound: AudioBuffer,
  bitrate: number,
): Promise<Pick<EncodedSound, 'packets' | 'description'>> {
  const { AudioBufferSource, canEncodeAudio, Mp4OutputFormat, NullTarget, Output, Quality } =
    await import('mediabunny');
  const quality = new Quality({ bitrate });
  // Chromium has no AAC encoder of its own, and Windows has none without its media features.
  if (!(await canEncodeAudio('aac', { numberOfChannels: SOUND_CHANNELS, sampleRate: SOUND_RATE, quality })))
    (await import('@mediabunny/aac-encoder')).registerAacEncoder();

  const packets: SoundPacket[] = [];
  let description: Uint8Array | undefined;
  const source = new AudioBufferSource({
    codec: 'aac',
    quality,
    onEncodedPacket({ data, timestamp, duration }: EncodedPacket, metadata) {
      packets.push({ data, pts: toSamples(timestamp), duration: toSamples(duration) || USUAL_PACKET });
      const given = metadata?.decoderConfig?.description;
      if (given) description ??= copyOf(given);
    },
  });
  // Only the packets are wanted: the video's own file takes them.
  const output = new Output({ format: new Mp4OutputFormat(), target: new NullTarget() });
  output.addAudioTrack(source);
  await output.start();
  await source.add(sound);
  await output.finalize();
  return { packets, description };
}

export function copyOf(source: AllowSharedBufferSource): Uint8Array {
  return ArrayBuffer.isView(source)
    ? new Uint8Array(source.buffer, source.byteOffset, source.byteLength).slice()
    : new Uint8Array(source).slice();
}

export async function encodeSoundtrack(
  request: SoundtrackRequest,
  { bitrate = SOUND_BITRATE, ...options }: MixOptions & { bitrate?: number },
): Promise<EncodedSound> {
  const began = performance.now();
  const { buffer, ...mixed } = await mixSoundtrack(request, options);
  const encoded = await encode(buffer, bitrate);
  return { ...encoded, stats: { ...mixed, mixMs: Math.round(performance.now() - began) } };
}
