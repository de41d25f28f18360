// The short arc on which the pointer arrives at a target, so that programs see it hover before it presses.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { roundPoint } from '../../../../shared/geometry/rect.ts';
import { distanceBetween, pointBetween } from './coordinates.ts';

const APPROACH_PX = 14;
const OVERSHOOT_PX = 12;
const SHORT_MOVE_PX = 50;
const BEND_SHARE = 0.1;
const MAX_BEND_PX = 30;
const PX_PER_STEP = 30;
const LEAST_STEPS = 3;
const RETURN_STEPS = 3;

export function randomBetween(least: number, most: number): number {
  return least + Math.random() * (most - least);
}

function shifted(point: Point, direction: Point, by: number): Point {
  return roundPoint({ x: point.x + direction.x * by, y: point.y + direction.y * by });
}

/** `from` only says how far the pointer has to come. The path starts on the side of the display's centre. */
export function approachPath(from: Point, target: Point, displayCentre: Point): Point[] {
  const offCentre = distanceBetween(displayCentre, target) || 1;
  const outward = {
    x: (target.x - displayCentre.x) / offCentre,
    y: (target.y - displayCentre.y) / offCentre,
  };
  const start = shifted(target, outward, -APPROACH_PX);
  const middle = pointBetween(start, target, 0.5);
  const distance = distanceBetween(from, target);
  if (distance < SHORT_MOVE_PX) return [start, roundPoint(middle), target];

  const sideways = { x: -outward.y, y: outward.x };
  const control = shifted(middle, sideways, Math.min(BEND_SHARE * distance, MAX_BEND_PX));
  const steps = Math.max(LEAST_STEPS, Math.ceil(distance / PX_PER_STEP));
  const curve = Array.from({ length: steps + 1 }, (_, step) => {
    const share = step / steps;
    return pointBetween(pointBetween(start, control, share), pointBetween(control, target, share), share);
  });
  const overshoot = shifted(target, outward, OVERSHOOT_PX);
  const back = Array.from({ length: RETURN_STEPS + 1 }, (_, step) =>
    pointBetween(overshoot, target, step / RETURN_STEPS),
  );
  return [...curve, ...back].map(roundPoint);
}

/** The wait after a point that lies `progress` of the way along: slow start, quick middle, slower finish. */
export function approachDelay(progress: number): number {
  if (progress < 0.3) return randomBetween(12, 20);
  return progress > 0.7 ? randomBetween(16, 28) : randomBetween(6, 12);
}
