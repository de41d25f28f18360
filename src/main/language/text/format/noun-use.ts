// The name of a command or a mark can also be part of the sentence: "our number one customer", "a notice period".
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

/** Not "her" or "this", which can end the words before a command. */
const BEFORE_A_NOUN = wordSet('a the my your his its our their');

/** "The new line runs to the airport", "her new line of products". */
export function isUsedAsNoun(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  return BEFORE_A_NOUN.has(before) || (hasClass(before, CLASS.DET) && wordAfter(text, end) === 'of');
}

/** No sentence ends in one of these, so the name of a mark after it is a noun. */
const DETERMINERS = wordSet('a an the my your our their every');
/** No sentence ends in a determiner and one of these: "a difficult period", "the long dash". */
const ADJECTIVES = wordSet(`
  big brief busy certain challenging difficult earlier early entire exciting happy historical huge important interesting
  lengthy limited long longer peaceful prolonged short shorter significant specific strange stressful successful sudden
  temporary tough turbulent unusual`);
/** Only after "a", since "the dark" and "the old" can end a sentence. */
const AFTER_A = wordSet(
  'bad beautiful dark good great hard lovely new nice old rough sad small terrible wonderful',
);
/** "A two year period", "during this period". */
const BEFORE_A_PERIOD =
  /\b(?:(?:[2-9]|\d\d+|two|three|four|five|six|seven|eight|nine|ten|twelve)[ -](?:minute|hour|day|week|month|year)|during (?:this|that))$/i;
/** Words that make a name that follows them a thing: "the notice period", "my tax return". */
const KINDS_OF: Partial<Record<string, ReadonlySet<string>>> = {
  period: wordSet(`
    notice trial grace probation probationary transition transitional retention implementation reporting
    holding incubation time billing colonial`),
  return: wordSet('his tax'),
  tab: wordSet('his new browser'),
  quote: wordSet('his price open close end'),
  colon: wordSet('his'),
};

/** "A difficult", "the long" */
function opensNounPhrase(before: string, adjective: string): boolean {
  const determiner = wordBefore(before, before.length - adjective.length);
  return ADJECTIVES.has(adjective)
    ? DETERMINERS.has(determiner)
    : determiner === 'a' && AFTER_A.has(adjective);
}

/** Whether the name of a mark or a key at `start` is a word of the sentence: "ask for a quote", "the notice period". */
export function isNamedThing(text: string, start: number, name: string): boolean {
  const before = text.slice(0, start).trimEnd();
  const last = wordBefore(text, start);
  const [word = ''] = name.toLowerCase().match(/[a-z]+/) ?? [];
  return (
    DETERMINERS.has(last) ||
    KINDS_OF[word]?.has(last) === true ||
    opensNounPhrase(before, last) ||
    (word === 'period' && BEFORE_A_PERIOD.test(before))
  );
}

/** "On my personal return", "the Network tab", "Sam's return", "in return" */
export function endsNounPhrase(text: string, start: number): boolean {
  const last = wordBefore(text, start);
  const earlier = wordBefore(text, text.slice(0, start).trimEnd().length - last.length);
  return (
    /['’]s$/.test(last) || hasClass(last, CLASS.DET | CLASS.PREP | CLASS.CONJ) || hasClass(earlier, CLASS.DET)
  );
}

/** "At the end", "when it grows", "next to it": the words go on about a mark or a key instead of asking for one. */
export function tellsWhere(text: string, end: number): boolean {
  const next = wordAfter(text, end);
  return /^(?:next|when|if)$/.test(next) || hasClass(next, CLASS.PREP);
}
