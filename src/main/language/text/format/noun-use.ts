// The name of a command or a mark can also be part of the sentence: "our number one customer", "a notice period".
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** Not "a": "add a new line" is a command. Nor "her" or "this", which can end the words before one. */
const DEFINITE = wordSet('the my your his its our their');

export function isUsedAsNoun(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  return DEFINITE.has(before) || (before === 'a' && wordAfter(text, end) === 'of');
}

/** No sentence ends in one of these, so the name of a mark after it is a noun. */
const DETERMINERS = wordSet('a an the my your our their every');
/** Words that make a name that follows them a thing: "the notice period", "my tax return". */
const KINDS_OF: Partial<Record<string, ReadonlySet<string>>> = {
  period: wordSet('notice trial grace probation probationary transitional retention'),
  return: wordSet('his tax'),
  tab: wordSet('his new browser'),
  quote: wordSet('his price'),
};

/** Whether the name of a mark or a key at `start` is a word of the sentence: "ask for a quote", "the notice period". */
export function isNamedThing(text: string, start: number, name: string): boolean {
  const before = wordBefore(text, start);
  const [word = ''] = name.toLowerCase().match(/[a-z]+/) ?? [];
  return DETERMINERS.has(before) || KINDS_OF[word]?.has(before) === true;
}
