// Taking the beginning of a text.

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
