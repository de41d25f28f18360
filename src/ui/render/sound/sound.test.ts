import { expect, it } from 'vitest';
import { duckingPoints, joinRegions } from './ducking.ts';
import { mergeEvents, pansOf } from './effects.ts';
import { peakOf } from './filters.ts';
import { limitPeaks } from './limiter.ts';
import { liftQuietParts } from './even-music.ts';
import { liftPoints, liftsOf } from './even-speech.ts';
import { heardPowers, lostOnOneSpeaker, loudnessOf } from './loudness.ts';
import { synthesise, tickPitch } from './synthesis.ts';

it('folds events that fall together into one, and lets a quick series climb from side to side', () => {
  const pops = [12, 10, 30, 60].map((f) => ({ f, type: 'pop', gain: f === 12 ? 1.2 : undefined }));
  const kept = mergeEvents([...pops, { f: NaN, type: 'pop' }, { f: 11, type: 'tick', dur: 4 }], 30);
  expect(kept.map(({ f, type, step, gain }) => [f, type, step, gain])).toEqual([
    [10, 'pop', 0, 1.2],
    [11, 'tick', 0, undefined],
    [30, 'pop', 1, undefined],
    [60, 'pop', 2, undefined],
  ]);
  expect(pansOf(kept)).toEqual([0, 0, 0.4, -0.4]);
  expect([0, 1, 4, 5, 6].map(tickPitch)).toEqual([2400, 2520, 2880, 2400, 2520]);
});

it('makes each effect whole, at full level and always the same', () => {
  const lengths = { pop: 0.09, tick: 0.03, whoosh: 0.3, sweep: 0.5, thunk: 0.18, riser: 0.7, impact: 0.45 };
  for (const [type, seconds] of Object.entries(lengths)) {
    const sound = synthesise(type, { seed: 7 });
    expect(sound.length, type).toBe(Math.round(seconds * 48_000));
    expect([sound[0], sound.at(-1)], type).toEqual([0, 0].map((end) => expect.closeTo(end, 5)));
    expect(peakOf(sound), type).toBeGreaterThan(0.5);
    expect(peakOf(sound), type).toBeLessThanOrEqual(1);
    expect(synthesise(type, { seed: 7 })).toEqual(sound);
  }
  expect(synthesise('riser', { durSec: 0.1 }).length).toBe(0.2 * 48_000);
  expect(synthesise('unheard-of', { step: 3, seed: 9 })).toEqual(synthesise('pop'));
});

it('keeps the music down between lines that follow closely', () => {
  expect(
    joinRegions([
      [5, 6],
      [1, 2],
      [2.3, 3],
      [1.2, 1.5],
    ]),
  ).toEqual([
    [1, 3],
    [5, 6],
  ]);
  expect(duckingPoints([[0.05, 1]], 1, 0.5).map(({ at, gain }) => [at, gain])).toEqual([
    [0, 1],
    [0, 1],
    [0.05, 0.5],
    [1, 0.5],
    [1.25, 1],
  ]);
});

it('lets a song be heard from its beginning, and keeps its silence', () => {
  const levels = [0.05, 0.05, 0.2, 0.2, 0.2, 0.0001];
  const song = Float32Array.from({ length: 12 * 48_000 }, (_, at) => {
    return (levels[Math.floor(at / 96_000)] ?? 0) * Math.sin(at / 20);
  });
  liftQuietParts([song]);
  const peakAt = (second: number) => peakOf(song.subarray(second * 48_000, (second + 0.5) * 48_000));
  expect(peakAt(0)).toBeGreaterThan(0.12);
  expect(peakAt(7)).toBeCloseTo(0.2);
  expect(peakAt(11)).toBeLessThan(0.001);
});

it('turns down what is too loud, and nothing that is far from it', () => {
  const tone = Float32Array.from(
    { length: 96_000 },
    (_, at) => Math.sin(at / 10) * (at < 24_000 ? 1.6 : 0.5),
  );
  const limited = Float32Array.from(tone);
  limitPeaks([limited], 0.9);
  expect(peakOf(limited)).toBeLessThanOrEqual(0.9001);
  expect(peakOf(limited.subarray(0, 24_000))).toBeGreaterThan(0.85);
  expect(limited.subarray(48_000)).toEqual(tone.subarray(48_000));
});

it('tells how loud a sound is, and when, at the rate that it was recorded with', () => {
  for (const rate of [16_000, 44_100, 48_000]) {
    // A tone of 997 Hz is as loud as it is high, from the third second on.
    const tone = Float32Array.from({ length: 5 * rate }, (_, at) =>
      at < 2 * rate ? 0 : 0.1 * Math.sin((2 * Math.PI * 997 * at) / rate),
    );
    const powers = heardPowers([tone], rate);
    expect(loudnessOf(powers)).toBeCloseTo(-20, 0);
    expect([powers.length, powers.findIndex((power) => power > 0.001)]).toEqual([50, 20]);
  }
});

it('tells what one speaker loses of a sound whose sides cancel out', () => {
  const tone = Float32Array.from({ length: 96_000 }, (_, at) => 0.1 * Math.sin(at / 10));
  const turned = (share: number) => [tone, tone.map((sample) => share * sample)];
  expect(lostOnOneSpeaker(turned(1))).toBeCloseTo(0);
  expect(lostOnOneSpeaker(turned(-0.8))).toBeGreaterThan(15);
});

it('brings a quiet sentence near to the others, and the noise in a long pause to nothing louder', () => {
  const spoken = (decibels: number) => Array.from({ length: 20 }, () => 10 ** (decibels / 10));
  const noise = Array.from({ length: 20 }, () => 1e-6);
  const powers = [-16, -30, -18].flatMap((decibels) => [...spoken(decibels), ...noise]);
  const lifts = liftsOf(
    [
      [0, 2],
      [4, 6],
      [8, 10],
    ],
    [{ at: 0, powers }],
  );
  expect(lifts.map(({ byDb }) => Math.round(byDb))).toEqual([0, 11, 0]);
  const points = liftPoints(lifts, 2);
  const gainAt = (second: number) => points.findLast(({ at }) => at <= second)?.gain;
  expect([1, 3, 7, 9].map(gainAt)).toEqual([2, 2, 2, 2]);
  expect(gainAt(5)).toBeCloseTo(2 * 10 ** (10.6 / 20), 0);
  expect(points.map(({ at }) => at)).toEqual(points.map(({ at }) => at).toSorted((a, b) => a - b));
  // Two people who do not pause between them.
  const near = liftPoints(
    [0, 10].map((byDb, at) => ({ region: [2 * at, 2 * at + 2], byDb, powers: [] })),
    1,
  );
  const levels = [1, 1.9, 2.1, 3].map((second) => near.findLast(({ at }) => at <= second)?.gain);
  expect(levels).toEqual([1, 1, 10 ** 0.5, 10 ** 0.5]);
});
