// A logo leaves its corner while somebody is there.
import { expect, test } from 'vitest';
import { freeCorner, moveLogo, tellingMoment, tellMoves } from './logo-moves.ts';

const AREA = { x: 50, y: 40, w: 1180, h: 640 };
const HOME = { x: 50, y: 40, w: 180, h: 180 };
const CAPTIONS = { x: 300, y: 560, w: 700, h: 100 };
const SPAN = { startMs: 0, endMs: 30_000 };
const BESIDE = { x: 480, y: 120, w: 160, h: 200 };
const UNDER = { x: -20, y: -90, w: 320, h: 260 };

/** A look every second; `faceAt` says who is seen then. */
const looks = (faceAt: (second: number) => (typeof HOME)[]) =>
  Array.from({ length: 30 }, (_, second) => ({ ms: 1000 * second, faces: faceAt(second) }));

test('it stands in the next free corner while a zoom brings a face under it, and comes back', () => {
  const seen = looks((second) => [second >= 20 && second < 26 ? UNDER : BESIDE]);
  const moved = moveLogo(HOME, AREA, [CAPTIONS], seen, SPAN);
  expect(moved).toEqual({
    moves: [{ startMs: 19_000, endMs: 26_000, box: { ...HOME, x: 1050 } }],
    covering: [],
  });
  expect(tellMoves(moved, AREA)).toBe(', but from 0:19 to 0:26 at the top right, off a face');
  expect(tellingMoment(HOME, seen, moved)).toBe(22_500);
});

test('it does not hop back for a moment, nor leave where nobody comes', () => {
  const passing = looks((second) => (second === 10 || second === 13 ? [UNDER] : []));
  expect(moveLogo(HOME, AREA, [], passing, SPAN).moves).toMatchObject([{ startMs: 9000, endMs: 14_000 }]);
  const still = looks((second) => [{ ...BESIDE, x: second === 7 ? 300 : 480 }]);
  const moved = moveLogo(HOME, AREA, [], still, SPAN);
  expect([moved.moves, tellMoves(moved, AREA), tellingMoment(HOME, still, moved)]).toEqual([[], '', 7000]);
});

test('it stands in the corner where it hides least, but goes no way for next to nothing', () => {
  const right = { ...HOME, x: 1050 };
  const hidden = (less: number) => (place: typeof HOME) => (place.x === right.x ? 0.6 - less : 0.6);
  expect(freeCorner(HOME, AREA, [], hidden(0.5))).toEqual(right);
  expect(freeCorner(HOME, AREA, [], hidden(0.1))).toEqual(HOME);
});

test('where faces are in every corner, it stays and says so', () => {
  const everywhere = { x: 0, y: 0, w: 1280, h: 720 };
  const seen = looks((second) => (second < 5 ? [everywhere] : []));
  const moved = moveLogo(HOME, AREA, [], seen, SPAN);
  expect(tellMoves(moved, AREA)).toBe(', over a face from 0:00 to 0:05, when no corner is free');
  expect(freeCorner(HOME, AREA, [everywhere])).toBeUndefined();
});
