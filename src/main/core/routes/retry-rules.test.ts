import { expect, it } from 'vitest';
import { parseRetryAfter, retryBackOffMs } from './retry-rules.ts';

it('reads Retry-After as seconds or a date, and never waits more than ten seconds', () => {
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
    10_000,
    0,
    3000,
    0,
    null,
    null,
    null,
  ]);
});

it('backs off within its bounds', () => {
  expect([retryBackOffMs(1, 0), retryBackOffMs(1, 1), retryBackOffMs(5, 0), retryBackOffMs(9, 1)]).toEqual([
    300, 500, 3000, 5000,
  ]);
});
