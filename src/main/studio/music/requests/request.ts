// Turns what the user says of a song into the song: a line of its words, its name, a description, or a hum.
import { pcmToWav } from '../../../../shared/audio/wav.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import type { DictationClip } from '../../../speech/transcription/clip.ts';
import { transcribe } from '../../../speech/transcription/transcribe.ts';
import { looksLikeHumming } from '../library/humming.ts';
import { type HumResult, melodyIn, songFromHum } from '../library/library.ts';
import { MIN_QUERY_INTERVALS } from '../library/melody.ts';
import { listen } from '../listening/ear.ts';
import { findSongOnline, webState } from '../lyrics/web-search.ts';
import type { SongMatch } from '../match.ts';
import { songNameAsk } from './model.ts';
import { vibeLayer } from './vibe.ts';

const log = logger('song');

const SPOKEN_REQUEST_MS = 20 * SECOND_MS;
const MIN_REQUEST_CHARS = 4;
/** The web knows nothing of the tune. */
const HUMMED_WORDS_CONFIDENCE = 0.35;

const WORKING_OUT = said('Working out the tune…');

type Status = (text: Sayable) => void;

interface SongRequestResult {
  /** Empty when none were used. */
  words: string;
  match: SongMatch | null;
  /** The request was taken as a hum. */
  hummed?: true;
  /** For the user, when there is no match. Empty when nothing was heard at all. */
  reason?: Sayable;
}

interface HeardRequest {
  words: string;
  pcm: Float32Array;
}

const NOTHING: SongRequestResult = { words: '', match: null, reason: '' };

async function hearRequest(signal?: AbortSignal, ms = SPOKEN_REQUEST_MS): Promise<HeardRequest> {
  const heard = await listen(ms, signal, 'microphone');
  if (!heard || heard.pcm.length === 0) return { words: '', pcm: new Float32Array() };
  const { pcm } = heard;
  const clip: DictationClip = {
    audioBuffer: pcmToWav(pcm),
    mimeType: 'audio/wav',
    durationMs: heard.ms,
    appContext: 'song',
    formatMode: 'prose',
    pcm,
  };
  try {
    const { text } = await transcribe(getSettings(), clip, signal);
    return { words: text.trim(), pcm };
  } catch (error) {
    log.warn('could not make out the request:', error);
    return { words: '', pcm };
  }
}

async function lookUpWords(words: string, signal?: AbortSignal, status?: Status): Promise<SongRequestResult> {
  const state = webState();
  if (state === 'ready') {
    const { match, tried } = await findSongOnline(words, songNameAsk(), signal, status);
    for (const line of tried) log.info(`web: ${line}`);
    if (match) return { words, match };
  }
  const { ok } = await vibeLayer.ready();
  const recalled = ok ? await vibeLayer.run({ heard: null, hint: words, signal }) : null;
  if (recalled) return { words, match: recalled };
  const reasons = {
    'no-browser': said(
      'I heard "{words}" but nothing is paired to search with — connect the browser extension in Settings',
      { words },
    ),
    'switched-off': said('I heard "{words}" but web lookups are switched off in Settings', { words }),
    ready: said('I could not find a song from "{words}"', { words }),
  };
  return { words, match: null, reason: reasons[state] };
}

const hummedResult = (words: string, { match, reason }: HumResult): SongRequestResult =>
  match ? { words, match, hummed: true } : { words, match, hummed: true, reason };

async function songFromHummedWords(
  words: string,
  pcm: Float32Array,
  signal?: AbortSignal,
  status?: Status,
): Promise<SongRequestResult> {
  status?.(WORKING_OUT);
  const melody = await melodyIn(pcm);
  log.info(`heard a hum — ${melody.length} interval(s) of melody from ${words.length} chars of transcript`);
  if (melody.length < MIN_QUERY_INTERVALS) {
    const reason = said(
      'that sounded like a hum, but it was too short to place — try singing a few words of it instead.',
    );
    return { words, match: null, hummed: true, reason };
  }
  const hummed = await songFromHum(melody);
  if (hummed.match) return hummedResult(words, hummed);
  status?.(said('Searching…'));
  const { match } = await lookUpWords(words, signal, status);
  if (!match) return hummedResult(words, hummed);
  const confidence = Math.min(HUMMED_WORDS_CONFIDENCE, match.confidence);
  return { words, match: { ...match, confidence }, hummed: true };
}

async function songFromWords(
  spoken: string,
  signal?: AbortSignal,
  status?: Status,
  pcm?: Float32Array,
): Promise<SongRequestResult> {
  const words = spoken.trim();
  const isHum = looksLikeHumming(words);
  const samples = pcm?.length ? pcm : undefined;
  if (words.length < MIN_REQUEST_CHARS && !(samples && isHum))
    return { words: '', match: null, reason: said('I did not catch that — say a line of it, or its name') };
  if (!isHum) return lookUpWords(words, signal, status);
  if (samples) return songFromHummedWords(words, samples, signal, status);
  const reason = said(
    'that sounded like a hum — try singing a few words of it, or play it out loud and ask again.',
  );
  return { words, match: null, hummed: true, reason };
}

async function songFromTune(pcm: Float32Array, status?: Status): Promise<SongRequestResult> {
  if (pcm.length === 0) return NOTHING;
  status?.(WORKING_OUT);
  const melody = await melodyIn(pcm);
  if (melody.length < MIN_QUERY_INTERVALS) return NOTHING;
  log.info(`nothing transcribed, but ${melody.length} interval(s) of melody — treating it as a hum`);
  return hummedResult('', await songFromHum(melody));
}

/** With blank words it listens for what the user says or hums, unless told not to. */
export async function requestSong(
  spoken: string,
  signal?: AbortSignal,
  listenWhenBlank = true,
  status?: Status,
): Promise<SongRequestResult> {
  if (spoken.trim()) return songFromWords(spoken, signal, status);
  if (!listenWhenBlank) return NOTHING;
  const { words, pcm } = await hearRequest(signal);
  return words ? songFromWords(words, signal, status, pcm) : songFromTune(pcm, status);
}
