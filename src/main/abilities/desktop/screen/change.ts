// Whether an input changed anything: two small grey looks at the screen, compared as a whole and around the target.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { logger } from '../../../core/log/logger.ts';
import { lookAtDisplay } from './capture.ts';
import { type DisplayPicture, mapDesktopToFrame } from './frame.ts';

export const SAMPLE_WIDTH = 480;
/** The mean difference in luma, of 255, from which the screen counts as changed. */
const CHANGE_THRESHOLD = 0.6;
/** Half the side of the box around the target, in sample pixels. A menu is lost in the whole screen. */
const LOCAL_RADIUS = 40;
/** The same for the target itself: about a checkbox, without its neighbours. */
const TARGET_RADIUS = 6;
/** A tick differs by more in its own box, and what only lights up under the pointer by less. */
const TICK_THRESHOLD = 6;
/** How far the overlay's edge reaches into the screen, in desktop pixels. */
const OVERLAY_RIM_PX = 10;

export const NOT_SAMPLED = 'the screen could not be sampled';

export interface ScreenSample extends DisplayPicture {
  /** One byte of luma a pixel, row by row. */
  pixels: Uint8Array;
}

export interface ChangeVerdict {
  changed: boolean;
  frameDelta: number;
  localDelta: number | null;
  /** More than a tick: what an earlier picture shows may lie elsewhere now. */
  moved: boolean;
  /** Why no real comparison could be made. */
  unavailable?: string;
}

/** The upper bounds are exclusive. */
interface PixelBox {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

export function lumaOf(rgba: Uint8Array): Uint8Array {
  const luma = new Uint8Array(rgba.length / 4);
  for (let pixel = 0, at = 0; pixel < luma.length; pixel++, at += 4) {
    luma[pixel] = ((rgba[at] ?? 0) * 77 + (rgba[at + 1] ?? 0) * 150 + (rgba[at + 2] ?? 0) * 29) >> 8;
  }
  return luma;
}

/** The overlay's dash runs along the edge of the screen all the time, and would pass for an effect of the input. */
function withoutRim(look: ScreenSample): ScreenSample {
  const { pixels, width, height, bounds } = look;
  const rim = Math.ceil((OVERLAY_RIM_PX * width) / bounds.width);
  pixels.fill(0, 0, rim * width).fill(0, (height - rim) * width);
  for (let row = 1; row < height; row++) pixels.fill(0, row * width - rim, row * width + rim);
  return look;
}

export async function sample(): Promise<ScreenSample | null> {
  try {
    const look = await lookAtDisplay(SAMPLE_WIDTH);
    return (
      look && withoutRim({ pixels: lumaOf(look.picture.toRgba()), ...look.picture.size, bounds: look.bounds })
    );
  } catch (error) {
    logger('computer').warn('could not sample the screen:', error);
    return null;
  }
}

function boxAround({ x, y }: Point, radius: number, width: number, height: number): PixelBox {
  return {
    x0: Math.max(0, Math.round(x - radius)),
    y0: Math.max(0, Math.round(y - radius)),
    x1: Math.min(width, Math.round(x + radius)),
    y1: Math.min(height, Math.round(y + radius)),
  };
}

function meanAbsoluteDifference(
  before: Uint8Array,
  after: Uint8Array,
  width: number,
  height: number,
  box: PixelBox = { x0: 0, y0: 0, x1: width, y1: height },
): number {
  const [left, right] = [Math.max(0, box.x0), Math.min(width, box.x1)];
  const [top, bottom] = [Math.max(0, box.y0), Math.min(height, box.y1)];
  if (right <= left || bottom <= top) return 0;
  let total = 0;
  for (let row = top; row < bottom; row++) {
    for (let at = row * width + left, end = row * width + right; at < end; at++) {
      total += Math.abs((before[at] ?? 0) - (after[at] ?? 0));
    }
  }
  return total / ((right - left) * (bottom - top));
}

/** `target` is the desktop point that the input was aimed at. */
export function compare(
  before: ScreenSample | null,
  after: ScreenSample | null,
  target?: Point,
): ChangeVerdict {
  if (!before || !after)
    return { changed: false, moved: false, frameDelta: 0, localDelta: null, unavailable: NOT_SAMPLED };
  const { width, height } = before;
  if (width !== after.width || height !== after.height) {
    const unavailable = 'the display changed size between the two looks';
    return { changed: true, moved: true, frameDelta: 255, localDelta: null, unavailable };
  }
  const deltaIn = (box?: PixelBox) => meanAbsoluteDifference(before.pixels, after.pixels, width, height, box);
  const spot = target && mapDesktopToFrame(target, before);
  const hasSpot = spot && Number.isFinite(spot.x) && Number.isFinite(spot.y);
  const near = (radius: number) => (hasSpot ? deltaIn(boxAround(spot, radius, width, height)) : null);
  const [frameDelta, localDelta] = [deltaIn(), near(LOCAL_RADIUS)];
  const moved = Math.max(frameDelta, localDelta ?? 0) >= CHANGE_THRESHOLD;
  return {
    changed: moved || (near(TARGET_RADIUS) ?? 0) >= TICK_THRESHOLD,
    moved,
    frameDelta: roundTo(frameDelta, 2),
    localDelta: localDelta === null ? null : roundTo(localDelta, 2),
  };
}
