// What Home works out from its lists, and how it writes times.
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { savedSince, startOfWeek, type SavedEntry } from '../../../shared/agent/time-saved/saved.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { localDayKey } from '../../../shared/basics/time.ts';
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import { isDictation, savedMsAtRate } from '../../../shared/grow/counts.ts';
import { phrase } from '../../kit/language/phrase.ts';

const MAX_DAY_ENTRIES = 40;

export type DayEntry = { at: number } & (
  | { kind: 'typed'; entry: TranscriptEntry }
  | { kind: 'done'; run: RunRow }
);
export type BadgeKind = 'done' | 'mixed' | 'typed';

export function timeOfDayWord(now: number): string {
  const hour = new Date(now).getHours();
  return hour < 12 ? phrase('Morning') : hour < 18 ? phrase('Afternoon') : phrase('Evening');
}

/** `goesOn` says that the program still works on what the run has begun, such as a video that is being saved. */
export function runBadge(
  { ok, outcome = ok ? 'done' : 'unfinished', outcomeLabel }: RunRow,
  goesOn: boolean,
): { kind: BadgeKind; label: string } {
  if (goesOn) return { kind: 'typed', label: phrase('Under way') };
  const isMixed = outcome === 'partly' || outcome === 'asked';
  return {
    kind: outcome === 'done' ? 'done' : isMixed ? 'mixed' : 'typed',
    label: outcomeLabel ?? (ok ? phrase('Done') : phrase('Stopped')),
  };
}

/** Newest first. */
export function entriesOfDay(
  day: string,
  history: readonly TranscriptEntry[],
  runs: readonly RunRow[],
): DayEntry[] {
  const entries = [
    ...history.map((entry): DayEntry => ({ kind: 'typed', at: Date.parse(entry.timestamp), entry })),
    ...runs.map((run): DayEntry => ({ kind: 'done', at: Date.parse(run.startedAt), run })),
  ];
  return entries
    .filter(({ at }) => localDayKey(new Date(at)) === day)
    .sort((first, second) => second.at - first.at)
    .slice(0, MAX_DAY_ENTRIES);
}

export function weeklySavings(
  history: readonly TranscriptEntry[],
  ledger: readonly SavedEntry[],
  typingWpm: number,
  now: number,
) {
  const weekStartMs = startOfWeek(now);
  // Those that count on the Progress page.
  const dictations = history.filter(
    (entry) => isDictation(entry) && Date.parse(entry.timestamp) >= weekStartMs,
  );
  const ms = sum(dictations.map(({ wordCount, wpm }) => savedMsAtRate(wordCount, wpm, typingWpm)));
  return {
    ms,
    dictations: dictations.length,
    allTyped: !dictations.some(({ untyped }) => untyped),
    agentMs: savedSince(ledger, weekStartMs, now),
  };
}
