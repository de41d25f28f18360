import { expect, test } from 'vitest';
import { lexiconOf, MINED } from '../../../../../test/support/dictation/lexicon.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { emptyState } from '../../../../shared/data/lexicon.ts';
import { isEnglishWord } from '../../text/words/spelling/unknown-words.ts';
import { applyLexicon } from '../apply/apply-lexicon.ts';
import { inferKind, upsertEntry } from './entries.ts';
import { looksLikeMishearing, looksLikeTranscriptionDebris } from './evidence.ts';
import {
  demoteDictationLearned,
  pruneInferredRules,
  pruneOrdinaryVariants,
  pruneStaleCandidates,
  sweepEverydayEntries,
} from './prune.ts';
import { recordRule, ruleMayFire } from './rules.ts';
import { seedLockedBrands, seedTermLibrary, syncProfileEntries } from './seed.ts';

test('the kind of a spelling', () => {
  const spellings = ['a@b.co', '@nadia', 'https://a.io/x', 'DeepSeek', 'Nadia Farouk', 'kubectl'];
  expect(spellings.map(inferKind)).toEqual(['email', 'handle', 'domain', 'brand', 'name', 'term']);
});

test('what counts as a mishearing, and as debris', () => {
  expect(looksLikeMishearing('an open router', 'OpenRouter')).toBe(true);
  expect(looksLikeMishearing('versel', 'Vercel')).toBe(true);
  expect(looksLikeMishearing('barsel', 'Vercel')).toBe(false);
  expect(['Sooo', 'SoOo', 'a b c', 'a b', ''].filter(looksLikeTranscriptionDebris)).toEqual([
    'Sooo',
    'a b c',
  ]);
});

test('only the user respells an entry', () => {
  const state = lexiconOf(['GitHub']);
  expect(upsertEntry(state, 'github', { source: 'learned' })).toMatchObject({ canonical: 'GitHub', hits: 2 });
  expect(upsertEntry(state, ' git hub ', { source: 'edit' })).toMatchObject({
    canonical: 'git hub',
    source: 'edit',
    locked: true,
  });
  expect(state.entries).toHaveLength(1);
});

test('an inferred rule needs two plausible sightings, and is pruned without them or in a chain', () => {
  const state = lexiconOf([], { plamun: 'Plamune' });
  const infer = (heard: string, meant: string) =>
    recordRule(state, heard, meant, { source: 'learned', threshold: 1 });
  expect([infer('apple', 'Appel'), infer('blorp', 'Zorvek'), infer('zorvek', 'Zorvek')]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  expect(infer('zorveck', 'Zorvek')?.confirmed).toBe(false);
  expect(infer('zorveck', 'Zorvek')?.confirmed).toBe(true);
  for (const heard of ['plamon', 'plamon']) infer(heard, 'Plamun');
  infer('trikho', 'Trikko');
  expect(pruneInferredRules(state).map(({ from }) => from)).toEqual(['trikho', 'plamon']);
});

test('a taught rule outlives the guess that it replaces, but never fires on a silence artefact', () => {
  const state = emptyState();
  for (const heard of ['zorveck', 'zorveck'])
    recordRule(state, heard, 'Zorvek', { source: 'learned', threshold: 2 });
  for (const heard of ['zorveck', 'thank you'])
    recordRule(state, heard, 'Plamun', { source: 'edit', threshold: 2, confirmNow: true });
  expect(pruneInferredRules(state)).toEqual([]);
  expect(state.rules.filter((rule) => ruleMayFire(rule, state))).toMatchObject([
    { from: 'zorveck', to: 'Plamun' },
  ]);
});

test('seeding is idempotent, respects refusals, and leaves typed and pinned words as they are', () => {
  const state = lexiconOf([
    { canonical: 'Zorvek', variants: ['zorveck'] },
    { canonical: 'Plamun', source: 'learned', variants: ['plamon'] },
    { canonical: 'Groq', blocked: ['grok'] },
  ]);
  state.rejected = ['clode'];
  const own = structuredClone(state.entries);
  expect(seedLockedBrands(state)).toBe(15);
  expect(seedTermLibrary(state).rules).toBeGreaterThan(30);
  expect([seedLockedBrands(state), seedTermLibrary(state).rules]).toEqual([0, 0]);
  expect(state.entries.slice(-3)).toEqual(own);
  const heard = state.rules.map(({ from }) => from);
  expect(['grok', 'groc', 'clode', 'claud', 'kokoro'].filter((form) => heard.includes(form))).toEqual([
    'groc',
    'claud',
  ]);
});

test('nothing that the program brings along takes the place of real words', () => {
  const state = emptyState();
  seedLockedBrands(state);
  seedTermLibrary(state);
  expect(sweepEverydayEntries(state, isEnglishWord).rules).toEqual([]);
  const sentence =
    'The cat clawed the sofa, they grok doo wop, and I play write and sing after the post grace period.';
  expect(applyLexicon(sentence, state).text).toBe(sentence);
});

test("the profile's values become pinned terms, and a handle does not respell the name that it repeats", () => {
  const state = emptyState();
  Object.assign(state.profile, { fullName: 'Nadia El Farouk', handles: ['@nadia'], projects: [' '] });
  syncProfileEntries(state);
  expect(state.entries.map(({ canonical }) => canonical)).toEqual([
    '@nadia',
    'Farouk',
    'Nadia',
    'Nadia El Farouk',
  ]);
});

test('implausible variants and stale candidates are pruned', () => {
  const state = lexiconOf([{ canonical: 'Zorvek', variants: ['zorveck', 'work', 'blorp'] }]);
  expect(pruneOrdinaryVariants(state).map(({ from }) => from)).toEqual(['work', 'blorp']);

  const seen = (text: string, hits: number, daysAgo: number) => {
    const at = daysAgo < 0 ? 'never' : new Date(Date.now() - daysAgo * DAY_MS).toISOString();
    return { id: text, text, kind: 'name', hits, firstSeenAt: at, lastSeenAt: at } as const;
  };
  state.candidates = [
    seen('Zora1', 1, 8),
    seen('Zora2', 2, 8),
    seen('Zora3', 2, 31),
    seen('Zora4', 1, -1),
    seen('Table', 5, 0),
  ];
  pruneStaleCandidates(state);
  expect(state.candidates.map(({ text }) => text)).toEqual(['Zora2', 'Zora4']);
});

test('the sweep disarms everyday words and debris, and drops rules that replace a real word with a non-word', () => {
  const state = lexiconOf(['Apple', 'Zooorv', 'Zorvek'], { bed: 'Body', cat: 'Zorvek', zorveck: 'Zorvek' });
  expect(sweepEverydayEntries(state, isEnglishWord)).toEqual({
    disarmed: ['Apple'],
    junk: ['Zooorv'],
    rules: [{ from: 'cat', to: 'Zorvek', applied: 0 }],
  });
  expect(state.entries.map(({ autoFix }) => autoFix)).toEqual([false, false, true]);
});

test('an unused entry that was saved just before a transcript is demoted', () => {
  const at = (second: number) => `2025-03-05T12:00:${second}.000Z`;
  const state = lexiconOf([
    { canonical: 'Zorvek', createdAt: at(18) },
    { canonical: 'Plamun', createdAt: at(15) },
    { canonical: 'Trikho', createdAt: at(21) },
    { canonical: 'Sablen', createdAt: at(19), fixes: 1 },
  ]);
  expect(demoteDictationLearned(state, [at(50), 'unreadable', at(20), at(10)])).toEqual(['Zorvek']);
  expect(state.entries[0]).toMatchObject({ ...MINED, autoFix: true });
});
