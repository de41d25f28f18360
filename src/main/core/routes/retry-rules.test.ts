import { expect, it } from 'vitest';
import { parseRetryAfter, retryBackOffMs } from './retry-rules.ts';

it('reads Retry-After as seconds or a date', () => {
  const now = Date.parse('2030-01-01T00:00:00Z');
  const headers = [
    '2',
    '120',
    '-1',
    'Tue, 01 Jan 2030 00:00:03 GMT',
    'Mon, 01 Jan 2001 00:00:00 GMT',
    'soon',
    '',
    null,
  ];
  expect(headers.map((header) => parseRetryAfter(header, now))).toEqual([
    2000,
    120_000,
    0,
    3000,
    0,
    null,
    null,
    null,
  ]);
});

it('backs off within its bounds', () => {
  expect([1, 1, 5, 9].map((attempt, index) => retryBackOffMs(attempt, undefined, index % 2))).toEqual([
    300, 500, 3000, 5000,
  ]);
});
