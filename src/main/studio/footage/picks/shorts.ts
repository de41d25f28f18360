// Which stretches of a recording make good shorts.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { numbersIn } from '../../video/facts/numbers.ts';
import { answerText, type FootageAskOptions } from '../describe/ask-footage.ts';
import type { FootageSegment } from '../words/align-words.ts';
import { judge, type Picks } from './judge.ts';

const MOST_SHORTS = 10;
/** How much longer than asked the model's pick may be. */
const GRACE_MS = 1500;
/** A shorter stretch holds no idea, but for shorts that are short anyway. */
const LEAST_MS = 12_000;

/** Segments are counted from 0. */
export interface ShortPick {
  from: number;
  to: number;
  title: string;
  why: string;
}

const isApart = (picks: readonly ShortPick[], { from, to }: Pick<ShortPick, 'from' | 'to'>) =>
  picks.every((pick) => to < pick.from || from > pick.to);

function spanMs(segments: readonly FootageSegment[], from: number, to: number): number {
  return (segments[to]?.end ?? 0) - (segments[from]?.start ?? 0);
}

function scoreOf(segments: readonly FootageSegment[], from: number, to: number): number {
  const texts = segments.slice(from, to + 1).map(({ text }) => text);
  const [opening = ''] = texts;
  const numbers = texts.flatMap(numbersIn).length;
  return (
    (numbersIn(opening).length > 0 ? 3 : 0) +
    (/[?؟]/.test(opening) ? 2 : 0) +
    0.5 * numbers +
    (/[.!?؟]$/.test((texts.at(-1) ?? '').trim()) ? 1 : 0)
  );
}

/** By the numbers and questions that are said. In order of time. */
function codeShorts(segments: readonly FootageSegment[], count: number, maxSeconds: number): ShortPick[] {
  const least = Math.min(LEAST_MS, maxSeconds * 500);
  const candidates = segments.flatMap(({ text }, from) => {
    let to = from;
    while (to + 1 < segments.length && spanMs(segments, from, to + 1) <= maxSeconds * 1000) to++;
    if (spanMs(segments, from, to) < least) return [];
    const pick: ShortPick = { from, to, title: text.trim().slice(0, 40), why: 'a complete idea' };
    return [{ pick, score: scoreOf(segments, from, to) }];
  });
  const accepted: ShortPick[] = [];
  for (const { pick } of candidates.toSorted((one, other) => other.score - one.score))
    if (accepted.length < count && isApart(accepted, pick)) accepted.push(pick);
  return accepted.sort((one, other) => one.from - other.from);
}

function modelShorts(
  answer: unknown,
  segments: readonly FootageSegment[],
  count: number,
  maxSeconds: number,
): ShortPick[] {
  const last = segments.length - 1;
  const accepted: ShortPick[] = [];
  for (const { from: first, to: final, title, why } of asList(answer).map(asRecord)) {
    const [wantedFrom, wantedTo] = [first, final].map((line) => Math.round(Number(line ?? NaN)) - 1);
    if (!Number.isFinite(wantedFrom) || !Number.isFinite(wantedTo)) continue;
    const from = clamp(wantedFrom ?? 0, 0, last);
    let to = clamp(wantedTo ?? 0, from, last);
    while (to > from && spanMs(segments, from, to) > maxSeconds * 1000 + GRACE_MS) to--;
    const pick = { from, to, title: answerText(title, 60), why: answerText(why, 120) };
    if (accepted.length < count && isApart(accepted, pick)) accepted.push(pick);
  }
  return accepted;
}

export async function pickShorts(
  segments: readonly FootageSegment[],
  wanted: number,
  maxSeconds: number,
  request: string,
  options: FootageAskOptions = {},
): Promise<Picks<ShortPick>> {
  if (segments.length === 0) return { picks: [], by: 'code' };
  const count = clamp(wanted, 1, MOST_SHORTS);
  const task = `shorts n=${count} max=${maxSeconds}`;
  const answer = await judge(task, segments, request, options);
  const picks = modelShorts(answer?.shorts, segments, count, maxSeconds);
  if (picks.length > 0) return { picks, by: 'model' };
  // Two shorts of one minute are half a minute long at the most.
  const share = spanMs(segments, 0, segments.length - 1) / count / 1000;
  return { picks: codeShorts(segments, count, Math.min(maxSeconds, share)), by: 'code' };
}
