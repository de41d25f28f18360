import { expect, it } from 'vitest';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { lastCheckedLine } from './update-lines.ts';

it('says when the feed was asked', () => {
  const now = Date.now();
  const lines = [0.9, 1.5, 59, 75, 2900].map((minutes) =>
    lastCheckedLine(now - minutes * MINUTE_MS, fillPlaceholders, now),
  );
  const said = ['1m ago', '2m ago', '59m ago', '1h ago', '2d ago'];
  expect(lines).toEqual(said.map((when) => `Last checked ${when}.`));
  expect(lastCheckedLine(null, fillPlaceholders, now)).toBe('Last checked never.');
});
