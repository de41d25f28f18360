// The arithmetic behind the scenes.
import { expect, test } from 'vitest';
import type { SlotValues } from '../../../shared/video/scenes/slots.ts';
import { easeOutBack, easeOutBackPeak, hashUnit, shimmerAt } from '../drawing/motion.ts';
import { dotProgress, smoothPath, ticksOf, valueAxis } from './charts/curve.ts';
import { sceneGeometry, unitsFor } from './geometry.ts';
import {
  areAmounts,
  arePrices,
  countsUp,
  decimalsOf,
  decimalsOfStep,
  formatNumber,
  niceStep,
  toDigits,
  withCurrency,
} from './numbers.ts';

test.each([
  [1260, '1260', '١٢٦٠'],
  [12_500, '12,500', '١٢٬٥٠٠'],
  [-1234.5, '-1234.5', '-١٢٣٤٫٥'],
  [1_234_567.891, '1,234,567.89', '١٬٢٣٤٬٥٦٧٫٨٩'],
  [0.004, '0.004', '٠٫٠٠٤'],
  [1e-7, '0.0000001', '٠٫٠٠٠٠٠٠١'],
  [0, '0', '٠'],
])('%d is written as "%s"', (value, western, eastern) => {
  const decimals = decimalsOf(value);
  expect(formatNumber(value, decimals)).toBe(western);
  expect(formatNumber(value, decimals, { digits: 'eastern' })).toBe(eastern);
  expect(toDigits(eastern, 'western')).toBe(western);
});

test('an amount has its commas, and a year none', () => {
  const bars = (...values: number[]) => ({ bars: values.map((value) => ({ label: '', value })) });
  for (const [slots, text] of [
    [{ prefix: '£' }, '8,940'],
    [{ suffix: 'دينار' }, '8,940'],
    [{ suffix: 's' }, '8940'],
    [bars(8940, 12_000), '8,940'],
    [bars(8940, 2020), '8,940'],
    [bars(2019, 2020), '8940'],
    [{ value: 1644 }, '8,940'],
  ] as const) {
    const commas = areAmounts(slots);
    expect([slots, formatNumber(8940, 0, { digits: 'western', commas })]).toEqual([slots, text]);
  }
});

test.each([
  [68, { suffix: '%' }, true],
  [1.2, { prefix: '$', suffix: 'bn' }, true],
  [8940, { suffix: 'دينار' }, true],
  [12_500, {}, true],
  [1644, {}, true],
  [2026, {}, false],
  [7, { prefix: '£' }, false],
  [20, { suffix: 'Jan' }, false],
])('of %s with %o, it is %s that it counts up', (value, around, expected) => {
  expect(countsUp(value, around)).toBe(expected);
});

test.each([
  { values: [0, 100], ticks: [0, 20, 40, 60, 80, 100] },
  { values: [50, 60], ticks: [0, 20, 40, 60] },
  { values: [480, 455], ticks: [430, 440, 450, 460, 470, 480] },
  { values: [-10, 30], ticks: [-10, 0, 10, 20, 30] },
  { values: [5, 5], ticks: [0, 1, 2, 3, 4, 5] },
  { values: [0.01, 0.04], ticks: [0, 0.01, 0.02, 0.03, 0.04] },
])('an axis for $values has the marks $ticks', ({ values, ticks }) => {
  const axis = valueAxis(values);
  const decimals = decimalsOfStep(axis.step);
  expect(ticksOf(axis).map((tick) => formatNumber(tick, decimals))).toEqual(
    ticks.map((tick) => formatNumber(tick, decimals)),
  );
});

test('a price has its cents, and nothing else gets any', () => {
  const written = (value: number, slots: SlotValues) =>
    formatNumber(value, decimalsOf(value), { digits: 'western', arePrices: arePrices(slots) });
  expect(written(19.9, { suffix: '€' })).toBe('19.90');
  expect(written(1.2, { prefix: '£', suffix: 'm' })).toBe('1.2');
  expect(written(19, { suffix: '€' })).toBe('19');
  expect(written(4.8, {})).toBe('4.8');
});

test('steps are round, units stand around their number, and a curve never overshoots', () => {
  expect([niceStep(37, 4), niceStep(8, 4)]).toEqual([10, 2]);
  expect([withCurrency('12', '$K'), withCurrency('7', 'ألف')]).toEqual([
    '$12K',
    '\u2067\u20667\u2069\u202Fألف\u2069',
  ]);
  const path = smoothPath([0, 10, 10, 2].map((y, index) => ({ x: 30 * index, y })));
  const heights = [...path.matchAll(/[\d.]+[ ,]([\d.]+)/g)].map(([, y]) => Number(y));
  expect([Math.min(...heights), Math.max(...heights)]).toEqual([0, 10]);
});

test('motion overshoots where it says, and chance is the same on every page', () => {
  expect(easeOutBack(easeOutBackPeak())).toBeGreaterThan(1);
  expect([easeOutBack(0), easeOutBack(1)]).toEqual([expect.closeTo(0), 1]);
  expect([shimmerAt(1, 2), shimmerAt(2, 2), shimmerAt(2.8, 2)]).toEqual([null, -0.4, null]);
  expect([hashUnit(7, 0), hashUnit(7, 1), hashUnit(8, 0)]).toEqual([
    hashUnit(7, 0),
    expect.not.closeTo(hashUnit(7, 0)),
    expect.not.closeTo(hashUnit(7, 0)),
  ]);
});

test('lengths on a square stage are those of a wide one, unless it has its own', () => {
  const context = { g: sceneGeometry(1080, 1080, 'square') };
  expect([unitsFor(context, 34, 28), unitsFor(context, 34, 28, 30)]).toEqual([28, 30]);
});

test('each point of a line has its dot once the line is drawn', () => {
  expect(Math.min(...[0, 0.5, 1].map((share) => dotProgress(share, 1)))).toBeCloseTo(1);
  expect([0, 0.5, 1].map((share) => dotProgress(share, 0.5))).toEqual([1, 0, 0]);
});
