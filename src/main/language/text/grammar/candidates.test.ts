import { expect, test } from 'vitest';
import { applyCandidates, correctable, refuse, type GrammarCandidate } from './candidates.ts';

const GUARD = new Set(['webhook']);

test('only English text in Latin letters is checked', () => {
  expect(['en-GB', '', 'ar', 'fr'].map((language) => correctable('he have', language))).toEqual([
    true,
    true,
    false,
    false,
  ]);
  for (const text of ['', '123', 'he have ملف', 'a'.repeat(4001)])
    expect(correctable(text, 'en')).toBe(false);
});

// The span is written in square brackets.
test.each([
  ['SpellCheck', '[teh]', 'rule off'],
  ['Payed', '[Webhook]', 'guard word'],
  ['Payed', '[v2]', 'structured'],
  ['Payed', '[API]', 'acronym'],
  ['Payed', '[да]', 'non-latin'],
  ['Payed', 'file.[txt]', 'joined token'],
  ['Payed', '[payed]-for', 'joined token'],
  ['PronounVerbAgreement', 'She [have].', 'rule off'],
  ['Payed', 'I [payed].', ''],
])('%s on %j is refused as %j', (rule, marked, reason) => {
  const candidate = { rule, start: marked.indexOf('['), end: marked.indexOf(']') - 1, replacement: 'x' };
  expect(refuse(candidate, marked.replace(/[[\]]/g, ''), GUARD)).toBe(reason);
});

test('of overlapping candidates the first wins, and those outside the text or without a fix are dropped', () => {
  const at = (start: number, end: number, replacement: string | null): GrammarCandidate => ({
    rule: 'Payed',
    start,
    end,
    replacement,
  });
  const candidates = [
    at(8, 8, '+'),
    at(8, 8, '-'),
    at(4, 7, 'TWO'),
    at(0, 7, 'both'),
    at(9, 99, ''),
    at(9, 10, null),
  ];
  expect(applyCandidates('one two three', candidates, GUARD)).toEqual({
    text: 'both +three',
    fixes: [
      { from: 'one two', to: 'both', kind: 'Payed' },
      { from: '', to: '+', kind: 'Payed' },
    ],
  });
});
