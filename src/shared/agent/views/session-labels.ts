// The short wordings of times and sums in the lists of past runs and dictations.
import { DAY_MS, MINUTE_MS, SECOND_MS } from '../../basics/time.ts';
import { said, type Said, type Sayable } from '../../language/said.ts';

const JUST_NOW_SECONDS = 45;
const DAYS_A_WEEK = 7;

export function agoLabel(at: number, now: number): Said {
  const seconds = Math.round((now - at) / SECOND_MS);
  if (seconds < JUST_NOW_SECONDS) return said('just now');
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return said('{n}m ago', { n: minutes });
  const hours = Math.round(minutes / 60);
  if (hours < 24) return said('{n}h ago', { n: hours });
  const days = Math.round(hours / 24);
  return days < DAYS_A_WEEK
    ? said('{n}d ago', { n: days })
    : said('{n}w ago', { n: Math.round(days / DAYS_A_WEEK) });
}

export function durationLabel(ms: number): Said {
  if (ms < SECOND_MS) return said('{n}ms', { n: Math.max(0, Math.round(ms)) });
  if (ms < 10 * SECOND_MS) return said('{seconds}s', { seconds: (ms / SECOND_MS).toFixed(1) });
  const seconds = Math.round(ms / SECOND_MS);
  if (ms < MINUTE_MS) return said('{seconds}s', { seconds });
  const minutes = Math.floor(seconds / 60);
  if (minutes >= 60)
    return said('{hours}h {minutes}m', { hours: Math.floor(minutes / 60), minutes: minutes % 60 });
  return seconds % 60 === 0
    ? said('{minutes}m', { minutes })
    : said('{minutes}m {seconds}s', { minutes, seconds: seconds % 60 });
}

/** In words for the last week, else a date as `locale` writes it. */
export function dayLabel(at: number, now: number, locale?: string): Sayable {
  const midnight = (time: number) => new Date(time).setHours(0, 0, 0, 0);
  const days = Math.round((midnight(now) - midnight(at)) / DAY_MS);
  if (days <= 0) return said('Today');
  if (days === 1) return said('Yesterday');
  if (days < DAYS_A_WEEK) return said('{n} days ago', { n: days });
  return new Date(at).toLocaleDateString(locale, { day: 'numeric', month: 'short' });
}
