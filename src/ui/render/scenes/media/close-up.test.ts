import { expect, test } from 'vitest';
import { closeUp, partOf } from './close-up.ts';

test('goes from the whole of a picture to a part of it, and never past its edges', () => {
  expect([partOf([0.5, 0, 1, 0.5]), partOf(undefined), partOf('0')]).toEqual([
    { x: 0.5, y: 0, w: 0.5, h: 0.5 },
    null,
    null,
  ]);
  const frame = { w: 800, h: 600 };
  const corner = closeUp({ x: 600, y: 0, w: 200, h: 150 }, frame, 6);
  expect(corner(1).s).toBe(1);
  expect(corner(5)).toEqual(corner(6));
  // Its right and upper edges are those of the frame.
  for (const t of [3, 6]) {
    const pose = corner(t);
    expect((pose.x ?? 0) + ((pose.s ?? 1) * 800) / 2).toBeGreaterThanOrEqual(400 - 1e-6);
    expect((pose.y ?? 0) - ((pose.s ?? 1) * 600) / 2).toBeLessThanOrEqual(-300 + 1e-6);
  }
  expect(corner(6).s).toBeCloseTo(3.8);
});
