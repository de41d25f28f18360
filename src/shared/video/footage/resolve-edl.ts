// Turns an edit of the user's footage into exact frames: what plays when, with its captions and graphics.
import { clamp } from '../../basics/numbers.ts';
import { asTrimmed } from '../../basics/records.ts';
import { collapseInLines, collapseSpaces, countMatches, upperFirst } from '../../text/strings.ts';
import type { SlotValues } from '../scenes/slots.ts';
import type { TemplateId } from '../scenes/templates.ts';
import {
  breakCaptionLines,
  captionUnitChars,
  type CaptionCue,
  isReworded,
  movedWords,
  SENTENCE_END,
  type TimedWord,
  withinTwoRows,
} from './caption-lines.ts';
import type { EDL, EdlRange, MutedStretch, PlayableEdl, TranscriptWord } from './edl.ts';
import { isHesitation } from './hesitations.ts';
import { cropAt, type CropStop, followFace, stopsWithin } from './follow-face.ts';
import { frameFit, playedPieces, type FrameFit } from './pieces.ts';

/** How long an added music credit is shown. */
const CREDIT_CARD_MS = 3000;
/** How long a closing card is shown: as long as it takes to read, and a number to note. */
const CLOSING_MS = { least: 3000, most: 8000, entrance: 1000, word: 350, digit: 330 };

/** Times that begin with "rec", and those of captions and overlays, are in the output. */
export interface EdlSegment extends FrameFit {
  /** Where the crop begins as the segment goes on. Absent where it stands still, at the place of `crop`. */
  follow?: CropStop[];
  sourceId: string;
  inMs: number;
  /** Where its last frame ends. */
  outMs: number;
  /** Where it was asked to end, up to half a frame away. */
  cutMs: number;
  startFrame: number;
  frames: number;
  recStartMs: number;
  recEndMs: number;
}

interface CaptionWord extends TimedWord {
  /** The source and the word: "v1:12". */
  key: string;
}

export interface ResolvedOverlay {
  id: string;
  t: TemplateId;
  slots: SlotValues;
  variant?: string;
  mode: 'overlay' | 'card';
  startFrame: number;
  frames: number;
  startMs: number;
  endMs: number;
}

export interface ResolvedEdl {
  fps: number;
  width: number;
  height: number;
  segments: EdlSegment[];
  /** With a closing card that follows the footage. */
  totalFrames: number;
  durationMs: number;
  captions: CaptionCue<CaptionWord>[];
  overlays: ResolvedOverlay[];
}

export type TranscriptWords = Readonly<Record<string, readonly TranscriptWord[]>>;

/** What is shown of a piece. A piece with a crop of its own stands still. */
function placePiece(
  edl: PlayableEdl,
  { sourceId, inMs, outMs, crop }: EdlRange,
): Partial<EdlSegment> & FrameFit {
  const [first] = edl.sources;
  const source = edl.sources.find(({ id }) => id === sourceId) ?? { width: 0, height: 0 };
  const fit = frameFit(source, edl.output, edl.reframe, crop);
  const { mode, path = [] } = edl.reframe;
  const isCropped = fit.crop.w < 1 || fit.crop.h < 1;
  if (crop || mode === 'fit' || !isCropped || sourceId !== first?.id || path.length === 0) return fit;
  const follow = stopsWithin(followFace(path, fit.crop), inMs, outMs);
  return { ...fit, crop: cropAt(fit.crop, follow, (inMs + outMs) / 2), follow };
}

function segmentsOf(edl: PlayableEdl, frameMs: number): EdlSegment[] {
  const segments: EdlSegment[] = [];
  let startFrame = 0;
  for (const piece of playedPieces(edl)) {
    const { sourceId, inMs, outMs } = piece;
    const frames = Math.round((outMs - inMs) / frameMs);
    if (frames < 1 || !edl.sources.some(({ id }) => id === sourceId)) continue;
    segments.push({
      sourceId,
      inMs,
      outMs: inMs + frames * frameMs,
      cutMs: outMs,
      startFrame,
      frames,
      recStartMs: startFrame * frameMs,
      recEndMs: (startFrame + frames) * frameMs,
      ...placePiece(edl, piece),
    });
    startFrame += frames;
  }
  return segments;
}

/** A word belongs to the piece that its middle is in. */
interface PlacedWord extends TranscriptWord {
  middle: number;
  /** An "um", which is no word. */
  isHeardOnly: boolean;
}

const COMMA = /[,،]$/;

/** By source, and in time order: a long recording has too many words to read them all for each of its pieces. */
function placeWords(
  words: TranscriptWords,
  muted: readonly MutedStretch[] = [],
): ReadonlyMap<string, readonly PlacedWord[]> {
  return new Map(
    Object.entries(words).map(([sourceId, own]) => {
      const silent = muted.filter((stretch) => stretch.sourceId === sourceId);
      const isHeardOnly = own.map(({ w }, at) => isHesitation(w, own[at - 1]?.w, own[at + 1]?.w));
      // The commas around an "um" go with it: "and, um, then".
      const isBetweenCommas = (at: number) => isHeardOnly[at] === true && COMMA.test(own[at]?.w ?? '');
      const placed = own.map((word, at) => ({
        ...word,
        w: isBetweenCommas(at + 1) ? word.w.replace(COMMA, '') : word.w,
        middle: (word.s + word.e) / 2,
        isHeardOnly: isHeardOnly[at] === true,
      }));
      const heard = placed.filter(
        ({ middle }) => !silent.some(({ startMs, endMs }) => startMs <= middle && middle < endMs),
      );
      return [sourceId, heard.sort((one, other) => one.middle - other.middle)];
    }),
  );
}

function firstFrom(words: readonly PlacedWord[], ms: number): number {
  let low = 0;
  let high = words.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((words[middle]?.middle ?? Infinity) < ms) low = middle + 1;
    else high = middle;
  }
  return low;
}

function spokenIn(
  { sourceId, inMs, outMs, recStartMs }: EdlSegment,
  words: ReadonlyMap<string, readonly PlacedWord[]>,
): CaptionWord[] {
  const own = words.get(sourceId) ?? [];
  return own.slice(firstFrom(own, inMs), firstFrom(own, outMs)).flatMap(({ i, w, s, e, isHeardOnly }) => {
    const text = isHeardOnly ? '' : collapseSpaces(w);
    if (text === '') return [];
    return [
      {
        key: `${sourceId}:${i}`,
        text,
        s: recStartMs + Math.max(0, s - inMs),
        e: recStartMs + Math.min(outMs, e) - inMs,
      },
    ];
  });
}

/** Where what a sentence began with is not shown, such as an "Um," or a part that was cut, the next word begins it. */
function beginSentences(spoken: readonly CaptionWord[], words: TranscriptWords): CaptionWord[] {
  const shown = new Set(spoken.map(({ key }) => key));
  return spoken.map((word, at) => {
    const before = spoken[at - 1];
    if (before && !SENTENCE_END.test(before.text)) return word;
    const [sourceId = '', index] = word.key.split(':');
    const skipped = words[sourceId]?.[Number(index) - 1];
    const isBeginning = skipped && !shown.has(`${sourceId}:${skipped.i}`);
    return isBeginning ? { ...word, text: upperFirst(word.text) } : word;
  });
}

/**
 * A line keeps its place and its time, whatever is written in it, unless words were moved to the line before: that one
 * then lasts until they are said. A line without any text is not shown.
 */
function withEdits(
  lines: readonly CaptionCue<CaptionWord>[],
  edits: PlayableEdl['captions']['edits'] = {},
  unitChars: number,
): CaptionCue<CaptionWord>[] {
  const written = lines.map((line) => {
    if (!line.words.some(({ key }) => Object.hasOwn(edits, key))) return line;
    const words = line.words
      .map((word) => ({ ...word, text: edits[word.key] ?? word.text }))
      .filter(({ text }) => text.trim() !== '');
    const text = collapseInLines(words.map((word) => word.text).join(' '));
    return { ...line, words, text, ...(isReworded(line.text, text) && { isReworded: true }) };
  });
  for (const [at, line] of written.entries()) {
    const [said, next] = [lines[at + 1], written[at + 1]];
    if (line === lines[at] || !said || !next || next === said) continue;
    const moved = movedWords(line.text, said.text, next.text);
    if (moved > 0) line.endMs = next.startMs = said.words[moved]?.s ?? said.endMs;
  }
  return written.flatMap((line, at) => {
    if (line === lines[at]) return [line];
    return line.text === '' ? [] : withinTwoRows(line, unitChars);
  });
}

/** Where a moment of a source is in the output. `snap` moves one that was cut to the next piece of its source. */
export function sourceToRecord(
  segments: readonly EdlSegment[],
  sourceId: string,
  sourceMs: number,
  snap = false,
): number | undefined {
  const own = segments.filter((segment) => segment.sourceId === sourceId);
  const playing = own.find(({ inMs, outMs }) => inMs <= sourceMs && sourceMs < outMs);
  if (playing) return playing.recStartMs + (sourceMs - playing.inMs);
  const later = own.filter(({ inMs }) => snap && inMs >= sourceMs);
  return later.toSorted((first, second) => first.inMs - second.inMs)[0]?.recStartMs;
}

/** Where the output plays the music, in milliseconds: from beginning to end, unless that is under parts of the recording. */
export function musicSpans(
  { sources: [first], audio: { music } }: Pick<EDL, 'sources' | 'audio'>,
  { segments, durationMs }: Pick<ResolvedEdl, 'segments' | 'durationMs'>,
): { startMs: number; endMs: number }[] {
  const recordAt = (ms: number) => sourceToRecord(segments, first?.id ?? '', ms, true) ?? durationMs;
  const parts = music?.parts?.map(({ fromMs, toMs }) => ({
    startMs: recordAt(fromMs),
    endMs: recordAt(toMs),
  }));
  return (parts ?? [{ startMs: 0, endMs: durationMs }]).filter(({ startMs, endMs }) => startMs < endMs);
}

/** What plays in a frame of the output. */
export function recordFrameToSource(
  segments: readonly EdlSegment[],
  frame: number,
  fps: number,
): { segment: EdlSegment; sourceMs: number } | undefined {
  let low = 0;
  let high = segments.length - 1;
  while (low <= high) {
    const middle = (low + high) >> 1;
    const segment = segments[middle];
    if (!segment) return undefined;
    if (frame < segment.startFrame) high = middle - 1;
    else if (frame >= segment.startFrame + segment.frames) low = middle + 1;
    else return { segment, sourceMs: segment.inMs + ((frame - segment.startFrame) * 1000) / fps };
  }
  return undefined;
}

function overlaysOf(
  edl: PlayableEdl,
  segments: readonly EdlSegment[],
  totalFrames: number,
  frameMs: number,
): ResolvedOverlay[] {
  const frameAt = (sourceId: string, ms: number) => {
    const recordMs = sourceToRecord(segments, sourceId, ms, true);
    return recordMs === undefined ? totalFrames : Math.round(recordMs / frameMs);
  };
  return edl.overlays.flatMap((overlay) => {
    const { id, t, slots, variant, mode = 'overlay', sourceId, atMs, durMs, untilMs } = overlay;
    const startFrame = frameAt(sourceId, atMs);
    if (startFrame >= totalFrames) return [];
    const stay = untilMs === undefined ? 0 : frameAt(sourceId, untilMs) - startFrame;
    const frames = Math.max(
      1,
      Math.min(totalFrames - startFrame, Math.max(stay, Math.round(durMs / frameMs))),
    );
    const times = { startMs: startFrame * frameMs, endMs: (startFrame + frames) * frameMs };
    return [{ id, t, slots, ...(variant && { variant }), mode, startFrame, frames, ...times }];
  });
}

/** Titles that come so close are shown together. */
const TOGETHER_MS = 300;
/** As long as a word of a list is shown, also where the next is said sooner. */
const LEAST_TITLE_MS = 1000;

/** A title goes when the next one comes, unless it was given an end that is much later. */
function withTitlesInTurn(
  overlays: ResolvedOverlay[],
  staying: ReadonlySet<string>,
  totalFrames: number,
  frameMs: number,
): ResolvedOverlay[] {
  const [together, least] = [TOGETHER_MS / frameMs, Math.round(LEAST_TITLE_MS / frameMs)];
  const titles = overlays.filter(({ t }) => t === 'title_overlay');
  const starts = new Map<string, number>();
  let [said, shown] = [-Infinity, -Infinity];
  for (const { id, startFrame } of titles.toSorted((one, other) => one.startFrame - other.startFrame)) {
    if (!staying.has(id) && startFrame - said > together) shown = Math.max(startFrame, shown + least);
    if (!staying.has(id)) said = startFrame;
    starts.set(id, staying.has(id) ? startFrame : Math.min(shown, totalFrames - 1));
  }
  return overlays.map((title) => {
    const startFrame = starts.get(title.id);
    if (startFrame === undefined) return title;
    const end = Math.min(totalFrames, startFrame + title.frames);
    const next = Math.min(end, ...[...starts.values()].filter((start) => start > startFrame));
    const endFrame = staying.has(title.id) && end - next > least ? end : next;
    const times = { startMs: startFrame * frameMs, endMs: endFrame * frameMs };
    return { ...title, startFrame, frames: endFrame - startFrame, ...times };
  });
}

/**
 * A name can wait for a number or a title that is shown in its place; these belong to what is said. One of `staying`
 * neither waits nor is waited for.
 */
function withNamesApart(
  overlays: ResolvedOverlay[],
  staying: ReadonlySet<string>,
  totalFrames: number,
  frameMs: number,
): ResolvedOverlay[] {
  return overlays.map((name) => {
    if (name.t !== 'lower_third' || staying.has(name.id)) return name;
    let startFrame = name.startFrame;
    for (const other of overlays.toSorted((one, two) => one.startFrame - two.startFrame)) {
      const end = other.startFrame + other.frames;
      const isInPlace = ['stat_callout', 'title_overlay'].includes(other.t) && !staying.has(other.id);
      if (isInPlace && startFrame < end && other.startFrame < startFrame + name.frames) startFrame = end;
    }
    if (startFrame === name.startFrame || startFrame + name.frames > totalFrames) return name;
    const times = { startMs: startFrame * frameMs, endMs: (startFrame + name.frames) * frameMs };
    return { ...name, startFrame, ...times };
  });
}

/** A name that was shown for less would not be read. */
const LEAST_NAME_MS = 1500;

/** A name goes when the next one comes, unless it was given an end of its own. */
function withNamesInTurn(
  overlays: ResolvedOverlay[],
  staying: ReadonlySet<string>,
  frameMs: number,
): ResolvedOverlay[] {
  const names = overlays.filter(({ t }) => t === 'lower_third');
  return overlays.map((name) => {
    if (!names.includes(name) || staying.has(name.id)) return name;
    const least = name.startFrame + Math.round(LEAST_NAME_MS / frameMs);
    const nexts = names.filter(({ startFrame }) => startFrame >= least);
    const endFrame = Math.min(name.startFrame + name.frames, ...nexts.map(({ startFrame }) => startFrame));
    return { ...name, frames: endFrame - name.startFrame, endMs: endFrame * frameMs };
  });
}

export function closingMs({ line, button, handle }: SlotValues): number {
  return notingMs([line, button, handle].map(asTrimmed).join(' '));
}

export function notingMs(text: string): number {
  const words = countMatches(text, /(?:\p{L}|\p{M})+/gu);
  const reading = words * CLOSING_MS.word + countMatches(text, /\p{N}/gu) * CLOSING_MS.digit;
  return clamp(CLOSING_MS.entrance + reading, CLOSING_MS.least, CLOSING_MS.most);
}

/** The closing card is a page of its own after the footage, unless it was placed over the picture. */
function closeAfterFootage(card: ResolvedOverlay, footageFrames: number, frameMs: number): ResolvedOverlay {
  const frames = Math.round(closingMs(card.slots) / frameMs);
  return {
    ...card,
    mode: 'card',
    slots: { ...card.slots, pos: 'center' },
    startFrame: footageFrames,
    frames,
    startMs: footageFrames * frameMs,
    endMs: (footageFrames + frames) * frameMs,
  };
}

export function resolveEdl(edl: PlayableEdl, words: TranscriptWords = {}): ResolvedEdl {
  const { output, captions, audio } = edl;
  const unitChars = captionUnitChars(output.width, output.height, captions.lang, captions.scale || 1);
  const frameMs = 1000 / output.fps;
  const segments = segmentsOf(edl, frameMs);
  const footageFrames = segments.reduce((total, { frames }) => total + frames, 0);
  const footageMs = footageFrames * frameMs;
  const placed = placeWords(words, audio.muted);
  const spoken = captions.enabled ? segments.flatMap((segment) => spokenIn(segment, placed)) : [];
  const staying = new Set(edl.overlays.flatMap(({ id, untilMs }) => (untilMs === undefined ? [] : id)));
  const placedInTime = overlaysOf(edl, segments, footageFrames, frameMs);
  const inTurn = withTitlesInTurn(placedInTime, staying, footageFrames, frameMs);
  const apart = withNamesApart(inTurn, staying, footageFrames, frameMs);
  const placedOver = new Set(edl.overlays.flatMap(({ id, mode }) => (mode ? [id] : [])));
  const overlays = withNamesInTurn(apart, staying, frameMs).map((overlay) =>
    overlay.t === 'end_card' && !placedOver.has(overlay.id)
      ? closeAfterFootage(overlay, footageFrames, frameMs)
      : overlay,
  );
  const totalFrames = Math.max(
    footageFrames,
    ...overlays.map(({ startFrame, frames }) => startFrame + frames),
  );
  const resolved: ResolvedEdl = {
    fps: output.fps,
    width: output.width,
    height: output.height,
    segments,
    totalFrames,
    durationMs: totalFrames * frameMs,
    captions: withEdits(
      breakCaptionLines(beginSentences(spoken, words), unitChars),
      captions.edits,
      unitChars,
    )
      .filter(({ startMs }) => startMs < footageMs)
      .map((cue) => ({ ...cue, endMs: Math.min(cue.endMs, footageMs) })),
    overlays,
  };
  const captionsBelow = captions.enabled && (captions.position ?? 'bottom') === 'bottom';
  const credit = asTrimmed(audio.music?.credit);
  return creditOnEndCard(resolved, credit, captions.lang, captionsBelow ? 'center' : 'bottom');
}

/** Names the music on the closing card, or on a card of its own over the last seconds. */
export function creditOnEndCard(
  resolved: ResolvedEdl,
  credit: string,
  lang = 'en',
  pos: 'bottom' | 'center' = 'bottom',
): ResolvedEdl {
  const { overlays, totalFrames, fps } = resolved;
  if (!credit || totalFrames === 0) return resolved;
  const card = overlays.find(({ t }) => t === 'end_card');
  if (card) {
    const handle = asTrimmed(card.slots.handle);
    const named = handle.includes(credit) ? handle : [handle, credit].filter(Boolean).join(' · ');
    const credited = { ...card, slots: { ...card.slots, handle: named } };
    return { ...resolved, overlays: overlays.map((overlay) => (overlay === card ? credited : overlay)) };
  }
  const frameMs = 1000 / fps;
  const frames = Math.max(1, Math.min(totalFrames, Math.round(CREDIT_CARD_MS / frameMs)));
  const startFrame = totalFrames - frames;
  const line = /^ar/i.test(lang) ? 'الموسيقى' : 'Music';
  const added: ResolvedOverlay = {
    id: 'music-credit',
    t: 'end_card',
    slots: { line, handle: credit, pos },
    variant: 'stacked',
    mode: 'overlay',
    startFrame,
    frames,
    startMs: startFrame * frameMs,
    endMs: totalFrames * frameMs,
  };
  return { ...resolved, overlays: [...overlays, added] };
}
