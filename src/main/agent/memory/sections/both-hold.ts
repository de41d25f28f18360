// Whether two facts that are worded alike both hold, or the later takes the place of the earlier.
import { nameKey } from '../../../../shared/language/names.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { Tokeniser } from '../text/measures.ts';
import { openingName } from './subjects.ts';

export function names(text: string, subject: string): boolean {
  return ` ${nameKey(text)} `.includes(` ${nameKey(subject)} `);
}

/** Two facts worded alike, of which each begins with the name of somebody else. */
function openOnDifferentNames(first: string, second: string): boolean {
  const [one, other] = [openingName(first), openingName(second)];
  return one !== null && other !== null && !names(first, other) && !names(second, one);
}

/** What is true of several things at once, as the tokeniser writes it. */
const HOLDS_OF_SEVERAL = wordSet(`
  allergic allergy intolerant speak like love enjoy hate dislike own use play know
  حساسيه بيحب بتحب يحب تحب بيتكلم بتتكلم يتحدث بيستخدم بتستخدم يستخدم`);
const ARABIC_OF = 'من';

/** "Allergic to nuts" still holds beside "allergic to penicillin", as "lives in Paris" does not beside "lives in London". */
function holdTogether(first: readonly string[], second: readonly string[]): boolean {
  const parting = first.findIndex((word, at) => word !== second[at]);
  if (parting < 1 || parting >= second.length) return false;
  const before = first.slice(0, parting).findLast((word) => word !== ARABIC_OF) ?? '';
  return (
    HOLDS_OF_SEVERAL.has(before) &&
    new Set(first.slice(parting)).isDisjointFrom(new Set(second.slice(parting)))
  );
}

/** What a fact tells of: "my office" in "My office is on the third floor". */
const SUBJECT =
  /^(.+?)\s(?:is|are|was|were|has|likes|loves|hates|lives|works|plays|speaks|prefers|goes?|costs?|starts?|ends?|opens?|closes?|needs|wants)\s/i;

/** Neither name holds the other: "my office" and "my flat", but not "my gym" and "the gym in town". */
function areDifferentThings(first: readonly string[], second: readonly string[]): boolean {
  const [one, other] = [new Set(first), new Set(second)];
  return !one.isSubsetOf(other) && !other.isSubsetOf(one);
}

/** As "lives in Cairo" does of two sisters. */
export function bothHold(first: string, second: string, words: Tokeniser): boolean {
  const subjectOf = (fact: string) => words(SUBJECT.exec(fact)?.[1] ?? '');
  return (
    openOnDifferentNames(first, second) ||
    areDifferentThings(subjectOf(first), subjectOf(second)) ||
    holdTogether(words(first), words(second))
  );
}

const NUMBER = /\p{Nd}+/gu;
const numbersIn = (text: string) => new Set(text.match(NUMBER));

/**
 * Whether a fact only says again, and shorter, what is known: the known one begins with the same words and goes on, as "my
 * manager is Omar Farouk, who runs the design team" does. Words left out elsewhere correct it: "I eat meat" takes the place of
 * "I don't eat meat", and so does another number.
 */
export function addsNothing(text: string, known: string): boolean {
  const numbers = numbersIn(text);
  if (numbers.size > 0 && numbers.symmetricDifference(numbersIn(known)).size > 0) return false;
  const said = nameKey(text);
  return said !== '' && nameKey(known).startsWith(`${said} `);
}
