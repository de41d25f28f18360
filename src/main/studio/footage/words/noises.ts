// Tells a voice from a cough, a door or a chair, so that no word is taken to be said where one of them is heard.
import { VOICE_WINDOW_SAMPLES } from '../../../speech/transcription/voice/window.ts';
import { type Envelope, eachRun, levels, voicedMask } from './envelope.ts';

const WINDOW_MS = VOICE_WINDOW_SAMPLES / 16;
/** How likely a voice is somewhere in each word, and how unlikely one is where nobody speaks. */
const [SURE, UNLIKELY] = [0.8, 0.5];
/** The voice model takes a moment to notice a voice, and is unsure before the voice has died away. */
const [LATE_MS, EARLY_MS] = [4 * WINDOW_MS, 3 * WINDOW_MS];
/** A sound that stands alone. A shorter one may be the end of a word, and a longer one a voice that is far away. */
const [SHORTEST_MS, LONGEST_MS] = [100, 1500];
/** In a loud place people pause too. Between two words, the model is unsure for less. */
const LEAST_PAUSE_MS = 200;

export type Span = [startMs: number, endMs: number];

const overlaps = ([start, end]: Readonly<Span>, from: number, to: number) => start < to && end > from;

/** Where nobody speaks, however loud the street is. */
function pausesIn(voices: ArrayLike<number>): Span[] {
  const isQuiet = Uint8Array.from(voices, (voice) => (voice < UNLIKELY ? 1 : 0));
  const pauses: Span[] = [];
  eachRun(isQuiet, (isPause, from, end) => {
    const begins = from === 0 ? 0 : from * WINDOW_MS + EARLY_MS;
    const ends = end === isQuiet.length ? Infinity : end * WINDOW_MS - LATE_MS;
    if (isPause && ends - begins >= LEAST_PAUSE_MS) pauses.push([begins, ends]);
  });
  return pauses;
}

/** Where something loud is heard that is no voice. `voices` tells how likely one is in each window of the model. */
export function noisesIn(envelope: Envelope, voices: ArrayLike<number>): Span[] {
  const { hopMs } = envelope;
  const known = Array.from(voices);
  const pauses = pausesIn(voices);
  const noises: Span[] = [];
  let next = 0;
  eachRun(voicedMask(envelope), (isLoud, from, end) => {
    if (!isLoud) return;
    const [startMs, endMs] = [from * hopMs, end * hopMs];
    const length = endMs - startMs;
    const isAlone = length >= SHORTEST_MS && length <= LONGEST_MS;
    const heard = known.slice(Math.floor(startMs / WINDOW_MS), Math.ceil((endMs + LATE_MS / 2) / WINDOW_MS));
    if (isAlone && !heard.some((voice) => voice >= SURE)) {
      noises.push([startMs, endMs]);
      return;
    }
    while ((pauses[next]?.[1] ?? Infinity) <= startMs) next++;
    for (let at = next; (pauses[at]?.[0] ?? Infinity) < endMs; at++) {
      const [pauseStart, pauseEnd] = pauses[at] ?? [0, 0];
      const [begins, ends] = [Math.max(startMs, pauseStart), Math.min(endMs, pauseEnd)];
      // What runs into a voice may be its beginning, or its end.
      if (ends - begins === length || ends - begins >= LEAST_PAUSE_MS) noises.push([begins, ends]);
    }
  });
  return noises;
}

/** As if nothing but voices were heard. Where somebody is told to speak and no voice is left, all stays. */
export function withoutNoises(
  envelope: Envelope,
  noises: readonly Readonly<Span>[],
  told: readonly { start: number; end: number }[],
): Envelope {
  if (noises.length === 0) return envelope;
  const { hopMs } = envelope;
  const measured = levels(envelope);
  const db = Float32Array.from(envelope.db);
  const quieten = ([start, end]: Readonly<Span>) => db.fill(measured.floor, start / hopMs, end / hopMs);
  const mask = voicedMask(envelope, measured);
  const isSpoken = ({ start, end }: { start: number; end: number }) => {
    const own = noises.filter((noise) => overlaps(noise, start, end));
    for (let hop = Math.floor(start / hopMs); hop < end / hopMs; hop++)
      if (mask[hop] && !own.some((noise) => overlaps(noise, hop * hopMs, (hop + 1) * hopMs))) return true;
    return false;
  };
  const unsure = told.filter((segment) => !isSpoken(segment));
  for (const noise of noises)
    if (!unsure.some(({ start, end }) => overlaps(noise, start, end))) quieten(noise);
  return { hopMs, db };
}
