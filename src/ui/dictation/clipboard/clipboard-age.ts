// How long ago a dictation was made, in a few characters.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../shared/language/said.ts';

export function clipboardAge(timestamp: string, now = Date.now()): Sayable {
  const then = Date.parse(timestamp);
  if (Number.isNaN(then)) return '';
  const seconds = Math.round((now - then) / SECOND_MS);
  if (seconds < 60) return said('just now');
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return said('{n}m ago', { n: minutes });
  const hours = Math.round(minutes / 60);
  if (hours < 24) return said('{n}h ago', { n: hours });
  const days = Math.round(hours / 24);
  return days === 1 ? said('yesterday') : said('{n}d ago', { n: days });
}
