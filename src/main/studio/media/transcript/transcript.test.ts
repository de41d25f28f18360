import { describe, expect, it } from 'vitest';
import { clock, parseClock, stamp } from './clock.ts';
import { findLines } from './find.ts';
import { cleanSegments, formatLines, joinLines, splitParts } from './segments.ts';

describe('clock', () => {
  it('writes places and lengths', () => {
    expect([59_999, 65_000, 3_600_000, -5].map(clock)).toEqual(['0:59', '1:05', '1:00:00', '0:00']);
    expect([499, 500, 5_400_000, -5].map(stamp)).toEqual(['0:00', '0:01', '1:30:00', '0:00']);
  });

  it.each([
    ['1:02:03', 3_723_000],
    ['12:00', 720_000],
    ['0:12.5', 12_500],
    ['90', 90_000],
    ['90s', 90_000],
    [90, 90_000],
    ['1.5', 1500],
    ['1h 2m', 3_720_000],
    ['2 min 5 s', 125_000],
    ['1 hour 2 minutes', 3_720_000],
    ['1:5', undefined],
    ['abc', undefined],
    ['', undefined],
    [-1, undefined],
  ])('reads %j', (text, ms) => expect(parseClock(text)).toBe(ms));
});

it('cleans what a page gave: in order, nothing twice, and a time for every text', () => {
  expect(
    cleanSegments([
      { start: 5000, dur: 100, text: 'later' },
      { start: 1000, text: ' one \n two ' },
      { start: 1000, dur: 5, text: 'one two' },
      { start: Number.NaN, dur: -4, text: 'no time' },
      { start: 9000, text: ' ' },
      { text: 4 },
    ]),
  ).toEqual([
    { start: 1000, dur: 0, text: 'one two' },
    { start: 1000, dur: 0, text: 'no time' },
    { start: 5000, dur: 100, text: 'later' },
  ]);
});

it('joins lines up to 12 seconds or 200 characters, and ends one after a sentence of 4 seconds', () => {
  const at = (start: number, text: string) => ({ start, dur: 1000, text });
  const joined = joinLines([
    at(0, 'One.'),
    at(3000, 'Two."'),
    at(4000, 'three'),
    at(15_900, 'four'),
    at(16_000, 'x'.repeat(196)),
    at(17_000, 'y'),
  ]);
  expect(joined.map(({ start, dur, text }) => [start, dur, text.slice(0, 12)])).toEqual([
    [0, 4000, 'One. Two."'],
    [4000, 12_900, 'three four'],
    [16_000, 2000, 'xxxxxxxxxxxx'],
  ]);
  expect(formatLines([at(0, 'a'), at(59_999, 'b'), at(60_000, 'c')], false)).toBe('a b\n\nc');
  expect(
    splitParts([at(0, 'x'.repeat(50)), at(1, 'a'), at(2, 'b')], 22).map(({ lines }) => lines.length),
  ).toEqual([1, 2]);
});

it('finds Arabic in any spelling, and lines that hold most of what is asked', () => {
  const lines = ['بداية', 'إِسْلام', 'c', 'مدرسة', 'e', 'red car', 'f', 'g', 'h', 'red', 'blue car'].map(
    (text, at) => ({ start: at * 1000, dur: 0, text }),
  );
  const found = (query: string, limit?: number) =>
    findLines(lines, query, limit).map((window) => window.map(({ text }) => text).join('|'));
  expect(found('اسلام')).toEqual(['بداية|إِسْلام|c']);
  expect(found('اسلام مدرسه')).toEqual(['بداية|إِسْلام|c|مدرسة|e']);
  expect(found('red car')).toEqual(['e|red car|f']);
  expect(found('red, blue')).toEqual(['e|red car|f', 'h|red|blue car']);
  expect(found('red', 1)).toEqual(['e|red car|f']);
  expect(found('a')).toEqual([]);
});
