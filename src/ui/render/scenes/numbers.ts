// Numbers on screen: how they are written, and how they count up.
import { clamp } from '../../../shared/basics/numbers.ts';
import { readAmount } from '../../../shared/documents/amount.ts';
import type { SlotValues } from '../../../shared/video/scenes/slots.ts';
import { applyPose, makeEl, setStyles, textOf } from '../drawing/elements.ts';
import { easeOutCubic, progressAt } from '../drawing/motion.ts';
import type { SceneVariation } from '../../../shared/video/timeline.ts';
import type { StageTheme } from '../theme/stage-theme.ts';

type Digits = StageTheme['digits'];
type WithDigits = Pick<StageTheme, 'digits' | 'commas' | 'arePrices'>;

const MAX_DECIMALS = 2;
/** What `toFixed` takes. */
const MOST_DIGITS = 100;
/** "2026" may be a year. */
const THOUSANDS_FROM = 10_000;
const ERA = /^(?:['’]?s|AD|BC|CE|BCE|AH|م|هـ?|ق\.? ?م\.?)$/i;
/** In a scene's slots as JSON: from 1,000 on, but no year that people still speak of. */
const LARGE_NUMBER = /[:[,]-?(?!(?:19|20)\d\d(?!\d))\d{4}/;
const EASTERN = '٠١٢٣٤٥٦٧٨٩';

/** The decimals at which a value that is not 0 does not read as 0. */
function decimalsToShow(value: number, wanted: number): number {
  const size = Math.abs(value);
  if (size === 0 || Number(size.toFixed(wanted)) !== 0) return wanted;
  return clamp(-Math.floor(Math.log10(size)), wanted, MOST_DIGITS);
}

export function decimalsOf(value: number): number {
  if (!Number.isFinite(value)) return 0;
  const [, fraction = ''] = String(value).split('.');
  return decimalsToShow(value, Math.min(MAX_DECIMALS, fraction.length));
}

/** What the marks of an axis need to differ. */
export function decimalsOfStep(step: number): number {
  return step >= 1 ? 0 : clamp(-Math.floor(Math.log10(step) + 1e-9), 1, MOST_DIGITS);
}

export function toDigits(text: string, digits: Digits): string {
  if (digits === 'eastern') {
    return text
      .replace(/(?<=\d),(?=\d{3}(?!\d))/g, '٬')
      .replace(/(?<=\d)\.(?=\d)/g, '٫')
      .replace(/\d/g, (digit) => EASTERN[Number(digit)] ?? digit);
  }
  return text
    .replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - 0x0660))
    .replace(/[۰-۹]/g, (digit) => String(digit.charCodeAt(0) - 0x06f0))
    .replaceAll('٫', '.')
    .replaceAll('٬', ',');
}

/** Whether the numbers of a scene are amounts, which have their commas from 1,000 on: by their unit, or by each other. */
export function areAmounts({ prefix, suffix, unit, ...others }: SlotValues): boolean {
  const units = [prefix, suffix, unit].map((text) => textOf(text).trim()).filter(Boolean);
  return units.length > 0 ? units.some((text) => !ERA.test(text)) : LARGE_NUMBER.test(JSON.stringify(others));
}

/** Of "£1.2m" it is not. */
export function arePrices({ prefix, suffix, unit }: SlotValues): boolean {
  const written = [prefix, suffix, unit].map((text) => textOf(text).trim()).join('');
  return /^\p{Sc}$/u.test(written);
}

export function formatNumber(value: number, decimals: number, theme?: WithDigits): string {
  const size = Math.abs(value);
  const fixed = size.toFixed(theme?.arePrices && decimals === 1 ? 2 : decimals);
  const [whole = '', fraction] = fixed.split('.');
  const grouped = theme?.commas || size >= THOUSANDS_FROM ? whole.replace(/\B(?=(?:\d{3})+$)/g, ',') : whole;
  const text = `${value < 0 ? '-' : ''}${grouped}${fraction ? `.${fraction}` : ''}`;
  return theme ? toDigits(text, theme.digits) : text;
}

/**
 * Whether a number counts up when it comes: a share does, and so do thousands, whose commas tell that they are an amount.
 * Any other would read as another one on its way, as a price of 7 does at 3, or the year 2026 at 1480.
 */
export function countsUp(
  value: number,
  { prefix = '', suffix = '' }: { prefix?: string; suffix?: string },
): boolean {
  const whole = Math.abs(readAmount(`${prefix}${value}${suffix}`)?.value ?? value);
  const hasCommas = whole >= THOUSANDS_FROM || (whole >= 1000 && areAmounts({ prefix, suffix, value }));
  return suffix.trim() === '%' || hasCommas;
}

/** A number that counts up from 0 without moving what stands beside it. */
export class CountUp {
  readonly el: HTMLElement;
  readonly value: number;
  readonly decimals: number;
  readonly theme: WithDigits;
  readonly #isStill: boolean;

  constructor(el: HTMLElement, value: number, theme: WithDigits, { isStill = false } = {}) {
    this.el = el;
    this.value = value;
    this.decimals = decimalsOf(value);
    this.theme = theme;
    this.#isStill = isStill;
    el.classList.add('num-ltr');
    this.#write(value);
  }

  #write(shown: number): void {
    this.el.textContent = formatNumber(shown, this.decimals, this.theme);
  }

  /** Keeps the width of the final text. */
  lock(): void {
    setStyles(this.el, { display: 'inline-block', minWidth: '0' });
    // Fractions of a pixel count: a width that is cut would move the neighbours.
    this.el.style.minWidth = getComputedStyle(this.el).width;
  }

  at(t: number, start: number, duration = 0.8): void {
    const progress = this.#isStill ? 1 : easeOutCubic(progressAt(t, start, duration));
    const partly = this.value * progress;
    this.#write(progress >= 1 ? this.value : this.decimals === 0 ? Math.round(partly) : partly);
  }
}

/** Of the stage's width and height, at most. */
const WATERMARK_SHARE = 0.9;

function watermarkPlace(
  corner: SceneVariation['watermark'],
  W: number,
  H: number,
  w: number,
  h: number,
): [x: number, y: number] {
  switch (corner) {
    case 'tl':
      return [0, 0];
    case 'tr':
      return [W - w, 0];
    case 'bl':
      return [0, H - h];
    default:
      return [W - w, H - h];
  }
}

/** Texts stand over it, and must be read at a glance. */
const WATERMARK_OPACITY = 0.05;

/** A huge faint number. It stands whole on the stage: a part of it would read as another number. */
export function watermarkNumber(
  root: HTMLElement,
  text: string,
  W: number,
  H: number,
  fontSize: number,
  corner: SceneVariation['watermark'],
  seed: number,
): { at(t: number): void } {
  const el = makeEl('div', 'el wm num-ltr', root, text);
  setStyles(el, { left: 0, top: 0, fontSize });
  const share = Math.min(1, (WATERMARK_SHARE * W) / el.offsetWidth, (WATERMARK_SHARE * H) / el.offsetHeight);
  setStyles(el, { fontSize: fontSize * share });
  const sway = 0.04 * fontSize;
  const [left, top] = watermarkPlace(corner, W - 2 * sway, H, el.offsetWidth, el.offsetHeight);
  setStyles(el, { left: left + sway, top });
  const phase = (seed % 628) / 100;
  return {
    at(t) {
      const risen = easeOutCubic(progressAt(t, 0, 1.2));
      applyPose(el, {
        x: Math.sin(t / 7 + phase) * sway,
        y: (1 - risen) * fontSize * 0.12,
        o: WATERMARK_OPACITY * risen,
      });
    },
  };
}

/** Units that are words of a text from right to left, which the number stands before. */
export const isArabicUnit = (unit: string) => /^\p{Script=Arabic}/u.test(unit);

/** Units that are words stand apart from their number, as in "17 votes". Signs and short ones belong to it: "3%", "12kg". */
export const isWordUnit = (unit: string) => isArabicUnit(unit) || /^\p{L}{3}/u.test(unit);

/** "$K" stands around a number: "$12K". */
export function splitCurrency(unit: string): { pre: string; post: string } {
  return { pre: (unit.match(/\p{Sc}/gu) ?? []).join(''), post: unit.replace(/\p{Sc}/gu, '').trim() };
}

export function withCurrency(number: string, unit: string): string {
  const { pre, post } = splitCurrency(unit);
  if (!isArabicUnit(post)) return `${pre}${number}${isWordUnit(post) ? '\u202F' : ''}${post}`;
  // The number comes first for who reads from the right, wherever the text stands.
  return `\u2067\u2066${pre}${number}\u2069\u202F${post}\u2069`;
}

/** A round step that cuts a range into about so many parts. */
export function niceStep(range: number, ticks: number): number {
  const exact = range / Math.max(1, ticks);
  const power = 10 ** Math.floor(Math.log10(exact));
  const share = exact / power;
  return (share < 1.5 ? 1 : share < 3 ? 2 : share < 7 ? 5 : 10) * power;
}
