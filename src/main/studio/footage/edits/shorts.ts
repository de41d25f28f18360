// Shorts and parts: new edits that play some stretches of another.
import type { EDL, EdlRange } from '../../../../shared/video/footage/edl.ts';
import { resolveFormat } from '../../../../shared/video/formats.ts';
import type { Chapter } from '../describe/chapters.ts';
import { FIRST_SOURCE } from '../store/new-edl.ts';
import type { FootageWord } from '../words/align-words.ts';

/** What is left before the first word and after the last one. */
const [BEFORE_MS, AFTER_MS] = [200, 350];
const LEAST_MOMENT_MS = 1000;

export interface ShortOptions {
  id: string;
  name: string;
  note?: string;
  format?: string;
}

/** Cuts, captions, framing, sound and look are those of the edit. */
export function makeShort(
  edl: EDL,
  ranges: readonly EdlRange[],
  { id, name, note, format }: ShortOptions,
): EDL {
  const { exports: _ofTheWhole, note: _noteOfTheWhole, ...whole } = edl;
  const now = Date.now();
  const { fps } = edl.output;
  const output = format ? resolveFormat(format, fps) : undefined;
  return {
    ...whole,
    id,
    name,
    createdAt: now,
    updatedAt: now,
    parent: edl.id,
    ...(note && { note }),
    ranges: ranges.map((range) => ({ ...range })),
    overlays: edl.overlays.filter(({ sourceId, atMs }) =>
      ranges.some((range) => range.sourceId === sourceId && atMs >= range.inMs && atMs < range.outMs),
    ),
    ...(output && { output: { format: output.id, width: output.width, height: output.height, fps } }),
  };
}

export function chapterRanges(chapters: readonly Chapter[], sourceId = FIRST_SOURCE): EdlRange[] {
  return chapters.map(({ startMs, endMs }) => ({ sourceId, inMs: startMs, outMs: endMs }));
}

/** From the first word of a segment to the last word of another, without fillers at either end. Null when that is next to nothing. */
export function momentRange(
  words: readonly FootageWord[],
  firstSeg: number,
  lastSeg: number,
  durationMs: number,
  sourceId = FIRST_SOURCE,
): EdlRange | null {
  const isSaid = ({ seg, filler }: FootageWord) => seg >= firstSeg && seg <= lastSeg && !filler;
  const [from, to] = [words.findIndex(isSaid), words.findLastIndex(isSaid)];
  const [first, last] = [words[from], words[to]];
  if (!first || !last) return null;
  // Nothing is heard of the words before and after it.
  const inMs = Math.round(Math.max(words[from - 1]?.e ?? 0, first.s - BEFORE_MS));
  const outMs = Math.round(Math.min(words[to + 1]?.s ?? durationMs, last.e + AFTER_MS));
  return outMs - inMs < LEAST_MOMENT_MS ? null : { sourceId, inMs, outMs };
}
