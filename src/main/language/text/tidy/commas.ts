// Whether a comma stays where a filler is taken out. "Uh" stands between two commas that the recogniser heard as pauses.
// One of them is the sentence's own where another clause begins, or another item of a list.
import { splitWords } from '../../../../shared/text/strings.ts';
import { DESCRIBING_WORDS } from '../words/describing-words.ts';
import { CLASS, hasClass, isClosedClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeVerb } from '../words/word-forms.ts';
import { isNumberWord } from './repeats.ts';

/** The words up to a mark, and that mark with the space behind it. */
export interface Stretch {
  words: string;
  mark: string;
}

/** A new sentence begins behind one of these, or what a colon announces. */
export const ENDS_SENTENCE = /[.?!؟…:;؛\n]/;

const { ADV, AUX, CONJ, DET, NEG, PREP, VERB, WH } = CLASS;

/** "I think, uh, we should wait": what is thought follows without a comma. */
const TAKES_CLAUSE =
  /^(?:think|thought|know|knew|hope|guess|believe|suppose|sa(?:y|ys|id)|sure|feel|felt|that|only)$/;
/** "It rained, um, but we went", "the fish, um, no, the soup", "وصلت، آآآ، بس ملقتكش" */
const OPENS_CLAUSE =
  /^(?:no,|but|because|although|so|which|who|even|بس|لكن|ثم|لا|[أا]نا|[إا]حنا|هو|هي|هم)$|^[وف]\p{Script=Arabic}/u;
/** "Dear Mona, um, thanks", "yes, uh, it is" */
const ADDRESSES =
  /^['‘"“]?(?:(?:dear|hi|hello|hey)\b|(?:yes|no|oh|thanks)$|(?:بص|بصي|شوف|شوفي|اسمع|يا\s|(?:آه|أه|اه|أيوه|ايوه|نعم|لا|طيب)$))/i;
/** What comes before its main clause: "if it rains, uh, we wait", "in the morning, um, the nurse came" */
const COMES_FIRST =
  /^\s*(?:if|when|while|although|since|after|before|because|once|unless|in|on|at|for|with)\s+\S+\s+\S/i;
const FINITE = /^(?:is|are|was|were|has|had)$/;

const LONGEST_ITEM = 3;
/** "Chills or weight loss", "eggs, and flour" */
const ENDS_LIST = /^[\p{L}'’-]+,? (?:and|or|nor)\b/u;

/** "We should, uh", "the, um", "how do, um, you": the words are not whole yet. "He sat down, uh, but" is. */
function waitForMore(last: string, next: string): boolean {
  const isSubject = SUBJECT_PRONOUNS.has(last) && !/^(?:you|it)$/.test(last);
  const mayEnd = OPENS_CLAUSE.test(next) && hasClass(last, ADV | VERB);
  return (
    isSubject || TAKES_CLAUSE.test(last) || (hasClass(last, AUX | DET | CONJ | PREP | NEG | WH) && !mayEnd)
  );
}

/** "She called", "it's late", "there is", but not "it in the manual" */
function isClause([subject = '', verb = '']: readonly string[]): boolean {
  const [pronoun = '', contracted] = subject.split(/['’]/);
  if (!SUBJECT_PRONOUNS.has(pronoun) && !/^(?:there|that|let)$/.test(pronoun)) return false;
  return contracted !== undefined || hasClass(verb, AUX) || canBeVerb(verb) || /(?:ed|s)$/.test(verb);
}

/** "Bread, uh, and milk", "a passport, uh, a photo", "5 milligrams, uh, 10 milligrams", "no wheeze, um, no fever" */
function isNextItem(said: readonly string[], following: readonly string[], isListed: boolean): boolean {
  const [first = ''] = following;
  if (/^(?:and|or)$/.test(first)) return isListed && said.length <= LONGEST_ITEM;
  // "The red, uh, bag and the coat"
  const lacksNoun = DESCRIBING_WORDS.has(said.at(-1) ?? '') && hasClass(said.at(-2) ?? '', DET);
  if (!isClosedClass(first) && !lacksNoun && ENDS_LIST.test(following.join(' '))) return true;
  const lead = said.slice(-LONGEST_ITEM).find((word) => hasClass(word, DET | PREP) || isNumberWord(word));
  if (first === 'no' && DESCRIBING_WORDS.has(said.at(-1) ?? '')) return true;
  if (lead === undefined || lead === first) return lead !== undefined;
  return [lead, first].every((word) => isNumberWord(word) || /^an?$/.test(word));
}

/** `said` are the stretches that stay, and `next` follows, with the mark and the words behind it. */
export function wantsComma(said: readonly Stretch[], next: string): boolean {
  const [before = '', earlier] = [said.at(-1)?.words, said.at(-2)?.mark];
  const [words, following] = [before, next].map((part) => splitWords(part.toLowerCase()));
  if (ADDRESSES.test(before.trim())) return true;
  if (!words || !following || waitForMore(words.at(-1) ?? '', following[0] ?? '')) return false;
  if (OPENS_CLAUSE.test(following[0] ?? '')) return true;
  const opensMain = hasClass(following[0] ?? '', DET) && !next.includes(',');
  if (COMES_FIRST.test(before) && opensMain && !/^[,،]/.test(earlier ?? '')) return true;
  // "The lungs are clear, uh, heart sounds are normal"
  const areClauses = [words, following.slice(1, 4)].every((part) => part.some((word) => FINITE.test(word)));
  if (areClauses && !hasClass(following[0] ?? '', PREP | CONJ | AUX)) return true;
  const clause = /^(?:and|or)$/.test(following[0] ?? '') ? following.slice(1) : following;
  return isClause(clause) || isNextItem(words, following, /^[,،]/.test(earlier ?? ''));
}
