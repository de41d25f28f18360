// How a spreadsheet shows a number, and so how much room it takes.
import { format as formatted } from 'numfmt';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { GENERAL } from './cell-styles.ts';
import { measureOf } from './number-formats.ts';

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
