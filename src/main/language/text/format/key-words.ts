// Tells when the name of a key is a word of the sentence after all: "await your return", "press enter to continue".
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { endsNounPhrase, isNamedThing, isUsedAsNoun, tellsWhere } from './noun-use.ts';

/** Where a key was said, with the marks that the recogniser put beside its name. */
export interface SaidKey {
  name: string;
  text: string;
  start: number;
  end: number;
}

/** The recogniser's own mark after the name. */
function markAfter({ text, start, end }: SaidKey): string {
  return /[.,!?](?=\s*$)/.exec(text.slice(start, end))?.[0] ?? '';
}

/** "Ask for a quote" */
export function isAThing({ name, text, start }: SaidKey): boolean {
  return isNamedThing(text, start, name);
}

/** "The new line runs to the airport" */
export function isALine({ text, start, end }: SaidKey): boolean {
  return isUsedAsNoun(text, start, end);
}

/** "Press enter to continue", "hit return after each line" */
export function tellsOfAKey(key: SaidKey): boolean {
  return !markAfter(key) && tellsWhere(key.text, key.end);
}

const OFTEN_LAST = wordSet('return tab dot quote');
const BEFORE_A_VERB = wordSet('i we they he she to may might must will would should could never and or');

/** "We await his return.", "You may enter." */
export function endsTheSentence(key: SaidKey): boolean {
  const { name, text, start, end } = key;
  if (isAThing(key)) return true;
  // "How are you, enter?"
  const isSetApart = /^\s*,/.test(text.slice(start, end));
  if (isSetApart) return false;
  const mark = markAfter(key);
  if (mark === '.' && OFTEN_LAST.has(name) && endsNounPhrase(text, start)) return true;
  if (name === 'return' && mark === '?') return true;
  return (name === 'enter' || name === 'return') && BEFORE_A_VERB.has(wordBefore(text, start));
}

/** Nobody begins a line with one of these keys and goes on at once: "Return this to Sam", "Colon cancer". */
const NEVER_FIRST = wordSet('enter return period comma colon semicolon dot');
/** "Slash the budget". But "dash the milk" is an item of a list. */
const VERBS = wordSet('slash underscore');

/** Also "Dash is a good dog". */
export function opensTheSentence(key: SaidKey): boolean {
  const next = wordAfter(key.text, key.end);
  const goesOnAtOnce = next !== '' && !markAfter(key);
  if (goesOnAtOnce && NEVER_FIRST.has(key.name)) return true;
  if (goesOnAtOnce && VERBS.has(key.name) && hasClass(next, CLASS.DET)) return true;
  return hasClass(next, CLASS.AUX);
}

export const PRESS_VERBS = wordSet('press hit tap strike');
const NOUN_BEFORE_SPACE = wordSet(`
  the a an this that these those my your his her its our their no any more less enough some much little extra spare
  free plenty lots lot additional limited in into of through from with without about outside disk storage office
  parking white blank negative head work living wall shelf floor name`);
const NOUN_AFTER_SPACE = wordSet(`
  is was are were will would can could should has have had seems looks feels means matters between for in on at to
  under above around beside behind left available here there and or but`);

/** Whether "space" is meant as a noun, given the words around it in lower case. */
export function spaceIsAWord(before: string, after: string): boolean {
  return NOUN_BEFORE_SPACE.has(before) || NOUN_AFTER_SPACE.has(after);
}
