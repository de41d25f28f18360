// Names a song from the words that are sung: first among the songs named before, then on the web.
import { type Said, said } from '../../../../shared/language/said.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { localReady, transcribeLocally } from '../../../speech/transcription/offline/recogniser.ts';
import { localStatus, warmLocal } from '../../../speech/transcription/offline/service.ts';
import { songHistory } from '../history/history.ts';
import { clearlyBest, searchSongs } from '../history/search.ts';
import {
  type LayerContext,
  type LayerReadiness,
  namedTexts,
  type RecognitionLayer,
  type SongMatch,
} from '../match.ts';
import { looksLikeHumming } from '../requests/humming.ts';
import { askTheWeb, searchablePhrase, webState, type WebState } from './web-search.ts';

const log = logger('song');

const MAX_CONFIDENCE = 0.8;
const MIN_WORDS = 4;
const HISTORY_FLOOR = 0.45;
const HISTORY_MARGIN = 0.15;

/** What the recogniser invents over music and silence. */
const HALLUCINATED = [
  'thanks for watching',
  'thank you for watching',
  'subscribe',
  'amara.org',
  'subtitles by',
  'transcription by',
  'you',
];
/** Many a real line begins with it. */
const ALSO_SUNG = 'you';

interface LyricsHearing {
  /** A recording with samples reached the layer. */
  captured: boolean;
  /** The offline recogniser was ready, and was asked. */
  ready: boolean;
  transcript: string;
}

const NOTHING_HEARD: LyricsHearing = { captured: false, ready: false, transcript: '' };

let hearing = NOTHING_HEARD;

/** What the layer heard in this identification. */
export function lyricsHeard(): LyricsHearing {
  return { ...hearing };
}

/** Each identification starts without the words of the one before. */
export function forgetLyricsHeard(): void {
  hearing = NOTHING_HEARD;
}

function beginsInvented(transcript: string, phrases: readonly string[]): boolean {
  const text = transcript.trim().toLowerCase();
  return !text || phrases.some((phrase) => text.startsWith(phrase));
}

const looksInvented = (transcript: string) => beginsInvented(transcript, HALLUCINATED);

/** For a step that has other means to tell whether the words are a song's. */
export function isSurelyInvented(transcript: string): boolean {
  return beginsInvented(
    transcript,
    HALLUCINATED.filter((phrase) => phrase !== ALSO_SUNG),
  );
}

/** Nothing to search by, as in music without singing, and in humming. */
export function isWordless(transcript: string): boolean {
  const isShort = splitWords(transcript).length < MIN_WORDS;
  return isShort || looksInvented(transcript) || looksLikeHumming(transcript);
}

const READY_NOTES: Record<WebState, string> = {
  ready: 'offline recogniser ready, and Chrome is connected for looking words up',
  'switched-off':
    'offline recogniser ready; web lookup is switched off, so I can only match songs I have heard before',
  'no-browser':
    'offline recogniser ready, but Chrome is not connected — I can only match songs I have heard before',
};

const warm = () => warmLocal(getSettings().localModel);

async function ready(): Promise<LayerReadiness> {
  if (localReady()) return { ok: true, note: READY_NOTES[webState()] };
  const { model, error, downloading } = localStatus();
  warm();
  if (downloading)
    return {
      ok: false,
      note: said('the offline recogniser is still downloading ({model})', { model: downloading || model }),
    };
  if (error)
    return { ok: false, note: said('the offline recogniser could not start — {fault}', { fault: error }) };
  return {
    ok: false,
    note: said('the offline recogniser is not loaded yet; it is warming up now, so try again in a moment'),
  };
}

function fromHistory(transcript: string): SongMatch | null {
  const hits = searchSongs(transcript, songHistory(), { limit: 2, floor: HISTORY_FLOOR });
  const best = clearlyBest(hits, HISTORY_MARGIN);
  if (!best) return null;
  const { title, artist, album } = best.song;
  return {
    title,
    ...namedTexts({ artist, album }),
    source: 'lyrics',
    confidence: Math.min(MAX_CONFIDENCE, best.score),
    heard: transcript,
  };
}

async function identify({ heard, signal }: LayerContext): Promise<SongMatch | null> {
  // A run that outlives its identification must not write into the next one's.
  const own = { ...NOTHING_HEARD };
  hearing = own;
  if (!heard || heard.pcm.length === 0) return null;
  own.captured = true;
  if (!localReady()) {
    warm();
    return null;
  }
  own.ready = true;
  const transcript = (await transcribeLocally(heard.pcm, null, signal).catch(() => '')).trim();
  own.transcript = transcript;
  if (isWordless(transcript) || signal?.aborted) return null;
  const known = fromHistory(transcript);
  if (known) return known;
  if (webState() !== 'ready') return null;
  const found = await askTheWeb(searchablePhrase(transcript), signal);
  return found && { ...found, heard: transcript };
}

export const lyricsLayer: RecognitionLayer = {
  source: 'lyrics',
  ready,
  async run(context) {
    try {
      return await identify(context);
    } catch (error) {
      log.error('the lyrics layer failed:', error);
      return null;
    }
  },
};

const UNKNOWN_WORDS: Record<WebState, Said> = {
  'switched-off': said(
    'it is not a song I have named before, and web lookup is switched off — turn it on in Settings if you want me to look words up in your browser',
  ),
  'no-browser': said(
    'it is not a song I have named before, and Chrome is not connected, so there was nowhere to look the words up',
  ),
  ready: said('could not find a song with those words'),
};

export function lyricsMissNote(
  { captured, ready: wasReady, transcript }: LyricsHearing,
  state = webState(),
): Said {
  if (!captured) return said('nothing could be captured to listen to');
  if (!wasReady)
    return said(
      'the offline recogniser is still loading — it is warming up now, so ask me again in a moment',
    );
  if (looksInvented(transcript))
    return said('I could not make out any words — an instrumental, or too quiet to hear over the room');
  if (splitWords(transcript).length < MIN_WORDS)
    return said('I only caught "{words}", which is not enough to identify anything', { words: transcript });
  return said('I heard "{words}" but {outcome}', {
    words: searchablePhrase(transcript),
    outcome: UNKNOWN_WORDS[state],
  });
}
