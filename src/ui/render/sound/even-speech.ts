// Brings sentences that are much quieter than the others near to them, as when only one of two people is close to the
// microphone.
import { percentile } from '../../../shared/audio/statistics.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import { fromDecibels, type GainPoint, type Region } from './ducking.ts';
import { HOP_SECONDS, loudnessOf } from './loudness.ts';

/** Louder than most. The very loudest may be a laugh. */
const LOUD_SHARE = 0.9;
/** How far a sentence may lie under the loud ones. People speak no more evenly than this. */
const NEAR_DB = 3;
const MOST_DB = 20;
/** What lies further under them is hardly speech. */
const SILENT_DB = 35;

/** The gain changes in pauses: this long after a sentence, and before the next one. */
const [HOLD_SECONDS, RAMP_SECONDS] = [0.06, 0.2];
/** Between two people who hardly pause. */
const LEAST_RAMP_SECONDS = 0.02;
/** In a longer pause the noise would be heard to rise. */
const LONG_PAUSE_SECONDS = 0.8;

/** What is heard from a moment on, as a power for each hop. */
export interface HeardPowers {
  at: number;
  powers: readonly number[];
}

export interface SentenceLift {
  region: Region;
  byDb: number;
  /** After the lift. */
  powers: number[];
}

export function liftsOf(sentences: readonly Region[], heard: readonly HeardPowers[]): SentenceLift[] {
  const powersIn = ([start, end]: Region) =>
    heard.flatMap(({ at, powers }) =>
      powers.filter((_, hop) => {
        const middle = at + (hop + 0.5) * HOP_SECONDS;
        return middle >= start && middle < end;
      }),
    );
  const said = sentences.map((region) => {
    const powers = powersIn(region);
    return { region, powers, lufs: loudnessOf(powers) };
  });
  const levels = said.map(({ lufs }) => lufs).toSorted((one, other) => one - other);
  const loud = percentile(levels, LOUD_SHARE);
  return said.map(({ region, powers, lufs }) => {
    const under = loud - lufs;
    const byDb = under > SILENT_DB ? 0 : clamp(under - NEAR_DB, 0, MOST_DB);
    return { region, byDb, powers: powers.map((power) => power * fromDecibels(byDb) ** 2) };
  });
}

const holdIn = (pause: number) => Math.min(HOLD_SECONDS, (pause - LEAST_RAMP_SECONDS) / 2);

/** `gain` is that of everything else. */
export function liftPoints(lifts: readonly SentenceLift[], gain: number): GainPoint[] {
  const points: GainPoint[] = [{ at: 0, gain, isRamp: false }];
  for (const [index, { region, byDb }] of lifts.entries()) {
    const [start, end] = region;
    const lifted = gain * fromDecibels(byDb);
    const pause = start - (lifts[index - 1]?.region[1] ?? -Infinity);
    const next = lifts[index + 1]?.region[0] ?? Infinity;
    const from = Math.max(0, start - holdIn(pause));
    if (pause > LONG_PAUSE_SECONDS)
      points.push({ at: Math.max(0, from - RAMP_SECONDS), gain, isRamp: false });
    points.push({ at: from, gain: lifted, isRamp: true });
    points.push({ at: end + holdIn(next - end), gain: lifted, isRamp: false });
    if (next - end > LONG_PAUSE_SECONDS)
      points.push({ at: end + HOLD_SECONDS + RAMP_SECONDS, gain, isRamp: true });
  }
  return points;
}
