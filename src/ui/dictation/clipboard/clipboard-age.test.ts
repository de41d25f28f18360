import { expect, it } from 'vitest';
import { HOUR_MS } from '../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { clipboardAge } from './clipboard-age.ts';

it('rounds an age to its largest unit', () => {
  const ages = [-1, 0.01, 0.5, 0.995, 26, 36].map((hours) =>
    fillPlaceholders(clipboardAge(new Date(0).toISOString(), hours * HOUR_MS)),
  );
  expect(ages).toEqual(['just now', 'just now', '30m ago', '1h ago', 'yesterday', '2d ago']);
  expect(clipboardAge('never')).toBe('');
});
