// Loudness by ITU-R BS.1770, and its range by EBU Tech 3342, from the K-weighted power of each hop.
import { hopsIn, mean, percentile, powerDb, tenths } from './statistics.ts';

const SILENCE_LUFS = -70;
const LONGEST_CURVE_SEC = 600;
/** How far below the mean a window may lie and still count. */
const RELATIVE_GATE = { integrated: 10, range: 20 } as const;

const loudnessOf = (power: number) => -0.691 + powerDb(power);

/** The mean power of each window. A sound that is shorter is one window. */
function windows(kms: readonly number[], length: number, step: number): number[] {
  if (kms.length === 0) return [];
  if (kms.length < length) return [mean(kms)];
  const powers: number[] = [];
  for (let start = 0; start + length <= kms.length; start += step) {
    let power = 0;
    for (let hop = start; hop < start + length; hop++) power += kms[hop] ?? 0;
    powers.push(power / length);
  }
  return powers;
}

/** What is loud enough to count. */
function gated(powers: readonly number[], relativeGate: number): readonly number[] {
  const heard = powers.filter((power) => loudnessOf(power) > SILENCE_LUFS);
  const threshold = loudnessOf(mean(heard)) - relativeGate;
  const loud = heard.filter((power) => loudnessOf(power) > threshold);
  return loud.length > 0 ? loud : heard;
}

/** In LUFS; -70 for silence. */
export function integratedLoudness(kms: readonly number[], hopSec: number): number {
  const blocks = windows(kms, hopsIn(0.4, hopSec), hopsIn(0.1, hopSec));
  const kept = gated(blocks, RELATIVE_GATE.integrated);
  return kept.length > 0 ? tenths(loudnessOf(mean(kept))) : SILENCE_LUFS;
}

/** In LU: how far the quiet parts lie from the loud ones. */
export function loudnessRange(kms: readonly number[], hopSec: number): number {
  const kept = gated(windows(kms, hopsIn(3, hopSec), hopsIn(0.1, hopSec)), RELATIVE_GATE.range);
  const ascending = kept.map(loudnessOf).toSorted((first, second) => first - second);
  return tenths(percentile(ascending, 0.95) - percentile(ascending, 0.1));
}

/** One value for each second, so that its place in the list is its time. */
export function loudnessCurve(kms: readonly number[], hopSec: number): number[] {
  const seconds = Math.min(
    LONGEST_CURVE_SEC,
    Math.max(Math.min(1, kms.length), Math.round(kms.length * hopSec)),
  );
  return Array.from({ length: seconds }, (_, second) => {
    const hops = kms.slice(Math.round(second / hopSec), Math.round((second + 1) / hopSec));
    return tenths(Math.max(SILENCE_LUFS, loudnessOf(mean(hops))));
  });
}
