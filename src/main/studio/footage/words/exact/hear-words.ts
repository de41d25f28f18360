// Times words by their sound, once somebody cuts or mutes them: the times of a transcript are too rough for that.
import { setImmediate } from 'node:timers/promises';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { MINUTE_MS, SECOND_MS, sleep } from '../../../../../shared/basics/time.ts';
import { SCRIPT_TESTS } from '../../../../../shared/language/scripts.ts';
import { espeakFor } from '../../../../../shared/speech/voices.ts';
import { logger } from '../../../../core/log/logger.ts';
import { WorkerClient } from '../../../../core/workers/client.ts';
import { voiceModelPath } from '../../../../speech/transcription/voice/somebody-speaks.ts';
import { diacritiserOnDisk, fetchDiacritiser } from '../../../../speech/synthesis/models/diacritiser.ts';
import { AudioSource } from '../../../media/recordings/audio-source.ts';
import { envelopeOf, type FootageCache, voicesOf, writeCache } from '../../store/footage-cache.ts';
import type { FootageWord } from '../align-words.ts';
import { type Envelope, voicedMask } from '../envelope.ts';
import { noisesIn, type Span } from '../noises.ts';
import { phrasesAt } from '../phrase-at.ts';
import { loneVoices, unwrittenFiller } from '../unwritten-fillers.ts';
import type { WordTimesApi } from './word-times.worker.ts';

const log = logger('footage');

/** How far the sound of a sentence may reach beyond its rough times. */
const BESIDE_MS = 60;
/** A shorter dip belongs to the sounds of a word. */
const DIP_MS = 20;
/** Sentences that run into each other are timed as one, up to here. */
const LONGEST_RUN_MS = 20 * SECOND_MS;
const FETCH_MS = 4 * SECOND_MS;
const LOAD_AND_TIME_MS = 30 * SECOND_MS;

/** A filler between pauses is timed well already, and no voice says it like another. */
const isApart = ({ filler, joined }: FootageWord) => filler === true && !joined;

function isPartedFrom(word: FootageWord, run: readonly FootageWord[]): boolean {
  const [first, last] = [run[0], run.at(-1)];
  if (!first || !last || isApart(last) || isApart(word)) return true;
  const isJoined = word.s - last.e < DIP_MS && word.e - first.s < LONGEST_RUN_MS;
  return last.seg !== word.seg && !isJoined;
}

/** The words of a sentence, up to the next filler. */
function runsOf(words: readonly FootageWord[]): FootageWord[][] {
  const runs: FootageWord[][] = [];
  for (const word of words) {
    const run = runs.at(-1);
    if (!run || isPartedFrom(word, run)) runs.push([word]);
    else run.push(word);
  }
  return runs;
}

/** Fetched once. Whoever has no connection does not wait long for it, and one that is slow gets it for the next time. */
async function diacritiserFor(text: string): Promise<string | undefined> {
  if (!SCRIPT_TESTS.Arabic.test(text)) return undefined;
  const fetched = fetchDiacritiser(AbortSignal.timeout(MINUTE_MS)).catch((error: unknown) =>
    log.warn(`words are timed without Arabic vowel marks: ${errorMessage(error)}`),
  );
  await Promise.race([fetched, sleep(FETCH_MS)]);
  return diacritiserOnDisk();
}

/** The recording with exact times for the sentences in which one of the phrases is said. */
export function hearWords(cache: FootageCache, phrases: readonly string[]): Promise<FootageCache> {
  return timeExactly(
    cache,
    phrases.flatMap((phrase) => phrasesAt(phrase, cache.words).flat()),
  );
}

/**
 * The words of a recording, for cutting fillers out of it: with exact times for those that no pause parts from the words
 * beside them, and with those that the recogniser has left out.
 */
export async function hearFillers(cache: FootageCache): Promise<FootageWord[]> {
  const joined = cache.words.filter((word) => word.filler && word.joined);
  const { words } = await timeExactly(cache, joined);
  // Looking through a long recording takes a moment, and everything else waits for it.
  await setImmediate();
  const fillers = loneVoices(envelopeOf(cache), words, cache.noises).map(unwrittenFiller);
  return [...words, ...fillers].toSorted((one, other) => one.s - other.s);
}

/** Whole windows of the voice model. */
const PIECE_MS = MINUTE_MS;

/** Where something loud is heard that is no voice. Words are timed a little worse where that cannot be found out. */
export async function hearNoises(path: string, envelope: Envelope, signal?: AbortSignal): Promise<Span[]> {
  const durationMs = envelope.db.length * envelope.hopMs;
  const voices: number[] = [];
  try {
    await withSound(path, async (source, worker) => {
      for (let from = 0; from < durationMs && !signal?.aborted; from += PIECE_MS) {
        const wav = await source.wav(from, Math.min(durationMs, from + PIECE_MS));
        voices.push(...(await worker.request('voices', { wav, model: voiceModelPath() }, LOAD_AND_TIME_MS)));
      }
    });
  } catch (error) {
    log.warn(`noises are taken for voices: ${errorMessage(error)}`);
    return [];
  }
  return noisesIn(envelope, voices);
}

async function withSound(
  path: string,
  work: (source: AudioSource, worker: WorkerClient<WordTimesApi>) => Promise<void>,
): Promise<void> {
  const source = new AudioSource();
  const worker = new WorkerClient<WordTimesApi>('word-times');
  try {
    await source.open(path);
    await work(source, worker);
  } finally {
    worker.stop();
    await source.close();
  }
}

/** Each with its whole sentence. What was heard is kept. */
async function timeExactly(cache: FootageCache, chosen: readonly FootageWord[]): Promise<FootageCache> {
  const wanted = new Set(chosen.filter(({ exact }) => !exact).map(({ i }) => i));
  const runs = runsOf(cache.words).filter((run) => run.length > 1 && run.some(({ i }) => wanted.has(i)));
  if (runs.length === 0) return cache;

  const envelope = voicesOf(cache);
  const mask = voicedMask(envelope, undefined, DIP_MS);
  const words = [...cache.words];
  const spoken = runs.flat().map(({ w }) => w);
  const diacritiser = await diacritiserFor(spoken.join(' '));
  await withSound(cache.path, async (source, worker) => {
    for (const run of runs) {
      const [first = 0, last = 0] = [run[0]?.i, run.at(-1)?.i];
      const { hopMs } = envelope;
      const hop = Math.floor(Math.max(0, (run[0]?.s ?? 0) - BESIDE_MS) / hopMs);
      const endHop = Math.ceil(Math.min(cache.durationMs, (run.at(-1)?.e ?? 0) + BESIDE_MS) / hopMs);
      const texts = run.map(({ w }) => w);
      const text = texts.join(' ');
      const times = await worker.request(
        'time',
        {
          wav: await source.wav(hop * hopMs, endHop * hopMs),
          voiced: mask.slice(hop, endHop),
          words: texts,
          voice: espeakFor(SCRIPT_TESTS.Arabic.test(text) ? 'ar' : 'en') ?? 'en',
          diacritiser,
        },
        LOAD_AND_TIME_MS,
      );
      const from = Math.max(0, words[first - 1]?.e ?? 0);
      const to = words[last + 1]?.s ?? cache.durationMs;
      for (const [at, { start, end }] of (times ?? []).entries()) {
        const word = run[at];
        const [s, e] = [start, end].map((ms) => Math.round(Math.min(to, Math.max(from, hop * hopMs + ms))));
        if (word && s !== undefined && e !== undefined) words[word.i] = { ...word, s, e, exact: true };
      }
    }
  });
  const heard = { ...cache, words };
  writeCache(heard);
  return heard;
}
