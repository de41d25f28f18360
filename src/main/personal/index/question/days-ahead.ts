// The days that a question about plans speaks of, such as "on Friday" in "what's on my calendar on Friday?".
import { midnightAfter } from '../../../../shared/basics/time.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { Day } from '../../../../shared/times/grammar/day.ts';
import { type FoundTime, standsAlone, timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { weekendDays } from '../../../../shared/times/home.ts';
import { momentOf } from '../../../../shared/times/moment.ts';
import { arabicWords, padded } from './arabic-phrases.ts';

const TELLS_OF_THE_PAST = wholeWords(
  'did|was|were|had|said|told|agreed|decided|discussed|mentioned|promised|happened|went|wrote|noted|dictated|last',
  String.raw`from (?:\w+ )?\w+day(?:'?s)?`,
);
const TELLS_OF_PLANS = wholeWords(
  "calendar|agenda|appointments?|reminders?|schedule|deadlines?|due|free|busy|available|upcoming|coming up|what'?s on|when is|when'?s",
  "do (?:i|we) (?:have|need)|have (?:i|we) got|(?:am i|are we|is there|are there|i'm|we're|will|should|going to)",
);
const UNTIL_A_DAY = wholeWords(String.raw`(?:by|for|until|till|before) (?:next |this )?\w+day`);
const PLANS_AR = arabicWords(
  ...splitWords(`عندي عندنا لدي لدينا ورايا ميعاد مواعيد مواعيدي موعد موعدي معادي فاضي مشغول التقويم الكالندر
    الجاي الجايه القادم القادمه المقبل`),
);

export function asksOfPlans(question: string): boolean {
  return (
    (TELLS_OF_PLANS.test(question) && !TELLS_OF_THE_PAST.test(question)) ||
    UNTIL_A_DAY.test(question) ||
    PLANS_AR.test(padded(question))
  );
}

/** The first day after the period: "next week" is all seven days. */
function firstAfter(day: Day | undefined, first: Date): Date {
  const [year, month] = [first.getFullYear(), first.getMonth()];
  const tomorrow = midnightAfter(first, 1);
  if (day?.kind === 'weekend')
    return weekendDays().includes(tomorrow.getDay()) ? midnightAfter(first, 2) : tomorrow;
  if (day?.kind === 'date' && day.isVague) return new Date(year, month + 1, 1);
  if (day?.kind !== 'edge' || day.edge === 'end') return tomorrow;
  if (day.period === 'week') return midnightAfter(first, 7);
  return day.period === 'month' ? new Date(year, month + 1, 1) : new Date(year + 1, 0, 1);
}

const namesDay = ({ said: { day, length }, doubt }: FoundTime) =>
  day ? day.kind !== 'gone' : doubt === 'none' && (length?.days ?? 0) + (length?.months ?? 0) > 0;

/**
 * The first day, and the first after the period. Null when the words name no day to come. With `isSure`, words that may
 * mean something else, as "the third" does, name none.
 */
export function daysAhead(question: string, now: Date, isSure: boolean): { first: Date; next: Date } | null {
  const text = question.replace(/['’]s\b/g, '');
  const isMeant = (time: FoundTime) => time.doubt === 'none' || (!isSure && standsAlone(text, time));
  const found = timesIn(text).find((time) => namesDay(time) && isMeant(time));
  const at =
    found && momentOf({ day: found.said.day, length: found.said.length }, { now: now.getTime() })?.at;
  if (!found || at === undefined) return null;
  const first = midnightAfter(new Date(at), 0);
  return { first, next: firstAfter(found.said.day, first) };
}
