// How much there is to see in each part of a picture: writing, leaves and edges, but not a wall or the sky.
import { sum } from '../../../shared/basics/numbers.ts';
import type { GreyPicture } from './find-patch.ts';

/** The side of a part, in pixels. */
export const CELL = 8;
/** Between neighbouring pixels, on average. A part with so much is as full as writing. */
const FULL = 24;

export function greyLevels(brush: CanvasRenderingContext2D): Float32Array {
  const { data } = brush.getImageData(0, 0, brush.canvas.width, brush.canvas.height);
  return Float32Array.from({ length: data.length / 4 }, (_, pixel) => {
    const [red = 0, green = 0, blue = 0] = data.subarray(pixel * 4, pixel * 4 + 3);
    return (3 * red + 6 * green + blue) / 10;
  });
}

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

/** What an upright frame shows of a wide picture. */
const UPRIGHT = 0.316;

/** The middle of that part across a picture which has most to see. */
export function fullestPlace(picture: GreyPicture): number {
  const rows = detailOf(picture);
  const columns = (rows[0] ?? []).map((_, column) => sum(rows.map((row) => row[column] ?? 0)));
  const wide = Math.max(1, Math.round(UPRIGHT * columns.length));
  const parts = columns.slice(wide - 1).map((_, from) => sum(columns.slice(from, from + wide)));
  return (parts.indexOf(Math.max(...parts)) + wide / 2) / Math.max(1, columns.length);
}
