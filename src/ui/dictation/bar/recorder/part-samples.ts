// Finds where to part two neighbouring pieces: at a quiet moment of the sound that they share, so that a recogniser hears
// each word once, and whole. Of a phrase that is cut off, it would make up the end.
import { sum } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../shared/transcription/local-models.ts';

const PER_MS = LOCAL_SAMPLE_RATE / SECOND_MS;
/** The shortest gap between two words. */
const QUIET_MS = 60;
const STEP_MS = 10;
/** Of a longer one, the recorder keeps no more. */
const LONGEST_PAUSE_MS = 500;
/** A pause is not equally quiet all along. */
const PAUSE_LOUDNESS = 4;
/** The next recorder begins a little after the cut. */
const START_MS = 30;
/** The next piece is placed by this much of the sound that both have, shortly before the end. */
const PROBE_MS = 600;
const AFTER_PROBE_MS = 100;
/** So many samples are compared as one: few enough that it does not matter where the first of them begins. */
const COARSE = 4;
const LEAST_LIKENESS = 0.6;

/** What of a piece's samples is its own. The rest is left to its neighbours. */
export interface OwnSound {
  start: number;
  end: number;
}

/** How a piece goes on in the next one. */
interface Joint {
  probe: Float32Array;
  /** Where in the next piece the probe begins at the latest. */
  latest: number;
  /** From the beginning of the probe to where the pieces are parted. */
  distance: number;
}

function energy(samples: Float32Array, start: number, length: number): number {
  let total = 0;
  for (let at = start; at < start + length; at++) total += (samples[at] ?? 0) ** 2;
  return total;
}

/**
 * The middle of the longest pause that reaches past `from`, or as near to it as that allows: between sentences a
 * recogniser has nothing to make up. The recorder cuts in a pause, so that one began before.
 */
function longestPause(samples: Float32Array, from: number): number {
  const length = QUIET_MS * PER_MS;
  const step = STEP_MS * PER_MS;
  const begin = Math.max(0, from - LONGEST_PAUSE_MS * PER_MS);
  const steps = Math.floor((samples.length - length - begin) / step) + 1;
  const energies = Array.from({ length: steps }, (_, at) => energy(samples, begin + at * step, length));
  const firstShared = Math.max(0, Math.ceil((from - length - begin) / step));
  const quiet = Math.min(...energies.slice(firstShared)) * PAUSE_LOUDNESS;
  let longest = { first: 0, count: 0 };
  let first = 0;
  for (const [at, found] of energies.entries()) {
    if (found > quiet) first = at + 1;
    else if (at >= firstShared && at + 1 - first > longest.count) longest = { first, count: at + 1 - first };
  }
  const middle = begin + (longest.first + (longest.count - 1) / 2) * step + length / 2;
  return Math.max(from, Math.round(middle));
}

function coarse(samples: Float32Array): Float32Array {
  const blocks = Math.floor(samples.length / COARSE);
  return Float32Array.from({ length: blocks }, (_, block) =>
    sum(samples.subarray(block * COARSE, (block + 1) * COARSE)),
  );
}

/** Where `probe` begins in the samples, or null when it is not there. */
function findSound(samples: Float32Array, probe: Float32Array): number | null {
  const [sound, wanted] = [coarse(samples), coarse(probe)];
  const wantedEnergy = energy(wanted, 0, wanted.length);
  let heardEnergy = energy(sound, 0, wanted.length);
  let best: { at: number | null; likeness: number } = { at: null, likeness: LEAST_LIKENESS };
  for (let at = 0; at + wanted.length <= sound.length; at++) {
    let product = 0;
    for (let offset = 0; offset < wanted.length; offset++)
      product += (sound[at + offset] ?? 0) * (wanted[offset] ?? 0);
    const likeness = product / Math.sqrt(wantedEnergy * heardEnergy);
    if (likeness > best.likeness) best = { at: at * COARSE, likeness };
    heardEnergy += (sound[at + wanted.length] ?? 0) ** 2 - (sound[at] ?? 0) ** 2;
  }
  return best.at;
}

function startIn(samples: Float32Array, { probe, latest, distance }: Joint): number {
  const found = findSound(samples.subarray(0, latest + probe.length), probe);
  return found === null ? 0 : Math.max(0, found + distance);
}

/** Goes through the pieces of one dictation, in their order. */
export class SampleParter {
  /** By the piece in front of them. */
  readonly #joints = new Map<number, Joint>();

  /** `overlapMs`: how much of the piece's sound the next one has too. */
  part(index: number, samples: Float32Array, overlapMs = 0): OwnSound {
    const before = this.#joints.get(index - 1);
    const start = before ? startIn(samples, before) : 0;
    const from = samples.length - Math.round((overlapMs - START_MS) * PER_MS);
    const probeAt = samples.length - (PROBE_MS + AFTER_PROBE_MS) * PER_MS;
    // What is shared has to hold the probe, also when the next recorder is late.
    if (from <= start || from > probeAt) return { start, end: samples.length };
    const end = longestPause(samples, from);
    const probe = samples.slice(probeAt, probeAt + PROBE_MS * PER_MS);
    this.#joints.set(index, { probe, latest: probeAt - from + START_MS * PER_MS, distance: end - probeAt });
    return { start, end };
  }
}
