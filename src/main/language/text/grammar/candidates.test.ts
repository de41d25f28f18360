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
  ['Payed', 'I [payed].', ''],
])('%s on %j is refused as %j', (rule, marked, reason) => {
  const candidate = { rule, start: marked.indexOf('['), end: marked.indexOf(']') - 1, replacements: ['x'] };
  expect(refuse(candidate, marked.replace(/[[\]]/g, ''), GUARD)).toBe(reason);
});

// What the checker offers stands behind the span.
test.each([
  ['OrthographicConsistency', 'We met in [cairo>Cairo]', true],
  ['PronounInflectionBe', 'They [was>were] late', true],
  ['PronounInflectionBe', 'Neither of us [was>were] there', false],
  ['MassNouns', 'Send me some [advices>advice]', true],
  ['MassNouns', 'He has many [advices>advice]', false],
  ['MassNouns', 'From one to [another using>another piece of using] it', false],
  ['SimplePastToPastParticiple', 'He has [went>gone] home', true],
  ['SimplePastToPastParticiple', 'All I ever had [came>come] late', false],
])('%s: whether %j is put right', (rule, marked, isSlip) => {
  const [, before = '', span = '', replacement = ''] = /^(.*)\[(.*)>(.*)\]/.exec(marked) ?? [];
  const text = marked.replace(/\[(.*)>.*\]/, '$1');
  const candidate = {
    rule,
    start: before.length,
    end: before.length + span.length,
    replacements: [replacement],
  };
  expect(refuse(candidate, text, GUARD)).toBe(isSlip ? '' : 'meant');
});

test('an irregular verb takes the form that its sentence asks for', () => {
  const fixed = (text: string) => {
    const start = text.indexOf('goed');
    const candidate = { rule: 'RegularIrregulars', start, end: start + 4, replacements: ['gone', 'went'] };
    return applyCandidates(text, [candidate], GUARD).text;
  };
  expect(['I goed home', 'I have goed home'].map(fixed)).toEqual(['I went home', 'I have gone home']);
});

test('of overlapping candidates the first wins, and those outside the text or without a fix are dropped', () => {
  const at = (start: number, end: number, ...replacements: string[]): GrammarCandidate => ({
    rule: 'Payed',
    start,
    end,
    replacements,
  });
  const candidates = [
    at(8, 8, '+'),
    at(8, 8, '-'),
    at(4, 7, 'TWO'),
    at(0, 7, 'both'),
    at(9, 99, ''),
    at(9, 10),
  ];
  expect(applyCandidates('one two three', candidates, GUARD)).toEqual({
    text: 'both +three',
    fixes: [
      { from: 'one two', to: 'both', kind: 'Payed' },
      { from: '', to: '+', kind: 'Payed' },
    ],
  });
});
