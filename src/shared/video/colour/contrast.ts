// Mixing colours, and making one readable on another.
import { clamp, roundTo } from '../../basics/numbers.ts';
import {
  byteChannels,
  channelsOf,
  hexToOklch,
  normHex,
  oklchToHex,
  rgbToHex,
  toLinear,
  type Oklch,
} from './oklch.ts';

const LIGHTNESS_STEP = 0.02;
const MAX_STEPS = 60;

/** The colour as CSS text, without spaces. */
export function rgba(colour: string, alpha: number): string {
  return `rgba(${byteChannels(channelsOf(colour)).join(',')},${roundTo(alpha, 3)})`;
}

/** From `first` at 0 to `second` at 1, channel by channel as a browser blends them. */
export function mixHex(first: string, second: string, share: number): string {
  const from = channelsOf(first);
  const to = channelsOf(second);
  const mixed = (at: 0 | 1 | 2) => from[at] + (to[at] - from[at]) * share;
  return rgbToHex([mixed(0), mixed(1), mixed(2)]);
}

/** As the accessibility guidelines measure it, from 0 to 1. */
export function luminance(colour: string): number {
  const [red, green, blue] = channelsOf(colour);
  return 0.2126 * toLinear(red) + 0.7152 * toLinear(green) + 0.0722 * toLinear(blue);
}

/** From 1 to 21. */
export function contrastRatio(first: string, second: string): number {
  const [one, other] = [luminance(first), luminance(second)];
  return (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);
}

/** Moves the foreground's lightness until it reads on the background, first away from it and then across it. */
export function ensureContrast(foreground: string, background: string, target = 4.5): string {
  const start = { color: normHex(foreground), ratio: contrastRatio(foreground, background) };
  if (start.ratio >= target) return start.color;

  const own: Oklch = hexToOklch(foreground) ?? { l: 0, c: 0, h: 0 };
  const behind = hexToOklch(background)?.l ?? 1;
  const away = own.l >= behind ? 1 : -1;
  const passes = [
    { from: own.l, direction: away },
    { from: behind, direction: -away },
  ];
  let best = start;
  for (const { from, direction } of passes) {
    for (let step = 1; step <= MAX_STEPS; step++) {
      const l = from + step * direction * LIGHTNESS_STEP;
      if (l !== clamp(l, 0, 1)) break;
      const color = oklchToHex({ ...own, l });
      const ratio = contrastRatio(color, background);
      if (ratio >= target) return color;
      if (ratio > best.ratio) best = { color, ratio };
    }
  }
  for (const color of ['#000000', '#ffffff']) {
    const ratio = contrastRatio(color, background);
    if (ratio > best.ratio) best = { color, ratio };
  }
  return best.color;
}
