import { expect, it } from 'vitest';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { lastCheckedLine } from './update-lines.ts';

it('says when the feed was asked, in hours from the first on', () => {
  const now = Date.now();
  const lines = [0.9, 1.5, 59, 75, 90].map((minutes) =>
    lastCheckedLine(now - minutes * MINUTE_MS, fillPlaceholders, now),
  );
  const said = ['just now', '2 min ago', '59 min ago', '1 h ago', '2 h ago'];
  expect(lines).toEqual(said.map((when) => `Last checked ${when}.`));
  expect(lastCheckedLine(null, fillPlaceholders, now)).toBe('Last checked never.');
});
