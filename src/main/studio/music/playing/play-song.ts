// Puts a song on in the user's music service, and says what became of it.
import { type Said, said } from '../../../../shared/language/said.ts';
import type { SongPlayer } from '../../../../shared/song/players.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { launchTarget } from '../../../core/win32/launch.ts';
import type { SongMatch } from '../match.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { confirmPlaying, playingNow } from './player-state.ts';
import { appSearch, playerLabel, searchPage } from './players.ts';
import { playInSpotifyApp } from './spotify-app.ts';
import { sameTrack } from './track-title.ts';
import { clickFirstResult, tabsBefore } from './web-player.ts';

const PRESSED_CONFIRM_MS = 8000;
const UNPRESSED_CONFIRM_MS = 2500;

const TRACK_LINK = /\/track\/([a-z\d]+)\/?(?:[?#].*)?$/i;

export interface PlayResult {
  /** A player was opened. */
  ok: boolean;
  /** Windows reports that the track plays. */
  started: boolean;
  via: 'already-playing' | 'desktop' | 'browser' | 'none';
  /** One clause, for the user. */
  message: Said;
}

interface PlayOptions {
  player?: SongPlayer;
  preferBrowser?: boolean;
  signal?: AbortSignal;
}

type Song = Pick<SongMatch, 'title' | 'artist' | 'source' | 'spotifyTrackUrl'>;

async function alreadyPlaying({ title, source }: Song): Promise<PlayResult | null> {
  const playing = source === 'session' ? await playingNow() : null;
  if (!playing || !sameTrack(playing.title, title)) return null;
  const { app } = playing;
  const message = app ? said('already playing in {app}', { app }) : said('already playing');
  return { ok: true, started: true, via: 'already-playing', message };
}

/** Null when the app did not open. */
async function inDesktopApp(
  uri: string,
  query: string,
  { title }: Song,
  signal?: AbortSignal,
): Promise<PlayResult | null> {
  if (!(await launchTarget(uri)).ok) return null;
  const names = { player: playerLabel('spotify') };
  const { pressed, why } = await playInSpotifyApp(title.trim() || query, signal);
  const waitMs = pressed ? PRESSED_CONFIRM_MS : UNPRESSED_CONFIRM_MS;
  const { started, instead } = await confirmPlaying(query, waitMs, signal);
  const opened = (message: Said): PlayResult => ({ ok: true, started, via: 'desktop', message });
  if (started) return opened(said('playing in the {player} app', names));
  if (instead)
    return opened(
      said('{player} is playing "{song}" instead — the track you asked for is on screen', {
        ...names,
        song: instead,
      }),
    );
  if (pressed)
    return opened(
      said('{player} opened the track and play was pressed, but nothing is coming through yet', names),
    );
  return opened(
    why
      ? said('opened in the {player} app — press play ({why})', { ...names, why })
      : said('opened in the {player} app — press play', names),
  );
}

async function inBrowser(
  address: string,
  query: string,
  { title }: Song,
  signal?: AbortSignal,
): Promise<PlayResult> {
  const before = await tabsBefore();
  const { ok } = await launchTarget(address);
  if (!ok) return { ok, started: false, via: 'none', message: said('could not open a player') };
  const opened = (message: Said, started = false): PlayResult => ({ ok, started, via: 'browser', message });
  const pressPlay = opened(said('opened in your browser — press play'));
  if (!before || !isBrowserConnected()) return pressPlay;
  if (!(await clickFirstResult(title, address, before, signal))) return pressPlay;
  // Nobody can tell here what plays.
  if (!capabilityOn('media-session')) return opened(said('opened in your browser, where play was pressed'));
  const { started, instead } = await confirmPlaying(query, undefined, signal);
  if (started) return opened(said('playing in your browser'), started);
  return instead
    ? opened(
        said('the page opened but "{song}" is what is playing — press play on the result to switch', {
          song: instead,
        }),
      )
    : pressPlay;
}

export async function playSong(song: Song, options: PlayOptions = {}): Promise<PlayResult> {
  const { player = 'spotify' } = options;
  const query = [song.title, song.artist].filter(Boolean).join(' ').trim();
  if (!query) {
    const message = said('there was no title to search for');
    return { ok: false, started: false, via: 'none', message };
  }
  const playing = await alreadyPlaying(song);
  if (playing) return playing;

  const trackId = player === 'spotify' ? TRACK_LINK.exec(song.spotifyTrackUrl ?? '')?.[1] : undefined;
  const uri = trackId ? `spotify:track:${trackId}` : appSearch(player, query);
  const usesApp = !options.preferBrowser && capabilityOn('app-control');
  const inApp = uri && usesApp && (await inDesktopApp(uri, query, song, options.signal));
  if (inApp) return inApp;
  const page = trackId ? `${outsideAddress('spotifyPlayer')}/track/${trackId}` : searchPage(player, query);
  return inBrowser(page, query, song, options.signal);
}
