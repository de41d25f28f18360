import { expect, test } from 'vitest';
import type { Size } from '../template.ts';
import { growAside, placeOf } from './media-place.ts';

const STAGE = { x: 0, y: 0, w: 900, h: 1600 };

test.each<[string, Size, { w: number; h: number; push: number }]>([
  ['loses nothing at its sides', { width: 600, height: 1000 }, { w: 900, h: 1500, push: 0.02 }],
  [
    'loses what the plan names no part of',
    { width: 1000, height: 1000, subject: [0.3, 0.7] },
    { w: 900, h: 1600, push: 0.06 },
  ],
  [
    'fills it with a subject that just fits',
    { width: 1600, height: 900, subject: [0.4, 0.715] },
    { w: 900, h: 1600, push: 0.02 },
  ],
  [
    'keeps what the plan names, up to its edge',
    { width: 600, height: 1000, subject: [0.2, 1] },
    { w: 900, h: 1600, push: 0.02 },
  ],
  ['loses a little of its height', { width: 500, height: 1000 }, { w: 900, h: 1600, push: 0.02 }],
])('a picture in an upright video %s', (_, size, place) => {
  const { picture } = placeOf({ room: STAGE, texts: STAGE, isFilled: false }, size);
  expect(picture).toMatchObject({ w: place.w, push: expect.closeTo(place.push) });
  expect(picture.h).toBeCloseTo(place.h);
});

test('a picture that is to fill an upright video fills it, unless that would tear people apart', () => {
  const heightWith = (subject?: [number, number]) =>
    placeOf({ room: STAGE, texts: STAGE, isFilled: true }, { width: 1600, height: 900, subject }).picture.h;
  expect([heightWith(), heightWith([0.3, 0.7])]).toEqual([1600, 1600]);
  expect(heightWith([0.1, 0.9])).toBeCloseTo(589, 0);
});

test('a picture beside a short word takes the rest of its column, and no more than it can fill', () => {
  const [left, right] = [
    { room: { x: 0, y: 0, w: 1152, h: 1080 }, texts: { x: 1224, y: 108, w: 552, h: 864 } },
    { room: { x: 768, y: 0, w: 1152, h: 1080 }, texts: { x: 144, y: 108, w: 552, h: 864 } },
  ];
  const wide = { width: 1500, height: 1000 };
  const grown = (rooms: typeof left, widest: number, size: Size) => {
    const { room, texts } = growAside({ ...rooms, isFilled: false }, widest, size);
    return [room.x, room.w, texts.x, texts.w];
  };
  expect(grown(left, 200, wide)).toEqual([0, 1504, 1576, 200]);
  expect(grown(right, 200, wide)).toEqual([416, 1504, 144, 200]);
  expect(grown(left, 552, wide)).toEqual([0, 1152, 1224, 552]);
  expect(grown(left, 200, { width: 1000, height: 1500 })).toEqual([0, 1152, 1400, 200]);
});
