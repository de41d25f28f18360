// The last layer: recalls a song that was named before, from a description.
import { counted, quotedList } from '../../../../shared/text/strings.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { logger } from '../../../core/log/logger.ts';
import { songHistory } from '../history/history.ts';
import { clearlyBest, searchSongs } from '../history/search.ts';
import { namedTexts, type RecognitionLayer, type SongMatch } from '../match.ts';

const MAX_CONFIDENCE = 0.5;
const MARGIN = 0.15;

const SOUND_WORDS = wholeWords(
  'bass|bassline|tempo|fast|slow|beat|beats|drum|drums|riff|chord|chords|melody|loud|quiet|heavy|upbeat|mellow|acoustic|instrumental',
);
const SMALL_WORDS = wholeWords('the|a|an|one|song|track|that|with|and|it|is|was|of|in|on');
const NEITHER_WORD_NOR_SPACE = /[^a-z\d'\s]/gi;
const MIN_OTHER_CHARS = 3;

function recall(hint: string): SongMatch | null {
  const best = clearlyBest(searchSongs(hint, songHistory()), MARGIN);
  if (!hint.trim() || !best) return null;
  const { title, artist, album, app } = best.song;
  const words = quotedList(best.matched) || 'loosely';
  return {
    title,
    ...namedTexts({ artist, album, app }),
    source: 'vibe',
    confidence: Math.min(MAX_CONFIDENCE, MAX_CONFIDENCE * best.score),
    heard: `${title}${artist ? ` — ${artist}` : ''} (matched ${words})`,
  };
}

export const vibeLayer: RecognitionLayer = {
  source: 'vibe',
  async ready() {
    const { length } = songHistory();
    if (length > 0) return { ok: true, note: `${counted(length, 'song')} remembered` };
    return {
      ok: false,
      note: 'nothing has been remembered yet — I can only recall songs I have already named for you once',
    };
  },
  async run({ hint }) {
    try {
      return recall(hint);
    } catch (error) {
      logger('song').error('the vibe layer could not read its memory:', error);
      return null;
    }
  },
};

function describesOnlySound(hint: string): boolean {
  if (!SOUND_WORDS.test(hint)) return false;
  const strip = (text: string, words: RegExp) => text.split(new RegExp(words.source, 'i')).join('');
  const rest = strip(strip(hint, SOUND_WORDS), SMALL_WORDS).replace(NEITHER_WORD_NOR_SPACE, '');
  return rest.trim().length < MIN_OTHER_CHARS;
}

export function vibeMissNote(hint: string): string {
  if (!hint.trim()) return 'no description was given to search with';
  const count = songHistory().length;
  if (count === 0) return 'nothing has been remembered yet';
  if (describesOnlySound(hint)) {
    return 'that describes how it sounded, and I can only recall songs by their words — the title, the artist, or a line you remember from it';
  }
  return `nothing among the ${count} songs I have named matches that closely enough to be sure`;
}
