// The line that says in messages which calendar event a meeting was.
import type { GoogleEventRef, Wrap } from '../../../../shared/meetings/wrap.ts';

/** "Mon, 5 Feb, 10:00–10:30"; empty when the start cannot be read. */
export function eventWhen({ start, end }: Pick<GoogleEventRef, 'start' | 'end'>, locale = 'en-GB'): string {
  const [from, to] = [new Date(start), new Date(end)];
  if (Number.isNaN(from.getTime())) return '';
  const day = from.toLocaleDateString(locale, { weekday: 'short', day: 'numeric', month: 'short' });
  const timeOf = (time: Date) =>
    time.toLocaleTimeString(locale, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
  return `${day}, ${timeOf(from)}${Number.isNaN(to.getTime()) ? '' : `–${timeOf(to)}`}`;
}

/** None without an event. */
export function eventLines({ google }: Pick<Wrap, 'google'>): string[] {
  if (!google) return [];
  const when = eventWhen(google);
  const link = google.link ? ` — ${google.link}` : '';
  return [`Calendar event: ${google.title}${when && ` (${when})`}${link}`];
}
