// Reads the track that a Spotify link names.
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';

const SPOTIFY_DOMAIN = 'spotify.com';
const TRACK_URI = /^spotify:track:([a-z\d]{10,40})$/i;
const TRACK_PATH = /^\/(?:intl-[a-z-]+\/)?track\/([a-z\d]{10,40})\/?$/i;

function trackId(link: string): string | undefined {
  const address = URL.parse(link);
  const path = address && liesAt(address.hostname, SPOTIFY_DOMAIN) ? address.pathname : '';
  return (TRACK_URI.exec(link) ?? TRACK_PATH.exec(path))?.[1];
}

/** Its page; undefined for any other link. */
export function spotifyTrack(link: string): string | undefined {
  const id = trackId(link.trim());
  return id && `${outsideAddress('spotifyPlayer')}/track/${id}`;
}
