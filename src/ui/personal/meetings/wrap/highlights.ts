// Cuts a line of the transcript into plain and marked pieces.
import type { WrapHighlight } from '../../../../shared/meetings/wrap.ts';

export interface TextPiece {
  at: number;
  text: string;
  mark?: WrapHighlight;
}

/** Of marks that overlap, the one that begins first is shown. */
export function segmentHighlights(text: string, marks: readonly WrapHighlight[]): TextPiece[] {
  const pieces: TextPiece[] = [];
  let cursor = 0;
  const within = (at: number) => Math.min(Math.max(at, 0), text.length);
  const sorted = marks
    .map((mark) => ({ mark, from: within(mark.charStart), to: within(mark.charEnd) }))
    .filter(({ from, to }) => to > from)
    .toSorted((one, other) => one.from - other.from);
  for (const { mark, from, to } of sorted) {
    if (from < cursor) continue;
    if (from > cursor) pieces.push({ at: cursor, text: text.slice(cursor, from) });
    pieces.push({ at: from, text: text.slice(from, to), mark });
    cursor = to;
  }
  if (cursor < text.length) pieces.push({ at: cursor, text: text.slice(cursor) });
  return pieces;
}
