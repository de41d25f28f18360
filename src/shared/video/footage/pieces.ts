// Which pieces of the footage are kept, and what of each picture is shown where.
import { clamp } from '../../basics/numbers.ts';
import type { Box, EdlCut, EdlRange, MutedStretch, Reframe } from './edl.ts';

/** A shorter piece would only flash. */
const MIN_PIECE_MS = 160;
const WHOLE: Box = { x: 0, y: 0, w: 1, h: 1 };

/** The ranges without their cuts. Each piece keeps the fields of its range. */
export function playedPieces<Range extends EdlRange>(
  { ranges, cuts }: { ranges: readonly Range[]; cuts: readonly MutedStretch[] },
  minMs = MIN_PIECE_MS,
): Range[] {
  return ranges.flatMap((range) => {
    const within = cuts
      .filter(
        ({ sourceId, startMs, endMs }) =>
          sourceId === range.sourceId && endMs > range.inMs && startMs < range.outMs,
      )
      .toSorted((first, second) => first.startMs - second.startMs);
    const pieces: Range[] = [];
    let position = range.inMs;
    for (const { startMs, endMs } of [...within, { startMs: range.outMs, endMs: range.outMs }]) {
      if (startMs > position && startMs - position >= minMs)
        pieces.push({ ...range, inMs: position, outMs: startMs });
      position = Math.max(position, Math.min(endMs, range.outMs));
    }
    return pieces;
  });
}

export const bySourceAndTime = (first: EdlCut, second: EdlCut) =>
  first.sourceId.localeCompare(second.sourceId) || first.startMs - second.startMs;

/** Cuts that touch become one. It counts as the user's own when one of them was. */
export function mergeCuts(cuts: readonly EdlCut[], gapMs = 0): EdlCut[] {
  const merged: EdlCut[] = [];
  for (const cut of cuts.filter(({ startMs, endMs }) => endMs > startMs).toSorted(bySourceAndTime)) {
    const last = merged.at(-1);
    if (last?.sourceId === cut.sourceId && cut.startMs <= last.endMs + gapMs) {
      last.endMs = Math.max(last.endMs, cut.endMs);
      if (cut.reason === 'user') last.reason = 'user';
    } else merged.push({ ...cut });
  }
  return merged;
}

interface Size {
  width: number;
  height: number;
}

export interface FrameFit {
  /** The part of the source's picture that is shown. */
  crop: Box;
  /** Where it lands in the output's frame. */
  dest: Box;
}

/** The largest box of the output's shape inside the crop, on the same centre where the picture allows it. */
function insideCrop(crop: Box, source: Size, aspect: number): Box {
  const [width, height] = [crop.w * source.width, crop.h * source.height];
  const isWide = width / height > aspect;
  const w = (isWide ? height * aspect : width) / source.width;
  const h = (isWide ? height : width / aspect) / source.height;
  const place = (start: number, length: number, size: number) =>
    clamp(start + length / 2 - size / 2, 0, Math.max(0, 1 - size));
  return { x: place(crop.x, crop.w, w), y: place(crop.y, crop.h, h), w, h };
}

export function boxAround(boxes: readonly Box[]): Box {
  const [x, y] = [Math.min(...boxes.map((box) => box.x)), Math.min(...boxes.map((box) => box.y))];
  const right = Math.max(...boxes.map((box) => box.x + box.w));
  const bottom = Math.max(...boxes.map((box) => box.y + box.h));
  return { x, y, w: right - x, h: bottom - y };
}

/** How much is seen beside the outer faces, as a share of one, where the picture does not fill the frame. */
const SHOULDERS = 0.3;

/** How much of the picture's width shows what was chosen, or several people who are seen at once, if it is more than `share`. */
function widthShown({ face, others = [], width = 0 }: Reframe, share: number): number {
  if (width > share) return Math.min(1, width);
  if (!face || others.length === 0) return share;
  const { w } = boxAround([face, ...others]);
  return w <= share ? share : Math.min(1, w + 2 * SHOULDERS * face.w);
}

export function frameFit(given: Size, output: Size, reframe: Reframe, crop?: Box): FrameFit {
  const { mode, x, y } = reframe;
  const source = { width: Math.max(1, given.width), height: Math.max(1, given.height) };
  const out = output.width / output.height;
  if (crop) return { crop: insideCrop(crop, source, out), dest: WHOLE };

  // How much of the one frame's side the other covers, when they are as wide or as high as each other.
  const aspect = source.width / source.height;
  const isWider = aspect > out;
  const share = isWider ? out / aspect : aspect / out;
  if (mode === 'fit') {
    const bars = (1 - share) / 2;
    const dest = isWider ? { x: 0, y: bars, w: 1, h: share } : { x: bars, y: 0, w: share, h: 1 };
    return { crop: WHOLE, dest };
  }
  const shown = isWider ? widthShown(reframe, share) : clamp(reframe.height ?? 0, share, 1);
  const start = clamp((isWider ? x : y) - shown / 2, 0, 1 - shown);
  // Of the frame, where all that is to stay in view needs more than its shape has.
  const filled = share / shown;
  const bar = (1 - filled) / 2;
  return isWider
    ? { crop: { x: start, y: 0, w: shown, h: 1 }, dest: { x: 0, y: bar, w: 1, h: filled } }
    : { crop: { x: 0, y: start, w: 1, h: shown }, dest: { x: bar, y: 0, w: filled, h: 1 } };
}
