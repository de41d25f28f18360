// The sample tables of a track, expanded to one value a sample.
import type { Mp4Box } from './read-box.ts';

const AFTER_FLAGS = 4;
const AFTER_COUNT = 8;

/** How many rows a table really holds, whatever it says. */
function rowsOf(view: DataView, { body, end }: Mp4Box, rowBytes: number, countAt = AFTER_FLAGS): number {
  const first = body + countAt + 4;
  if (first > end) return 0;
  return Math.min(view.getUint32(body + countAt), Math.floor((end - first) / rowBytes));
}

export interface Run {
  count: number;
  value: number;
}

/** The rows of `stts`, or of `ctts`, whose offsets are signed. */
export function runsIn(view: DataView, box: Mp4Box, isSigned = false): Run[] {
  return Array.from({ length: rowsOf(view, box, 8) }, (_, row) => {
    const at = box.body + AFTER_COUNT + row * 8;
    return { count: view.getUint32(at), value: isSigned ? view.getInt32(at + 4) : view.getUint32(at + 4) };
  });
}

/** One value a sample. A damaged count is held to `most`. */
export function expand(runs: readonly Run[], most: number): number[] {
  const values: number[] = [];
  for (const { count, value } of runs) {
    for (let left = Math.min(count, most - values.length); left > 0; left--) values.push(value);
  }
  return values;
}

/** The numbers of the key samples, counted from 1. */
export function syncSamplesIn(view: DataView, box: Mp4Box): number[] {
  return Array.from({ length: rowsOf(view, box, 4) }, (_, row) =>
    view.getUint32(box.body + AFTER_COUNT + row * 4),
  );
}

/** A damaged count with one common size is held to what the file could hold. */
export function sizesIn(view: DataView, box: Mp4Box, fileSize: number): number[] {
  const common = view.getUint32(box.body + AFTER_FLAGS);
  const count = view.getUint32(box.body + AFTER_COUNT);
  if (common > 0) return Array.from({ length: Math.min(count, Math.ceil(fileSize / common)) }, () => common);
  return Array.from({ length: rowsOf(view, box, 4, AFTER_COUNT) }, (_, row) =>
    view.getUint32(box.body + 12 + row * 4),
  );
}

export function chunkOffsetsIn(view: DataView, box: Mp4Box): number[] {
  const isLong = box.type === 'co64';
  return Array.from({ length: rowsOf(view, box, isLong ? 8 : 4) }, (_, row) => {
    const at = box.body + AFTER_COUNT + row * (isLong ? 8 : 4);
    return isLong ? Number(view.getBigUint64(at)) : view.getUint32(at);
  });
}

interface ChunkRun {
  /** Counted from 1. */
  firstChunk: number;
  samples: number;
}

function chunkRunsIn(view: DataView, box: Mp4Box | undefined): ChunkRun[] {
  if (!box) return [];
  return Array.from({ length: rowsOf(view, box, 12) }, (_, row) => {
    const at = box.body + AFTER_COUNT + row * 12;
    return { firstChunk: view.getUint32(at), samples: view.getUint32(at + 4) };
  });
}

/** Where each sample lies. Those of a chunk lie back to back. */
export function sampleOffsets(
  view: DataView,
  chunkTable: Mp4Box | undefined,
  chunks: readonly number[],
  sizes: readonly number[],
): number[] {
  const runs = chunkRunsIn(view, chunkTable);
  const offsets: number[] = [];
  let run = -1;
  chunks.forEach((chunkOffset, index) => {
    while ((runs[run + 1]?.firstChunk ?? Infinity) <= index + 1) run++;
    let at = chunkOffset;
    for (let left = runs[run]?.samples ?? 1; left > 0 && offsets.length < sizes.length; left--) {
      const size = sizes[offsets.length] ?? 0;
      offsets.push(at);
      at += size;
    }
  });
  return offsets;
}
