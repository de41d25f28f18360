// Makes one short line of any text, without cutting through a number.
import { toText } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { findNumbers } from './numbers.ts';

export const FACT_TEXT_MAX = 90;

const NUMBER_CHARACTER = /[\d\u0660-\u0669\u06F0-\u06F9.,\u066B\u066C]/;
const DIGIT = /[\d\u0660-\u0669\u06F0-\u06F9]/;
const DANGLING_MARK = /[,;:\-–—]/;
/** A last word that begins before this share of the limit is cut through instead of left out. */
const LEAST_SHARE = 0.6;
const LEAD_IN = 20;

/** "|" separates the fields of a fact line, so no text may hold one. */
export function clean(value: unknown): string {
  return toText(value)
    .replace(/[\r\n\t]+/g, ' ')
    .replaceAll('|', '/')
    .replace(/\s{2,}/g, ' ')
    .trim();
}

export function cut(text: unknown, max = FACT_TEXT_MAX): string {
  const line = clean(text);
  if (line.length <= max) return line;
  const space = line.lastIndexOf(' ', max);
  const end = space >= LEAST_SHARE * max ? space : max;
  // "5 million" must not become "5".
  const through = findNumbers(line).find((number) => number.at < end && number.end > end);
  const kept = cutText(line, through?.at ?? end);
  const whole = DIGIT.test(line.charAt(end)) ? trimEndOf(kept, NUMBER_CHARACTER) : kept;
  return trimEndOf(whole.trim(), DANGLING_MARK).trim();
}

/** As `cut`, but a text whose only number lies beyond the limit is cut at its beginning instead. */
export function cutKeepingNumbers(text: unknown, max = FACT_TEXT_MAX): string {
  const line = clean(text);
  const short = cut(line, max);
  const number = findNumbers(line)[0];
  if (!number || findNumbers(short).length > 0) return short;

  const before = line.slice(0, number.at);
  const clause = Math.max(...[', ', '; ', ': '].map((joint) => before.lastIndexOf(joint)));
  const isNear = clause >= 0 && number.at - clause <= max / 2;
  const start = isNear ? clause + 1 : before.lastIndexOf(' ', number.at - LEAD_IN);
  return cut(line.slice(Math.max(0, start)), max);
}
