// Goes from the whole of a picture close to a part of it, and stays there.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { SlotValue } from '../../../../shared/video/scenes/slots.ts';
import type { Pose } from '../../drawing/elements.ts';
import { easeInOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import type { Rect } from '../geometry.ts';

/** Shares of the scene: the whole is seen first, and the part last. */
const [LEAVES, ARRIVES] = [0.35, 0.7];
/** Closer than that, few pictures are sharp. */
const MOST = 4;
/** Of the frame's sides, which the part fills. */
const FILLED = 0.95;

/** The part that a slot names, in shares of the picture. */
export function partOf(value: SlotValue | undefined): Rect | null {
  const [left = 0, top = 0, right = 0, bottom = 0] = Array.isArray(value) ? value.map(Number) : [];
  return right > left && bottom > top ? { x: left, y: top, w: right - left, h: bottom - top } : null;
}

/** How what fills a frame stands at a moment. `part` is counted in pixels from the frame's corner. */
export function closeUp(part: Rect, { w, h }: Pick<Rect, 'w' | 'h'>, dur: number): (t: number) => Pose {
  const nearest = clamp(FILLED * Math.min(w / part.w, h / part.h), 1, MOST);
  // The picture's own edges stay outside of the frame.
  const shift = (size: number, middle: number) =>
    clamp(nearest * (size / 2 - middle), (-size * (nearest - 1)) / 2, (size * (nearest - 1)) / 2);
  const [x, y] = [shift(w, part.x + part.w / 2), shift(h, part.y + part.h / 2)];
  return (t) => {
    const near = easeInOutCubic(progressAt(t, LEAVES * dur, (ARRIVES - LEAVES) * dur));
    return { s: lerp(1, nearest, near), x: near * x, y: near * y };
  };
}
