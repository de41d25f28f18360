// The entrances and exits that scenes share. Times are in seconds of the scene.
import { clamp } from '../../../shared/basics/numbers.ts';
import { applyPose, makeEl } from '../drawing/elements.ts';
import {
  bounceAt,
  breathe,
  easeInCubic,
  easeOutBack,
  easeOutBackPeak,
  easeOutCubic,
  lerp,
  progressAt,
  shimmerAt,
} from '../drawing/motion.ts';
import type { TemplateContext } from './template.ts';

type Posed = HTMLElement | SVGElement;

/** Clears the mask's padding too, so that nothing of a line shows before it rises. */
const BELOW_MASK = '(112% + 0.6em)';
const STAGGER_SECONDS = 0.3;
/** More items than this enter in about the time that these take. */
const UNHURRIED_ITEMS = 4;

export function popIn(
  element: Posed,
  t: number,
  start: number,
  duration = 0.45,
  fromScale = 0.6,
  { x = 0, y = 0, r = 0, hold = 0 } = {},
): void {
  const progress = progressAt(t, start, duration);
  const eased = easeOutBack(progress);
  const held = progress >= 1 && hold > 0 ? breathe(t - start - duration, hold) : 1;
  applyPose(element, {
    x: x * (1 - eased),
    y: y * (1 - eased),
    r: r * (1 - eased),
    s: lerp(fromScale, 1, eased) * held,
    o: easeOutCubic(clamp(progress / 0.45, 0, 1)),
  });
}

export function slideIn(element: Posed, t: number, start: number, duration = 0.5, dy = 40, dx = 0): void {
  const eased = easeOutCubic(progressAt(t, start, duration));
  applyPose(element, { x: dx * (1 - eased), y: dy * (1 - eased), o: eased });
}

export function bounceIn(element: Posed, t: number, start: number, amplitude: number): void {
  applyPose(element, {
    y: bounceAt(Math.max(0, t - start), amplitude),
    o: easeOutCubic(progressAt(t, start, 0.4)),
  });
}

/** Lets a line rise out of the mask that it stands in. */
export function maskReveal(line: HTMLElement, t: number, start: number, duration = 0.5): void {
  const below = 1 - easeOutCubic(progressAt(t, start, duration));
  line.style.transform = below === 0 ? 'none' : `translateY(calc(${below.toFixed(4)} * ${BELOW_MASK}))`;
  // Never "visible": that would show through a hidden scene.
  line.style.visibility = below === 1 ? 'hidden' : '';
}

/** Masks an element where it stands, and returns the box to reveal. */
export function wrapInMask(element: HTMLElement): HTMLElement {
  const mask = makeEl('div', 'mask');
  element.replaceWith(mask);
  const inner = makeEl('div', null, mask);
  inner.append(element);
  return inner;
}

/** A band of light that crosses a glossy surface again and again. */
export function shineSweep(shine: HTMLElement, t: number, start: number, period = 2.4): void {
  const position = shimmerAt(t, start, period);
  shine.style.opacity = position === null ? '0' : '1';
  if (position !== null) shine.style.left = `${(position * 100).toFixed(2)}%`;
}

/** Opens an element from its start side. In CSS, `edge` is how far in its top and bottom lie, and `round` its corners. */
export function wipeOpen(
  element: HTMLElement,
  { rtl }: Pick<TemplateContext, 'rtl'>,
  open: number,
  { edge = '0%', round = '' } = {},
): void {
  const closed = `${((1 - open) * 100).toFixed(2)}%`;
  // A shape that is fully open must not cut the element's shadow.
  element.style.clipPath =
    open >= 1
      ? 'none'
      : `inset(${edge} ${rtl ? '0%' : closed} ${edge} ${rtl ? closed : '0%'}${round && ` round ${round}`})`;
}

/** When a `popIn` is at its largest. */
export function popPeakAt(start: number, duration = 0.45): number {
  return start + duration * easeOutBackPeak();
}

/** 1 until the last moments of the scene, then falling to 0. */
export function exitFactor({ dur }: Pick<TemplateContext, 'dur'>, t: number, length = 0.35): number {
  return 1 - easeInCubic(progressAt(t, Math.max(0, dur - length), length));
}

export function applyExit(
  element: Posed,
  context: Pick<TemplateContext, 'dur'>,
  t: number,
  length = 0.35,
): void {
  const factor = exitFactor(context, t, length);
  applyPose(element, { s: 0.9 + 0.1 * factor, o: factor });
}

/** The seconds between the entrances of a list's items. */
export function staggerStep({ def }: Pick<TemplateContext, 'def'>, count: number): number {
  const step = def.stagger?.per ?? STAGGER_SECONDS;
  return count > UNHURRIED_ITEMS ? (step * UNHURRIED_ITEMS) / count + 0.04 : step;
}

/** Lets a bar grow to its length from where its transform has its origin. */
export function growX(bar: Posed, t: number, start: number, duration = 0.5): void {
  applyPose(bar, { sx: easeOutCubic(progressAt(t, start, duration)) });
}

export function growY(bar: Posed, t: number, start: number, duration = 0.5): void {
  applyPose(bar, { sy: easeOutCubic(progressAt(t, start, duration)) });
}
