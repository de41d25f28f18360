// Divides a recording into chapters, at its longest pauses.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { FootageSegment } from '../words/align-words.ts';

const ONE_CHAPTER_MS = 90_000;
const USUAL_CHAPTER_MS = 70_000;
const MOST_CHAPTERS = 12;
/** Chapters do not begin closer to each other, or to either end. */
const APART_MS = 20_000;
/** A pause after a finished sentence counts for more. */
const SENTENCE_BONUS_MS = 400;
const LONGEST_TITLE = 48;

const SENTENCE_END = /[.!?؟…]["'”’»)\]]?$/;

export interface Chapter {
  startMs: number;
  endMs: number;
  title: string;
  /** The segment that it opens with. */
  seg: number;
}

function titleOf(text: string): string {
  const title = text.trim();
  return title.length > LONGEST_TITLE
    ? `${title.slice(0, LONGEST_TITLE - 1).replace(/\s+\S*$/, '')}…`
    : title;
}

/** The segments that open a chapter, but for the first. */
function openings(segments: readonly FootageSegment[], durationMs: number): number[] {
  const wanted =
    durationMs < ONE_CHAPTER_MS ? 1 : clamp(Math.round(durationMs / USUAL_CHAPTER_MS), 2, MOST_CHAPTERS);
  const gaps = segments.flatMap(({ start }, seg) => {
    const before = segments[seg - 1];
    if (!before) return [];
    const bonus = SENTENCE_END.test(before.text.trim()) ? SENTENCE_BONUS_MS : 0;
    return [{ seg, start, gap: start - before.end + bonus }];
  });
  const accepted: typeof gaps = [];
  for (const candidate of gaps.toSorted((one, other) => other.gap - one.gap)) {
    if (accepted.length >= wanted - 1) break;
    const taken = [0, durationMs, ...accepted.map(({ start }) => start)];
    if (taken.every((at) => Math.abs(candidate.start - at) >= APART_MS)) accepted.push(candidate);
  }
  return accepted.map(({ seg }) => seg).sort((one, other) => one - other);
}

export function chapters(segments: readonly FootageSegment[], durationMs: number): Chapter[] {
  if (segments.length === 0) return [];
  const opening = [0, ...openings(segments, durationMs)];
  const startOf = (seg: number | undefined) => (seg && segments[seg]?.start) ?? 0;
  return opening.map((seg, at) => ({
    startMs: startOf(seg),
    endMs: at + 1 < opening.length ? startOf(opening[at + 1]) : durationMs,
    title: titleOf(segments[seg]?.text ?? ''),
    seg,
  }));
}
