// Tells a voice from a cough, a door or a chair, so that no word is taken to be said where one of them is heard.
import { VOICE_WINDOW_SAMPLES } from '../../../speech/transcription/voice/window.ts';
import { type Envelope, eachRun, levels, voicedMask } from './envelope.ts';

const WINDOW_MS = VOICE_WINDOW_SAMPLES / 16;
/** How likely a voice is somewhere in each word. */
const SURE = 0.8;
/** The voice model takes a moment to be sure. */
const LATE_MS = 2 * WINDOW_MS;
/** A shorter one may be the end of a word. What lasts longer may be a voice that is far away, or sings. */
const [SHORTEST_MS, LONGEST_MS] = [100, 1500];

export type Span = [startMs: number, endMs: number];

const overlaps = ([start, end]: Readonly<Span>, from: number, to: number) => start < to && end > from;

/** `voices` tells how likely a voice is in each window of the model. */
export function noisesIn(envelope: Envelope, voices: ArrayLike<number>): Span[] {
  const { hopMs } = envelope;
  const noises: Span[] = [];
  eachRun(voicedMask(envelope), (isLoud, from, end) => {
    const [startMs, endMs] = [from * hopMs, end * hopMs];
    const length = endMs - startMs;
    if (!isLoud || length < SHORTEST_MS || length > LONGEST_MS) return;
    const last = Math.ceil((endMs + LATE_MS) / WINDOW_MS);
    for (let at = Math.floor(startMs / WINDOW_MS); at < last; at++) if ((voices[at] ?? 0) >= SURE) return;
    noises.push([startMs, endMs]);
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
