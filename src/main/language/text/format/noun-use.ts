// The name of a layout command can also be part of the sentence: "our number one customer", "a new line of shoes".
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** Not "a": "add a new line" is a command. Nor "her" or "this", which can end the words before one. */
const DEFINITE = wordSet('the my your his its our their');

export function isUsedAsNoun(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  return DEFINITE.has(before) || (before === 'a' && wordAfter(text, end) === 'of');
}
