// The name of a command, a mark or a key can also be part of the sentence: "our number one customer", "a notice period".
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

/** No sentence ends in one of these, so what follows is a noun. "Is this his" is a sentence. */
const DETERMINERS = wordSet('a an the my your its our their every');
/** "A difficult period", "the long dash" */
const ADJECTIVES = wordSet(`
  big brief busy certain challenging difficult earlier early entire exciting happy historical huge important interesting
  lengthy limited long longer peaceful prolonged short shorter significant specific strange stressful successful sudden
  temporary tough turbulent unusual`);
/** Only after "a", since "the dark" and "the old" can end a sentence. */
const ADJECTIVES_AFTER_A = wordSet(
  'bad beautiful dark good great hard lovely new nice old rough sad small terrible wonderful',
);
/** Words that make a name that follows them a thing: "the notice period", "my tax return". */
const KINDS_OF: Partial<Record<string, ReadonlySet<string>>> = {
  period: wordSet(`
    notice trial grace probation probationary transition transitional retention implementation reporting
    holding incubation time billing colonial`),
  return: wordSet('his tax'),
  tab: wordSet('his new browser'),
  quote: wordSet('his price open close end'),
  colon: wordSet('his semi'),
  slash: wordSet('forward'),
};
const COUNT = String.raw`(?:[2-9]|\d\d+|two|three|four|five|six|seven|eight|nine|ten|twelve)`;
/** "A two year period", "during this period" */
const BEFORE_A_PERIOD = new RegExp(
  String.raw`\b(?:${COUNT}[ -](?:minute|hour|day|week|month|year)|during (?:this|that))$`,
  'i',
);

/** The last word before `offset` and the one before that. */
function lastWords(text: string, offset: number): { earlier: string; last: string } {
  const last = wordBefore(text, offset);
  const end = text.slice(0, offset).trimEnd().length;
  return { earlier: wordBefore(text, end - last.length), last };
}

/** Whether the name of a layout is a noun: "the new line runs to the airport", "that new line of products". */
export function isUsedAsNoun(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  if (before === 'his' || DETERMINERS.has(before)) return true;
  return hasClass(before, CLASS.DET) && wordAfter(text, end) === 'of';
}

/** Whether the name of a mark or a key at `start` is a noun: "ask for a quote", "the notice period". */
export function isNamedThing(text: string, start: number, name: string): boolean {
  const { earlier, last } = lastWords(text, start);
  const thing = name.toLowerCase();
  return (
    DETERMINERS.has(last) ||
    (DETERMINERS.has(earlier) && ADJECTIVES.has(last)) ||
    (earlier === 'a' && ADJECTIVES_AFTER_A.has(last)) ||
    KINDS_OF[thing]?.has(last) === true ||
    (thing === 'period' && BEFORE_A_PERIOD.test(text.slice(0, start).trimEnd()))
  );
}

/** "On my personal return", "the Network tab", "Sam's return", "in return" */
export function endsNounPhrase(text: string, start: number): boolean {
  const { earlier, last } = lastWords(text, start);
  return (
    /['’]s$/.test(last) || hasClass(last, CLASS.DET | CLASS.PREP | CLASS.CONJ) || hasClass(earlier, CLASS.DET)
  );
}

/** "At the end", "when it grows", "next to it": the words go on about a mark or a key instead of asking for one. */
export function tellsWhere(text: string, end: number): boolean {
  const next = wordAfter(text, end);
  return /^(?:next|when|if)$/.test(next) || hasClass(next, CLASS.PREP);
}
