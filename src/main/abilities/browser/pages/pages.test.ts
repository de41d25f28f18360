import { expect, test } from 'vitest';
import { parseState } from '../../../agent/reasoning/perception/transition.ts';
import { type Aim, alongAxis, cellIn, type PageLocation, pointerTargetFor } from './page-points.ts';
import { renderPageState } from './page-state-text.ts';
import { settledShort } from './settled-short.ts';

const WINDOW = {
  screenX: 100,
  screenY: 50,
  outerWidth: 816,
  outerHeight: 690,
  innerWidth: 800,
  innerHeight: 600,
};
const LOCATION: PageLocation = {
  window: WINDOW,
  client: { x: 200, y: 40 },
  zoom: 1.0005,
  devicePixelRatio: 1.5,
  onScreen: true,
};
const BOARD = { x: 0, y: 0, width: 400, height: 400 };
const CHESS = { columns: 8, rows: 8 };

const said = (aim: Aim) => (aim.ok ? `${aim.point.x},${aim.point.y}` : aim.reason);

test.each<[Partial<PageLocation>, string]>([
  [{}, '308,180'],
  [{ reason: 'it is covered', zoom: 2 }, 'it is covered'],
  [{ zoom: null }, 'would not report'],
  [{ zoom: 1.25 }, '125% zoom'],
  [{ onScreen: false }, 'outside the viewport'],
  [{ devicePixelRatio: 1 }, 'the two disagree'],
  [{ devicePixelRatio: NaN }, 'the two disagree'],
  [{ window: { ...WINDOW, outerWidth: 833 } }, 'docked to a side'],
  [{ window: { ...WINDOW, innerHeight: 200 } }, 'docked below'],
  [{ client: { x: 200, y: 601 } }, 'outside the browser window'],
])('aiming with %o gives %s', (change, expected) => {
  expect(said(pointerTargetFor({ ...LOCATION, ...change }, 1.5))).toContain(expected);
});

test.each([
  [cellIn(BOARD, { ...CHESS, bottomUp: true }, { column: 0, row: 0 }), '25,375'],
  [cellIn(BOARD, { ...CHESS, rightToLeft: true }, { column: 0, row: 1 }), '375,75'],
  [cellIn(BOARD, CHESS, { column: 8, row: 0 }), 'columns run 0..7, rows 0..7'],
  [cellIn(BOARD, CHESS, { column: 2.5, row: 0 }), 'whole numbers'],
  [cellIn(BOARD, { columns: 100, rows: 8 }, { column: 0, row: 0 }), '4x50 pixels'],
  [alongAxis(BOARD, 1.5), '399,200'],
  [alongAxis(BOARD, 0, 'vertical'), '200,1'],
  [alongAxis(BOARD, NaN), 'not a position'],
])('a point in a region: case %#', (aim, expected) => {
  expect(said(aim)).toContain(expected);
});

test('the run loop reads a page state back', () => {
  const text = renderPageState({
    url: 'https://a.test/',
    title: 'A',
    scroll: { y: 10, height: 900 },
    attached: [{ name: 'cv.pdf', bytes: 1500, from: 'input' }],
    elements: [
      { ref: 1, role: 'button', name: 'Send', disabled: true, inView: false },
      { ref: 2, role: 'button', name: 'send', frame: 'b.test', context: 'Chat' },
    ],
    dropped: 1,
  });
  expect(parseState(text)).toMatchObject({
    url: 'https://a.test/',
    scrollY: 10,
    attached: ['cv.pdf'],
    rows: [{ name: 'Send' }, { name: 'send' }],
  });
  expect(text).toMatch(/\(1 more control on this page.*\nSeveral controls here share a name/);
});

test('a short page has settled after four seconds, the last three without change', () => {
  const settled = (...samples: [at: number, chars: number][]) =>
    settledShort(samples.map(([at, chars]) => ({ at, chars })));
  expect(settled([0, 5], [1000, 120], [4000, 120])).toBe(true);
  expect([
    settled([0, 120], [3900, 120]),
    settled([0, 120], [500, 9], [1500, 120], [4000, 120]),
    settled([0, 0], [9000, 0]),
  ]).not.toContain(true);
});
