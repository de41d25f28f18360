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

/** From the first word of a segment to the last word of another. Null when that is next to nothing. */
export function momentRange(
  words: readonly FootageWord[],
  firstSeg: number,
  lastSeg: number,
  durationMs: number,
  sourceId = FIRST_SOURCE,
): EdlRange | null {
  const spoken = words.filter(({ seg }) => seg >= firstSeg && seg <= lastSeg);
  const [first, last] = [spoken[0], spoken.at(-1)];
  if (!first || !last) return null;
  const inMs = Math.round(Math.max(0, first.s - BEFORE_MS));
  const outMs = Math.round(Math.min(durationMs, last.e + AFTER_MS));
  return outMs - inMs < LEAST_MOMENT_MS ? null : { sourceId, inMs, outMs };
}
