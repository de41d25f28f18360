// The songs that were named before, newest first, with the words that were heard while they played.
import { asList, asRecord, asString, asTrimmed, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { namedTexts, type SongMatch, type SongOrigin } from '../match.ts';

const MAX_ENTRIES = 400;
const MAX_HEARD_CHARS = 600;
const ORIGINS: Record<SongOrigin, true> = {
  session: true,
  shazam: true,
  library: true,
  lyrics: true,
  vibe: true,
};

export interface RememberedSong {
  title: string;
  artist?: string;
  album?: string;
  source: SongOrigin;
  app?: string;
  heard?: string;
  /** When it was named, in ms since 1970. */
  at: number;
}

const isOrigin = (value: unknown): value is SongOrigin => Object.hasOwn(ORIGINS, asString(value));

function readSong(stored: unknown): RememberedSong[] {
  const { title, artist, album, source, app, heard, at } = asRecord(stored);
  if (!asTrimmed(title) || !isOrigin(source) || !isFiniteNumber(at)) return [];
  return [
    {
      title: asTrimmed(title),
      ...namedTexts({ artist: asString(artist), album: asString(album) }),
      source,
      ...namedTexts({ app: asString(app), heard: asString(heard) }),
      at,
    },
  ];
}

const store = new KeptState<{ songs: RememberedSong[] }>(
  'songs.json',
  (stored) => ({ songs: asList(asRecord(stored).songs).flatMap(readSong) }),
  { indent: 2 },
);

/** Without an artist on either side, the title decides. */
function isSameSong(one: RememberedSong, other: RememberedSong): boolean {
  if (!isSameName(one.title, other.title)) return false;
  return !one.artist || !other.artist || isSameName(one.artist, other.artist);
}

export function songHistory(): RememberedSong[] {
  return store.current.songs;
}

/** Nothing is kept while incognito is on. */
export function rememberSong(match: SongMatch, at = Date.now()): void {
  const title = match.title.trim();
  if (!title || isIncognito()) return;
  const { source, artist, album, app, heard } = match;
  const texts = namedTexts({ artist, album, app, heard: heard?.trim().slice(0, MAX_HEARD_CHARS) });
  const fresh: RememberedSong = { title, source, ...texts, at };
  store.note(({ songs }) => {
    const known = songs.find((song) => isSameSong(song, fresh));
    const merged: RememberedSong = {
      title,
      ...namedTexts({ artist: fresh.artist ?? known?.artist, album: fresh.album ?? known?.album }),
      // What a player reported is the surest.
      source: known?.source === 'session' ? 'session' : source,
      ...namedTexts({ app: fresh.app, heard: fresh.heard ?? known?.heard }),
      at,
    };
    return { songs: [merged, ...songs.filter((song) => song !== known)].slice(0, MAX_ENTRIES) };
  });
}

export function forgetSongs(): void {
  store.change(() => ({ songs: [] }));
}
