// A due time in words: "tomorrow at 09:00".
import { DAY_MS } from '../basics/time.ts';

/** The hour and the minute as the system writes them, or as a locale does. */
export function clockText(time: number, locale?: string): string {
  return new Date(time).toLocaleTimeString(locale, { hour: 'numeric', minute: '2-digit' });
}

/** How many calendar days lie between: 1 for tomorrow, whatever the hour. */
export function calendarDistance(at: number, now = Date.now()): number {
  const [day, today] = [at, now].map((time) => new Date(time).setHours(12, 0, 0, 0));
  return Math.round(((day ?? 0) - (today ?? 0)) / DAY_MS);
}

const LAST_NAMED_DAY = 6;

/** "Today", "Friday" within a week, and the date from then on. */
function dayText(at: number, now: number, locale: string): string {
  const days = calendarDistance(at, now);
  if (Math.abs(days) <= 1)
    return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(days, 'day');
  const isThisYear = new Date(at).getFullYear() === new Date(now).getFullYear();
  return new Date(at).toLocaleDateString(
    locale,
    days > 1 && days <= LAST_NAMED_DAY
      ? { weekday: 'long' }
      : { weekday: 'short', day: 'numeric', month: 'short', ...(!isThisYear && { year: 'numeric' }) },
  );
}

/** With the digits that the pages show. */
export const ARABIC_CLOCK = 'ar-EG-u-nu-latn';

/** "Friday 9:00", with the clock as the system writes it beside English. */
export function shortDue(at: number, now: number, language: 'en' | 'ar'): string {
  return language === 'ar'
    ? `${dayText(at, now, ARABIC_CLOCK)} ${clockText(at, ARABIC_CLOCK)}`
    : `${dayText(at, now, 'en-GB')} ${clockText(at)}`;
}
