import { expect, test } from 'vitest';
import { typedValue } from './typed-text.ts';

test.each([
  ['420', 420, ''],
  ['-1,250.50', -1250.5, ''],
  ['1.250,50', 1250.5, ''],
  ['٨٠٫٥', 80.5, ''],
  ['€ 1,200', 1200, '"€"#,##0'],
  ['12.50 €', 12.5, '#,##0.00 "€"'],
  ['15%', 0.15, '0%'],
  ['2026-03-01', 46_082, 'm/d/yyyy'],
  ['2026-03-01 12:00', 46_082.5, 'm/d/yyyy h:mm'],
  ['9:00', 0.375, 'h:mm'],
  ['TRUE', true, ''],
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
  '1.2.3',
  '',
  '-',
])('"%s" stays a text', (text) => {
  expect(typedValue(text)).toBeNull();
});
