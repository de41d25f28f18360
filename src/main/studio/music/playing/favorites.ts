// Puts the user's liked songs on.
import type { SongPlayer } from '../../../../shared/song/players.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { mediaControl } from '../../../abilities/desktop/system/media-session.ts';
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
  ms: number;
}

interface FavoritesOptions {
  player: SongPlayer;
  where: 'app' | 'browser';
  canDriveApps: boolean;
  signal?: AbortSignal;
}

type Outcome = Omit<FavoritesResult, 'ms'>;

/** What plays, once something does. */
async function waitForPlaying(ms: number, signal?: AbortSignal): Promise<string | null> {
  const playing = await lookFor(ms, POLL_MS, playingNow, signal);
  if (!playing) return null;
  const { title, artist, app } = playing;
  return title ? `${title}${artist ? ` by ${artist}` : ''}` : app;
}

async function inApp(label: string, signal?: AbortSignal): Promise<Outcome> {
  const { pressed, why } = await playInSpotifyApp('Liked Songs', signal);
  const what = await waitForPlaying(pressed ? PRESSED_WAIT_MS : UNPRESSED_WAIT_MS, signal);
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
  signal?: AbortSignal,
): Promise<Outcome> {
  const { ok, error = 'the browser did not open' } = await launchTarget(web);
  if (!ok) return { ok, started: false, kind: 'none', message: `could not open ${label}: ${error}` };
  await sleep(PAGE_LOADS_MS, signal).catch(() => {});
  if (!signal?.aborted) await mediaControl('play').catch(() => null);
  const what = await waitForPlaying(WEB_WAIT_MS, signal);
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
  const opensApp = target.kind === 'app' && (await launchTarget(target.uri)).ok;
  const outcome = await (opensApp ? inApp(label, signal) : onWeb(target, label, signal));
  const ms = Date.now() - startedAt;
  logger('music').info(`favourites on ${label} (${outcome.kind}) — ${outcome.message} in ${ms}ms`);
  return { ...outcome, ms };
}
