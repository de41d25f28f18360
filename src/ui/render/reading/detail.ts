// How much there is to see in each part of a picture: writing, leaves and edges, but not a wall or the sky.
import type { GreyPicture } from './find-patch.ts';

/** The side of a part, in pixels. */
export const CELL = 8;
/** Between neighbouring pixels, on average. A part with so much is as full as writing. */
const FULL = 24;

/** Row by row: 0 for an even part, and 1 for a full one. */
export function detailOf({ levels, width, height }: GreyPicture): number[][] {
  const at = (x: number, y: number) => levels[y * width + x] ?? 0;
  const stepsIn = (left: number, top: number): number => {
    let [total, count] = [0, 0];
    for (let y = top; y < Math.min(top + CELL, height - 1); y++)
      for (let x = left; x < Math.min(left + CELL, width - 1); x++, count++)
        total += Math.abs(at(x + 1, y) - at(x, y)) + Math.abs(at(x, y + 1) - at(x, y));
    return Math.min(1, total / Math.max(1, count) / FULL);
  };
  return Array.from({ length: Math.ceil(height / CELL) }, (_, row) =>
    Array.from({ length: Math.ceil(width / CELL) }, (_cell, column) => stepsIn(column * CELL, row * CELL)),
  );
}
