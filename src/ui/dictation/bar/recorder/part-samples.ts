// Finds where to part two neighbouring pieces: at a quiet moment of the sound that they share, so that a recogniser hears
// each word once, and whole. Of a phrase that is cut off, it would make up the end.
import { sum } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../shared/transcription/local-models.ts';

const PER_MS = LOCAL_SAMPLE_RATE / SECOND_MS;
/** The shortest gap between two words. */
const QUIET_MS = 60;
const STEP_MS = 10;
/** The next recorder begins a little after the cut. */
const START_MS = 60;
/** The sound after the quiet moment is looked for in the next piece. In less than this there may be no speech. */
const LEAST_PROBE_MS = 600;
const PROBE_MS = 800;
/** So many samples are compared as one, which is enough to find speech again. */
const COARSE = 16;
const LEAST_LIKENESS = 0.6;

/** What of a piece's samples is its own. The rest is left to its neighbours. */
export interface OwnSound {
  start: number;
  end: number;
}

function energy(samples: Float32Array, start: number, length: number): number {
  let total = 0;
  for (let at = start; at < start + length; at++) total += (samples[at] ?? 0) ** 2;
  return total;
}

function quietestMoment(samples: Float32Array, from: number): number {
  const length = QUIET_MS * PER_MS;
  const last = samples.length - LEAST_PROBE_MS * PER_MS;
  let quietest = { at: samples.length, energy: Infinity };
  for (let at = from; at <= last; at += STEP_MS * PER_MS) {
    const found = energy(samples, at, length);
    if (found < quietest.energy) quietest = { at: at + length / 2, energy: found };
  }
  return quietest.at;
}

function coarse(samples: Float32Array): Float32Array {
  const blocks = Math.floor(samples.length / COARSE);
  return Float32Array.from({ length: blocks }, (_, block) =>
    sum(samples.subarray(block * COARSE, (block + 1) * COARSE)),
  );
}

/** Where `probe` begins in the samples, or 0 when it is not there. */
function findSound(samples: Float32Array, probe: Float32Array): number {
  const [sound, wanted] = [coarse(samples), coarse(probe)];
  const wantedEnergy = energy(wanted, 0, wanted.length);
  let heardEnergy = energy(sound, 0, wanted.length);
  let best = { at: 0, likeness: LEAST_LIKENESS };
  for (let at = 0; at + wanted.length <= sound.length; at++) {
    let product = 0;
    for (let offset = 0; offset < wanted.length; offset++)
      product += (sound[at + offset] ?? 0) * (wanted[offset] ?? 0);
    const likeness = product / Math.sqrt(wantedEnergy * heardEnergy);
    if (likeness > best.likeness) best = { at, likeness };
    heardEnergy += (sound[at + wanted.length] ?? 0) ** 2 - (sound[at] ?? 0) ** 2;
  }
  return best.at * COARSE;
}

/** Goes through the pieces of one dictation, in their order. */
export class SampleParter {
  /** By piece, the sound that it leaves to the next one, and how far into that it may begin. */
  readonly #leftOver = new Map<number, { sound: Float32Array; latest: number }>();

  /** `overlapMs`: how much of the piece's sound the next one has too. */
  part(index: number, samples: Float32Array, overlapMs = 0): OwnSound {
    const before = this.#leftOver.get(index - 1);
    const start = before
      ? findSound(samples.subarray(0, before.latest + before.sound.length), before.sound)
      : 0;
    const overlap = Math.round((overlapMs - START_MS) * PER_MS);
    const from = samples.length - overlap;
    const end = overlap > 0 && from > start ? quietestMoment(samples, from) : samples.length;
    if (end < samples.length) {
      this.#leftOver.set(index, { sound: samples.slice(end, end + PROBE_MS * PER_MS), latest: overlap });
    }
    return { start, end };
  }
}
