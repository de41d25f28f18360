// What the heard words are still good for when every search has failed: a loose comparison, then a wider search.
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { songHistory } from '../history/history.ts';
import { bestFuzzyMatch, lyricTokens } from '../lyrics/fuzzy.ts';
import { isSurelyInvented } from '../lyrics/lyrics-layer.ts';
import { findSongOnline, searchablePhrase, webState } from '../lyrics/web-search.ts';
import { type LayerAttempt, namedTexts, type SongMatch } from '../match.ts';
import { songNameAsk } from '../requests/model.ts';

const log = logger('song');

const MIN_TOKENS = 4;
const MAX_CONFIDENCE = 0.75;

interface FuzzyOptions {
  signal: AbortSignal;
  onProgress?(text: Sayable): void;
  tried: LayerAttempt[];
}

async function search(
  transcript: string,
  tokens: readonly string[],
  { signal, onProgress, tried }: FuzzyOptions,
): Promise<SongMatch | null> {
  const startedAt = Date.now();
  const note = (ok: boolean, text: string) =>
    tried.push({ source: 'lyrics', ok, note: text, ms: Date.now() - startedAt });
  const candidates = songHistory().map((song) => ({
    item: song,
    text: `${song.heard ?? ''} ${song.title}`,
  }));
  const best = bestFuzzyMatch(transcript, candidates);
  if (best) {
    const { title, artist, album } = best.item;
    const { matched, heard, coverage } = best.alignment;
    note(true, `fuzzy: ${matched} of ${heard} heard words line up with "${title}"`);
    const confidence = Math.min(MAX_CONFIDENCE, coverage);
    return { title, ...namedTexts({ artist, album }), source: 'lyrics', confidence, heard: transcript };
  }
  if (webState() !== 'ready' || signal.aborted) {
    note(false, 'fuzzy: no kept song lines up with the words');
    return null;
  }
  onProgress?.(said('Looking the words up…'));
  const phrase = searchablePhrase(tokens.join(' '));
  const found = await findSongOnline(phrase, songNameAsk(), signal, onProgress);
  for (const line of found.tried) log.info(`fuzzy web: ${line}`);
  note(
    found.match !== null,
    found.match
      ? `fuzzy web: named "${found.match.title}"`
      : 'fuzzy: the words matched no kept song and no search result',
  );
  return found.match && { ...found.match, heard: transcript };
}

export async function fuzzyFallback(transcript: string, options: FuzzyOptions): Promise<SongMatch | null> {
  const tokens = lyricTokens(transcript);
  // A search for what the recogniser invents names whatever song has those words.
  if (tokens.length < MIN_TOKENS || isSurelyInvented(transcript)) return null;
  try {
    return await search(transcript, tokens, options);
  } catch (error) {
    log.error('the fuzzy fallback failed:', error);
    return null;
  }
}
