// Turns a spoken deadline into a calendar day.
import { DAY_SHAPE, localDayKey, midnightAfter } from '../../../../shared/basics/time.ts';
import { daysFromNow, isOneDay, isWeekday } from '../../../../shared/times/grammar/calendar.ts';
import { month } from '../../../../shared/times/grammar/whole.ts';
import { shifted } from '../../../../shared/times/grammar/length.ts';
import {
  type FoundTime,
  type SaidTime,
  standsAlone,
  timesIn,
} from '../../../../shared/times/grammar/said-time.ts';
import { daysToCome } from '../../../../shared/times/spans.ts';
import { timeWords } from '../../../../shared/times/words/lexicon.ts';

const WEEK = 7;

function isDayKey(text: string): boolean {
  const [, month = 0, day = 0] = text.split('-').map(Number);
  return month >= 1 && month <= 12 && day >= 1 && day <= 31;
}

/** A month is no day, nor is what is counted in months or from something else, or what the moon decides. A week is: "next week" is in seven days. */
function dayOf({ day, length, part, offset }: SaidTime, reference: Date): Date | undefined {
  const today = midnightAfter(reference, 0);
  if (offset || length?.months) return undefined;
  if (length) return new Date(shifted(reference.getTime(), length));
  if (!day) return part?.today ? today : undefined;
  if (day.kind === 'period' && day.unit === 'week' && day.ahead)
    return midnightAfter(today, day.ahead * WEEK);
  if (!isOneDay(day) && !(day.kind === 'period' && day.unit === 'week')) return undefined;
  // "Friday", said on a Friday, is in a week.
  const earliest = midnightAfter(today, isWeekday(day) ? 1 : 0);
  for (const possible of daysToCome(day, today)) if (possible >= earliest) return possible;
  return undefined;
}

/** Whatever follows "Friday" and "tomorrow", they are days. "The second rehearsal" and «اليوم الوطني» are others than they seem. */
function isMeant(text: string, time: FoundTime): boolean {
  const { day } = time.said;
  return isWeekday(day) || (daysFromNow(day) ?? 0) > 0 || standsAlone(text, time);
}

/** "YYYY-MM-DD", counted from the local day of `reference`; null for a text that names no day. */
export function resolveDate(spoken: string, reference: Date): string | null {
  const text = spoken.trim();
  if (DAY_SHAPE.test(text)) return isDayKey(text) ? text : null;
  const day = timesIn(text)
    .filter((time) => isMeant(text, time))
    .map(({ said }) => dayOf(said, reference))
    .find((found) => found !== undefined);
  return day ? localDayKey(day) : null;
}

/** "14 March" is the same day for whoever reads it, and "tomorrow at 3" is not. */
export function namesDate(spoken: string): boolean {
  const words = timeWords(spoken);
  return (
    words.some((_, at) => month(words, at)) ||
    timesIn(spoken).some(({ said: { day } }) => day?.kind === 'part' && day.of.kind === 'part')
  );
}
