// The axis and the curve of a trend.
import { progressAt } from '../../drawing/motion.ts';
import { niceStep } from '../numbers.ts';

/** Of the drawn share of the line that a dot takes to grow. */
const DOT_GROWTH = 0.08;

export interface Point {
  x: number;
  y: number;
}

export interface Axis {
  low: number;
  high: number;
  step: number;
}

/** Floating-point sums miss round numbers by a little. */
const TOLERANCE = 1e-9;

/** Of the highest value. A smaller change could not be seen on an axis that begins at 0. */
const SMALL_CHANGE = 0.2;

/** Begins at 0, or what changed a little would look like a collapse, unless there would be nothing to see. */
export function valueAxis(values: readonly number[]): Axis {
  const min = Math.min(...values);
  const max = Math.max(...values);
  const isSmall = min < max && max - min < SMALL_CHANGE * min;
  // Even then it does not fall from the top to the bottom.
  const from = isSmall ? 2 * min - max : Math.min(0, min);
  const step = niceStep(Math.max(TOLERANCE, max - from), 4);
  const low = Math.floor(from / step + TOLERANCE) * step;
  return { low, high: Math.ceil(max / step - TOLERANCE) * step, step };
}

export function ticksOf({ low, high, step }: Axis): number[] {
  const count = Math.floor((high - low) / step + TOLERANCE) + 1;
  return Array.from({ length: count }, (_, index) => low + index * step);
}

/** Slopes that never carry the curve beyond two neighbouring points. */
function tangents(secants: readonly number[]): number[] {
  const slopes = Array.from({ length: secants.length + 1 }, (_, index) => {
    const before = secants[index - 1] ?? secants[index] ?? 0;
    const after = secants[index] ?? before;
    return before * after <= 0 ? 0 : (before + after) / 2;
  });
  secants.forEach((secant, index) => {
    const [from = 0, to = 0] = [slopes[index], slopes[index + 1]];
    if (secant === 0) {
      slopes[index] = 0;
      slopes[index + 1] = 0;
      return;
    }
    const size = Math.hypot(from / secant, to / secant);
    if (size <= 3) return;
    slopes[index] = (3 * from) / size;
    slopes[index + 1] = (3 * to) / size;
  });
  return slopes;
}

export function smoothPath(points: readonly Point[]): string {
  const secants = points.slice(1).map(({ x, y }, index) => {
    const before = points[index] ?? { x: 0, y: 0 };
    return (y - before.y) / (x - before.x);
  });
  const slopes = tangents(secants);
  return points
    .map(({ x, y }, index) => {
      const before = points[index - 1];
      if (!before) return `M${x.toFixed(1)},${y.toFixed(1)}`;
      const third = (x - before.x) / 3;
      const [from = 0, to = 0] = [slopes[index - 1], slopes[index]];
      const corners = [before.x + third, before.y + from * third, x - third, y - to * third, x, y];
      return `C${corners.map((corner) => corner.toFixed(1)).join(' ')}`;
    })
    .join(' ');
}

/** How far the dot of a point has grown. It begins when the line comes to it, and the last ones end with the line. */
export const dotProgress = (share: number, drawn: number) =>
  progressAt(drawn, Math.min(share, 1 - DOT_GROWTH), DOT_GROWTH);
