// How an outside assistant's search reads its arguments, finds words in a text, and cuts what it gives.
import { asNumber, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { cutText, pieceAround } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const SNIPPET_CHARS = 240;
const MAX_TEXT = 60_000;
const MAX_WORDS = 12;
const MAX_ARGUMENT = 200;
const BETWEEN_WORDS = /[\s,.;:!?"'()]+/;

export function wholeNumber(
  args: UnknownRecord,
  name: string,
  { usual, least, most }: { usual: number; least: number; most: number },
): number {
  return clamp(Math.floor(asNumber(args[name], usual)), least, most);
}

export function textArgument(args: UnknownRecord, name: string, length = MAX_ARGUMENT): string {
  return cutText(asTrimmed(args[name]), length);
}

export function queryWords(text: string): string[] {
  return text.toLowerCase().split(BETWEEN_WORDS).filter(Boolean).slice(0, MAX_WORDS);
}

/** Without any words, everything matches. */
export function matchesAll(text: string, words: readonly string[]): boolean {
  const searched = text.toLowerCase();
  return words.every((word) => searched.includes(word));
}

export function oneLine(text: string, length: number): string {
  const line = collapseSpaces(text);
  return line.length > length ? `${cutText(line, length - 1)}…` : line;
}

export function cap(text: string): string {
  return text.length > MAX_TEXT ? `${cutText(text, MAX_TEXT)}\n… (cut)` : text;
}

export function wholeText(text: string): string {
  return cutText(text, MAX_TEXT);
}

/** The piece around the first word that occurs. */
export function snippetAround(text: string, words: readonly string[]): string {
  const line = collapseSpaces(text);
  const searched = line.toLowerCase();
  const places = words.map((word) => searched.indexOf(word)).filter((at) => at >= 0);
  return pieceAround(line, places.length > 0 ? Math.min(...places) : 0, SNIPPET_CHARS);
}
