// Known signals, and what must be measured of them.
import { expect, test } from 'vitest';
import { analyzePcm, DSP_RATE } from './analyze-pcm.ts';
import { computeFeatures } from './features.ts';

type Signal = (seconds: number, index: number) => number;

function samples(seconds: number, signal: Signal): Float32Array {
  return Float32Array.from({ length: Math.round(seconds * DSP_RATE) }, (_, index) =>
    signal(index / DSP_RATE, index),
  );
}

const tone =
  (frequency: number, level = 1) =>
  (seconds: number) =>
    level * Math.sin(2 * Math.PI * frequency * seconds);
const measure = (...channels: Float32Array[]) => {
  const frames = analyzePcm(channels, DSP_RATE);
  return computeFeatures(frames, frames.durationSec);
};

test('a sound has a frame for each hop that a whole transform fits', () => {
  const framesOf = (length: number) => analyzePcm([new Float32Array(length)], DSP_RATE).rms.length;
  expect([0, 1, 1024, 1536, 2047, 2048].map(framesOf)).toEqual([0, 1, 1, 2, 2, 3]);
  expect(analyzePcm([samples(4, tone(440))], DSP_RATE, 3).durationSec).toBe(3);
});

test('the loudness is that of the standard, for one channel and for two', () => {
  const full = samples(10, tone(1000));
  expect(measure(full)).toMatchObject({ lufs: -3, lra: 0, peakDb: 0, stereoCorrelation: 1 });
  expect(measure(full, full).lufs).toBe(0);
  expect(
    measure(
      full,
      full.map((sample) => -sample),
    ).stereoCorrelation,
  ).toBe(-1);
  const stepped = measure(samples(40, (seconds) => tone(1000, seconds < 20 ? 0.1 : 0.5)(seconds)));
  expect(stepped.lra).toBeCloseTo(14, 0);
});

test('silence has no level, no tempo and no key', () => {
  const silent = measure(new Float32Array(5 * DSP_RATE));
  expect(silent).toMatchObject({
    lufs: -70,
    peakDb: -120,
    onsetRate: 0,
    bpm: 0,
    key: null,
    keyConfidence: 0,
  });
  expect(silent).toMatchObject({ attackMs: 0, tailMs: 0, centroidHz: 0, stereoCorrelation: 1, lra: 0 });
  expect(new Set(Object.values(silent.bands))).toEqual(new Set([-120]));
});

test('clicks give the tempo, and a cadence the key', () => {
  const clicks = measure(
    samples(16, (seconds) => {
      const since = seconds % 0.5;
      return since < 0.02 ? tone(1500, 0.8)(seconds) * (1 - since / 0.02) : 0;
    }),
  );
  expect(Math.abs(clicks.bpm - 120)).toBeLessThan(1.5);
  expect(clicks.onsetRate).toBeCloseTo(2, 0);

  const chords = [
    [261.63, 329.63, 392],
    [349.23, 440, 523.25],
    [392, 493.88, 587.33],
    [261.63, 329.63, 392],
  ];
  const cadence = measure(
    samples(24, (seconds) => {
      const notes = chords[Math.floor(seconds / 2) % 4]!;
      return notes.reduce((total, note) => total + tone(note, 0.2)(seconds), 0);
    }),
  );
  expect(cadence).toMatchObject({ key: 'C', mode: 'major', kind: 'music' });
});

test('the shape of a sound tells its kind', () => {
  const hit = measure(samples(3, (seconds) => tone(200)(seconds) * Math.exp(-seconds * 4)));
  expect(hit.kind).toBe('oneshot');
  expect(hit.attackMs).toBeLessThan(30);
  expect(hit.tailMs).toBeGreaterThan(500);
  const swell = measure(samples(3, (seconds) => tone(200, seconds / 3)(seconds)));
  expect(swell.attackMs).toBeGreaterThan(2000);
  let seed = 1;
  const noise = () => (seed = (seed * 16_807) % 2_147_483_647) / 1_073_741_824 - 1;
  expect(measure(samples(15, () => 0.1 * noise())).kind).toBe('ambience');
});

test('a change of the material is a section', () => {
  const { sections, energy } = measure(
    samples(40, (seconds) => (seconds < 20 ? tone(220, 0.05) : tone(900, 0.7))(seconds)),
  );
  expect(sections).toHaveLength(1);
  expect(Math.abs(sections[0]! - 20)).toBeLessThanOrEqual(1);
  expect(energy).toHaveLength(40);
});

test('the analysis stands on its own text', () => {
  // oxlint-disable-next-line typescript/no-implied-eval
  const alone = new Function(`return (${analyzePcm.toString()})`)();
  const sound = samples(1, tone(440));
  expect(alone([sound], DSP_RATE)).toEqual(analyzePcm([sound], DSP_RATE));
});
