// The path and timing of a drag.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { roundPoint } from '../../../../shared/geometry/rect.ts';
import { num } from '../../../agent/tools/arguments.ts';
import { distanceBetween, pointBetween } from './coordinates.ts';
import { meaningOf, type WordTable } from './input-words.ts';

/** A first small move, past the distance at which programs take a press for a drag. */
const DRAG_BREAKAWAY_PX = 6;
const MAX_DRAG_STEPS = 200;
/** Anything shorter is a long click. */
export const MIN_DRAG_PX = 2;

const SPEEDS = {
  fast: { pixelsPerStep: 60, leastSteps: 6, stepDelayMs: 4, pressHoldMs: 50, dropHoldMs: 80 },
  normal: { pixelsPerStep: 25, leastSteps: 12, stepDelayMs: 12, pressHoldMs: 90, dropHoldMs: 140 },
  slow: { pixelsPerStep: 10, leastSteps: 24, stepDelayMs: 25, pressHoldMs: 160, dropHoldMs: 260 },
};
type DragSpeed = keyof typeof SPEEDS;

const SPEED_WORDS: WordTable<DragSpeed> = [
  ['fast', ['fast', 'quick', 'quickly']],
  ['slow', ['slow', 'slowly', 'careful']],
];

export interface DragPlan {
  /** Whole desktop points; the last is the drop point. */
  points: Point[];
  stepDelayMs: number;
  pressHoldMs: number;
  dropHoldMs: number;
}

/** As the model gave them. */
export interface DragPace {
  speed?: unknown;
  steps?: unknown;
}

function parseDragSpeed(word: unknown): DragSpeed {
  return meaningOf(SPEED_WORDS, word) ?? 'normal';
}

export function planDrag(from: Point, to: Point, pace: DragPace = {}): DragPlan {
  const { pixelsPerStep, leastSteps, ...timings } = SPEEDS[parseDragSpeed(pace.speed)];
  const distance = distanceBetween(from, to);
  const asked = num(pace.steps, 0);
  const steps =
    asked >= 1
      ? clamp(Math.round(asked), 2, MAX_DRAG_STEPS)
      : clamp(Math.ceil(distance / pixelsPerStep), leastSteps, MAX_DRAG_STEPS);

  const shares = Array.from({ length: steps - 1 }, (_, step) => (step + 1) / steps);
  if (distance > 2 * DRAG_BREAKAWAY_PX) shares.unshift(DRAG_BREAKAWAY_PX / distance);
  // A last move of one pixel lets the drop target see the pointer over itself before the release.
  if (distance >= MIN_DRAG_PX) shares.push(1 - 1 / distance);

  const path = [...shares.map((share) => pointBetween(from, to, share)), to].map(roundPoint);
  const points = path.filter(({ x, y }, index) => x !== path[index - 1]?.x || y !== path[index - 1]?.y);
  return { points, ...timings };
}
