// Whether a sentence has a comma where a filler is taken out. "Uh" stands between two commas that the recogniser heard as
// pauses. One of them stays where the sentence would have a comma without the filler too: before another clause, or
// between things of one kind.
import { splitWords } from '../../../../shared/text/strings.ts';
import { CLASS, hasClass, isClosedClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { DESCRIBING_WORDS } from '../words/describing-words.ts';
import { canBeAdjective } from '../words/word-forms.ts';
import { isNumberWord } from './repeats.ts';

/** The words up to a mark, and that mark with the space behind it. */
export interface Stretch {
  words: string;
  mark: string;
}

/** A new sentence begins behind one of these, or what a colon announces. */
export const ENDS_SENTENCE = /[.?!؟…:;؛\n]/;
/** So many of the stretches that follow tell whether a list goes on. */
export const SEEN_AHEAD = 4;

const { ADV, AUX, CONJ, DET, NEG, PREP, PRON, VERB } = CLASS;

/** "I think, uh, we should wait": what is thought follows without a comma. */
const TAKES_CLAUSE = /^(?:think|thought|know|knew|hope|guess|believe|suppose|sa(?:y|ys|id)|sure|feel|felt)$/;

/** Nothing that follows runs on from these: "Dear Mona, um, thanks", "unfortunately, uh, the lift is broken" */
const STANDS_ALONE =
  /^\s*(?:(?:dear|hi|hello|hey)\b|(?:however|therefore|also|yes|no|thanks|\w+ly)\s*$|(?:بص|بصي|شوف|شوفي|اسمع|يا\s))/i;
/** What comes before its main clause: "if it rains", "in the morning" */
const COMES_FIRST =
  /^\s*(?:if|when|whenever|while|although|though|since|after|before|because|once|unless|in|on|at|for|with|without|during)\s+\S/i;
/** "It rained, um, but we went", "وصلت، آآآ، بس ملقتكش" */
const JOINS = /^(?:but|because|although|بس|لكن|ثم|لا|[أا]نا|[إا]حنا|هو|هي|هم)$|^[وف]\p{Script=Arabic}/u;

const LONGEST_ITEM = 3;
const WORD = String.raw`[\p{L}\p{N}'’-]+`;
const ITEM = `${WORD}(?: ${WORD}){0,${LONGEST_ITEM - 1}}`;
/** "Chills or weight loss", "respect, trust, and" */
const ENDS_LIST = new RegExp(String.raw`^\s*${ITEM}(?:, ${ITEM})*,? (?:and|or|nor) `, 'iu');

/** "She called", "it's late", but not "it in the manual" */
function isClause([subject = '', verb = '']: readonly string[]): boolean {
  const [pronoun = '', contracted] = subject.split(/['’]/);
  const isSubject = SUBJECT_PRONOUNS.has(pronoun) || /^(?:there|this)$/.test(pronoun);
  if (contracted) return isSubject || /^(?:that|let|what)$/.test(pronoun);
  if (!SUBJECT_PRONOUNS.has(pronoun)) return isSubject && hasClass(verb, AUX);
  return verb !== '' && !hasClass(verb, PREP | CONJ | DET);
}

const FINITE = /^(?:is|are|was|were|has|had)(?:n['’]t)?$/;

/** "The abdomen is soft, uh, bowel sounds are normal": a clause of its own on each side */
function areBothClauses(before: string, next: string): boolean {
  const said = splitWords(before.toLowerCase());
  const [first = '', ...others] = splitWords(next.toLowerCase());
  const verb = others.findIndex((word) => isClosedClass(word.replace(/\W+$/, '')));
  const hasSubject = !isClosedClass(first) || hasClass(first, DET);
  return hasSubject && FINITE.test(others[verb] ?? '') && said.slice(1).some((word) => FINITE.test(word));
}

/** "When I got there, um, he had left", "it rained, uh, and we stayed", "in the morning, uh, the nurse came" */
function opensClause(before: string, next: string): boolean {
  const [first = '', ...others] = splitWords(next.toLowerCase());
  if (JOINS.test(first) || STANDS_ALONE.test(before)) return true;
  if (isClause(/^(?:and|or|so)$/.test(first) ? others : [first, ...others])) return true;
  if (areBothClauses(before, next)) return true;
  // "When the user, uh, makes a slip, it helps": what comes first goes on up to the next comma.
  const opensMain = hasClass(first, DET | AUX) || /^\s*\p{Lu}\p{Ll}/u.test(next);
  return COMES_FIRST.test(before) && opensMain && !hasClass(first, PREP) && !next.includes(',');
}

/** "My boss, uh, who lives in Leeds, is here": the comma at the end of an aside has one at its beginning. */
function isAside(next: string): boolean {
  const goesOn = /^[^,]+,\s*([\p{L}'’]+)/u.exec(next)?.[1] ?? '';
  return hasClass(goesOn, AUX) && !hasClass(goesOn, PRON | PREP);
}

/** "A desk", "two chairs" */
const opensThing = (word: string) => (hasClass(word, DET) && !hasClass(word, CONJ)) || isNumberWord(word);

/** "Your passport, uh, a photo", "5 milligrams, uh, 10 milligrams", "fever, uh, chills or weight loss" */
function areOfOneKind(before: string, next: string): boolean {
  const said = splitWords(before.toLowerCase()).toReversed();
  const [first = ''] = splitWords(next.toLowerCase());
  const lead = said
    .slice(0, LONGEST_ITEM)
    .find((word) => opensThing(word) || hasClass(word, PREP | AUX | CONJ | PRON));
  // "The lungs are clear, uh, no fever", "no wheeze, um, no fever", but "we found, uh, no reason"
  const [last = ''] = said;
  if (first === 'no') return lead === 'no' || DESCRIBING_WORDS.has(last) || canBeAdjective(last);
  if (opensThing(first)) return opensThing(lead ?? '');
  // "In the login, uh, in the logout"
  if (hasClass(first, PREP))
    return !/^(?:of|to)$/.test(first) && said.find((word) => hasClass(word, PREP)) === first;
  // "On Tuesday, uh, not on Monday"
  return first === 'not' || (!isClosedClass(first) && ENDS_LIST.test(next));
}

/** Whether a comma stands between what was said before a filler and what follows it, up to the end of its sentence. */
export function wantsComma(said: readonly Stretch[], following: readonly Stretch[]): boolean {
  const before = said.at(-1)?.words ?? '';
  const end = following.findIndex(({ mark }) => ENDS_SENTENCE.test(mark));
  const next = following
    .slice(0, end < 0 ? undefined : end + 1)
    .map(({ words, mark }) => words + mark)
    .join('');
  const last = splitWords(before.toLowerCase()).at(-1) ?? '';
  const isSubject = SUBJECT_PRONOUNS.has(last) && !/^(?:you|it)$/.test(last);
  const leadsOn = hasClass(last, AUX | DET | CONJ | PREP | NEG);
  // "We should, uh, wait": the words before are not whole yet. "He sat down" and "all I have" may be.
  if (isSubject || TAKES_CLAUSE.test(last) || (leadsOn && !hasClass(last, ADV | VERB))) return false;
  if (opensClause(before, next)) return true;
  // "Arms, legs, uh, and necks"
  const isListed = /^[,،]/.test(said.at(-2)?.mark ?? '') && splitWords(before).length <= LONGEST_ITEM;
  const endsList = isListed && /^\s*(?:and|or) /i.test(next);
  return !leadsOn && (endsList || isAside(next) || areOfOneKind(before, next));
}
