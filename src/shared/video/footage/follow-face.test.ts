import { expect, test } from 'vitest';
import { cropAt, followFace } from './follow-face.ts';

const CROP = { x: 0, y: 0, w: 0.3, h: 1 };
const every = (places: readonly number[]) => places.map((x, at) => ({ ms: 500 * at, x, y: 0.4 }));

test('a frame follows who walks, rests with who sits, and cuts with the recording', () => {
  const walk = Array.from({ length: 40 }, (_, at) => 0.5 + 0.4 * Math.sin(at / 6));
  const walked = followFace(every(walk), CROP);
  for (let ms = 0; ms < 19_500; ms += 40) {
    const { x } = cropAt(CROP, walked, ms);
    const face = walk[Math.round(ms / 500)] ?? 0;
    expect(face - x).toBeGreaterThan(0.05);
    expect(x + CROP.w - face).toBeGreaterThan(0.05);
  }

  const sat = followFace(every([0.5, 0.51, 0.49, 0.52, 0.5]), CROP);
  expect(new Set(sat.map(({ x }) => x))).toEqual(new Set([0.35]));

  const cut = followFace(every([0.2, 0.2, 0.2, 0.8, 0.8, 0.8]), CROP);
  expect([1240, 1260].map((ms) => cropAt(CROP, cut, ms).x)).toEqual([
    expect.closeTo(0.05),
    expect.closeTo(0.65),
  ]);
});
