// The tables that tell a player where each sample lies and when it is shown.
import { fullBox, u32, u32List, u64List } from './write-box.ts';

export interface Sample {
  /** Bytes of media data written before it. */
  offset: number;
  size: number;
  dts: number;
  pts: number;
  duration: number;
  key: boolean;
}

/** Pairs of how often a value stands in a row, and the value. */
function runsOf(values: readonly number[]): number[] {
  const runs: number[] = [];
  let count = 0;
  values.forEach((value, at) => {
    count++;
    if (values[at + 1] === value) return;
    runs.push(count, value);
    count = 0;
  });
  return runs;
}

function runTable(type: string, values: readonly number[]): Uint8Array {
  const runs = runsOf(values);
  return fullBox(type, 0, u32(runs.length / 2), u32List(runs));
}

export function timeTable(samples: readonly Sample[]): Uint8Array {
  return runTable(
    'stts',
    samples.map(({ duration }) => duration),
  );
}

/** Only needed when some sample is shown at another time than it is decoded. */
export function compositionTable(samples: readonly Sample[]): Uint8Array[] {
  const offsets = samples.map(({ pts, dts }) => pts - dts);
  return offsets.some((offset) => offset !== 0) ? [runTable('ctts', offsets)] : [];
}

/** Without it, every sample counts as a key frame. */
export function keyTable(samples: readonly Sample[]): Uint8Array[] {
  const keys = samples.flatMap(({ key }, at) => (key ? [at + 1] : []));
  return keys.length < samples.length ? [fullBox('stss', 0, u32(keys.length), u32List(keys))] : [];
}

/** Every sample is a chunk of its own. */
export function chunkTable(): Uint8Array {
  return fullBox('stsc', 0, u32(1, 1, 1, 1));
}

export function sizeTable(samples: readonly Sample[]): Uint8Array {
  const sizes = samples.map(({ size }) => size);
  return fullBox('stsz', 0, u32(0, samples.length), u32List(sizes));
}

export function offsetTable(samples: readonly Sample[], base: number, isLarge: boolean): Uint8Array {
  const offsets = samples.map(({ offset }) => base + offset);
  const count = u32(samples.length);
  return isLarge ? fullBox('co64', 0, count, u64List(offsets)) : fullBox('stco', 0, count, u32List(offsets));
}
