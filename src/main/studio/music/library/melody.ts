// A tune as the steps between its notes, so that the key it is hummed in does not matter.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { rmsOf } from '../../../../shared/audio/levels.ts';

const MIN_HZ = 70;
const MAX_HZ = 700;
const PITCH_RATE = 8000;
/** Of the samples that come in at 16 kHz. */
const DECIMATE = 2;
const FRAME = 512;
const HOP = 256;
const VOICED = 0.68;
/** The first lag that comes this close to the best is taken: later ones are octaves below. */
const PEAK_TOLERANCE = 0.85;
const MIN_RMS = 0.004;

const SHORTEST_LAG = Math.max(2, Math.floor(PITCH_RATE / MAX_HZ));
const LONGEST_LAG = Math.min(FRAME - 1, Math.ceil(PITCH_RATE / MIN_HZ));

const MIN_NOTE_FRAMES = 3;
const NOTE_TOLERANCE = 0.85;
const MAX_INTERVAL = 24;

const PACKED_ZERO = 57;

function halfRate(samples: Float32Array): Float32Array {
  const halved = new Float32Array(Math.floor(samples.length / DECIMATE));
  for (let index = 0; index < halved.length; index++)
    halved[index] = ((samples[2 * index] ?? 0) + (samples[2 * index + 1] ?? 0)) / 2;
  return halved;
}

/** How alike the frame is to itself, a lag later. */
function likeness(frame: Float32Array, lag: number, squares: Float64Array): number {
  let product = 0;
  const length = frame.length - lag;
  for (let index = 0; index < length; index++) product += (frame[index] ?? 0) * (frame[index + lag] ?? 0);
  const energy = (squares[length] ?? 0) * ((squares[frame.length] ?? 0) - (squares[lag] ?? 0));
  return energy > 0 ? product / Math.sqrt(energy) : 0;
}

function refinedLag(lag: number, before: number, at: number, after: number): number {
  const curve = 2 * (2 * at - before - after);
  const shift = (after - before) / curve;
  return Math.abs(curve) > 1e-9 && Math.abs(shift) <= 0.5 ? lag + shift : lag;
}

/** The frame's note number, 69 for 440 Hz; NaN when it has no pitch. */
function pitchOf(frame: Float32Array): number {
  if (rmsOf(frame) < MIN_RMS) return NaN;
  const squares = new Float64Array(frame.length + 1);
  frame.forEach((sample, index) => (squares[index + 1] = (squares[index] ?? 0) + sample * sample));
  const alike = new Float64Array(LONGEST_LAG + 1);
  let best = 0;
  for (let lag = SHORTEST_LAG; lag <= LONGEST_LAG; lag++) {
    const value = likeness(frame, lag, squares);
    alike[lag] = value;
    best = Math.max(best, value);
  }
  if (best < VOICED) return NaN;
  for (let lag = SHORTEST_LAG + 1; lag < LONGEST_LAG; lag++) {
    const [before = 0, at = 0, after = 0] = alike.subarray(lag - 1, lag + 2);
    if (at < PEAK_TOLERANCE * best || at < before || at < after) continue;
    const hertz = PITCH_RATE / refinedLag(lag, before, at, after);
    return hertz < MIN_HZ || hertz > MAX_HZ ? NaN : 69 + 12 * Math.log2(hertz / 440);
  }
  return NaN;
}

/** One note number for each frame, NaN where there is no pitch. */
function pitchTrack(samples: Float32Array): Float64Array {
  const sound = halfRate(samples);
  const frames = Math.max(0, Math.floor((sound.length - FRAME) / HOP) + 1);
  return Float64Array.from({ length: frames }, (_, index) =>
    pitchOf(sound.subarray(index * HOP, index * HOP + FRAME)),
  );
}

const meanOf = (run: readonly number[]) => sum(run) / run.length;

/** The steps between the notes that were held, in whole semitones. */
function melodyOf(pitches: Iterable<number>): number[] {
  const notes: number[] = [];
  let run: number[] = [];
  const close = () => {
    if (run.length >= MIN_NOTE_FRAMES) notes.push(meanOf(run));
    run = [];
  };
  for (const pitch of pitches) {
    if (Number.isNaN(pitch)) {
      close();
      continue;
    }
    if (run.length > 0 && Math.abs(pitch - meanOf(run)) > NOTE_TOLERANCE) close();
    run.push(pitch);
  }
  close();
  return notes
    .slice(1)
    .map((note, index) => clamp(Math.round(note - (notes[index] ?? 0)), -MAX_INTERVAL, MAX_INTERVAL));
}

export function melodyFromPcm(samples: Float32Array): number[] {
  return melodyOf(pitchTrack(samples));
}

/** One character for each interval. */
export function packMelody(melody: readonly number[]): string {
  return melody.map((interval) => String.fromCharCode(interval + PACKED_ZERO)).join('');
}

export function unpackMelody(packed: string): number[] {
  return Array.from(packed, (character) => character.charCodeAt(0) - PACKED_ZERO);
}
