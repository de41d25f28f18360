import { expect, it } from 'vitest';
import { longestPause } from './longest-pause.ts';

const PER_MS = 16;

/** Loud and quiet by turns, of so many milliseconds each. A pause is never quite silent, nor equally quiet. */
function speech(...turns: number[]): Float32Array {
  return Float32Array.from(
    turns.flatMap((ms, turn) =>
      Array.from(
        { length: ms * PER_MS },
        (_, at) => Math.sin(at / 5) * (turn % 2 ? 0.002 * (1 + at / ms / PER_MS / 2) : 0.3),
      ),
    ),
  );
}

it.each([
  { of: 'the longer of two', turns: [900, 80, 300, 200, 320], middle: 1380, isOver: true },
  { of: 'the one before the end', turns: [900, 80, 300, 250], middle: 1405, isOver: false },
  { of: 'none that was long before', turns: [300, 400, 1000, 80, 220], middle: 1740, isOver: true },
])('finds the middle of a pause: $of', ({ turns, middle, isOver }) => {
  const found = longestPause(speech(...turns), 1000);
  expect(Math.abs(found.middle / PER_MS - middle)).toBeLessThanOrEqual(10);
  expect(found.isOver).toBe(isOver);
});

it('leaves a recording whole that is shorter than any pause', () => {
  expect(longestPause(speech(20), 1000)).toEqual({ middle: 20 * PER_MS, isOver: false });
});
