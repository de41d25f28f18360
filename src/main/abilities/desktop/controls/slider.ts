// The arithmetic of sliders: what a wanted value means, where the thumb sits for it, and when it is near enough.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { roundPoint } from '../../../../shared/geometry/rect.ts';
import { num } from '../../../agent/tools/arguments.ts';
import { meaningOf, type WordTable } from '../pointer/input-words.ts';

/** A position along the control, or a value in its own units. */
export type SliderTarget = { kind: 'fraction'; fraction: number } | { kind: 'absolute'; value: number };
export type Orientation = 'horizontal' | 'vertical';

export interface ValueRange {
  min: number;
  max: number;
  step?: number;
}

const POSITION_WORDS: WordTable<number> = [
  [1, ['max', 'maximum', 'end', 'full', 'all the way up', 'top']],
  [0, ['min', 'minimum', 'start', 'beginning', 'zero', 'all the way down', 'bottom']],
  [0.5, ['half', 'halfway', 'middle', 'centre', 'center']],
];
const PERCENTAGE = /^(-?\d+(?:\.\d+)?)\s*%$/;
/** "1:30" or "1:02:03". */
const CLOCK_TIME = /^\d+(?::[0-5]?\d){1,2}$/;

const INSET_PX = { least: 3, most: 14 };
const TOLERATED_SHARE = 0.005;
const ROUNDING_NOISE = 1e-9;

function clamp01(value: number): number {
  return Number.isFinite(value) ? clamp(value, 0, 1) : 0;
}

export function parseSliderTarget(wanted: unknown): SliderTarget | null {
  if (typeof wanted !== 'number' && typeof wanted !== 'string') return null;
  const text = String(wanted).trim();
  const percent = PERCENTAGE.exec(text)?.[1];
  const fraction = percent ? clamp01(Number(percent) / 100) : meaningOf(POSITION_WORDS, text);
  if (fraction !== null) return { kind: 'fraction', fraction };
  const value = CLOCK_TIME.test(text)
    ? text.split(':').reduce((seconds, field) => seconds * 60 + Number(field), 0)
    : num(text, NaN);
  return Number.isNaN(value) ? null : { kind: 'absolute', value };
}

export function fractionOf(value: number, { min, max }: ValueRange): number {
  return max > min ? clamp01((value - min) / (max - min)) : 0;
}

export function valueAt(fraction: number, { min, max }: ValueRange): number {
  return min + clamp01(fraction) * (max - min);
}

/** Null for a value that cannot be placed: there is no range, or it lies outside it. */
export function targetFraction(target: SliderTarget, range: ValueRange | null): number | null {
  if (target.kind === 'fraction') return target.fraction;
  const isInside = range && range.max > range.min && target.value >= range.min && target.value <= range.max;
  return isInside ? fractionOf(target.value, range) : null;
}

/** The nearest value that the control's steps reach. */
export function snap(value: number, { min, max, step = 0 }: ValueRange): number {
  return step > 0 ? Math.min(max, min + Math.round((value - min) / step) * step) : value;
}

export function orientationOf({ w, h }: ScreenBox, hint = ''): Orientation {
  if (/vert/i.test(hint)) return 'vertical';
  return h > w && !/horiz/i.test(hint) ? 'vertical' : 'horizontal';
}

/** How far from each end of the track the thumb's centre stops. */
function sliderInset({ w, h }: ScreenBox, orientation: Orientation): number {
  const [along, across] = orientation === 'horizontal' ? [w, h] : [h, w];
  const inset = clamp(Math.round(across / 2), INSET_PX.least, INSET_PX.most);
  return Math.max(0, Math.min(inset, Math.floor(along / 2) - 1));
}

/** The low end is on the left, or at the bottom. */
export function sliderPoint(box: ScreenBox, fraction: number, orientation: Orientation): Point {
  const { x, y, w, h } = box;
  const inset = sliderInset(box, orientation);
  const travelled = (length: number) => inset + clamp01(fraction) * (length - 2 * inset);
  return roundPoint(
    orientation === 'horizontal'
      ? { x: x + travelled(w), y: y + h / 2 }
      : { x: x + w / 2, y: y + h - travelled(h) },
  );
}

/** The next aim, given what the last one reached. */
export function correctFraction(wanted: number, aimed: number, measured: number): number {
  return clamp01(aimed + (clamp01(wanted) - clamp01(measured)));
}

export function closeEnough(wanted: number, read: number, { min, max, step = 0 }: ValueRange): boolean {
  if (!Number.isFinite(wanted) || !Number.isFinite(read)) return false;
  const span = max > min ? max - min : Math.max(1, Math.abs(wanted));
  return Math.abs(wanted - read) <= Math.max(span * TOLERATED_SHARE, step / 2, ROUNDING_NOISE);
}
