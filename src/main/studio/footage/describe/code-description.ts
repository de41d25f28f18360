// Describes a recording by rule: its language, its pace, its chapters, and where a number is said or a question asked.
import { sum } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { detectLang } from '../../video/facts/language.ts';
import { isRtlLang } from '../../../../shared/language/direction.ts';
import { numbersIn } from '../../video/facts/numbers.ts';
import type { FootageSegment, FootageWord } from '../words/align-words.ts';
import { eachRun, type Envelope, voicedMask } from '../words/envelope.ts';
import { type Chapter, chapters } from './chapters.ts';

const LONGEST_MOMENT = 120;

const PERCENT = /%|٪|percent/i;

interface Moment {
  ms: number;
  endMs: number;
  kind: 'number' | 'question';
  text: string;
  /** The number that is said. */
  value?: number;
  seg: number;
}

export interface CodeDescription {
  lang: string;
  dir: 'ltr' | 'rtl';
  durationMs: number;
  wordCount: number;
  /** Words in a minute of speech. */
  wpm: number;
  speechMs: number;
  silenceMs: number;
  fillers: number;
  chapters: Chapter[];
  moments: Moment[];
}

/** The first number that is worth showing: no year, and nothing as small as "one idea". */
export function notableNumber(text: string, mayBeSmall = false): number | undefined {
  const isYear = (value: number) => Number.isInteger(value) && value >= 1900 && value <= 2100;
  return numbersIn(text).find((value) => !isYear(value) && (mayBeSmall || Math.abs(value) >= 2));
}

function moments(segments: readonly FootageSegment[]): Moment[] {
  return segments.flatMap(({ start, end, text: said }, seg) => {
    const text = said.trim();
    const moment = { ms: start, endMs: end, text: text.slice(0, LONGEST_MOMENT), seg };
    const value = notableNumber(text, PERCENT.test(text));
    const found: Moment[] = value === undefined ? [] : [{ ...moment, kind: 'number', value }];
    return /[?؟]$/.test(text) ? [...found, { ...moment, kind: 'question' }] : found;
  });
}

function spokenMs(segments: readonly FootageSegment[], envelope: Envelope | null): number {
  if (!envelope) return sum(segments.map(({ start, end }) => Math.max(0, end - start)));
  // By runs, as an hour has hundreds of thousands of hops.
  let hops = 0;
  eachRun(voicedMask(envelope), (isVoiced, from, end) => {
    if (isVoiced) hops += end - from;
  });
  return hops * envelope.hopMs;
}

export function codeDescription(
  segments: readonly FootageSegment[],
  words: readonly FootageWord[],
  envelope: Envelope | null,
  durationMs: number,
): CodeDescription {
  const speechMs = Math.min(durationMs, spokenMs(segments, envelope));
  const lang = detectLang(segments.map(({ text }) => text).join(' '));
  return {
    lang,
    dir: isRtlLang(lang) ? 'rtl' : 'ltr',
    durationMs,
    wordCount: words.length,
    wpm: Math.round(words.length / Math.max(1e-6, speechMs / MINUTE_MS)),
    speechMs: Math.round(speechMs),
    silenceMs: Math.round(Math.max(0, durationMs - speechMs)),
    fillers: words.filter(({ filler }) => filler).length,
    chapters: chapters(segments, durationMs),
    moments: moments(segments),
  };
}
