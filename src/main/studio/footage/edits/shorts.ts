// Shorts and parts: new edits that play some stretches of another.
import { SENTENCE_END } from '../../../../shared/video/footage/caption-lines.ts';
import type { EDL, EdlOverlay, EdlRange } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { resolveFormat } from '../../../../shared/video/formats.ts';
import type { Chapter } from '../describe/chapters.ts';
import { FIRST_SOURCE } from '../store/new-edl.ts';
import type { FootageWord } from '../words/align-words.ts';
import { lastStretch, playedMs } from './operation.ts';
import { isFitted } from './picture.ts';

/** What is left before the first word and after the last one. */
const [BEFORE_MS, AFTER_MS] = [200, 350];
const LEAST_MOMENT_MS = 1000;
const PAUSE_MS = 300;
/** How long a short plays before it names its speaker. */
const BEFORE_NAME_MS = 600;

export interface ShortOptions {
  id: string;
  name: string;
  note?: string;
  format?: string;
}

/** Who speaks here: the last name that was shown by then, or else the first. */
function speakerIn({ overlays }: EDL, fromMs: number): EdlOverlay | undefined {
  const names = overlays.filter(({ t }) => t === 'lower_third');
  return names.findLast(({ atMs }) => atMs <= fromMs) ?? names[0];
}

/** Names the speaker, shows the progress and closes as the edit does. For when all is cut and captioned. */
export function withOwnGraphics(short: EDL, edl: EDL): EDL {
  const [first] = playedPieces(short);
  if (!first) return short;
  const own: EdlOverlay[] = [...short.overlays];
  const speaker = own.some(({ t }) => t === 'lower_third') ? undefined : speakerIn(edl, first.inMs);
  if (speaker) {
    const { untilMs, ...name } = speaker;
    const durMs = Math.max(name.durMs, (untilMs ?? 0) - name.atMs);
    own.push({ ...name, atMs: first.inMs + BEFORE_NAME_MS, durMs });
  }
  const progress = edl.overlays.find(({ t }) => t === 'progress_bar');
  // Its chapters are those of the whole recording.
  if (progress) own.push({ ...progress, slots: { pos: 'top' }, atMs: first.inMs, durMs: playedMs(short) });
  const card = edl.overlays.find(({ t }) => t === 'end_card');
  if (card) own.push({ ...card, ...lastStretch(short, card.durMs) });
  return { ...short, overlays: own.sort((one, other) => one.atMs - other.atMs) };
}

function isShownIn({ sourceId, atMs, untilMs }: EdlOverlay, range: EdlRange): boolean {
  const isOver = untilMs === undefined ? atMs < range.inMs : untilMs <= range.inMs;
  return sourceId === range.sourceId && atMs < range.outMs && !isOver;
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
    overlays: edl.overlays.filter(
      (overlay) => !isFitted(overlay) && ranges.some((range) => isShownIn(overlay, range)),
    ),
    ...(output && { output: { format: output.id, width: output.width, height: output.height, fps } }),
  };
}

export function chapterRanges(chapters: readonly Chapter[], sourceId = FIRST_SOURCE): EdlRange[] {
  return chapters.map(({ startMs, endMs }) => ({ sourceId, inMs: startMs, outMs: endMs }));
}

/**
 * The recogniser ends its segments anywhere. Gives the word with which a sentence begins that is nearest to where a
 * segment begins, in this one or the one before. A segment that follows a pause, or no sentence, keeps its first word.
 */
function sentenceNear(words: readonly FootageWord[], seg: number): number {
  const startOf = (segment: number) => {
    const index = words.findIndex((word) => word.seg >= segment);
    return index < 0 ? words.length : index;
  };
  const first = startOf(seg);
  const [before, word] = [words[first - 1], words[first]];
  if (!before || !word || word.s - before.e >= PAUSE_MS) return first;
  const distance = (index: number) => Math.abs((words[index]?.s ?? 0) - word.s);
  let nearest: number | undefined;
  for (let index = startOf(seg - 1) + 1; index < startOf(seg + 1); index++) {
    const isBeginning = SENTENCE_END.test(words[index - 1]?.w ?? '');
    if (isBeginning && (nearest === undefined || distance(index) < distance(nearest))) nearest = index;
  }
  return nearest ?? first;
}

/** The sentences of some segments, without fillers at either end. Null when that is next to nothing. */
export function momentRange(
  words: readonly FootageWord[],
  firstSeg: number,
  lastSeg: number,
  durationMs: number,
  sourceId = FIRST_SOURCE,
): EdlRange | null {
  const [begin, end] = [sentenceNear(words, firstSeg), sentenceNear(words, lastSeg + 1)];
  const isSaid = ({ seg, filler }: FootageWord, index: number) =>
    !filler && (begin < end ? index >= begin && index < end : seg >= firstSeg && seg <= lastSeg);
  const [from, to] = [words.findIndex(isSaid), words.findLastIndex(isSaid)];
  const [first, last] = [words[from], words[to]];
  if (!first || !last) return null;
  // Nothing is heard of the words before and after it.
  const inMs = Math.round(Math.max(words[from - 1]?.e ?? 0, first.s - BEFORE_MS));
  const outMs = Math.round(Math.min(words[to + 1]?.s ?? durationMs, last.e + AFTER_MS));
  return outMs - inMs < LEAST_MOMENT_MS ? null : { sourceId, inMs, outMs };
}
