// Where calls are held: the pages and windows that are a call, and the links that lead to one.
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';

const GOOGLE_MEET_HOST = 'meet.google.com';
const TEAMS_HOSTS = ['teams.microsoft.com', 'teams.live.com'];
const VIDEO_CALL_HOSTS = [GOOGLE_MEET_HOST, ...TEAMS_HOSTS, 'zoom.us', 'zoom.com', 'webex.com'];

const MEET_PATH = String.raw`(?:[a-z]{3}-[a-z]{4}-[a-z]{3}|lookup/|new)`;

function page(host: string, path: string): RegExp {
  return new RegExp(`^https?://${host}/${path}`, 'i');
}

/** Tried in order. */
const CALL_PAGES: readonly [MeetPlatform, RegExp][] = [
  ['google_meet', page(anyPhrase([GOOGLE_MEET_HOST]), MEET_PATH)],
  ['zoom', page(String.raw`[\w.-]*zoom\.[\w.]+`, '(?:j|wc|s|my)/')],
  ['teams', page(anyPhrase(TEAMS_HOSTS), '.*(?:meetup-join|/meeting|modern-calling|calling)')],
];

/** Titles of the desktop programs' windows, tried in order. */
const WINDOW_SIGNATURES: readonly [MeetPlatform, RegExp][] = [
  ['zoom', /^zoom meeting/i],
  ['zoom', /\bzoom webinar\b/i],
  ['teams', /\bmeeting\b.*\|\s*microsoft teams/i],
  ['teams', /^meeting (?:with|in) .*\bteams\b/i],
];

/** The programs that hold calls, as Windows names them. */
export const CALL_PROGRAMS: readonly [MeetPlatform, readonly string[]][] = [
  ['zoom', ['zoom']],
  ['teams', ['ms-teams', 'msteams', 'teams']],
];

const VIDEO_LINK = new RegExp(String.raw`\b${anyPhrase(VIDEO_CALL_HOSTS)}\b`, 'i');

function platformIn(table: readonly [MeetPlatform, RegExp][], text: string): MeetPlatform | null {
  return table.find(([, pattern]) => pattern.test(text))?.[0] ?? null;
}

export function platformOfPage(url: string): MeetPlatform | null {
  return platformIn(CALL_PAGES, url);
}

export function platformOfWindow(title: string): MeetPlatform | null {
  return platformIn(WINDOW_SIGNATURES, title);
}

export function hasVideoLink(text: string): boolean {
  return VIDEO_LINK.test(text);
}
