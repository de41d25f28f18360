// Reads a Spotify link: the track or the search that it names.
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';

const SPOTIFY_DOMAIN = 'spotify.com';
const TRACK_URI = /^spotify:track:([a-z\d]{10,40})$/i;
const TRACK_PATH = /^\/(?:intl-[a-z-]+\/)?track\/([a-z\d]{10,40})\/?$/i;
const SEARCH_PATH = /^\/search\/([^/]+)\/?$/i;

type SpotifyTarget =
  | { kind: 'track'; id: string; url: string; uri: string }
  | { kind: 'search'; query: string };

function track(id: string, uri = `spotify:track:${id}`): SpotifyTarget {
  return { kind: 'track', id, url: `${outsideAddress('spotifyPlayer')}/track/${id}`, uri };
}

export function spotifyTarget(text: string): SpotifyTarget | null {
  const link = text.trim();
  const uriId = TRACK_URI.exec(link)?.[1];
  if (uriId) return track(uriId, link);
  const address = URL.parse(link);
  if (!address || !liesAt(address.hostname, SPOTIFY_DOMAIN)) return null;
  const id = TRACK_PATH.exec(address.pathname)?.[1];
  if (id) return track(id);
  const query = SEARCH_PATH.exec(address.pathname)?.[1];
  return query ? { kind: 'search', query: orElse(() => decodeURIComponent(query), query) } : null;
}
