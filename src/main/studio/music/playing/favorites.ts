// Puts the user's liked songs on.
import type { SongPlayer } from '../../../../shared/song/players.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import {
  mediaControl,
  mediaStatus,
  type MediaSession,
} from '../../../abilities/desktop/system/media-session.ts';
import { logger } from '../../../core/log/logger.ts';
import { launchTarget } from '../../../core/win32/launch.ts';
import { lookFor, playingNow } from './player-state.ts';
import { favoritesTarget, playerLabel, type FavoritesTarget } from './players.ts';
import { playInSpotifyApp } from './spotify-app.ts';

const POLL_MS = 400;
const PRESSED_WAIT_MS = 4000;
const UNPRESSED_WAIT_MS = 1500;
const PAGE_LOADS_MS = 2000;
const WEB_WAIT_MS = 2000;

interface FavoritesResult {
  ok: boolean;
  started: boolean;
  kind: 'app' | 'web' | 'none';
  message: string;
}

interface FavoritesOptions {
  player: SongPlayer;
  where: 'app' | 'browser';
  canDriveApps: boolean;
  signal?: AbortSignal;
}

/** What plays, once something does that can be the liked songs. */
async function waitForPlaying(
  ms: number,
  canBeTheirs: (session: MediaSession) => boolean,
  signal?: AbortSignal,
): Promise<string | null> {
  const look = async () => {
    const session = await playingNow();
    return session && canBeTheirs(session) ? session : null;
  };
  const playing = await lookFor(ms, POLL_MS, look, signal);
  if (!playing) return null;
  const { title, artist, app } = playing;
  return title ? `${title}${artist ? ` by ${artist}` : ''}` : app;
}

async function inApp(
  label: string,
  isNew: (session: MediaSession) => boolean,
  signal?: AbortSignal,
): Promise<FavoritesResult> {
  const { pressed, why } = await playInSpotifyApp('Liked Songs', signal);
  const canBeTheirs = (session: MediaSession) =>
    session.app.toLowerCase().includes(label.toLowerCase()) && (pressed || isNew(session));
  const what = await waitForPlaying(pressed ? PRESSED_WAIT_MS : UNPRESSED_WAIT_MS, canBeTheirs, signal);
  const outcome = { ok: true, kind: 'app' } as const;
  if (what !== null)
    return { ...outcome, started: true, message: `playing your liked songs in the ${label} app — ${what}` };
  const hint = why ? ` (${why})` : '';
  return {
    ...outcome,
    started: false,
    message: `opened your liked songs in the ${label} app — press play${hint}`,
  };
}

async function onWeb(
  { web, favorites }: FavoritesTarget,
  label: string,
  before: MediaSession | null,
  isNew: (session: MediaSession) => boolean,
  signal?: AbortSignal,
): Promise<FavoritesResult> {
  const { ok, error = 'the browser did not open' } = await launchTarget(web);
  if (!ok) return { ok, started: false, kind: 'none', message: `could not open ${label}: ${error}` };
  await sleep(PAGE_LOADS_MS, signal).catch(() => {});
  // The key would go to what was paused before, such as a film.
  if (!before && !signal?.aborted) await mediaControl('play').catch(() => null);
  const what = await waitForPlaying(WEB_WAIT_MS, isNew, signal);
  if (what !== null)
    return { ok, started: true, kind: 'web', message: `playing on ${label} in your browser — ${what}` };
  const message = favorites
    ? `opened your liked songs on ${label} in your browser — press play`
    : `opened ${label} in your browser — ${label} has no fixed page for liked songs, so pick them there`;
  return { ok, started: false, kind: 'web', message };
}

export async function playFavorites({
  player,
  where,
  canDriveApps,
  signal,
}: FavoritesOptions): Promise<FavoritesResult> {
  const startedAt = Date.now();
  const label = playerLabel(player);
  const target = favoritesTarget(player, where, canDriveApps);
  const before = await mediaStatus().catch(() => null);
  const isNew = ({ app, title }: MediaSession) => app !== before?.app || title !== before.title;
  const opensApp = target.kind === 'app' && (await launchTarget(target.uri)).ok;
  const outcome = await (opensApp
    ? inApp(label, isNew, signal)
    : onWeb(target, label, before, isNew, signal));
  const ms = Date.now() - startedAt;
  logger('music').info(`favourites on ${label} (${outcome.kind}) — ${outcome.message} in ${ms}ms`);
  return outcome;
}
