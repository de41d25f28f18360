// Tells the song's name, and puts it on when the user wants that.
import { type Sayable } from '../../../../shared/language/said.ts';
import type { SongCircle } from '../../../../shared/song/listening.ts';
import type { SongPlayer } from '../../../../shared/song/players.ts';
import { logger } from '../../../core/log/logger.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { mediaControl } from '../../../core/win32/media-control.ts';
import { readTexts } from '../../../core/win32/replies.ts';
import type { SongMatch } from '../match.ts';
import {
  afterPlayLine,
  announceSong,
  pauseBeforePlaying,
  puttingOnLine,
  type PlayIntent,
  resumeAfterFailedPlay,
  shouldPlayAfterNaming,
} from './lines.ts';
import { playSong } from './play-song.ts';
import { playingNow } from './player-state.ts';

const log = logger('song');

interface NamingOptions {
  autoPlay: boolean;
  intent?: PlayIntent | null;
  player: SongPlayer;
  preferBrowser: boolean;
  signal?: AbortSignal;
  status(text: Sayable, phase: SongCircle['phase']): void;
}

/** The sessions that were paused, so that the song does not play over them. */
async function pauseOthers(): Promise<string[]> {
  if (!capabilityOn('media-session')) return [];
  try {
    const paused = readTexts((await mediaControl('pause'))?.paused);
    if (paused.length > 0) log.info(`paused ${paused.join(', ')} so the song does not play over it`);
    return paused;
  } catch (error) {
    log.warn('could not pause what was playing:', error);
    return [];
  }
}

async function giveBack(paused: readonly string[]): Promise<void> {
  if (!resumeAfterFailedPlay(paused, false, (await playingNow()) !== null)) return;
  try {
    await mediaControl('resume', paused.join('|'));
    log.info(`the song did not start — gave ${paused.join(', ')} back`);
  } catch (error) {
    log.warn('could not resume what was playing:', error);
  }
}

export async function playAfterNaming(match: SongMatch, options: NamingOptions): Promise<void> {
  const { autoPlay, intent, player, preferBrowser, signal, status } = options;
  const line = announceSong(match);
  if (!shouldPlayAfterNaming(autoPlay, intent)) return status(line, 'done');
  status(puttingOnLine(match), 'working');
  const paused = pauseBeforePlaying(match) ? await pauseOthers() : [];
  const result = await playSong(match, { player, preferBrowser, signal });
  if (!result.started) await giveBack(paused);
  status(afterPlayLine(match, result, player), result.ok ? 'done' : 'failed');
}
