import { expect, test } from 'vitest';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { MemoryItem } from '../../../../shared/memory/items.ts';
import { readMemory } from './searches.ts';
import { nextPollMs } from './switches.ts';

function item(text: string, traits: Partial<MemoryItem> = {}): MemoryItem {
  return {
    id: text,
    group: 'people',
    text,
    source: 'user_told',
    status: 'confirmed',
    confidence: 1,
    sensitiveCategory: null,
    createdAt: '',
    updatedAt: '',
    confirmedAt: null,
    evidence: [],
    tags: [],
    hits: 0,
    ...traits,
  };
}

test('only what the user has confirmed leaves the memory', () => {
  const items = [
    item('Nora runs the shop'),
    item('Omar owns the shop', { status: 'pending' }),
    item('The shop opens at nine', { group: 'routines' }),
  ];
  expect(readMemory(items, { query: 'shop people' }).text).toBe('- (people) Nora runs the shop');
  expect(readMemory(items, { limit: 1 }).data).toEqual({
    facts: [{ group: 'people', text: 'Nora runs the shop' }],
  });
  expect(readMemory(items, { query: 'Omar' }).text).toBe('Nothing in memory matches.');
});

test('a client that polls asks less often the longer nothing happens', () => {
  const waits = [0, 5, 30].map((minutes) => nextPollMs(0, minutes * MINUTE_MS, true));
  expect([...waits, nextPollMs(0, 0, false)]).toEqual([3000, 8000, 15_000, null]);
});
