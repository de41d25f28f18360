// Finds where sounds begin, and the tempo that they keep.
import { clamp, placeIn, roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { deviation, hopsIn, mean } from '../../../../shared/audio/statistics.ts';

const SHORTEST_FOR_TEMPO_SEC = 4;
/** The lags of 200 and 60 beats per minute. */
const SHORTEST_BEAT_SEC = 0.3;
const LONGEST_BEAT_SEC = 1;

export interface Tempo {
  /** 0 when none was found. */
  bpm: number;
  confidence: number;
  /** When the first beat falls. */
  phaseSec: number;
}

const NO_TEMPO: Tempo = { bpm: 0, confidence: 0, phaseSec: 0 };

/** Puts one value in the place of another, and keeps the list ascending. */
function exchange(ascending: number[], leaving: number, entering: number): void {
  let at = placeIn(ascending, leaving);
  for (; at + 1 < ascending.length && (ascending[at + 1] ?? 0) < entering; at++)
    ascending[at] = ascending[at + 1] ?? 0;
  for (; at > 0 && (ascending[at - 1] ?? 0) > entering; at--) ascending[at] = ascending[at - 1] ?? 0;
  ascending[at] = entering;
}

/** How far the flux of each hop stands above what is usual around it. */
export function onsetEnvelope(flux: readonly number[], hopSec: number): number[] {
  const reach = Math.max(3, Math.round(0.25 / hopSec));
  const around = flux.slice(0, reach).toSorted((first, second) => first - second);
  return flux.map((value, hop) => {
    const entering = flux[hop + reach];
    const leaving = flux[hop - reach - 1];
    if (entering !== undefined && leaving !== undefined) exchange(around, leaving, entering);
    else if (entering !== undefined) around.splice(placeIn(around, entering), 0, entering);
    else if (leaving !== undefined) around.splice(placeIn(around, leaving), 1);
    return Math.max(0, value - (around[around.length >> 1] ?? 0));
  });
}

/** The hops at which sounds begin. */
export function pickOnsets(envelope: readonly number[], hopSec: number): number[] {
  if (envelope.length < 3) return [];
  const average = mean(envelope);
  const threshold = average + deviation(envelope, average);
  const gap = hopsIn(0.05, hopSec);
  const onsets: number[] = [];
  for (let hop = 1; hop < envelope.length - 1; hop++) {
    const value = envelope[hop] ?? 0;
    const isPeak = value > threshold && value >= (envelope[hop - 1] ?? 0) && value > (envelope[hop + 1] ?? 0);
    if (isPeak && hop - (onsets.at(-1) ?? -gap) >= gap) onsets.push(hop);
  }
  return onsets;
}

/** The sum of the products of values that lie `lag` apart. */
function productsAt(values: Float64Array, lag: number): number {
  let products = 0;
  for (let at = lag; at < values.length; at++) products += (values[at] ?? 0) * (values[at - lag] ?? 0);
  return products;
}

/** How alike the envelope is to itself, so many hops later. */
function selfLikeness(envelope: readonly number[]): (lag: number) => number {
  const centred = new Float64Array(envelope.length);
  for (const [hop, value] of envelope.entries())
    centred[hop] = 0.25 * (envelope[hop - 1] ?? value) + 0.5 * value + 0.25 * (envelope[hop + 1] ?? value);
  const average = sum(centred) / centred.length;
  for (const [hop, value] of centred.entries()) centred[hop] = value - average;
  const squares = productsAt(centred, 0);
  const known = new Map<number, number>();
  return (lag) => {
    const likeness = known.get(lag) ?? (squares > 1e-9 ? productsAt(centred, lag) / squares : 0);
    known.set(lag, likeness);
    return likeness;
  };
}

/** The start from which steps of `lag` hops meet the strongest onsets. */
function firstBeat(envelope: readonly number[], lag: number): number {
  let best = { start: 0, strength: -1 };
  for (let start = 0; start < Math.ceil(lag); start++) {
    let strength = 0;
    for (let beat = start; Math.round(beat) < envelope.length; beat += lag)
      strength += envelope[Math.round(beat)] ?? 0;
    if (strength > best.strength) best = { start, strength };
  }
  return best.start;
}

export function estimateTempo(envelope: readonly number[], hopSec: number): Tempo {
  if (envelope.length * hopSec < SHORTEST_FOR_TEMPO_SEC) return NO_TEMPO;
  const likeness = selfLikeness(envelope);
  const shortest = Math.max(1, Math.floor(SHORTEST_BEAT_SEC / hopSec));
  let best = { lag: 0, score: 0 };
  for (let lag = shortest; lag <= Math.ceil(LONGEST_BEAT_SEC / hopSec); lag++) {
    const octaves = Math.log2(60 / (lag * hopSec) / 120);
    const twice = 2 * lag < envelope.length ? likeness(2 * lag) : 0;
    const score = (likeness(lag) + 0.5 * twice) * Math.exp(-0.5 * (octaves / 0.9) ** 2);
    if (score > best.score) best = { lag, score };
  }
  const { lag } = best;
  const centre = likeness(lag);
  if (lag === 0 || centre <= 0.05) return NO_TEMPO;

  // The true beat lies between two hops.
  const [before, after] = [likeness(Math.max(shortest, lag - 1)), likeness(lag + 1)];
  const bend = before - 2 * centre + after;
  const offset = bend === 0 ? 0 : clamp((0.5 * (before - after)) / bend, -0.5, 0.5);
  const refined = lag + offset;
  return {
    bpm: roundTo(60 / (refined * hopSec), 1),
    confidence: roundTo(clamp(centre, 0, 1), 2),
    phaseSec: roundTo(firstBeat(envelope, refined) * hopSec, 2),
  };
}
