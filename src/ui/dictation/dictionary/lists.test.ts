import { expect, test } from 'vitest';
import { emptyState, type LexiconEntry } from '../../../shared/data/lexicon.ts';
import { countMisspellings, filterTerms, ruleLists, sortTerms } from './lists.ts';
import { dictionaryFilters } from './tables.ts';

const TIMES = { createdAt: '', lastSeenAt: '' };

function entry(canonical: string, fields: Partial<LexiconEntry>): LexiconEntry {
  const plain = { variants: [], blocked: [], hits: 1, fixes: 0, autoFix: true, locked: false };
  return { id: canonical, canonical, kind: 'term', source: 'manual', ...plain, ...TIMES, ...fields };
}

const TERMS = sortTerms([
  entry('Zed', { kind: 'name', source: 'edit' }),
  entry('acme.io', { kind: 'domain', locked: true }),
  entry('Often', { hits: 50, variants: ['offen'] }),
  entry('Fixed', { fixes: 1, source: 'learned' }),
]);

test('terms are ordered by fixes, hits and spelling, and pass the filter and the search', () => {
  const shown = (search: string) =>
    dictionaryFilters.map((filter) => filterTerms(TERMS, filter, search).map(({ id }) => id));
  expect(shown('')).toEqual([
    ['Fixed', 'Often', 'acme.io', 'Zed'],
    ['Zed'],
    ['acme.io'],
    ['acme.io'],
    ['Fixed', 'Zed'],
  ]);
  expect(shown(' OFF ')).toEqual([['Often'], [], [], [], []]);
  expect(filterTerms([entry('إدارة', {})], dictionaryFilters[0]!, 'اداره')).toHaveLength(1);
});

test('a wrong spelling counts once, whether a rule or a term puts it right', () => {
  const rule = (from: string, confirmed: boolean) =>
    ({ id: from, from, to: 'Often', hits: 1, applied: 0, source: 'edit', confirmed, ...TIMES }) as const;
  const entries = [...TERMS, entry('Off', { variants: ['of'], autoFix: false })];
  const rules = [rule('offen', true), rule('oftan', true), rule('aften', false)];
  expect(countMisspellings({ ...emptyState(), entries, rules })).toBe(2);
});

test('only the twelve most heard candidates are offered', () => {
  const candidates = Array.from(
    { length: 20 },
    (_, hits) => ({ id: '', text: '', kind: 'name', hits, firstSeenAt: '', lastSeenAt: '' }) as const,
  );
  const offered = ruleLists({ ...emptyState(), candidates }).candidates;
  expect([offered.length, offered[0]?.hits]).toEqual([12, 19]);
});
