// What Shazam's tag service is asked, and the song in its answer.
import { randomUUID } from 'node:crypto';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asList, asRecord, asString, asTrimmed } from '../../../../shared/basics/records.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { namedTexts } from '../match.ts';
import { spotifyTrack } from './spotify-track.ts';

const TAG_QUERY =
  'sync=true&webv3=true&sampling=true&connected=&shazamapiversion=v3&sharehub=true&hubv5minorversion=v5.1&hidelb=true&video=v3';

const LANGUAGE = 'en-US';

export interface SongSignature {
  /** A data URI. */
  uri: string;
  /** How much sound it covers. */
  samplems: number;
}

export interface TaggedSong {
  title: string;
  artist?: string;
  album?: string;
  spotifyTrackUrl?: string;
}

const freshId = () => randomUUID().toUpperCase();

export function shazamTagUrl(): string {
  return `${outsideAddress('shazamTags')}/${LANGUAGE}/US/iphone/-/tag/${freshId()}/${freshId()}?${TAG_QUERY}`;
}

export const SHAZAM_TAG_HEADERS = {
  'Content-Type': 'application/json',
  Accept: 'application/json',
  'Accept-Language': LANGUAGE,
  'X-Shazam-Platform': 'IPHONE',
  'X-Shazam-AppVersion': '14.1.0',
  'User-Agent': 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)',
};

const systemTimezone = () => orElse(() => Intl.DateTimeFormat().resolvedOptions().timeZone, '') || 'UTC';

export function shazamTagBody({ uri, samplems }: SongSignature) {
  return {
    timezone: systemTimezone(),
    signature: { uri, samplems: Math.round(samplems) },
    timestamp: Date.now(),
    context: {},
    geolocation: {},
  };
}

function albumOf(sections: unknown): string | undefined {
  return asList(sections)
    .flatMap((section) => asList(asRecord(section).metadata))
    .map(asRecord)
    .find(({ title, text }) => asString(title).toLowerCase() === 'album' && asTrimmed(text))
    ?.text?.toString();
}

function actionLinks(owner: unknown): string[] {
  return asList(asRecord(owner).actions).map((action) => asString(asRecord(action).uri));
}

function spotifyTrackOf(hub: unknown): string | undefined {
  const { providers, options } = asRecord(hub);
  const isSpotify = (provider: unknown) =>
    asString(asRecord(provider).type).toLowerCase().includes('spotify');
  const links = [...asList(providers).filter(isSpotify), ...asList(options)].flatMap(actionLinks);
  return links.map(spotifyTrack).find((track) => track !== undefined);
}

export function songFromTagResponse(answer: unknown): TaggedSong | null {
  const { matches, track } = asRecord(answer);
  if (asList(matches).length === 0) return null;
  const { title, subtitle, sections, hub } = asRecord(track);
  const name = asTrimmed(title);
  if (!name) return null;
  return {
    title: name,
    ...namedTexts({
      artist: asString(subtitle),
      album: albumOf(sections),
      spotifyTrackUrl: spotifyTrackOf(hub),
    }),
  };
}
