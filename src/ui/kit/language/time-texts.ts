// Durations as the screens write them.
import { MINUTE_MS, SECOND_MS } from '../../../shared/basics/time.ts';
import type { Translate } from './phrase.ts';

/** A length in whole minutes. What lasted at all lasted one. */
export function minutesText(ms: number, t: Translate): string {
  return t('{minutes} min', { minutes: Math.max(1, Math.round(ms / MINUTE_MS)) });
}

export function minutesHoursText(ms: number, t: Translate): string {
  const total = Math.max(1, Math.round(ms / MINUTE_MS));
  const hours = Math.floor(total / 60);
  const minutes = total % 60;
  if (hours === 0) return t('{minutes} min', { minutes });
  return minutes === 0 ? t('{hours} h', { hours }) : t('{hours} h {minutes} min', { hours, minutes });
}

/** "45s", "12m", "1h 5m". */
export function shortDuration(ms: number, t: Translate): string {
  const seconds = Math.round(ms / SECOND_MS);
  if (ms >= SECOND_MS && seconds < 60) return t('{seconds}s', { seconds });
  // Less than a second is no time.
  const total = Math.round(ms / MINUTE_MS);
  const minutes = total % 60;
  return total < 60
    ? t('{minutes}m', { minutes })
    : t('{hours}h {minutes}m', { hours: Math.floor(total / 60), minutes });
}
