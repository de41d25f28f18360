// How meetings write times and people. The main process writes them the same way.
import { SECOND_MS, secondsClock } from '../basics/time.ts';
import { fnv1a } from '../text/hash.ts';
import type { MeetSettings } from '../settings/blocks.ts';
import type { GoogleEventRef, MeetingSummary } from './wrap.ts';

const AVATAR_COLOURS = ['#F2D7C9', '#CFD6E6', '#D9D2EE', '#E6E0C9', '#CFE6DC', '#EED6E0', '#DCE6CF'] as const;

/** From here on a name counts as certain. */
export const SOLID_CONFIDENCE = 0.85;
/** The least for a line to carry a name. */
export const MIN_NAMED_CONFIDENCE = 0.6;

/** The kinds of meeting summary. */
export const SUMMARY_TEMPLATE_LABELS = {
  general: 'General',
  one_on_one: '1:1',
  standup: 'Standup',
  sales: 'Sales call',
  interview: 'Interview',
} as const;

/** The summary as the user wants to see it, in one language or in two. */
export function summaryTexts(
  { markdown, english }: MeetingSummary,
  { wrapLanguage }: Partial<Pick<MeetSettings, 'wrapLanguage'>>,
): [shown: string, beside?: string] {
  if (english && wrapLanguage === 'english') return [english];
  return english && wrapLanguage === 'both' ? [markdown, english] : [markdown];
}

/** A place in a meeting: "03:25", and "75:00" after more than an hour. */
export function clock(ms: number): string {
  return secondsClock(Math.round(ms / SECOND_MS));
}

/** "Mon, 5 Feb, 10:00–10:30"; empty when the start cannot be read. */
export function eventWhen({ start, end }: Pick<GoogleEventRef, 'start' | 'end'>, locale = 'en-GB'): string {
  const [from, to] = [new Date(start), new Date(end)];
  if (Number.isNaN(from.getTime())) return '';
  const day = from.toLocaleDateString(locale, { weekday: 'short', day: 'numeric', month: 'short' });
  const timeOf = (time: Date) =>
    time.toLocaleTimeString(locale, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });
  return `${day}, ${timeOf(from)}${Number.isNaN(to.getTime()) ? '' : `–${timeOf(to)}`}`;
}

export function initials(name: string | null | undefined): string {
  const [first, second] = (name ?? '').split(/[\s._-]+/).filter((part) => /\p{L}/u.test(part));
  if (!first) return '?';
  const letters = second ? [...first].slice(0, 1).concat([...second].slice(0, 1)) : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}

/** One name always has one colour. */
export function avatarColour(name: string): string {
  return AVATAR_COLOURS[fnv1a(name) % AVATAR_COLOURS.length] ?? AVATAR_COLOURS[0];
}
