import { expect, test } from 'vitest';
import { decimalMarkOf, typedValue } from './typed-text.ts';

test.each([
  ['420', 420, ''],
  ['0.125', 0.125, ''],
  ['4.50', 4.5, '0.00'],
  ['-1,250.50', -1250.5, '#,##0.00'],
  ['1.250,50', 1250.5, '#,##0.00'],
  ['٨٠٫٥', 80.5, ''],
  ['€ 1,200', 1200, '"€"#,##0'],
  ['12.50 €', 12.5, '#,##0.00 "€"'],
  ['CHF 1,890', 1890, '"CHF "#,##0'],
  ['4500 ريال', 4500, '#,##0 "ريال"'],
  ['٤٥٠٠ ر.س', 4500, '#,##0 "ر.س"'],
  ['120 ديناراً', 120, '#,##0 "ديناراً"'],
  ['1200 kr', 1200, '#,##0 "kr"'],
  ['R 500', 500, '"R "#,##0'],
  ['15%', 0.15, '0%'],
  ['2026-03-01', 46_082, 'm/d/yyyy'],
  ['2026-03-01 12:00', 46_082.5, 'm/d/yyyy h:mm'],
  ['9:00', 0.375, 'h:mm'],
  ['1:02.4', 62.4 / 86_400, '[m]:ss.0'],
  ['9.8 s', 9.8 / 86_400, '[s].0" s"'],
])('%s is typed as %s', (text, value, look) => {
  expect(typedValue(text)).toEqual({ value, look });
});

test.each([
  '007',
  '+31612345678',
  '4111111111111111',
  '3-4',
  '1/2',
  '1,2,3',
  '2026-02-31',
  'Room 5',
  'ABC 40',
  'Mark 7',
  '5 L',
  '3 May',
  '1.2.3',
  // In one country a thousand and more, and little over one in another.
  '€1.234',
  '2.500 €',
  'TRUE',
  '',
  '-',
])('"%s" stays a text', (text) => {
  expect(typedValue(text)).toBeNull();
});

test('the other amounts of a column tell what a lone mark means', () => {
  const decimalMark = decimalMarkOf(['980,50', '2.500', '1.250,00']);
  expect(typedValue('2.500', { decimalMark })?.value).toBe(2500);
  expect(typedValue('2.500 €', { decimalMark })).toBeNull();
  expect(decimalMarkOf(['1,5', '1.5', '1.000'])).toBe('');
});

test('in a column of names only an amount with a currency counts', () => {
  const texts = ['3.10', '101', '9:30', '£7'];
  expect(texts.map((text) => typedValue(text, { keepsTexts: true })?.value)).toEqual([
    undefined,
    undefined,
    undefined,
    7,
  ]);
});
