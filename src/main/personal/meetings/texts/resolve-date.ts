// Turns a spoken deadline into a calendar day.
import { hasArabic, normalizeArabic } from '../../../../shared/language/arabic.ts';
import { arabicTime } from '../../../../shared/notes/spoken/arabic-time.ts';
import { calendarDate, momentOn } from '../../../../shared/notes/spoken/calendar-date.ts';
import { DAY_NAMES, DAY_SHAPE, localDayKey, midnightAfter } from '../../../../shared/basics/time.ts';

const FRIDAY = 5;
const WEEK = 7;

function isDayKey(text: string): boolean {
  const [, month = 0, day = 0] = text.split('-').map(Number);
  return month >= 1 && month <= 12 && day >= 1 && day <= 31;
}

/** The days until the next such weekday; a whole week when it is that day. */
function daysUntil(weekday: number, today: number): number {
  return (weekday - today + WEEK) % WEEK || WEEK;
}

function daysAhead(text: string, today: number): number | null {
  if (/\btoday\b/.test(text)) return 0;
  if (/\bday after tomorrow\b/.test(text)) return 2;
  if (/\btomorrow\b/.test(text)) return 1;
  const inDays = /\bin (\d{1,4}) days?\b/.exec(text)?.[1];
  if (inDays) return Number(inDays);
  if (/\bend of (?:the )?week\b/.test(text)) return daysUntil(FRIDAY, today);
  if (/\bend of next week\b/.test(text)) return FRIDAY - today + WEEK;
  const weekday = DAY_NAMES.findIndex((name) => text.includes(name.toLowerCase()));
  if (weekday >= 0) {
    const days = daysUntil(weekday, today);
    const isLater = /\bweek from\b/.test(text) || (/\bnext\b/.test(text) && days < WEEK);
    return isLater ? days + WEEK : days;
  }
  return /\bnext week\b/.test(text) ? WEEK : null;
}

const NEXT_WEEK = /الاسبوع (?:القادم|المقبل|الجاي)/;

function inEnglish(spoken: string): string {
  const text = spoken.trim().toLowerCase();
  if (!hasArabic(text)) return text;
  const folded = normalizeArabic(text);
  return arabicTime(folded)?.english ?? (NEXT_WEEK.test(folded) ? 'next week' : '');
}

/** "YYYY-MM-DD", counted from the local day of `reference`; null for a text that names no day. */
export function resolveDate(spoken: string, reference: Date): string | null {
  const text = inEnglish(spoken);
  if (DAY_SHAPE.test(text)) return isDayKey(text) ? text : null;
  // "Friday, January 24" is not the next Friday.
  const date = calendarDate(text);
  const endOfDay = date && momentOn(date, 23, 59, reference.getTime());
  if (endOfDay) return localDayKey(new Date(endOfDay));
  const days = daysAhead(text, reference.getDay());
  if (days === null) return null;
  return localDayKey(midnightAfter(reference, days));
}
