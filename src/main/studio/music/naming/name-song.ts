// Naming the song that plays, from the key or the words that ask for it to the player that puts it on.
import { sleep, SECOND_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { privacyScoped } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { passesGate } from '../../../dictation/session/gate.ts';
import { resumeMedia } from '../../../speech/quiet/quiet.ts';
import type { LayerAttempt, SongMatch } from '../match.ts';
import { playAfterNaming } from '../playing/after-naming.ts';
import type { PlayIntent } from '../playing/lines.ts';
import { describeSong, identifySong } from '../recognise/identify.ts';
import { describesSong, songFromWords } from '../requests/request.ts';
import { songStatus } from './song-circle.ts';

const log = logger('song');

const SONG_LOOKUP_DEADLINE_MS = 75 * SECOND_MS;
const GAVE_UP = said('the song lookup gave up — try that again');

/** Set while a song is being named. Aborting it stops that. */
let songLookupStop: AbortController | null = null;

export const runningLookup = () => songLookupStop;

async function announceAndPlay(
  match: SongMatch,
  intent: PlayIntent | null,
  signal: AbortSignal,
): Promise<void> {
  log.info(`named: ${describeSong(match)}`);
  const { songAutoPlay, songPlayer, songPlayWhere } = getSettings();
  await playAfterNaming(match, {
    autoPlay: songAutoPlay !== false,
    intent,
    player: songPlayer,
    preferBrowser: songPlayWhere === 'browser',
    signal,
    status: (text, phase) => {
      // A lookup that was stopped has had its last word.
      if (!signal.aborted) songStatus(text, phase);
    },
  });
}

/** A miss may quote what was heard, of which the log gets the length. */
function forLog({ source, ok, note, ms }: LayerAttempt): string {
  const line = fillPlaceholders(note);
  const safe = ok ? line : line.replace(/"([^"]*)"/g, (_, words: string) => `(${words.length} characters)`);
  return `${source}: ${ok ? 'hit' : 'miss'} — ${safe} (${ms}ms)`;
}

/** Finds the song, or shows why there is none. */
async function findSong(hint: string, signal: AbortSignal): Promise<SongMatch | null> {
  const showProgress = (text: Sayable) => {
    if (!signal.aborted) songStatus(text, 'working');
  };
  if (describesSong(hint)) {
    const asked = await songFromWords(hint, signal, showProgress);
    if (!asked.match && !signal.aborted) songStatus(asked.reason, 'failed');
    return asked.match;
  }
  const { match, tried, reason } = await identifySong({ hint, signal, onProgress: showProgress });
  for (const layer of tried) log.info(forLog(layer));
  if (signal.aborted) return null;
  noteUse('song', match ? 'found' : 'not_found');
  if (!match) songStatus(reason || said('could not name that one'), 'failed');
  return match;
}

async function lookUp(hint: string, intent: PlayIntent | null, stop: AbortController): Promise<void> {
  const { signal } = stop;
  const finished = new AbortController();
  const giveUp = sleep(SONG_LOOKUP_DEADLINE_MS, finished.signal).then(
    () => {
      stop.abort();
      songStatus(GAVE_UP, 'failed');
      return null;
    },
    () => null,
  );
  let match: SongMatch | null;
  try {
    match = await Promise.race([findSong(hint, signal), giveUp]);
  } finally {
    finished.abort();
  }
  if (match && !signal.aborted) await announceAndPlay(match, intent, signal);
}

async function name(hint: string, play: PlayIntent | null): Promise<void> {
  if (!passesGate()) return;
  if (songLookupStop) return;
  const stop = new AbortController();
  songLookupStop = stop;
  songStatus(hint ? said('Finding "{words}"…', { words: hint }) : said('Listening…'), 'working');
  try {
    // The song itself may be what the microphone has paused.
    await resumeMedia(getSettings().muteMusicWhileDictating, 'song');
    await lookUp(hint, play, stop);
  } catch (error) {
    log.error('lookup failed:', error);
    if (!stop.signal.aborted) songStatus(said('the song lookup failed — nothing was changed'), 'failed');
  } finally {
    songLookupStop = null;
  }
}

const nameInScope = privacyScoped(name);

/** Does nothing while another song is being named. */
export function nameSong(hint = '', { play = null }: { play?: PlayIntent | null } = {}): Promise<void> {
  return nameInScope(hint.trim(), play);
}
