// Reading the fields of a record that may lack any of them.
import { asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';

const MAX_TEXT = 20_000;

/** A text that must not stand in an id: the index stores only a keyed hash of it. */
export function blindRef(prefix: string, text: string): string {
  return `@${prefix}:${text}`;
}

/** In ms, from ms or an ISO 8601 text. */
export function parseTime(value: unknown): number {
  if (isFiniteNumber(value)) return value;
  const ms = Date.parse(asString(value));
  return Number.isNaN(ms) ? 0 : ms;
}

/** Midnight of a day written as "YYYY-MM-DD"; one that the month lacks runs over into the next. */
export function localDate(value: unknown): number | null {
  const [match, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(asString(value).trim()) ?? [];
  return match ? new Date(Number(year), Number(month) - 1, Number(day)).getTime() : null;
}

/** The beginning of a text; the empty text for anything else. */
export function text(value: unknown, max = MAX_TEXT): string {
  return cutText(asString(value), max);
}

/** The texts of a list, cut, without the empty ones. */
export function texts(values: readonly unknown[] = [], max = MAX_TEXT): string[] {
  return values.map((value) => text(value, max)).filter(Boolean);
}
