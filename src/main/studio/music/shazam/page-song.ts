// Reads a song off Shazam's page for it, from what the browser helper reports.
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import {
  asRecord,
  asString,
  asStrings,
  asTrimmed,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { collapseSpaces, escapeRegExp } from '../../../../shared/text/strings.ts';
import { namedTexts } from '../match.ts';
import { spotifyTrack } from './spotify-track.ts';

const SHAZAM_DOMAIN = 'shazam.com';
const TRACK_PATH = /^\/(?:[a-z]{2}(?:-[a-z]{2,4})?\/)?(?:song|track)\/(\d+)(?:\/([^/]*))?/i;

export interface ShazamPageSong {
  title: string;
  artist?: string;
  /** The track's address, without a fragment. */
  url: string;
  spotifyTrackUrl?: string;
}

export function shazamTrackPath(address: unknown): { id: string; slug: string } | null {
  const url = URL.parse(asString(address));
  if (!url || !liesAt(url.hostname, SHAZAM_DOMAIN)) return null;
  const [, id, slug = ''] = TRACK_PATH.exec(url.pathname) ?? [];
  return id ? { id, slug } : null;
}

const withoutFragment = (address: unknown) => asString(address).replace(/#.*$/s, '');

/** Objects are looked for inside lists and `@graph`, this deep. */
const GRAPH_DEPTH = 4;

function recordingsIn(value: unknown, depth = 0): UnknownRecord[] {
  if (depth > GRAPH_DEPTH) return [];
  if (Array.isArray(value)) return value.flatMap((item) => recordingsIn(item, depth + 1));
  if (!isRecord(value)) return [];
  const types = [value['@type']].flat().map((type) => asString(type).toLowerCase());
  const own = types.includes('musicrecording') ? [value] : [];
  return [...own, ...recordingsIn(value['@graph'], depth + 1)];
}

function nameIn(value: unknown): string {
  if (Array.isArray(value)) return value.map(nameIn).filter(Boolean).join(', ');
  return isRecord(value) ? asTrimmed(value.name) : asTrimmed(value);
}

const SHAZAM_SUFFIX = /(?::\s*(?:song )?lyrics\b[^:]*|\s[|–—-]\s+shazam)$/i;
const BETWEEN = ' - ';

interface SplitTitle {
  title?: string;
  artist?: string;
}

/** "Title - Artist | Shazam". A title that is known already may itself hold a hyphen. */
function splitPageTitle(pageTitle: unknown, known: string): SplitTitle {
  const whole = asTrimmed(pageTitle);
  if (!SHAZAM_SUFFIX.test(whole)) return {};
  const rest = whole.replace(SHAZAM_SUFFIX, '').trim();
  if (known && rest.toLowerCase().startsWith(`${known}${BETWEEN}`.toLowerCase()))
    return { title: known, ...namedTexts({ artist: rest.slice(known.length + BETWEEN.length) }) };
  const at = rest.lastIndexOf(BETWEEN);
  if (at <= 0) return {};
  return namedTexts({ title: rest.slice(0, at), artist: rest.slice(at + BETWEEN.length) });
}

function artistFromDescription(description: unknown, title: string): string {
  const [, credits] =
    new RegExp(`^listen to ${escapeRegExp(title)} by (.*)$`, 'is').exec(asTrimmed(description)) ?? [];
  if (!credits) return '';
  const [artist = ''] = credits.split(/\.\s+(?:see|watch|find|get)\b/i);
  return artist.replace(/\.$/, '').trim();
}

function parseShazamSong(reading: unknown): ShazamPageSong | null {
  const { url, ld, title: pageTitle, ogTitle, ogDescription } = asRecord(reading);
  if (!shazamTrackPath(url)) return null;
  const [recording = {}] = asStrings(ld).flatMap((text) => recordingsIn(parseJson(text)));
  const known = nameIn(recording.name);
  const fromPage = splitPageTitle(pageTitle, known);
  const fromGraph = splitPageTitle(ogTitle, known);
  const title = known || fromPage.title || fromGraph.title;
  if (!title) return null;
  const artists = [
    fromPage.artist,
    fromGraph.artist,
    artistFromDescription(ogDescription, title),
    nameIn(recording.byArtist),
    nameIn(recording.creator),
  ];
  return { title, ...namedTexts({ artist: artists.find(Boolean) }), url: withoutFragment(url) };
}

function songFromProbe(probe: unknown): ShazamPageSong | null {
  const { song, spotify } = asRecord(probe);
  const found = parseShazamSong(song) ?? parseShazamSong(probe);
  const spotifyTrackUrl = spotifyTrack(asString(spotify));
  return found && { ...found, ...(spotifyTrackUrl && { spotifyTrackUrl }) };
}

export function titleFromSlug(slug: string): string {
  const words = orElse(() => decodeURIComponent(slug), slug).replace(/[-_+]+/g, ' ');
  return collapseSpaces(words).replace(/(?<!\S)[a-z]/g, (letter) => letter.toUpperCase());
}

export function songFromTrackAddress(address: unknown): ShazamPageSong | null {
  const title = titleFromSlug(shazamTrackPath(address)?.slug ?? '');
  return title ? { title, url: withoutFragment(address) } : null;
}

export interface PageReading {
  song: ShazamPageSong;
  /** Read off the page, and not made from its address. */
  exact: boolean;
}

export function bestSongFromProbe(probe: unknown): PageReading | null {
  const { url, tabUrl, song } = asRecord(probe);
  const read =
    songFromProbe(probe) ??
    (tabUrl && tabUrl !== url ? songFromProbe({ ...asRecord(probe), url: tabUrl }) : null);
  if (read) return { song: read, exact: true };
  const addresses = [url, tabUrl, asRecord(song).url];
  const made = addresses.map(songFromTrackAddress).find((found) => found !== null);
  return made ? { song: made, exact: false } : null;
}

const MIC_BLOCKED = [
  /microphone[^.]{0,40}\b(?:blocked|denied|not allowed|unavailable|disabled)\b/i,
  /no microphone/i,
  /(?:blocked|denied)[^.]{0,30}\bmicrophone\b/i,
];
const CANNOT = "couldn'?t|could not|can'?t|cannot|didn'?t|did not|unable to|not able to".replaceAll(
  "'",
  "['’]",
);
const NO_MATCH = [
  /\bno (?:result|match)/i,
  new RegExp(`(?:${CANNOT}) (?:quite )?(?:find|identify|recogni[sz]e|catch|hear|name)`, 'i'),
  /try again|nothing found/i,
];
const LISTENING = /\b(?:listening|shazaming|recogni[sz]ing|searching)\b/i;

type ShazamNotice = 'mic-blocked' | 'no-match' | 'listening' | null;

/** What the page says of itself, in its notices and on its listen button. */
export function readShazamNotices(notices: unknown, buttonTexts: unknown = []): ShazamNotice {
  const texts = asStrings(notices).filter(Boolean);
  const says = (patterns: RegExp[]) => texts.some((text) => patterns.some((pattern) => pattern.test(text)));
  if (says(MIC_BLOCKED)) return 'mic-blocked';
  if (says(NO_MATCH)) return 'no-match';
  return [...texts, ...asStrings(buttonTexts)].some((text) => LISTENING.test(text)) ? 'listening' : null;
}
