// How loud a recording is over time, and from that where someone speaks.
import { clamp } from '../../../../shared/basics/numbers.ts';

export interface Envelope {
  hopMs: number;
  /** A level in decibels for each hop. */
  db: ArrayLike<number>;
}

export interface Levels {
  floor: number;
  speech: number;
  /** What is louder is a voice. */
  threshold: number;
}

export const ENVELOPE_HOP_MS = 10;
const NOTHING_HEARD: Levels = { floor: -90, speech: -20, threshold: -50 };
const QUIETEST_FLOOR = -90;
const LOUDEST = 127;
/** Levels are measured to a tenth of a decibel. */
const STEPS = 10;
/** A voice is at least this much louder than the room. */
const LEAST_RISE = 6;
/** How far between the room and the voice the threshold lies. */
const THRESHOLD_SHARE = 0.33;
/** Shorter dips belong to the voice around them. */
const BRIDGE_MS = 90;

export function levels({ db }: Envelope): Levels {
  // Counted and not sorted, as a long recording has hundreds of thousands.
  const counts = new Uint32Array((LOUDEST - QUIETEST_FLOOR) * STEPS + 1);
  let count = 0;
  for (let hop = 0; hop < db.length; hop++) {
    const level = db[hop] ?? NaN;
    if (!Number.isFinite(level)) continue;
    const step = Math.round(clamp(level, QUIETEST_FLOOR, LOUDEST) * STEPS) - QUIETEST_FLOOR * STEPS;
    counts[step] = (counts[step] ?? 0) + 1;
    count++;
  }
  if (count === 0) return NOTHING_HEARD;
  const quantile = (share: number) => {
    let left = Math.floor(share * (count - 1));
    const step = counts.findIndex((times) => (left -= times) < 0);
    return (QUIETEST_FLOOR * STEPS + step) / STEPS;
  };
  const floor = quantile(0.1);
  const speech = Math.max(floor + LEAST_RISE, quantile(0.9));
  return { floor, speech, threshold: floor + Math.max(LEAST_RISE, THRESHOLD_SHARE * (speech - floor)) };
}

/** Calls back for each run of hops that are all voiced, or all not, from `from` up to `end`. */
export function eachRun(
  mask: Uint8Array,
  onRun: (isVoiced: boolean, from: number, end: number) => void,
): void {
  for (let from = 0, end = 0; from < mask.length; from = end) {
    const flag = mask[from];
    while (end < mask.length && mask[end] === flag) end++;
    onRun(flag === 1, from, end);
  }
}

/** A 1 for each hop in which someone speaks. */
export function voicedMask(
  envelope: Envelope,
  { threshold }: Levels = levels(envelope),
  bridgeMs = BRIDGE_MS,
): Uint8Array {
  const { db, hopMs } = envelope;
  const mask = new Uint8Array(db.length);
  for (let hop = 0; hop < db.length; hop++) mask[hop] = (db[hop] ?? -Infinity) > threshold ? 1 : 0;
  const bridge = Math.max(1, Math.round(bridgeMs / hopMs));
  const dips: [from: number, end: number][] = [];
  eachRun(mask, (isVoiced, from, end) => {
    if (!isVoiced && from > 0 && end < mask.length && end - from <= bridge) dips.push([from, end]);
  });
  for (const [from, end] of dips) mask.fill(1, from, end);
  return mask;
}

/** Stretches without a voice that last at least `minMs`, in milliseconds. */
export function silentRuns(
  envelope: Envelope,
  minMs: number,
  measured = levels(envelope),
): [startMs: number, endMs: number][] {
  const { hopMs } = envelope;
  const runs: [number, number][] = [];
  eachRun(voicedMask(envelope, measured), (isVoiced, from, end) => {
    if (!isVoiced && (end - from) * hopMs >= minMs) runs.push([from * hopMs, end * hopMs]);
  });
  return runs;
}
