// Finds a small part of one picture again in the next, which is much faster than looking for a face anew.
import type { Box } from '../../../shared/video/footage/edl.ts';

/** Levels of grey, row by row. */
export interface GreyPicture {
  levels: Float32Array;
  width: number;
  height: number;
}

/** A smaller patch looks like much else. */
const LEAST_SIDE = 8;

export interface Patch extends GreyPicture {
  /** Its own size, as shares of the picture that it was cut from. */
  w: number;
  h: number;
}

export function cutPatch({ levels, width, height }: GreyPicture, { x, y, w, h }: Box): Patch {
  const size = (share: number, side: number) =>
    Math.min(side, Math.max(LEAST_SIDE, Math.round(share * side)));
  const [across, down] = [size(w, width), size(h, height)];
  const start = (share: number, side: number, length: number) =>
    Math.min(side - length, Math.max(0, Math.round(share * side)));
  const [left, top] = [start(x, width, across), start(y, height, down)];
  const rows = Array.from({ length: down }, (_, row) => {
    const from = (top + row) * width + left;
    return [...levels.subarray(from, from + across)];
  });
  return { levels: Float32Array.from(rows.flat()), width: across, height: down, w, h };
}

/** Where the patch fits best, and how well: 1 is the same but for its brightness. */
export function findPatch(picture: GreyPicture, patch: Patch): { box: Box; likeness: number } {
  const { levels, width, height } = picture;
  const count = patch.levels.length;
  const mean = patch.levels.reduce((total, level) => total + level, 0) / count;
  const wanted = patch.levels.map((level) => level - mean);
  const strength = Math.sqrt(wanted.reduce((total, level) => total + level * level, 0));
  let best = { left: 0, top: 0, likeness: 0 };
  for (let top = 0; top + patch.height <= height; top++)
    for (let left = 0; left + patch.width <= width; left++) {
      let [total, squares, product] = [0, 0, 0];
      for (let row = 0; row < patch.height; row++) {
        const from = (top + row) * width + left;
        for (let column = 0; column < patch.width; column++) {
          const level = levels[from + column] ?? 0;
          total += level;
          squares += level * level;
          product += level * (wanted[row * patch.width + column] ?? 0);
        }
      }
      const spread = Math.sqrt(Math.max(0, squares - (total * total) / count));
      const likeness = product / Math.max(1, strength * spread);
      if (likeness > best.likeness) best = { left, top, likeness };
    }
  const box = { x: best.left / width, y: best.top / height, w: patch.w, h: patch.h };
  return { box, likeness: best.likeness };
}

/** In so small a picture a zoom is still seen, and found at once. */
const ZOOM_SIDE = 80;
/** From the whole picture to a third of it. */
const ZOOMS = Array.from({ length: 16 }, (_, step) => 1.08 ** step);
/** How much alike both pictures are where one is a part of the other. */
const SAME_PLACE = 0.8;

function resized({ levels, width, height }: GreyPicture, wide: number, high: number): GreyPicture {
  const averages = Float32Array.from({ length: wide * high }, (_, at) => {
    const [column, row] = [at % wide, Math.floor(at / wide)];
    const [left, top] = [Math.floor((column * width) / wide), Math.floor((row * height) / high)];
    const right = Math.max(left + 1, Math.floor(((column + 1) * width) / wide));
    const bottom = Math.max(top + 1, Math.floor(((row + 1) * height) / high));
    let total = 0;
    for (let y = top; y < bottom; y++) for (let x = left; x < right; x++) total += levels[y * width + x] ?? 0;
    return total / ((right - left) * (bottom - top));
  });
  return { levels: averages, width: wide, height: high };
}

/** Which part of an earlier picture is shown now, where the camera or an edit has zoomed in. Null for another picture. */
export function findZoom(before: GreyPicture, now: GreyPicture): Box | null {
  const scale = Math.min(1, ZOOM_SIDE / Math.max(before.width, before.height));
  const [width, height] = [Math.round(scale * before.width), Math.round(scale * before.height)];
  const whole = resized(before, width, height);
  const found = ZOOMS.map((zoom) => {
    const part = resized(now, Math.round(width / zoom), Math.round(height / zoom));
    return findPatch(whole, { ...part, w: 1 / zoom, h: 1 / zoom });
  });
  const best = found.reduce((one, other) => (other.likeness > one.likeness ? other : one));
  return best.likeness < SAME_PLACE ? null : best.box;
}
