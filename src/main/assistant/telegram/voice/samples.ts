// The voice's clips as samples: read, mixed down, resampled and joined.
import { pcmToWav, WAV_HEADER_BYTES } from '../../../../shared/audio/wav.ts';
import { concatFloat32 } from '../../../../shared/basics/typed-arrays.ts';

export interface MonoAudio {
  /** From -1 to 1. */
  samples: Float32Array;
  /** In a second. */
  rate: number;
}

const FIRST_CHUNK = 12;
const CHUNK_HEAD = 8;
const PCM = 1;
const FLOAT = 3;

type ReadSample = (at: number) => number;

interface Format {
  channels: number;
  rate: number;
  bytes: number;
  read: ReadSample | null;
}

function readFormat(view: DataView, at: number): Format {
  const [tag, bits] = [view.getUint16(at, true), view.getUint16(at + 14, true)];
  let read: ReadSample | null = null;
  if (tag === PCM && bits === 16) read = (place) => view.getInt16(place, true) / 0x8000;
  if (tag === FLOAT && bits === 32) read = (place) => view.getFloat32(place, true);
  return {
    channels: view.getUint16(at + 2, true),
    rate: view.getUint32(at + 4, true),
    bytes: bits / 8,
    read,
  };
}

function mixDown({ channels, rate, bytes, read }: Format, start: number, end: number): MonoAudio | null {
  if (!read || channels === 0 || rate === 0) return null;
  const frameBytes = bytes * channels;
  const samples = new Float32Array(Math.floor((end - start) / frameBytes));
  for (let frame = 0; frame < samples.length; frame++) {
    let sum = 0;
    for (let channel = 0; channel < channels; channel++)
      sum += read(start + frame * frameBytes + channel * bytes);
    samples[frame] = sum / channels;
  }
  return { samples, rate };
}

/** Null for anything but 16-bit or float sound. */
export function parseWav(bytes: Uint8Array): MonoAudio | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const tagAt = (at: number) => String.fromCharCode(...bytes.subarray(at, at + 4));
  if (bytes.length < WAV_HEADER_BYTES || tagAt(0) !== 'RIFF' || tagAt(8) !== 'WAVE') return null;
  let format: Format | null = null;
  for (let at = FIRST_CHUNK; at + CHUNK_HEAD <= bytes.length;) {
    const [id, size] = [tagAt(at), view.getUint32(at + 4, true)];
    const body = at + CHUNK_HEAD;
    if (id === 'fmt ' && body + 16 <= bytes.length) format = readFormat(view, body);
    if (id === 'data') return format && mixDown(format, body, Math.min(body + size, bytes.length));
    // A chunk of odd length has a byte after it.
    at = body + size + (size % 2);
  }
  return null;
}

/** Draws straight lines between the samples. */
export function resample({ samples, rate }: MonoAudio, target: number): MonoAudio {
  if (rate === target || samples.length === 0) return { samples, rate: target };
  const ratio = rate / target;
  const result = new Float32Array(Math.max(1, Math.floor(samples.length / ratio)));
  const last = samples.length - 1;
  for (let index = 0; index < result.length; index++) {
    const place = index * ratio;
    const before = Math.min(Math.floor(place), last);
    const from = samples[before] ?? 0;
    const to = samples[Math.min(before + 1, last)] ?? 0;
    result[index] = from + (to - from) * (place - before);
  }
  return { samples: result, rate: target };
}

/** At the first clip's rate, with silence between them. Null when there is nothing to join. */
export function joinClips(clips: readonly (MonoAudio | null)[], gapSeconds = 0.2): MonoAudio | null {
  const sounding = clips.filter((clip): clip is MonoAudio =>
    Boolean(clip && clip.samples.length > 0 && clip.rate > 0),
  );
  const rate = sounding[0]?.rate;
  if (!rate) return null;
  const parts = sounding.map((clip) => resample(clip, rate).samples);
  return { samples: concatFloat32(parts, Math.round(gapSeconds * rate)), rate };
}

export function toPcm16(samples: Float32Array): Uint8Array {
  return pcmToWav(samples).subarray(WAV_HEADER_BYTES);
}
