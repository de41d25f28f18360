// Makes short lines of any text, without cutting through a number.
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

/** Where a text is split, the best places first: between sentences, then within one. */
const JOINTS = [
  /(?<=[.!?؟])\s+/,
  /(?<=[;:—–])\s+|,\s+(?=(?:and|but|while|which|who|whereas|so)\b)/i,
  /(?<=[,،؛])\s+/,
];
const CUT_AWAY = /[,;:\-–—]*\s+/y;
/** No word that anybody reads, but code such as a picture within a text. Its beginning will do. */
const ENDLESS_WORD = new RegExp(`([!-~]{${FACT_TEXT_MAX}})[!-~]+`, 'g');

function splitBetweenWords(text: string): string[] {
  const line = text.replace(ENDLESS_WORD, '$1');
  const lines: string[] = [];
  for (let at = 0; at < line.length;) {
    const ahead = line.slice(at, at + 3 * FACT_TEXT_MAX);
    const first = cut(ahead) || ahead;
    lines.push(first);
    at += first.length;
    CUT_AWAY.lastIndex = at;
    if (CUT_AWAY.test(line)) at = CUT_AWAY.lastIndex;
  }
  return lines;
}

/** The whole text in lines that are each short enough for a fact. */
export function shortLines(text: unknown, [joint, ...others] = JOINTS): string[] {
  const line = clean(text);
  if (line.length <= FACT_TEXT_MAX) return line ? [line] : [];
  if (!joint) return splitBetweenWords(line);
  const joined: string[] = [];
  for (const piece of line.split(joint)) {
    const longer = `${joined.at(-1) ?? ''} ${piece}`.trim();
    if (joined.length > 0 && longer.length <= FACT_TEXT_MAX) joined.pop();
    joined.push(longer.length <= FACT_TEXT_MAX ? longer : piece);
  }
  return joined.flatMap((piece) => shortLines(piece, others));
}
