// The figures of the home page: the history, together with the totals of what has left it.
import { asNumber } from '../../../../shared/basics/records.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { localDayKey } from '../../../../shared/basics/time.ts';
import {
  countsTowardWpm,
  type DictationStats,
  type TranscriptEntry,
} from '../../../../shared/data/transcript.ts';
import { readData } from './data-file.ts';
import { retiredTotalsOf } from './data-form.ts';

function dayOf({ timestamp }: TranscriptEntry): string {
  return localDayKey(new Date(timestamp));
}

/** A streak is still alive on a day with no dictation yet. Steps by calendar days, which are not all 24 hours long. */
function streakOf(days: ReadonlySet<string>, now: Date): number {
  const day = new Date(now);
  if (!days.has(localDayKey(day))) day.setDate(day.getDate() - 1);
  let streak = 0;
  for (; days.has(localDayKey(day)); day.setDate(day.getDate() - 1)) streak++;
  return streak;
}

export function calculateStats(transcripts: readonly TranscriptEntry[], now = new Date()): DictationStats {
  const retired = retiredTotalsOf(readData().retired);
  const speeds = transcripts.filter(countsTowardWpm).map(({ wpm }) => wpm);
  const speedCount = speeds.length + retired.wpmCount;
  const today = localDayKey(now);
  return {
    totalWords: sum(transcripts.map(({ wordCount }) => asNumber(wordCount))) + retired.words,
    totalTranscripts: transcripts.length + retired.count,
    averageWpm: speedCount > 0 ? Math.round((sum(speeds) + retired.wpmSum) / speedCount) : 0,
    dayStreak: streakOf(new Set([...transcripts.map(dayOf), ...retired.days]), now),
    transcriptsToday: transcripts.filter((entry) => dayOf(entry) === today),
  };
}
