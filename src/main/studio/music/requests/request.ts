// Turns what the user says of a song into the song: a line of its words, its name, or a description.
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { findSongOnline, webState } from '../lyrics/web-search.ts';
import type { SongMatch } from '../match.ts';
import { looksLikeHumming } from './humming.ts';
import { songNameAsk } from './model.ts';
import { vibeLayer } from './vibe.ts';

const log = logger('song');

/** Fewer letters say nothing of a song, which is then listened for. */
const MIN_REQUEST_CHARS = 4;

export const describesSong = (words: string) => words.length >= MIN_REQUEST_CHARS;

type SongRequestResult =
  | { match: SongMatch }
  /** `reason` is for the user. */
  | { match: null; reason: Sayable };

export async function songFromWords(
  words: string,
  signal: AbortSignal,
  status: (text: Sayable) => void,
): Promise<SongRequestResult> {
  if (looksLikeHumming(words)) {
    const reason = said(
      'that sounded like a hum — try singing a few words of it, or play it out loud and ask again.',
    );
    return { match: null, reason };
  }
  const state = webState();
  if (state === 'ready') {
    const { match, tried } = await findSongOnline(words, songNameAsk(), signal, status);
    for (const line of tried) log.info(`web: ${line}`);
    if (match) return { match };
  }
  const { ok } = await vibeLayer.ready();
  const recalled = ok ? await vibeLayer.run({ heard: null, hint: words, signal }) : null;
  if (recalled) return { match: recalled };
  const reasons = {
    'no-browser': said(
      'I heard "{words}" but nothing is paired to search with — connect the browser extension in Settings',
      { words },
    ),
    'switched-off': said('I heard "{words}" but web lookups are switched off in Settings', { words }),
    ready: said('I could not find a song from "{words}"', { words }),
  };
  return { match: null, reason: reasons[state] };
}
