// What a number format says of the numbers that it shows, and how.
import { format as formatted } from 'numfmt';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { GENERAL, TEXT } from './cell-styles.ts';
import { isCurrency } from './currencies.ts';
import { exactnessOf, timeKindOf } from './dates.ts';

/** "share" is a part of a whole, and "unit" anything else with a sign beside its numbers that is no currency, such as "km". */
export type Measure = 'plain' | 'money' | 'unit' | 'share' | 'day' | 'clock' | 'length';

const LENGTH = '[h]:mm';
/** Where seconds count. */
const LENGTH_IN_SECONDS = '[h]:mm:ss';
export const DAY = 'm/d/yyyy';
export const CLOCK = 'h:mm';
export const DAY_AND_CLOCK = `${DAY} ${CLOCK}`;
export const CLOCK_WITH_SECONDS = 'h:mm:ss';
export const SHARE = '0%';
/** Of an amount whose currency nothing tells. */
export const MONEY = '#,##0.00';

const DIGITS = /#,##0(?:\.[0#]+)?|0(?:\.[0#]+)?/;

/** The format of a length of time that is made of times in these formats. */
export const lengthLike = (...formats: readonly string[]) =>
  formats.find((format) => exactnessOf(format)) ??
  (formats.some((format) => format.endsWith(':ss')) ? LENGTH_IN_SECONDS : LENGTH);

/** Whether "19:48" means minutes in a cell of this format. */
export const beginsWithMinutes = (format: string) =>
  measureOf(format) !== 'plain' && /^[^hdy]*m+\]?:s/i.test(format.replace(/"[^"]*"/g, ''));

export function measureOf(format: string): Measure {
  if (!format || format === GENERAL || format === TEXT) return 'plain';
  const time = timeKindOf(format);
  if (time === 'length') return 'length';
  if (time === 'date') return /[dy]/i.test(format.replace(/"[^"]*"|\[[^\]]*\]/g, '')) ? 'day' : 'clock';
  if (format.includes('%')) return 'share';
  if (/\p{Sc}|\[\$/u.test(format)) return 'money';
  const sign = format.includes('"') ? signIn(format) : '';
  return sign ? (isCurrency(sign, true) || isCurrency(sign, false) ? 'money' : 'unit') : 'plain';
}

/** "CHF" of '"CHF "#,##0.00'. */
export const signIn = (format: string) => /"\s*([^"]*?)\s*"/.exec(format)?.[1] ?? '';

/** "€" of "€ 1,200.50". */
export const signOf = (format: string) => format.replace(/[#,.0"\s]/g, '');

/** The format with so many decimals. */
export function withDecimals(format: string, decimals: number): string {
  const after = decimals > 0 ? `.${'0'.repeat(decimals)}` : '';
  const measure = measureOf(format);
  if (measure === 'share') return `0${after}%`;
  const digits = `#,##0${after}`;
  if (measure === 'money' || measure === 'unit') return format.replace(DIGITS, digits);
  return measure === 'plain' ? digits : format;
}

/** Noon on Wednesday, 30 December 2026. */
const LONG_DAY = 46_386.5;

export function shownAs(format: string, number: number): string {
  const isTime = ['day', 'clock', 'length'].includes(measureOf(format));
  return isTime && number < 0 ? '####' : formatted(format || GENERAL, number);
}

/** To tell how wide a column must be, also for the other days and times that it may get. */
export function widestAs(format: string, number: number): string {
  const isDay = ['day', 'clock'].includes(measureOf(format));
  return shownAs(format, isDay ? LONG_DAY : format ? number : roundTo(number, 6));
}
