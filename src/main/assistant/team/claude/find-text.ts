// How an outside assistant's search reads its arguments, finds words in a text, and cuts what it gives.
import { asNumber, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { type Search, searchFor } from '../../../../shared/language/search.ts';
import { cutText, pieceAround } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const SNIPPET_CHARS = 240;
const MAX_TEXT = 60_000;
const MAX_WORDS = 12;
const MAX_ARGUMENT = 200;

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

export function queryOf(args: UnknownRecord): Search {
  return searchFor(textArgument(args, 'query'), MAX_WORDS);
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
export function snippetAround(text: string, wanted: Search): string {
  const line = collapseSpaces(text);
  return pieceAround(line, wanted.placeIn(line), SNIPPET_CHARS);
}
