// Times every word of a transcript. Speech-to-text only times whole segments, so the words are spread over the voice
// that is heard there, and the gaps between them are put into its pauses.
import { sum } from '../../../../shared/basics/numbers.ts';
import { countMatches, splitWords } from '../../../../shared/text/strings.ts';
import type { TranscriptWord } from '../../../../shared/video/footage/edl.ts';
import { ENVELOPE_HOP_MS, type Envelope, eachRun, voicedMask } from './envelope.ts';
import { isFiller } from './fillers.ts';
import { partFillers } from './part-fillers.ts';

/** Goes up with every change to how words are timed, so that recordings that were heard before gain by it. */
export const WORD_TIMING = 2;

/** A shorter pause or piece of voice does not count. */
const GAP_MS = 120;
/** How far outside its segment a voice is looked for. */
const MARGIN_MS = 150;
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

/** "Um" is drawn out, however short it is written. */
const FILLER_WEIGHT = 8;

/** About how long a word takes to say. A digit is said as a word of its own. */
function weightOf(word: string): number {
  if (isFiller(word.replace(/\P{L}/gu, ''))) return FILLER_WEIGHT;
  const letters = countMatches(word, /[\p{L}\p{N}]/gu);
  const digits = countMatches(word, /\p{N}/gu);
  return Math.max(1.2, letters + 1.5 * digits) + 1.5;
}

/** By how much a recogniser tells the end of a sentence too late. */
const LATE_MS = 400;
/** A pause between sentences. */
const REST_MS = 300;

/** Where the voice began that is heard at a moment, if that was a little before, after a rest. */
function beginOfVoice(mask: Uint8Array, hopMs: number, ms: number): number {
  const at = Math.floor(ms / hopMs);
  const goesOn = mask.subarray(at, at + MARGIN_MS / hopMs).every((flag) => flag === 1);
  const begin = mask.lastIndexOf(0, at) + 1;
  const rest = mask.subarray(Math.max(0, begin - REST_MS / hopMs), begin);
  const isLate = at < mask.length && goesOn && (at - begin) * hopMs <= LATE_MS;
  return isLate && rest.length > 0 && !rest.includes(1) ? begin * hopMs : ms;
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

/** The first and last voiced hop of a segment, without what was said of its neighbours. */
function voicedEnds(mask: Uint8Array, hopMs: number, { start, end }: Span, lastEnd: number) {
  const from = Math.max(
    Math.floor(Math.max(0, start - MARGIN_MS) / hopMs),
    lastEnd > -Infinity ? Math.floor(lastEnd / hopMs) + 1 : 0,
  );
  const until = Math.min(mask.length, Math.ceil((end + MARGIN_MS) / hopMs));
  const gap = Math.ceil(GAP_MS / hopMs);
  const runs: [from: number, end: number][] = [];
  if (from < until)
    eachRun(mask.subarray(from, until), (isVoiced, first, after) => {
      if (isVoiced) runs.push([from + first, from + after]);
    });
  const isApart = (one: [number, number], next: [number, number] | undefined) =>
    next !== undefined && next[0] - one[1] >= gap;
  // Segments are timed generously, so a voice that only reaches into their margin is their neighbour's.
  while (runs[0] && runs[0][1] * hopMs <= start + MARGIN_MS && isApart(runs[0], runs[1])) runs.shift();
  for (let last = runs.at(-1); last && last[0] * hopMs >= end - MARGIN_MS; last = runs.at(-1)) {
    const before = runs.at(-2);
    if (!before || !isApart(before, last)) break;
    runs.pop();
  }
  const [first, last] = [runs[0], runs.at(-1)];
  return first && last ? { first: first[0], after: last[1] } : undefined;
}

function fitToVoice(
  mask: Uint8Array,
  hopMs: number,
  span: Span,
  nextStart: number | undefined,
  lastEnd: number,
): Span {
  const voice = voicedEnds(mask, hopMs, span, lastEnd);
  if (!voice || (voice.after - voice.first) * hopMs < GAP_MS) return span;
  const start = Math.max(span.start - MARGIN_MS, voice.first * hopMs);
  const end = Math.min(span.end + MARGIN_MS, voice.after * hopMs);
  if (nextStart === undefined) return { start, end };
  return { start, end: Math.min(end, Math.max(start + LEAST_SEGMENT_MS, nextStart)) };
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
  for (const [hop, flag] of flags.entries()) if (flag) voiced.push(from + hop);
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

/** Without an envelope the words are spread over their whole segments. */
export function alignWords(given: readonly FootageSegment[], envelope: Envelope | null): FootageWord[] {
  const hopMs = envelope?.hopMs ?? ENVELOPE_HOP_MS;
  const mask = envelope && voicedMask(envelope);
  const settled = (ms: number) => (mask ? beginOfVoice(mask, hopMs, ms) : ms);
  const segments = given.map(({ start, end, text }) => ({ start: settled(start), end: settled(end), text }));
  const aligned: FootageWord[] = [];
  let lastEnd = -Infinity;
  for (const [seg, segment] of segments.entries()) {
    const words = tokenize(segment.text);
    if (words.length === 0) continue;
    const nextStart = segments[seg + 1]?.start;
    const heard = segmentSpan(segment, nextStart, lastEnd);
    const span = mask ? fitToVoice(mask, hopMs, heard, nextStart, lastEnd) : heard;
    const from = Math.floor(span.start / hopMs);
    const end = Math.max(from + 1, Math.ceil(span.end / hopMs));
    const { flags, isTrusted } = flagsOf(mask, from, end, words.length);
    const bounds = spreadWords(words, flags, from, hopMs, span);
    const spans = words.map((_, at) => ({ start: bounds[at] ?? 0, end: bounds[at + 1] ?? 0 }));
    if (isTrusted) openPauses(spans, bounds, flags, from, hopMs);
    for (const [at, w] of words.entries()) {
      const s = Math.round(spans[at]?.start ?? 0);
      const e = Math.round(Math.max(s + LEAST_WORD_MS, spans[at]?.end ?? 0));
      const filler = isFiller(w, words, at);
      aligned.push({ i: aligned.length, w, s, e, seg, ...(filler && { filler }) });
      lastEnd = Math.max(lastEnd, e);
    }
  }
  return envelope ? partFillers(aligned, envelope) : aligned;
}
