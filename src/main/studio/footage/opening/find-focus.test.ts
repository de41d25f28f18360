import { expect, test } from 'vitest';
import { focusOf, isTurnedAway, type Look, looksNear } from './find-focus.ts';

const face = (x: number): Look => ({ ms: 0, face: { x, y: 0.1, w: 0.2, h: 0.3 }, moved: null });
const moved = (x: number): Look => ({ ms: 0, face: null, moved: { x, y: 0.5 } });

test('the frame stands on the face that is seen most, else where the picture moves', () => {
  const talk = focusOf([face(0.6), face(0.62), moved(0.1), face(0.61)]);
  expect([talk.x, talk.face?.x]).toEqual([expect.closeTo(0.71), 0.61]);
  expect(focusOf([face(0.9), moved(0.2), moved(0.3), moved(0.2)])).toEqual({ x: 0.2, y: 0.5, face: null });
  expect(focusOf([{ ms: 0, face: null, moved: null }])).toEqual({ x: 0.5, y: 0.5, face: null });
});

test('who sits beside the face for much of the time counts too, and a passer-by does not', () => {
  const beside = (...xs: number[]): Look => ({
    ...face(0.2),
    others: xs.map((x) => ({ x, y: 0.1, w: 0.2, h: 0.3 })),
  });
  const { x, others } = focusOf([beside(0.6), face(0.2), beside(0.62, 0.9), beside(), beside(0.61)]);
  expect([x, others?.map((other) => other.x)]).toEqual([expect.closeTo(0.505), [0.61]]);
});

test('a camera that shows something else for a while is told from a face that was missed', () => {
  const looks = [
    ...Array.from({ length: 3 }, () => face(0.5)),
    moved(0),
    face(0.5),
    ...Array.from({ length: 5 }, () => moved(0)),
  ];
  expect(looks.map((_, at) => isTurnedAway(looks, at)).indexOf(true)).toBe(7);
});

test('what was seen of a recording serves another edit of it, unless that shows more', () => {
  const known = Array.from({ length: 20 }, (_, at) => ({ ...face(0.5), ms: 250 + 500 * at }));
  expect(looksNear(known, [1000, 3000, 5000, 7000, 9000])).toHaveLength(5);
  expect(looksNear(known, [400, 900, 6400])).toHaveLength(3);
  expect(looksNear(known, [5000, 15_000, 25_000])).toBeNull();
});
