import { expect, it } from 'vitest';
import { SampleParter } from './part-samples.ts';

const RATE = 16_000;
const OVERLAP_MS = 1000;

/** Words of a third of a second, each a vowel of its own in noise, with short gaps between them. */
function speech(seconds: number): Float32Array {
  let seed = 1;
  const noise = () => ((seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647 - 0.5) * 0.2;
  return Float32Array.from({ length: seconds * RATE }, (_, at) => {
    const word = Math.floor(at / (0.33 * RATE));
    const isGap = at % (0.33 * RATE) < 0.07 * RATE;
    const pitch = 120 + ((word * 37) % 90);
    const phase = (2 * Math.PI * pitch * at) / RATE;
    return isGap ? noise() / 100 : Math.sin(phase) / 4 + Math.sin(5 * phase) + noise();
  });
}

it.each([0, 24.5])(
  'parts two pieces so that nothing is lost or heard twice, with a start %s ms late',
  (late) => {
    const whole = speech(9);
    const [cut, lateBy] = [Math.round(4.4 * RATE), late * 16];
    const parter = new SampleParter();
    const left = parter.part(0, whole.slice(0, cut + RATE), OVERLAP_MS);
    const right = parter.part(1, whole.slice(cut + lateBy));
    expect(left.end).toBeLessThan(cut + RATE);
    expect(Math.abs(left.end - (cut + lateBy + right.start))).toBeLessThan(0.01 * RATE);
    expect(left.end % (0.33 * RATE)).toBeLessThan(0.07 * RATE);
  },
);

it('parts two pieces in the pause in which the recorder cut, though most of it came before', () => {
  const whole = speech(9);
  const cut = 4.4 * RATE;
  const pauseEnd = cut + 0.06 * RATE;
  const pause = whole.subarray(cut - 0.2 * RATE, pauseEnd);
  pause.forEach((sample, at) => (pause[at] = sample / 1000));
  const parter = new SampleParter();
  const left = parter.part(0, whole.slice(0, cut + RATE), OVERLAP_MS);
  const right = parter.part(1, whole.slice(cut));
  expect(left.end).toBeGreaterThanOrEqual(cut);
  expect(left.end).toBeLessThan(pauseEnd);
  expect(Math.abs(left.end - (cut + right.start))).toBeLessThan(0.01 * RATE);
});

it('keeps all of a piece that does not go on where the one before it ended', () => {
  const parter = new SampleParter();
  parter.part(0, speech(5), OVERLAP_MS);
  const other = speech(5)
    .map((sample) => sample ** 3)
    .toReversed();
  expect(parter.part(1, other)).toEqual({ start: 0, end: other.length });
});
