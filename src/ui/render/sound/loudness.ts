// How loud a sound is heard to be, by ITU-R BS.1770.
import { integratedLoudness } from '../../../shared/audio/loudness.ts';
import { percentile, powerDb } from '../../../shared/audio/statistics.ts';
import { SOUND_RATE } from './filters.ts';

export const HOP_SECONDS = 0.1;
const SILENT_POWER = 1e-9;

/** A shelf and a high-pass, as ears weigh a sound. Their numbers depend on its rate. */
function weightingAt(rate: number) {
  const shelf = Math.tan((Math.PI * 1681.974450955533) / rate);
  const pass = Math.tan((Math.PI * 38.13547087602444) / rate);
  const high = 10 ** (3.999843853973347 / 20);
  const [bend, slope] = [
    (high ** 0.4996667741545416 * shelf) / 0.7071752369554196,
    shelf / 0.7071752369554196,
  ];
  const [shelfA0, passSlope] = [1 + slope + shelf ** 2, pass / 0.5003270373238773];
  const passA0 = 1 + passSlope + pass ** 2;
  return {
    b0: (high + bend + shelf ** 2) / shelfA0,
    b1: (2 * (shelf ** 2 - high)) / shelfA0,
    b2: (high - bend + shelf ** 2) / shelfA0,
    a1: (2 * (shelf ** 2 - 1)) / shelfA0,
    a2: (1 - slope + shelf ** 2) / shelfA0,
    c1: (2 * (pass ** 2 - 1)) / passA0,
    c2: (1 - passSlope + pass ** 2) / passA0,
  };
}

/** Adds one side to the power of each hop. */
function addPowers(samples: Float32Array, powers: number[], rate: number): void {
  const { b0, b1, b2, a1, a2, c1, c2 } = weightingAt(rate);
  const hopLength = Math.round(rate * HOP_SECONDS);
  let [x1, x2, y1, y2, z1, z2] = [0, 0, 0, 0, 0, 0];
  for (let hop = 0; hop < powers.length; hop++) {
    const end = Math.min(samples.length, (hop + 1) * hopLength);
    let power = 0;
    for (let at = hop * hopLength; at < end; at++) {
      const x = samples[at] ?? 0;
      const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      const z = y - 2 * y1 + y2 - c1 * z1 - c2 * z2;
      power += z * z;
      x2 = x1;
      x1 = x;
      y2 = y1;
      y1 = y;
      z2 = z1;
      z1 = z;
    }
    powers[hop] = (powers[hop] ?? 0) + power / Math.max(1, end - hop * hopLength);
  }
}

/** For each tenth of a second. What has one channel is heard on both sides. */
export function heardPowers([left, right]: readonly Float32Array[], rate = SOUND_RATE): number[] {
  const hops = Math.ceil((left?.length ?? 0) / Math.round(rate * HOP_SECONDS));
  const powers = Array.from({ length: hops }, () => 0);
  if (left) addPowers(left, powers, rate);
  if (right) addPowers(right, powers, rate);
  return right ? powers : powers.map((power) => 2 * power);
}

/** In LUFS; -70 for silence. */
export const loudnessOf = (powers: readonly number[]) => integratedLoudness(powers, HOP_SECONDS);

/** In LUFS: what is heard while nobody speaks. */
export function noiseOf(powers: readonly number[]): number {
  const heard = powers.filter((power) => power > SILENT_POWER).toSorted((one, other) => one - other);
  return powerDb(percentile(heard, 0.1));
}

/** How much quieter both sides are together on one speaker, as phones have it, in decibels. Wide sounds cancel out. */
export function lostOnOneSpeaker([left, right]: readonly Float32Array[]): number {
  if (!left || !right) return 0;
  const together = left.map((sample, at) => (sample + (right[at] ?? 0)) / 2);
  return loudnessOf(heardPowers([left, right])) - loudnessOf(heardPowers([together]));
}
