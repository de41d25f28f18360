// What those who learned English later carry over from their own language, and no right sentence holds: "more better",
// "it depends of you", "since three years". A row is one word that is too many, missing or another one.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { frequencyRank } from '../words/frequency.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import type { Surroundings } from './clause.ts';
import type { Confusable } from './confusables.ts';

const { ADV, AUX, DET, PRON, WH } = CLASS;

const IRREGULAR_DEGREES = wordSet('better worse best worst');

/** Whether the word compares with this ending: "cheaper" of "cheap", and not "clever" or "later" */
function isDegree(word: string, ending: 'er' | 'est'): boolean {
  if (IRREGULAR_DEGREES.has(word)) return (ending === 'est') === word.endsWith('st');
  if (!word.endsWith(ending)) return false;
  const stem = word.slice(0, -ending.length);
  const bases = [stem, `${stem}e`, stem.replace(/i$/, 'y'), stem.replace(/(.)\1$/, '$1')];
  const other = ending === 'er' ? 'est' : 'er';
  const rank = Math.min(...bases.filter((base) => base.length > 2).map(frequencyRank));
  return rank < frequencyRank(word) * 3 && frequencyRank(stem + other) < 60_000;
}

/** "More better", but not "we need more cheaper flats" and "tell me more later" */
function comparesTwice({ before, after: [next = '', further = ''] }: Surroundings): boolean {
  const [previous = ''] = before;
  const describes =
    hasClass(previous, AUX | DET) ||
    /^(?:much|even|far|lot|looks?|feels?|seems?|becomes?|became|gets?|got)$/.test(previous);
  const isWhole = further === '' || isClosedClass(further) || hasClass(previous, DET);
  return (
    isDegree(next, 'er') &&
    isWhole &&
    (describes || further === 'than' || before.some((word) => /^ma(?:kes?|de)$/.test(word)))
  );
}

/** "The most cheapest" */
function isMostOfAll({ before: [previous = ''], after: [next = ''] }: Surroundings): boolean {
  return isDegree(next, 'est') && hasClass(previous, DET);
}

const LASTING = /^(?:minute|hour|day|week|month|year)s?$/;

export const PHRASINGS: readonly Confusable[] = [
  { heard: 'more', written: '', rule: 'compared-twice', when: comparesTwice },
  { heard: 'most', written: '', rule: 'compared-twice', when: isMostOfAll },
  {
    heard: 'of',
    written: 'on',
    rule: 'preposition',
    // "It depends of course"
    when: ({ before: [verb = ''], after: [next = ''] }) =>
      /^depend(?:s|ed|ing)?$/.test(verb) && next !== 'course',
  },
  {
    heard: 'of',
    written: 'for',
    rule: 'preposition',
    when: ({ before: [previous = ''], after: [next = ''] }) =>
      previous === 'responsible' && next !== 'course',
  },
  {
    heard: 'since',
    written: 'for',
    rule: 'preposition',
    // "Since two years ago", "since three days before"
    when: ({ after: [count = '', unit = '', next = ''] }) =>
      isNumberWord(count) && LASTING.test(unit) && (next === '' || next === 'and'),
  },
  {
    heard: 'about',
    written: '',
    rule: 'preposition',
    // "We discussed about the budget", but "about twenty cases"
    when: ({ before: [verb = ''], after: [next = ''] }) =>
      /^(?:discuss(?:ed|ing)?|mention(?:ed)?)$/.test(verb) && hasClass(next, DET | PRON),
  },
  {
    heard: 'to',
    written: '',
    rule: 'preposition',
    // "I went to home", but "to home plate"
    when: ({ before: [verb = ''], after: [next = '', further = ''] }) =>
      next === 'home' &&
      /^(?:go|goes|going|went|gone|come|came|coming)$/.test(verb) &&
      (further === '' || isClosedClass(further) || hasClass(further, ADV)),
  },
  {
    heard: 'interesting',
    written: 'interested',
    rule: 'interested',
    when: ({ before, after: [next = ''] }) =>
      next === 'in' && /^(?:(?:very|really|also|not) )?(?:im|am i)\b/.test(before.join(' ')),
  },
  {
    heard: 'me',
    written: 'to me',
    rule: 'preposition',
    // "Can you explain me the rules", "listen me"
    when: ({ before: [verb = ''], after: [next = ''] }) =>
      (verb.startsWith('explain') && hasClass(next, DET | WH | PRON)) ||
      /^(?:listen|reply|replied)$/.test(verb),
  },
];
