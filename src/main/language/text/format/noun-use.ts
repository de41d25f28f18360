// The name of a mark, a key or a layout can also be a word of the sentence: "your last period", "a new line of shoes".
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { opensSentence } from '../../../../shared/text/sentences.ts';
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

/** How many words may stand between "the" and its noun: "the second trial period". */
const NOUN_PHRASE_REACH = 3;

/** No sentence ends in one of these, so what follows is a noun. "Is this his" is a sentence. */
const DETERMINERS = wordSet('a an the my your our their every');
/** After one of these, an Arabic name is a noun: "من غير علامة استفهام", "اكتب سطر جديد". */
const ARABIC_LEADS = wordSet(`
  في من علي عن غير بدون الي مع كل اي عليه عليها فيه فيها اكتب حط ضع ابدا عايز محتاج تحط نسيت`);
const ARABIC_PREPOSITIONS = wordSet('في بين بعد قبل عند علي لما من الي');

function isArabicNoun(before: string, next: string): boolean {
  return ARABIC_LEADS.has(normalizeForMatch(before)) || ARABIC_PREPOSITIONS.has(normalizeForMatch(next));
}

/** "At the end", "when it grows", "next to it": the words go on about a mark or a key instead of asking for one. */
export function tellsWhere(text: string, end: number): boolean {
  const next = wordAfter(text, end);
  return /^(?:next|when|if)$/.test(next) || hasClass(next, CLASS.PREP);
}

/** Whether the name of a layout is a noun: "the new line runs to the airport", "that new line of products". */
export function isUsedAsNoun(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  const next = wordAfter(text, end);
  if (before === 'his' || DETERMINERS.has(before) || isArabicNoun(before, next)) return true;
  return hasClass(before, CLASS.DET) && next === 'of';
}

/** "Mr. Colon", "period of calm", "comma is wrong" */
export function isSubject(text: string, start: number, end: number): boolean {
  const next = wordAfter(text, end);
  const isName = /^\p{Lu}/u.test(text.slice(start)) && !opensSentence(text, start);
  return isName || next === 'of' || (hasClass(next, CLASS.AUX) && !hasClass(next, CLASS.PREP));
}

/** Whether the name at `start` ends a noun phrase that began with "the", "your" and the like. */
export function endsNounPhrase(text: string, start: number): boolean {
  let at = start;
  for (let reach = 0; reach <= NOUN_PHRASE_REACH; reach++) {
    const word = wordBefore(text, at);
    if (!word) return false;
    if (/['’]s$/.test(word) || hasClass(word, CLASS.DET)) return true;
    if (hasClass(word, CLASS.PREP | CLASS.CONJ) && reach === 0) return !hasClass(word, CLASS.ADV);
    if (hasClass(word, CLASS.PREP | CLASS.CONJ | CLASS.PRON | CLASS.AUX | CLASS.WH | CLASS.NEG)) return false;
    at = text.slice(0, at).trimEnd().length - word.length;
  }
  return false;
}

/** Whether a mark of that name could stand there: what the words around it leave open. */
export function canBeMark(text: string, start: number, end: number): boolean {
  const before = wordBefore(text, start);
  if (isArabicNoun(before, wordAfter(text, end))) return false;
  const governs = hasClass(before, CLASS.PREP | CLASS.CONJ) && !hasClass(before, CLASS.ADV);
  return !governs && !DETERMINERS.has(before);
}
