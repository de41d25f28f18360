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

const NEAR_DAYS = new Map([
  [-1, 'yesterday'],
  [0, 'today'],
  [1, 'tomorrow'],
]);

export function describeDue(at: number, now = Date.now()): string {
  const near = NEAR_DAYS.get(calendarDistance(at, now));
  const due = new Date(at);
  const isThisYear = due.getFullYear() === new Date(now).getFullYear();
  const date = () =>
    due.toLocaleDateString(undefined, {
      weekday: 'short',
      day: 'numeric',
      month: 'short',
      ...(!isThisYear && { year: 'numeric' }),
    });
  return `${near ?? date()} at ${clockText(at)}`;
}
