// Timed words, from captions or from speech-to-text, and the lines that they are joined into.
import { asTrimmed, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { clock } from './clock.ts';

/** In milliseconds from the start of the video. */
export interface TranscriptSegment {
  start: number;
  dur: number;
  text: string;
}
/** One segment, or several that follow one another. */
export type TranscriptLine = TranscriptSegment;

export interface TranscriptPart {
  /** Counted from 1. */
  index: number;
  startMs: number;
  endMs: number;
  lines: TranscriptLine[];
}

const MAX_SPAN_MS = 12_000;
const MAX_LINE_CHARS = 200;
/** From here on, a sentence that has ended closes its line. */
const SENTENCE_SPAN_MS = 4000;
const SENTENCE_END = /[.!?؟…]["')\]]?$/;
/** What a line's time takes up in the count of a part. */
const TIME_CHARS = 10;

/** From anybody: the browser helper's answers hold whatever a page says. */
export function cleanSegments(
  items: readonly { start?: unknown; dur?: unknown; text?: unknown }[],
): TranscriptSegment[] {
  const kept: TranscriptSegment[] = [];
  const seen = new Set<string>();
  let start = 0;
  for (const item of items) {
    const text = collapseSpaces(asTrimmed(item.text));
    if (!text) continue;
    if (isFiniteNumber(item.start)) start = item.start;
    const key = `${start} ${text}`;
    if (seen.has(key)) continue;
    seen.add(key);
    kept.push({ start, dur: isFiniteNumber(item.dur) ? Math.max(0, item.dur) : 0, text });
  }
  return kept.toSorted((one, other) => one.start - other.start);
}

/** `rate` is how fast the sound was played while it was recorded, and `startMs` where in the video it began. */
export function fromSpeech(segments: readonly MeetSegment[], startMs = 0, rate = 1): TranscriptSegment[] {
  return segments.map(({ start, end, text }) => ({
    start: Math.round(startMs + start * rate),
    dur: Math.round(Math.max(0, end - start) * rate),
    text,
  }));
}

export function joinLines(segments: readonly TranscriptSegment[]): TranscriptLine[] {
  const lines: TranscriptLine[] = [];
  for (const { start, dur, text } of segments) {
    const line = lines.at(-1);
    const span = line ? start - line.start : 0;
    const mustClose =
      !line ||
      span >= MAX_SPAN_MS ||
      line.text.length + 1 + text.length > MAX_LINE_CHARS ||
      (SENTENCE_END.test(line.text) && span >= SENTENCE_SPAN_MS);
    if (mustClose) {
      lines.push({ start, dur, text });
      continue;
    }
    line.text += ` ${text}`;
    line.dur = Math.max(line.dur, start + dur - line.start);
  }
  return lines;
}

/** A row for each line; without time stamps, a paragraph for each minute. */
export function formatLines(lines: readonly TranscriptLine[], timestamps = true): string {
  if (timestamps) return lines.map(({ start, text }) => `[${clock(start)}] ${text}`).join('\n');
  const paragraphs: { start: number; texts: string[] }[] = [];
  for (const { start, text } of lines) {
    const last = paragraphs.at(-1);
    if (last && start - last.start < MINUTE_MS) last.texts.push(text);
    else paragraphs.push({ start, texts: [text] });
  }
  return paragraphs.map(({ texts }) => texts.join(' ')).join('\n\n');
}

/** A line that is too long by itself makes a part of its own. */
export function splitParts(lines: readonly TranscriptLine[], maxChars: number): TranscriptPart[] {
  const groups: TranscriptLine[][] = [];
  let chars = Infinity;
  for (const line of lines) {
    const length = line.text.length + TIME_CHARS;
    if (chars + length > maxChars) {
      groups.push([]);
      chars = 0;
    }
    groups.at(-1)?.push(line);
    chars += length;
  }
  return groups.map((group, at) => {
    const last = group.at(-1);
    return {
      index: at + 1,
      startMs: group[0]?.start ?? 0,
      endMs: last ? last.start + last.dur : 0,
      lines: group,
    };
  });
}

/** Every line that reaches into the range. */
export function linesBetween(lines: readonly TranscriptLine[], from = 0, to = Infinity): TranscriptLine[] {
  return lines.filter(({ start, dur }) => start < to && start + Math.max(1, dur) > from);
}
