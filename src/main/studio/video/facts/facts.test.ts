import { describe, expect, test } from 'vitest';
import type { Fact } from '../../../../shared/video/fact.ts';
import { factLine, parseFactLines } from './fact-lines.ts';
import { capFacts, dedupeFacts, renumber, sourceName } from './fact-lists.ts';
import { isRtlLang } from '../../../../shared/language/direction.ts';
import { detectLang } from './language.ts';
import { formatPlain, normalizeNumber, numbersIn, sameNumber } from './numbers.ts';
import { cut, shortLines } from './one-line.ts';

const num = (text: string, entity = 'Acme'): Fact => ({ id: '', entity, kind: 'num', text });

describe('numbers', () => {
  test.each([
    ['Revenue rose to $1.2bn in 2023, up 15%', [1_200_000_000, 2023, 15]],
    ['٣٫٥ مليار', [3_500_000_000]],
    ['2.3 billion', [2_300_000_000]],
    ['1,234,567 and 1,23 and .5', [1_234_567, 1, 23, 0.5]],
    ['−4.5% or 2019-2024', [-4.5, 2019, -2024]],
    ['5M, 5 m, 5 minutes, 5 billionaires', [5_000_000, 5_000_000, 5, 5]],
    ['10x faster, 300ms, 5km, A4, COVID-19, x-5', []],
    ['0100 555 0142 or ٠١٠٠٥٥٥٠١٤٢, 9:00 to 10:30', [1_005_550_142, 1_005_550_142, 9, 10, 30]],
    ['0 10 20 and 05 12 2026', [0, 10, 20, 5, 12, 2026]],
    [undefined, []],
  ])('%j holds %j', (text, numbers) => {
    expect(numbersIn(text)).toEqual(numbers);
  });

  test.each([
    [100, 103, true],
    [92, 92.4, true],
    [1900, 1943, true],
    [2000, 1943, true],
    [2.3 * 1e9, 2_300_000_000, true],
    [95, 92, false],
    [93, 92, false],
    [95, 92.6, false],
    [103, 100, false],
    [2.4, 2, false],
    [100, 60, false],
    [0.7, 0.5, false],
    [5, -5, false],
    [0, 1e-10, true],
  ])('whether %d stands for %d: %j', (found, reference, same) => {
    expect(sameNumber(found, reference)).toBe(same);
  });

  test('are written plainly, and read from any value', () => {
    expect([1234567.5, -1234, 1e21, NaN].map(formatPlain)).toEqual(['1,234,567.5', '-1,234', '1e+21', 'NaN']);
    expect([7, Infinity, 'about 7k', null].map(normalizeNumber)).toEqual([7, null, 7000, null]);
  });
});

describe('cutting', () => {
  test('never goes through a number', () => {
    const lead = 'x'.repeat(60);
    expect(cut(`${lead} then 1,234,567 people`, 70)).toBe(`${lead} then`);
    expect(cut(`${lead} grew to 5 million users`, 74)).toBe(`${lead} grew to`);
    expect(cut(`${'y'.repeat(85)}1234567890`)).toBe('y'.repeat(85));
  });

  test('splits a long sentence where it joins, and loses nothing of it', () => {
    const soup = [
      'For the soup:',
      '2 kg of carrots, 3 litres of stock, 400 g of red lentils, 5 onions (one for each pot),',
      '6 limes',
    ];
    expect(shortLines(soup.join(' '))).toEqual(soup);
    for (const text of [
      `${'The report goes on about many things '.repeat(3)}until sales have risen to 5 million at last`,
      'للشوربة ٢ كيلو جزر، ٣ لتر مرق، ٤٠٠ غرام عدس أحمر، ٥ بصلات كبيرة لكل قدر واحدة، و٦ ليمونات خضراء طازجة',
      '火山'.repeat(100),
    ]) {
      const lines = shortLines(text);
      expect(lines.join('').replaceAll(' ', '')).toBe(text.replaceAll(' ', ''));
      expect(Math.max(...lines.map(({ length }) => length))).toBeLessThanOrEqual(90);
    }
    expect(shortLines(`A picture: ${'iVBORw0K'.repeat(200_000)} of a lamp`)).toHaveLength(3);
  });
});

describe('fact lines', () => {
  test('are written and read back, and other lines are left out', () => {
    const text = [
      '- f7 | Acme | NUM | 40% of users | and more',
      'f8||quote|Speed is the product — Ada',
      'f9|Acme|fact|not a kind',
      'prose',
    ].join('\r\n');
    const facts = parseFactLines(text);
    expect(facts).toEqual([
      { id: 'f7', entity: 'Acme', kind: 'num', text: '40% of users / and more', value: 40 },
      { id: 'f8', entity: '-', kind: 'quote', text: 'Speed is the product', author: 'Ada' },
    ]);
    expect(facts.map(factLine)).toEqual([
      'f7|Acme|num|40% of users / and more',
      'f8|-|quote|Speed is the product — Ada',
    ]);
  });

  test('the same words and numbers about one thing are one fact', () => {
    const facts = [
      num('Sales rose 5% in 2023'),
      num('Profit up 5% (2023)'),
      num('In 2023 sales rose by 5%'),
      num('Sales rose 7% in 2023'),
      num('Sales rose 5% in 2023', 'Globex'),
    ];
    expect(renumber(dedupeFacts(facts)).map(({ id, text }) => `${id} ${text}`)).toEqual([
      'f1 Sales rose 5% in 2023',
      'f2 Profit up 5% (2023)',
      'f3 Sales rose 7% in 2023',
      'f4 Sales rose 5% in 2023',
    ]);
  });

  test('what sums up goes in first, then one fact about each thing', () => {
    const facts: Fact[] = renumber([
      { ...num('Their offices are in twelve cities'), kind: 'claim' },
      num('Sales reached 12 million in the last year'),
      num('Sales reached 15 million in the last year', 'Globex'),
      { ...num('Both grew because they answered every call'), kind: 'claim', tags: ['summary'] },
    ]);
    expect(capFacts(facts, 3)).toEqual([]);
    expect(capFacts(facts, 60).map(({ id }) => id)).toEqual(['f2', 'f3', 'f4']);
    expect(capFacts(facts)).toEqual(facts);
  });
});

test('languages and sources are told apart', () => {
  expect(['ar-EG', 'ckb', 'arabic', 'en-US', undefined].map(isRtlLang)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  expect([detectLang('مبيعات Q3'), detectLang('Sales in مصر this year'), detectLang('2024', 'fr')]).toEqual([
    'ar',
    'en',
    'fr',
  ]);
  expect([sourceName('https://www.example.com/a'), sourceName(String.raw`C:\report.docx`)]).toEqual([
    'example.com',
    String.raw`C:\report.docx`,
  ]);
});
