import { describe, expect, test } from 'vitest';
import { inventedName, lexiconOf } from '../../../../../test/support/dictation/lexicon.ts';
import { emptyState } from '../../../../shared/data/lexicon.ts';
import { applyLexicon } from '../apply/apply-lexicon.ts';
import { DEFAULT_OPTIONS } from '../records/options.ts';
import { seedLockedBrands } from '../records/seed.ts';
import { learnFromEdit, learnFromEditedText, mayLearnSpelling } from './from-edit.ts';
import { learnFromText, mineText } from './from-text.ts';

describe('from delivered text', () => {
  test.each([
    [
      'Mail zed@zorvek.io, or see (https://plamun.dev/a).',
      ['email zed@zorvek.io', 'domain zorvek.io', 'domain https://plamun.dev/a'],
    ],
    ['Ask @trikho about SabLen.', ['handle @trikho', 'brand SabLen']],
    ['Zorvek Plamun called. Trikho did too.\nSablen did not.', ['name Plamun', 'name Zorvek Plamun']],
    ['We met Zorvek Zorvek on Monday in the Big House', ['name Zorvek']],
  ])('mines %j', (text, terms) => {
    expect(mineText(text).map((term) => `${term.kind} ${term.text}`)).toEqual(terms);
  });

  test('an address is learned on its second sighting and a name on its third; known and rejected terms never', () => {
    const state = lexiconOf([{ canonical: 'Sablen', variants: ['sablin'] }]);
    state.rejected = ['trikho'];
    const learn = () =>
      learnFromText(state, 'ask Zorvek and Trikho and Sablin at plamun.dev').map(
        ({ canonical }) => canonical,
      );
    expect([learn(), learn(), learn(), learn()]).toEqual([[], ['plamun.dev'], ['Zorvek'], []]);
    expect(state.entries[0]).toMatchObject({ source: 'learned', locked: false, autoFix: true });
    expect(state.candidates).toEqual([]);
  });

  test('only the newest 200 candidates are kept', () => {
    const state = emptyState();
    learnFromText(state, Array.from({ length: 250 }, (_, at) => `and ${inventedName(at)}`).join(' '));
    expect(state.candidates).toHaveLength(200);
    expect(state.candidates[0]?.text).toBe(inventedName(249));
  });
});

describe('from edits', () => {
  test.each([
    ['ask (zorveck).', 'ask (Zorvek).', ['zorveck -> Zorvek']],
    ['zorveck and plamon left', 'Zorvek and Plamun left', ['zorveck -> Zorvek', 'plamon -> Plamun']],
    ['use coober net eez now', 'use Kubernetes Engine now', ['coober net eez -> Kubernetes Engine']],
    ['call Mark today', 'call Bill today', ['mark -> Bill']],
    ['put it over there', 'put it over their', []],
    ['ask zorvek', 'ask Zorvek!', []],
    ['go go', 'go go go', []],
    ['Thank you.', 'Zorvek', []],
    ['zorveck one two three plamon', 'Zorvek one two three Plamun', []],
  ])('%j corrected to %j', (before, after, rules) => {
    expect(
      learnFromEdit(emptyState(), before, after).rules.map(({ from, to }) => `${from} -> ${to}`),
    ).toEqual(rules);
  });

  test.each([
    ['Meet on Monday.', 'Meet on Tuesday.', []],
    ['Deploy to Vercel.', 'Deploy to Netlify.', []],
    ['call mom', 'call Farida', []],
    ['Ask Mark.', 'Ask Marc.', ['Mark -> Marc']],
    ['Ask Zorveck.', 'Ask Plamun.', ['Zorveck -> Plamun']],
    [
      'trikho and zorvek. plamun is very late',
      'Trikho and Zorvek. Plamun is VERY late',
      ['zorvek -> Zorvek'],
    ],
  ])('the edit of %j to %j teaches %j', (before, after, rules) => {
    const state = emptyState();
    seedLockedBrands(state);
    const learned = learnFromEditedText(state, before, after, DEFAULT_OPTIONS);
    expect(learned.lessons.map(({ from, to }) => `${from} -> ${to}`)).toEqual(rules);
  });

  test('a correction that is taken back leaves no pair of rules that swap the words', () => {
    const state = emptyState();
    learnFromEdit(state, 'Zorveck', 'Zorvek');
    learnFromEdit(state, 'Zorvek', 'Zorveck');
    expect(applyLexicon('Zorvek and Zorveck', state).text).toBe('Zorveck and Zorveck');
  });

  test('a spelled word is learned only when it corrects a heard word and stands by itself', () => {
    expect(mayLearnSpelling('Zorvek', 'ask zorveck Z-O-R-V-E-K', true)).toBe(true);
    expect(mayLearnSpelling('Zorvek', 'Z-O-R-V-E-K', false)).toBe(false);
    expect(mayLearnSpelling('Jo', 'joe J-O', true)).toBe(false);
    expect(mayLearnSpelling('TSX', 'open app.tsx T-S-X', true)).toBe(false);
  });
});
