// The line that says in messages which calendar event a meeting was.
import { eventWhen } from '../../../../shared/meetings/display.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

/** None without an event. */
export function eventLines({ google }: Pick<Wrap, 'google'>): string[] {
  if (!google) return [];
  const when = eventWhen(google);
  const link = google.link ? ` — ${google.link}` : '';
  return [`Calendar event: ${google.title}${when && ` (${when})`}${link}`];
}
