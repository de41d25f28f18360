import { expect, test } from 'vitest';
import { cutPatch, findPatch, findZoom, type GreyPicture } from './find-patch.ts';

/** A patterned square on a slope of grey. */
function pictureWith(left: number, top: number, light = 0): GreyPicture {
  const [width, height] = [80, 45];
  const levels = Float32Array.from({ length: width * height }, (_, at) => {
    const [x, y] = [(at % width) - left, Math.floor(at / width) - top];
    const isInside = x >= 0 && x < 12 && y >= 0 && y < 12;
    return light + (isInside ? 120 + 60 * Math.sin(x * 1.3) * Math.cos(y * 0.9) : at % width);
  });
  return { levels, width, height };
}

test('a face is found again where it has moved to, also in other light', () => {
  const face = { x: 10 / 80, y: 9 / 45, w: 12 / 80, h: 12 / 45 };
  const patch = cutPatch(pictureWith(10, 9), face);
  const { box, likeness } = findPatch(pictureWith(51, 20, 30), patch);
  expect([box.x * 80, box.y * 45, likeness]).toEqual([51, 20, expect.closeTo(1, 3)]);
  expect(findPatch(pictureWith(90, 60), patch).likeness).toBeLessThan(0.75);
});

/** Of a picture with a pattern that repeats nowhere, `part` drawn as large as the whole. */
function shownOf(part: { x: number; y: number; w: number; h: number }, pattern = 1): GreyPicture {
  const [width, height] = [160, 90];
  const levels = Float32Array.from({ length: width * height }, (_, at) => {
    const x = part.x + (part.w * (at % width)) / width;
    const y = part.y + (part.h * Math.floor(at / width)) / height;
    return (
      128 + 60 * Math.sin(pattern * (9 * x + 20 * x * y)) + 60 * Math.cos(pattern * (14 * y * y + 5 * x))
    );
  });
  return { levels, width, height };
}

test('a zoom into a picture is told from another picture', () => {
  const whole = shownOf({ x: 0, y: 0, w: 1, h: 1 });
  const part = { x: 0.36, y: 0.4, w: 0.55, h: 0.55 };
  const found = findZoom(whole, shownOf(part));
  for (const side of ['x', 'y', 'w', 'h'] as const) expect(found?.[side]).toBeCloseTo(part[side], 1);
  expect(findZoom(whole, shownOf({ x: 0, y: 0, w: 1, h: 1 }, 3.7))).toBeNull();
});
