// How loud a sound is heard to be, by ITU-R BS.1770.
import { integratedLoudness } from '../../../shared/audio/loudness.ts';
import { percentile, powerDb } from '../../../shared/audio/statistics.ts';
import { SOUND_RATE } from './filters.ts';

export const HOP_SECONDS = 0.1;
const HOP = SOUND_RATE * HOP_SECONDS;
const SILENT_POWER = 1e-9;

/** One side, weighted as ears do it: a shelf, and a high-pass. Added to the power of each hop. */
function addPowers(samples: Float32Array, powers: number[]): void {
  let [x1, x2, y1, y2, z1, z2] = [0, 0, 0, 0, 0, 0];
  for (let hop = 0; hop < powers.length; hop++) {
    const end = Math.min(samples.length, (hop + 1) * HOP);
    let power = 0;
    for (let at = hop * HOP; at < end; at++) {
      const x = samples[at] ?? 0;
      const y =
        1.53512485958697 * x -
        2.69169618940638 * x1 +
        1.19839281085285 * x2 +
        1.69065929318241 * y1 -
        0.73248077421585 * y2;
      const z = y - 2 * y1 + y2 + 1.99004745483398 * z1 - 0.99007225036621 * z2;
      power += z * z;
      [x2, x1, y2, y1, z2, z1] = [x1, x, y1, y, z1, z];
    }
    powers[hop] = (powers[hop] ?? 0) + power / (end - hop * HOP);
  }
}

/** For each tenth of a second. What has one channel is heard on both sides. */
export function heardPowers([left, right]: readonly Float32Array[]): number[] {
  const powers = Array.from({ length: Math.ceil((left?.length ?? 0) / HOP) }, () => 0);
  if (left) addPowers(left, powers);
  if (right) addPowers(right, powers);
  return right ? powers : powers.map((power) => 2 * power);
}

/** In LUFS; -70 for silence. */
export const loudnessOf = (powers: readonly number[]) => integratedLoudness(powers, HOP_SECONDS);

/** In LUFS: what is heard while nobody speaks. */
export function noiseOf(powers: readonly number[]): number {
  const heard = powers.filter((power) => power > SILENT_POWER).toSorted((one, other) => one - other);
  return powerDb(percentile(heard, 0.1));
}
