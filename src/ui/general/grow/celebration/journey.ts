// The shape of the journey path, and the hop along it.
import { FREEZE_EVERY_LEVELS } from '../../../../shared/grow/play/state.ts';
import { growEasing } from '../../../kit/styles/motion.ts';

const streakMilestones = new Set([3, 7, 14, 30, 50, 100, 200, 365]);
const journeyStopCount = 5;
const journeyStopsBehind = 2;
const DROP_PX = 90;
const APEX_PX = 44;

export type JourneyKind = 'streak' | 'level';

export interface Point {
  x: number;
  y: number;
}

export function journeyStops(reached: number): number[] {
  const first = Math.max(1, reached - journeyStopsBehind);
  return Array.from({ length: journeyStopCount }, (_, index) => first + index);
}

export function isRewardStop(kind: JourneyKind, stop: number): boolean {
  return kind === 'level' ? stop % FREEZE_EVERY_LEVELS === 0 : streakMilestones.has(stop);
}

/** How far a stop is shifted down: a gentle wave. */
export function bobOffset(index: number): number {
  return Math.round(14 * Math.sin(index * 1.35 + 0.4));
}

/** An SVG path that is flat at every point. */
export function smoothPathThrough([first, ...others]: readonly Point[]): string {
  if (!first || others.length === 0) return '';
  const curves = others.map((point, index) => {
    const previous = others[index - 1] ?? first;
    const middle = (previous.x + point.x) / 2;
    return ` C${middle} ${previous.y}, ${middle} ${point.y}, ${point.x} ${point.y}`;
  });
  return `M${first.x} ${first.y}${curves.join('')}`;
}

const pose = (x: number, y: number, width = 1, height = 1, turn = 0) =>
  `translate(${x}px, ${y}px) rotate(${turn}deg) scale(${width}, ${height})`;

/** Relative to where the hopper comes to rest. With no stop before it, it drops from above. */
export function hopFrames(target: Point, previous: Point | undefined): Keyframe[] {
  const { x, y } = previous ? { x: previous.x - target.x, y: previous.y - target.y } : { x: 0, y: -DROP_PX };
  return [
    { offset: 0, transform: pose(x, y) },
    { offset: 0.22, transform: pose(x, y, 1.18, 0.78), easing: 'cubic-bezier(0.3, 0, 0.6, 1)' },
    {
      offset: 0.55,
      transform: pose(x / 2, Math.min(y, 0) - APEX_PX, 0.88, 1.16, -6),
      easing: 'cubic-bezier(0.4, 0, 1, 1)',
    },
    { offset: 0.8, transform: pose(0, 0, 1.24, 0.74), easing: growEasing },
    { offset: 0.9, transform: pose(0, 0, 0.94, 1.06) },
    { offset: 1, transform: pose(0, 0) },
  ];
}
