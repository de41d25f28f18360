import { expect, test } from 'vitest';
import type { Size } from '../template.ts';
import { placeOf } from './media-place.ts';

const STAGE = { x: 0, y: 0, w: 900, h: 1600 };

test.each<[string, Size, { w: number; h: number; push: number }]>([
  ['loses nothing at its sides', { width: 600, height: 1000 }, { w: 900, h: 1500, push: 0.02 }],
  [
    'loses what the plan names no part of',
    { width: 1000, height: 1000, subject: [0.3, 0.7] },
    { w: 900, h: 1600, push: 0.06 },
  ],
  [
    'keeps what the plan names, up to its edge',
    { width: 600, height: 1000, subject: [0.2, 1] },
    { w: 900, h: 1600, push: 0.02 },
  ],
  ['loses a little of its height', { width: 500, height: 1000 }, { w: 900, h: 1600, push: 0.02 }],
])('a picture in an upright video %s', (_, size, place) => {
  const { picture } = placeOf({ room: STAGE, ground: STAGE, texts: STAGE, isFilled: false }, size);
  expect(picture).toMatchObject({ w: place.w, push: expect.closeTo(place.push) });
  expect(picture.h).toBeCloseTo(place.h);
});
