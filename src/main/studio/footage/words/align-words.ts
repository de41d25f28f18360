// Times every word of a transcript. Speech-to-text only times whole segments, so the words are spread over the voice
// that is heard there, and the gaps between them are put into its pauses.
import { setImmediate } from 'node:timers/promises';
import { sum } from '../../../../shared/basics/numbers.ts';
import { countMatches, splitWords } from '../../../../shared/text/strings.ts';
import { SENTENCE_END } from '../../../../shared/video/footage/caption-lines.ts';
import type { TranscriptWord } from '../../../../shared/video/footage/edl.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { ENVELOPE_HOP_MS, type Envelope, eachRun, voicedMask } from './envelope.ts';
import { isFiller } from './fillers.ts';
import { type Phrase, settlePhrases } from './settle-phrases.ts';

/** Goes up with every change to how words are timed, so that recordings that were heard before gain by it. */
export const WORD_TIMING = 6;

/** A shorter pause does not part two words. */
const GAP_MS = 120;
const LEAST_SEGMENT_MS = 100;
const LEAST_SPAN_MS = 60;
const LEAST_WORD_MS = 40;
const LEAST_VOICED_HOPS = 3;

/** Milliseconds from the start of the recording. */
export interface FootageSegment {
  start: number;
  end: number;
  text: string;
}

export interface FootageWord extends TranscriptWord {
  /** The segment that it was heard in. */
  seg: number;
  filler?: true;
  /** A filler that no pause parts from the words beside it. */
  joined?: true;
  /** Timed by its own sound. */
  exact?: true;
}

interface Span {
  start: number;
  end: number;
}

/** A mark that stands alone belongs to the word before it. */
function tokenize(text: string): string[] {
  const words: string[] = [];
  for (const piece of splitWords(text)) {
    if (words.length > 0 && !/[\p{L}\p{N}]/u.test(piece)) words.push(`${words.pop() ?? ''}${piece}`);
    else words.push(piece);
  }
  return words;
}

/** "Um" is drawn out, however short it is written. "Okay," fills too, and is as short as any word. */
const DRAWN_OUT_WEIGHT = 8;
const isDrawnOut = (word: string) => isFiller(word.replace(/\P{L}/gu, ''));

/** About how long a word takes to say. A digit is said as a word of its own. */
function weightOf(word: string): number {
  if (isDrawnOut(word)) return DRAWN_OUT_WEIGHT;
  const letters = countMatches(word, /[\p{L}\p{N}]/gu);
  const digits = countMatches(word, /\p{N}/gu);
  return Math.max(1.2, letters + 1.5 * digits) + 1.5;
}

/** Where a segment may lie, after the words before it and ahead of the segment that follows. */
function segmentSpan(segment: FootageSegment, nextStart: number | undefined, lastEnd: number): Span {
  let start = Math.max(0, segment.start);
  let end = Math.max(start + LEAST_SEGMENT_MS, segment.end);
  if (nextStart !== undefined && end > nextStart) end = Math.max(start + LEAST_SEGMENT_MS, nextStart);
  if (start < lastEnd) {
    start = lastEnd;
    end = Math.max(end, start + LEAST_SEGMENT_MS);
  }
  return { start, end };
}

/** The flags of a span's hops. All count as voiced where too few are. */
function flagsOf(mask: Uint8Array | null, from: number, end: number, words: number) {
  const flags = new Uint8Array(end - from);
  if (mask) flags.set(mask.subarray(from, Math.min(end, mask.length)));
  const isTrusted = mask !== null && sum(flags) >= Math.max(LEAST_VOICED_HOPS, words);
  return { flags: isTrusted ? flags : flags.fill(1), isTrusted };
}

/** When each word begins, and when the last one ends, if they are spread over the voice by their weight. */
function spreadWords(words: readonly string[], flags: Uint8Array, from: number, hopMs: number, span: Span) {
  const voiced: number[] = [];
  for (let hop = 0; hop < flags.length; hop++) if (flags[hop]) voiced.push(from + hop);
  const timeAt = (position: number) => {
    const hop = voiced[Math.floor(position)];
    return hop === undefined
      ? (from + flags.length) * hopMs
      : (hop + position - Math.floor(position)) * hopMs;
  };
  const weights = words.map(weightOf);
  const whole = sum(weights);
  let before = 0;
  const bounds = [0, ...weights.map((weight) => (before += weight))].map((weight, at) =>
    timeAt(at === words.length ? voiced.length : (weight / whole) * voiced.length),
  );
  const first = Math.max(span.start, bounds[0] ?? 0);
  const last = Math.min(span.end, Math.max(bounds.at(-1) ?? 0, first + LEAST_SPAN_MS));
  return [first, ...bounds.slice(1, -1), last];
}

/** Moves the word boundary that is nearest to a pause into it. */
function openPauses(
  spans: Span[],
  bounds: readonly number[],
  flags: Uint8Array,
  from: number,
  hopMs: number,
): void {
  const free = new Set(bounds.keys().filter((at) => at > 0 && at < bounds.length - 1));
  eachRun(flags, (isVoiced, first, after) => {
    const pause = { start: (from + first) * hopMs, end: (from + after) * hopMs };
    const isInside = pause.start > (bounds[0] ?? 0) && pause.end < (bounds.at(-1) ?? 0);
    if (isVoiced || pause.end - pause.start < GAP_MS || !isInside) return;
    const middle = (pause.start + pause.end) / 2;
    const distance = (at: number) => Math.abs((bounds[at] ?? 0) - middle);
    const [nearest = 0] = [...free].sort((one, other) => distance(one) - distance(other));
    const [before, next] = [spans[nearest - 1], spans[nearest]];
    if (!before || !next || pause.start <= before.start || pause.end >= next.end) return;
    before.end = pause.start;
    next.start = pause.end;
    free.delete(nearest);
  });
}

function spansOf(words: readonly string[], mask: Uint8Array | null, hopMs: number, place: Span): Span[] {
  const from = Math.floor(place.start / hopMs);
  const end = Math.max(from + 1, Math.ceil(place.end / hopMs));
  const { flags, isTrusted } = flagsOf(mask, from, end, words.length);
  const bounds = spreadWords(words, flags, from, hopMs, place);
  const spans = words.map((_, at) => ({ start: bounds[at] ?? 0, end: bounds[at + 1] ?? 0 }));
  if (isTrusted) openPauses(spans, bounds, flags, from, hopMs);
  return spans;
}

interface SpokenPhrase extends Phrase {
  isFiller: boolean;
  seg: number;
  words: Pick<FootageWord, 'w' | 'filler'>[];
}

/** A recogniser's times begin before the voice, and end after it. */
function voiceIn({ start, end }: Span, mask: Uint8Array | null, hopMs: number): Span {
  const [from, to] = [Math.floor(start / hopMs), Math.ceil(end / hopMs)];
  const first = mask?.subarray(from, to).indexOf(1) ?? -1;
  const last = mask?.subarray(from, to).lastIndexOf(1) ?? -1;
  return first === -1 ? { start, end } : { start: (from + first) * hopMs, end: (from + last + 1) * hopMs };
}

/**
 * Cut where people pause: beside fillers, and between sentences. `voice` is where somebody speaks in `told`, the
 * segment's rough times. All words in it are taken to be said equally fast.
 */
function phrasesOf({ text }: FootageSegment, seg: number, told: Span, voice: Span): SpokenPhrase[] {
  const words = tokenize(text).map((w, at, all) => ({
    w,
    ...(isFiller(w, all, at) && { filler: true as const }),
  }));
  const weights = words.map(({ w }) => weightOf(w));
  const firsts = [...words.keys()].filter((at) => {
    const before = words[at - 1];
    return !before || before.filler || words[at]?.filler || SENTENCE_END.test(before.w);
  });
  const timeAt = (word: number) =>
    voice.start + ((voice.end - voice.start) * sum(weights.slice(0, word))) / sum(weights);
  return firsts.map((first, index) => {
    const next = firsts[index + 1] ?? words.length;
    return {
      seg,
      words: words.slice(first, next),
      weight: sum(weights.slice(first, next)),
      isFiller: words[first]?.filler ?? false,
      isDrawnOut: isDrawnOut(words[first]?.w ?? ''),
      start: first === 0 ? { ms: told.start, isTold: true } : { ms: timeAt(first), isTold: false },
      end: next === words.length ? { ms: told.end, isTold: true } : { ms: timeAt(next), isTold: false },
    };
  });
}

/** Without an envelope the words are spread over their whole segments. */
export async function alignWords(
  segments: readonly FootageSegment[],
  envelope: Envelope | null,
): Promise<FootageWord[]> {
  const pace = pacer(setImmediate);
  const hopMs = envelope?.hopMs ?? ENVELOPE_HOP_MS;
  const mask = envelope && voicedMask(envelope);
  let lastEnd = -Infinity;
  const phrases: SpokenPhrase[] = [];
  for (const [seg, segment] of segments.entries()) {
    const span = segmentSpan(segment, segments[seg + 1]?.start, lastEnd);
    const own = phrasesOf(segment, seg, span, voiceIn(span, mask, hopMs));
    if (own.length > 0) lastEnd = span.end;
    phrases.push(...own);
    await pace();
  }
  const settled = envelope && (await settlePhrases(phrases, envelope, pace));
  const aligned: FootageWord[] = [];
  for (const [index, { words, seg, start, end, isFiller: isAlone }] of phrases.entries()) {
    const place = settled?.[index] ?? { start: start.ms, end: end.ms, isApart: true };
    const spans = spansOf(
      words.map(({ w }) => w),
      mask,
      hopMs,
      place,
    );
    const isJoined = isAlone && !place.isApart;
    for (const [at, word] of words.entries()) {
      const s = Math.round(spans[at]?.start ?? 0);
      const e = Math.round(Math.max(s + LEAST_WORD_MS, spans[at]?.end ?? 0));
      aligned.push({ i: aligned.length, ...word, s, e, seg, ...(isJoined && { joined: true }) });
    }
    await pace();
  }
  return aligned;
}
