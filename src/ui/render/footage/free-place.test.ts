// Graphics keep off faces and captions, wherever these are.
import { expect, test } from 'vitest';
import { sceneGeometry } from '../scenes/geometry.ts';
import { freePlace, largestPlace, roomBeside, type Surroundings, whereabouts } from './free-place.ts';

const UPRIGHT = { width: 1080, height: 1920 };
const WIDE = { width: 1920, height: 1080 };

/** A name at its usual place, in the lower corner where reading starts. Faces and captions are in shares of the frame. */
function nameIn(
  frame: typeof WIDE,
  { face, captions }: Partial<Record<'face' | 'captions', [x: number, y: number, w: number, h: number]>>,
) {
  const { width, height } = frame;
  const area = sceneGeometry(width, height, width > height ? 'landscape' : 'portrait');
  const inPixels = (given?: [number, number, number, number]) =>
    given && { x: given[0] * width, y: given[1] * height, w: given[2] * width, h: given[3] * height };
  const around: Surroundings = { frame, area, face: inPixels(face), captions: inPixels(captions) };
  const usual = { x: area.x, y: area.y + area.h - 0.12 * height, w: 0.4 * width, h: 0.12 * height };
  return whereabouts(freePlace(usual, around), around);
}

const BELOW: [number, number, number, number] = [0.1, 0.7, 0.75, 0.1];
const ABOVE: [number, number, number, number] = [0.1, 0.11, 0.75, 0.05];

test.each([
  ['nothing else', UPRIGHT, {}, 'at the bottom'],
  ['a face in the middle', UPRIGHT, { face: [0.3, 0.3, 0.4, 0.25] }, 'at the bottom'],
  ['captions below', UPRIGHT, { face: [0.3, 0.25, 0.4, 0.25], captions: BELOW }, 'just above the captions'],
  ['a large face', UPRIGHT, { face: [0, 0.15, 1, 0.6], captions: BELOW }, 'at the top, over the forehead'],
  [
    'a face that fills the frame',
    UPRIGHT,
    { face: [0, 0.26, 1, 0.73], captions: ABOVE },
    'just below the captions, over the forehead',
  ],
  [
    'more room over the chest than over the hair',
    { width: 720, height: 900 },
    { face: [0.25, 0.23, 0.6, 0.4], captions: [0.1, 0.76, 0.8, 0.1] },
    'just above the captions',
  ],
  ['a low face', UPRIGHT, { face: [0.3, 0.65, 0.4, 0.25] }, 'in the middle'],
  [
    'a face on the left',
    WIDE,
    { face: [0.1, 0.3, 0.2, 0.3], captions: [0.2, 0.8, 0.6, 0.1] },
    'just above the captions',
  ],
] as const)('with %s', (_, frame, around, where) => {
  expect(nameIn(frame, around as never)).toBe(where);
});

test('a chosen place is left only for captions, eyes and mouth, and not further than that', () => {
  const area = sceneGeometry(1280, 720, 'landscape');
  const around: Surroundings = {
    frame: { width: 1280, height: 720 },
    area,
    face: { x: 500, y: 200, w: 408, h: 380 },
  };
  const left = { x: area.x, y: 290, w: 300, h: 140 };
  expect(freePlace(left, around, true)).toEqual(left);
  const wide = { ...left, w: 580 };
  expect(whereabouts(freePlace(wide, around, true), around)).toBe('at the top left, over the forehead');
});

test('a title that was wanted at the top stays there, over the brows if need be', () => {
  const area = sceneGeometry(1080, 1920, 'portrait');
  const around: Surroundings = { frame: UPRIGHT, area, face: { x: 0, y: 190, w: 1000, h: 1000 } };
  const title = freePlace({ x: 140, y: area.y, w: 800, h: 280 }, around, true);
  expect(title.y + title.h).toBeLessThan(190 + 0.16 * 1000);
});

test('a text beside a face is as wide as its side of a wide frame, and stands there', () => {
  const area = sceneGeometry(1280, 720, 'landscape');
  const around: Surroundings = {
    frame: { width: 1280, height: 720 },
    area,
    face: { x: 500, y: 200, w: 408, h: 380 },
  };
  const w = roomBeside(around) ?? 0;
  expect(Math.round(w)).toBe(343);
  const centred = { x: (1280 - w) / 2, y: 260, w, h: 200 };
  expect(whereabouts(freePlace(centred, around), around)).toBe('on the left');
  expect(roomBeside({ ...around, frame: { width: 720, height: 1280 } })).toBeUndefined();
});

test('a title leaves a line free above the captions, unless that would cover a face', () => {
  const frame = { width: 720, height: 960 };
  const area = sceneGeometry(720, 960, 'portrait');
  const captions = { x: 85, y: 780, w: 555, h: 46 };
  const usual = { x: 85, y: 400, w: 555, h: 155 };
  const gapUnder = (chin: number) => {
    const face = { x: 60, y: 180, w: 420, h: chin - 180 };
    const title = freePlace(usual, { frame, area, face, captions, isTitle: true });
    return captions.y - title.y - title.h;
  };
  expect(gapUnder(560)).toBeGreaterThan(40);
  expect(gapUnder(615)).toBeLessThan(15);
});

test('a title stands where there is least to see, and one that was given a place stays on it', () => {
  const area = sceneGeometry(1280, 720, 'landscape');
  /** Full but for the sky at the top, and a door on the left. */
  const detail = Array.from({ length: 9 }, (_, row) =>
    Array.from({ length: 16 }, (_part, column) => (row < 3 || column < 2 ? 0 : 0.6)),
  );
  const around: Surroundings = { frame: { width: 1280, height: 720 }, area, detail, isTitle: true };
  const usual = { x: 400, y: 300, w: 480, h: 110 };
  const title = freePlace(usual, around);
  expect([title.x, title.y + title.h <= 240]).toEqual([400, true]);
  expect(freePlace(usual, around, true)).toEqual(usual);
});

test('graphics that stand at the same time keep off each other', () => {
  const area = sceneGeometry(1080, 1920, 'portrait');
  const number = { x: area.x, y: area.y + area.h - 150, w: area.w, h: 150 };
  const around: Surroundings = { frame: UPRIGHT, area, graphics: [number] };
  for (const isFirm of [false, true]) {
    const name = freePlace({ ...number, w: 400 }, around, isFirm);
    expect(name.y + name.h).toBeLessThan(number.y);
    expect(name.y).toBeGreaterThan(UPRIGHT.height / 2);
  }
});

test('on an upright video a graphic stands over the hair rather than under the buttons of a player', () => {
  const area = sceneGeometry(1080, 1920, 'portrait');
  const face = { x: 30, y: 0.367 * 1920, w: 1000, h: 0.63 * 1920 };
  const usual = { x: area.x, y: area.y + area.h - 150, w: 500, h: 150 };
  expect(freePlace(usual, { frame: UPRIGHT, area, face }).y).toBe(240);
});

test('a short text is as large as the room beside a face, and stands in it', () => {
  const frame = { width: 1080, height: 1080 };
  const around: Surroundings = {
    frame,
    area: sceneGeometry(1080, 1080, 'square'),
    face: { x: 345, y: 324, w: 572, h: 507 },
  };
  const sizes = [2.5, 2, 1.5, 1];
  const price = { x: 385, y: 490, w: 310, h: 92 };
  const { box, size } = largestPlace(price, around, false, sizes);
  expect(size).toBeGreaterThanOrEqual(2);
  expect(whereabouts(box, around)).toBe('at the bottom');
  const low = { ...around, face: { x: 0, y: 300, w: 1080, h: 780 } };
  expect(largestPlace({ ...price, h: 280 }, low, false, sizes).size).toBe(1);
});

test('a title that was wanted at the top is made smaller before it leaves it', () => {
  const around: Surroundings = {
    frame: { width: 720, height: 960 },
    area: sceneGeometry(720, 960, 'portrait'),
    face: { x: 80, y: 72, w: 530, h: 500 },
  };
  const { box, size } = largestPlace({ x: 290, y: 82, w: 140, h: 72 }, around, true, [2.5, 2, 1.5, 1]);
  expect(size).toBe(1);
  expect(whereabouts(box, around)).toBe('at the top, over the forehead');
});

test('a title that was wanted at the top is made smaller before it touches the hair or some writing', () => {
  const frame = { width: 1080, height: 1080 };
  /** Writing at the top right. */
  const detail = Array.from({ length: 9 }, (_, row) =>
    Array.from({ length: 9 }, (_part, column) => (row < 2 && column > 5 ? 0.9 : 0)),
  );
  const around: Surroundings = {
    frame,
    area: sceneGeometry(1080, 1080, 'square'),
    face: { x: 360, y: 450, w: 360, h: 300 },
    detail,
    isTitle: true,
    isNear: true,
  };
  const { box, size } = largestPlace({ x: 130, y: 76, w: 820, h: 230 }, around, true, [1.5, 1, 0.8, 0.6]);
  expect([size < 1, box.x + box.w < 760, box.y + box.h <= 300]).toEqual([true, true, true]);
});

test('a title stays in the row of the one before it, also above where titles stand as a rule', () => {
  const area = sceneGeometry(1080, 1920, 'portrait');
  const face = { x: 250, y: 480, w: 560, h: 560 };
  const row = { x: 90, y: 60, w: 900, h: 260 };
  expect(largestPlace(row, { frame: UPRIGHT, area, face, isTitle: true }, true, [1]).box).toEqual(row);
});

test('what stands beside a chin is not said to cover it', () => {
  const frame = { width: 1080, height: 1080 };
  const around: Surroundings = {
    frame,
    area: sceneGeometry(1080, 1080, 'square'),
    face: { x: 240, y: 180, w: 560, h: 600 },
  };
  const where = (x: number) => whereabouts({ x, y: 690, w: 180, h: 180 }, around);
  expect([where(90), where(430)]).toEqual(['at the bottom', 'at the bottom, over the chin']);
});
