// Requests about songs that need no run and no model: putting one on, and naming the one that plays.
import { asSaid, fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import type { SpokenBranch } from '../../../dictation/branches/spoken-dictation.ts';
import { barStatus } from '../../../dictation/session/surroundings.ts';
import { nameSong } from '../naming/name-song.ts';
import { playSong } from '../playing/play-song.ts';
import { matchAgentSongRequest, matchPlayRequest, type PlayRequest } from './agent-requests.ts';
import { matchSongTrigger } from './song-trigger.ts';

const log = logger('song');

const LOGGED_CHARS = 60;

async function putOn({ query, player }: PlayRequest): Promise<boolean> {
  barStatus(said('Putting on {query}', { query }), 'working');
  const song = { title: query, source: 'vibe', confidence: 1 } as const;
  const preferBrowser = getSettings().songPlayWhere === 'browser';
  const { ok, started, via, message } = await playSong(song, { player, preferBrowser });
  const outcome = fillPlaceholders(message);
  log.info(`fast play: ${via} — ${outcome}`);
  const isOpen = said('{query} is open — {outcome}', { query, outcome: asSaid(message) });
  if (ok) barStatus(started ? said('Playing {query}', { query }) : isOpen, 'done');
  return ok;
}

/** False when no player could be opened: the agent may know another way. */
export async function playsNamedSong(sentence: string): Promise<boolean> {
  const request = matchPlayRequest(sentence);
  if (!request) return false;
  const length = counted(request.query.length, 'character');
  log.info(`the agent was asked to play a song (${length}) on ${request.player} — fast path, no model`);
  const isOn = await putOn(request).catch((error: unknown) => {
    log.error('fast play failed:', error);
    return false;
  });
  if (!isOn) barStatus(said('The agent looks for {query}', { query: request.query }), 'done');
  return isOn;
}

/** True when the sentence was taken. What it set off is not waited for. */
export function namesPlayingSong(sentence: string): boolean {
  const request = matchAgentSongRequest(sentence);
  if (!request) return false;
  const { hint, play } = request;
  const words = inQuotes(sentence.slice(0, LOGGED_CHARS));
  log.info(`the agent was asked to name a song (${words})${play ? ` — ${play}` : ''}`);
  void nameSong(hint, { play });
  return true;
}

/** A dictation that asks for the song types only what was said before that. */
export const songBranch: SpokenBranch = async (dictation) => {
  const trigger = matchSongTrigger(dictation.text);
  if (!trigger) return undefined;
  const { before, hint, play } = trigger;
  if (before) {
    log.info(`heard a request to name the song, after ${before.length} characters to type`);
    dictation.continueWith(before);
    void nameSong(hint, { play });
    return undefined;
  }
  await dictation.releaseMedia();
  dictation.showFinal('');
  void nameSong(hint, { play });
  return {};
};
