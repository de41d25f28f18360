// A due time in words: "tomorrow at 09:00".
import { DAY_MS } from '../basics/time.ts';
import { localeFor, timeOfDay } from '../language/local-times.ts';

/** How many calendar days lie between: 1 for tomorrow, whatever the hour. */
export function calendarDistance(at: number, now = Date.now()): number {
  const [day, today] = [at, now].map((time) => new Date(time).setHours(12, 0, 0, 0));
  return Math.round(((day ?? 0) - (today ?? 0)) / DAY_MS);
}

const LAST_NAMED_DAY = 6;

/** "Fri, 4 Sept", with the year where that is another. */
export function shortDate(at: number, language: string, now = Date.now()): string {
  const isThisYear = new Date(at).getFullYear() === new Date(now).getFullYear();
  return new Date(at).toLocaleDateString(localeFor(language), {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    ...(!isThisYear && { year: 'numeric' }),
  });
}

/** "Today", "Friday" within a week, and the date from then on. */
function dayText(at: number, now: number, language: string): string {
  const locale = localeFor(language);
  const days = calendarDistance(at, now);
  if (Math.abs(days) <= 1)
    return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(days, 'day');
  if (days > 1 && days <= LAST_NAMED_DAY) return new Date(at).toLocaleDateString(locale, { weekday: 'long' });
  return shortDate(at, language, now);
}

/** "Friday 9:00". */
export function shortDue(at: number, now: number, language: 'en' | 'ar'): string {
  return `${dayText(at, now, language)} ${timeOfDay(at, language)}`;
}
