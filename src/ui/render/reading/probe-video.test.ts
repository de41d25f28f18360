import { expect, test } from 'vitest';
import { frameRate } from './probe-video.ts';

const every = (...steps: number[]) => {
  let time = 0;
  return [0, ...steps.map((step) => (time += step))];
};
const steady = (step: number, frames = 13) => every(...Array.from({ length: frames }, () => step));

test.each([
  ['a camera', steady(0.03337), 29.97],
  ['a film with a frame that was skipped', [...steady(0.04), 1, 1.04], 25],
  ['a phone that varies its rate', every(0.028, 0.03, 0.03, 0.035, 0.05), 34.48],
  ['too few frames', steady(0.04, 3), 0],
])('the rate of %s', (_, times, rate) => expect(frameRate(times)).toBe(rate));
