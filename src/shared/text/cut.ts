// Taking the beginning of a text.
import { collapseSpaces } from './strings.ts';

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
