// Whether a command at the end of a sentence is said to the program, or belongs to the sentence: "type your password
// and press enter" tells somebody what to do, and must never press a key.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { normalizeToken } from '../words/normalize.ts';
import { canBeVerb } from '../words/word-forms.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';

const SENTENCE_END = /[.!?؟…\n]\s*$/;
const CLAUSE_BREAK = /[.!?؟…,;:،؛–—]+(?=\s|$)\s*|\b(?:and|then|but|or)\b/i;
const JOINED = /(?:\b(?:and|then|or|to)|(?<!\p{L})و)[\s,]*$/iu;
/** "If it looks fine", "once you have signed it", "after you leave", "after each name" */
const CONDITION = wholeWords(
  "if|when|whenever|once|unless|(?:after|before|until|as soon as) (?:each|every|you|i|we|he|she|they|it)(?:'?\\w+)?",
);
const ARABIC_CONDITION = new RegExp(
  `(?<!\\p{L})${either('لو|اذا|لما|عندما|بعد ما|قبل ما|بعد ان|قبل ان|اول ما|كل ما')}(?!\\p{L})`,
  'u',
);
/** "He said send it" */
const REPORTS = /\b(?:said|says?|told|tells?|ask(?:s|ed)?|wrote|writes?)(?: \w+)?\s*$/i;
/** "اكتب", but not "انا" or "البيت" */
const ARABIC_INSTRUCTION = /^ا(?!ل|ن[اتح]|حنا|ي)\p{L}{2}/u;
/** These may stand between a verb and who does it. */
const BEFORE_VERB = wordSet('just then now first also only simply always please');
const ACTORS = wordSet('i we they he she who');
const RUN_UP = wordSet('please just now first also so ok okay well');

/** Not "to", which is also a preposition. */
function isAuxiliary(word: string): boolean {
  return hasClass(word, CLASS.AUX) && !hasClass(word, CLASS.PREP);
}

/** "Sign the form", but not "Love you", "Train is late" or "Perfect". */
function instructs(clause: string): boolean {
  const words = splitWords(clause);
  const [first = '', next = ''] = words.slice(words.findIndex((word) => !RUN_UP.has(normalizeToken(word))));
  if (ARABIC_INSTRUCTION.test(normalizeForMatch(first))) return true;
  return next !== '' && canBeVerb(first) && normalizeToken(next) !== 'you' && !isAuxiliary(next);
}

/** Whether a text tells somebody to do something. */
export function givesInstruction(text: string): boolean {
  return text.split(CLAUSE_BREAK).some((clause) => instructs(clause.trim()));
}

/** "I forgot to", "I just", "why did you" and "then" lead to a verb, but "see you" and "on my way now" do not. */
export function leadsToVerb(text: string): boolean {
  const sentence = text.slice(sentenceStart(text, text.length));
  if (!/\p{L}\s*$/u.test(sentence)) return false;
  const words = splitWords(sentence);
  const at = words.findLastIndex((word) => !BEFORE_VERB.has(normalizeToken(word)));
  const [before = '', last = ''] = [words[at - 1], words[at]];
  if (last === '') return true;
  const mayBeObject = /^(?:you|it)$/i.test(last);
  return (
    hasClass(last, CLASS.AUX | CLASS.NEG) ||
    /['’](?:ll|d)$/i.test(last) ||
    /^let['’]?s$/i.test(last) ||
    /^let$/i.test(before) ||
    (mayBeObject ? at === 0 || isAuxiliary(before) : ACTORS.has(normalizeToken(last)))
  );
}

const isVerb = (word: string) => canBeVerb(word) || isAuxiliary(word);
const isNegation = (word: string) => hasClass(word, CLASS.NEG);

/** `text` is what was said before the command, back to any point. */
export function commandIsPartOf(text: string): boolean {
  const sentence = text.slice(sentenceStart(text, text.length)).replaceAll('’', "'");
  if (!sentence.trim() || SENTENCE_END.test(sentence)) return false;
  const isTied =
    leadsToVerb(sentence) ||
    REPORTS.test(sentence) ||
    CONDITION.test(sentence) ||
    ARABIC_CONDITION.test(normalizeForMatch(sentence)) ||
    givesInstruction(sentence);
  if (isTied) return true;
  // "My wife will print the form and send it", but "on my way, and send it"
  if (JOINED.test(sentence)) return splitWords(sentence).some(isVerb);
  // "I never said press enter", but "I can't talk, press enter"
  return splitWords(sentence.split(/[,،;؛:]/).at(-1) ?? '').some(isNegation);
}
