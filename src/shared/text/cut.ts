// Taking the beginning of a text.
import { collapseSpaces } from './strings.ts';

/** Characters of which the other half was cut off. */
const CUT_PAIRS = /^[\uDC00-\uDFFF]|[\uD800-\uDBFF]$/g;

export function firstLine(text: string): string {
  return text.split(/\r?\n/, 1)[0] ?? '';
}

/** At most `limit` UTF-16 units. Half a surrogate pair is not valid text, and model providers refuse it. */
export function cutText(text: string, limit: number): string {
  return text.length > limit ? text.slice(0, limit).replace(/[\uD800-\uDBFF]$/, '') : text;
}

/** The first `limit` characters, followed by an ellipsis when there were more. */
export function cutWithEllipsis(text: string, limit: number): string {
  return text.length > limit ? `${cutText(text, limit)}…` : text;
}

/** At most `limit` characters, the last of which is an ellipsis when there were more. */
export function shortenText(text: string, limit: number): string {
  return text.length > limit ? `${cutText(text, limit - 1).trimEnd()}…` : text;
}

/** The same on one line. */
export function shortenLine(text: string, limit: number): string {
  return shortenText(collapseSpaces(text), limit);
}

/** A longer text ends at the last blank within the limit, unless that lies at `earliest` or before. */
export function cutAtBlank(text: string, limit: number, earliest: number): string {
  if (text.length <= limit) return text;
  const start = cutText(text, limit);
  const blank = start.lastIndexOf(' ');
  return blank > earliest ? start.slice(0, blank) : start;
}

/** About `length` characters of one line around the place `at`, beginning and ending at a blank. */
export function pieceAround(line: string, at: number, length: number): string {
  if (line.length <= length) return line;
  let end = Math.min(line.length, Math.max(0, at - Math.floor(length / 3)) + length);
  let start = Math.max(0, end - length);
  const firstBlank = start > 0 ? line.indexOf(' ', start) : -1;
  if (firstBlank >= 0 && firstBlank < at) start = firstBlank + 1;
  const lastBlank = end < line.length ? line.lastIndexOf(' ', end) : -1;
  if (lastBlank - start > length / 2) end = lastBlank;
  const piece = line.slice(start, end).replace(CUT_PAIRS, '').trim();
  return `${start > 0 ? '…' : ''}${piece}${end < line.length ? '…' : ''}`;
}
