// Whether a request at the end of a dictation ("press enter", "polish it") is said to the program, or ends a sentence that
// tells somebody what to do: "type your password and press enter".
import { hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { sentenceStart } from '../../../../shared/text/sentences.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { COMMON_WORDS } from '../words/lists/common.ts';
import { isModernWord } from '../words/modern-words.ts';
import { normalizeToken } from '../words/normalize.ts';
import { PLAIN_VERBS } from '../words/plain-verbs.ts';
import { CLASS, hasClass, isClosedClass, MODALS } from '../words/word-classes.ts';
import { canBeVerb } from '../words/word-forms.ts';

/** "Type your name and press enter": they join a verb to an earlier one, which "on my way and send it" lacks. */
const JOINS = wordSet('and then or but و او ثم بعدين وبعدين');
/** So do "I just press enter", "he says press enter" and "you have to press enter". */
const LEADS_TO_VERB = wordSet(`
  to just always also who i we he she they said say says tell tells told wrote lets
  لازم ممكن قال قالي قالت يقول بيقول ان ال علي زر زرار مفتاح اضغط اضغطي دوس دوسي تضغط تدوس`);
/** What one of these opens is said for the end that follows: "To send it, press enter", "When it is done, press enter". */
const OPENS_A_CONDITION = wordSet(`
  to when whenever if once after before until unless while لو اذا لما عندما بعد قبل عشان علشان كل كلما لكي`);
/** That end has come: "If you want, we can meet at nine". */
const HAS_ITS_END = /[,،]\s*(?:i|we|he|she|they|let)\b/i;
/** A key is the next step of using a computer: "Type your password, press enter". */
const USES_A_COMPUTER = wordSet(
  'type enter press hit click tap select choose pick hold paste اكتب اضغط دوس اختار',
);
const RUN_UP = wordSet('please just now first so ok okay well');

/** The sentence that is under way at the end of a text. */
function openSentence(text: string): string {
  return /[.!?؟…\n]\s*$/.test(text) ? '' : text.slice(sentenceStart(text, text.length));
}

function wordsOf(sentence: string): string[] {
  return splitWords(sentence).map((word) =>
    hasArabic(word) ? normalizeForMatch(word) : normalizeToken(word),
  );
}

/** "I forgot to", "I just", "did you", "where you" and "you may now" lead to a verb, but "see you" and "on my way now" do not. */
export function leadsToVerb(text: string): boolean {
  if (!/[\p{L}\p{M}]\s*$/u.test(text)) return false;
  const [last = '', before = ''] = wordsOf(openSentence(text)).toReversed();
  if (last === 'you' || last === 'me' || last === 'us')
    return (
      before === '' ||
      before === 'let' ||
      (hasClass(before, CLASS.AUX | CLASS.WH) && !hasClass(before, CLASS.PREP))
    );
  if (MODALS.has(before) && hasClass(last, CLASS.ADV)) return true;
  return LEADS_TO_VERB.has(last) || hasClass(last, CLASS.AUX | CLASS.NEG);
}

const GREETS = /^(?:hey|hi|hello|ok|okay)$/;
/** Whom people call by a word that has another meaning */
const CALLED = wordSet(`
  mom mum dad grandma grandpa sir madam doctor nurse boss team guys kids children everyone everybody ladies gentlemen
  folks mate buddy honey darling mark rose bill will april may june joy hope faith drew dawn summer art ray cliff clay
  ruby pearl guy`);
/** Whole messages of one word, which is no name, adjective or verb */
const EXCLAIMS = wordSet(`
  congrats goodnight ditto hooray hurrah gotcha super bingo bravo ouch kudos apologies condolences regards likewise merci`);

/**
 * Whether nothing but a name stands before a request, which is then said to that person: "Tom, send it", «يا أحمد، ابعتها».
 * "Thanks, send it" and "Agreed, send it" send an answer, and "Dorvane, send it" is said to the program.
 */
export function callsSomebody(before: string): boolean {
  const words = wordsOf(openSentence(before));
  if (words[0] === 'يا') return words.length <= 3;
  const [word = '', ...others] = GREETS.test(words[0] ?? '') ? words.slice(1) : words;
  const isAnswer =
    COMMON_WORDS.has(word) || EXCLAIMS.has(word) || isModernWord(word) || /ed$|^dorvane$/.test(word);
  return others.length === 0 && (CALLED.has(word) || (/^[a-z]{2,}$/.test(word) && !isAnswer));
}

function isVerb(word: string): boolean {
  return hasArabic(word) || canBeVerb(word) || (hasClass(word, CLASS.AUX) && !hasClass(word, CLASS.PREP));
}

/** "Summarize this page and press enter" is said to a program, and "type the code" or "write your name and press enter" to somebody. */
function isOrderToProgram([verb = '', object = '']: readonly string[], words: readonly string[]): boolean {
  return (
    !isClosedClass(verb) &&
    hasClass(object, CLASS.DET) &&
    !words.some(
      (word) => word === 'your' || USES_A_COMPUTER.has(word) || hasClass(word, CLASS.AUX & ~CLASS.PREP),
    )
  );
}

/** "Come in", "please come on in": whoever says that, and then "enter", says it twice. */
export function asksIn(before: string): boolean {
  const [verb = '', ...rest] = wordsOf(before.slice(sentenceStart(before, before.length))).filter(
    (word) => !RUN_UP.has(word),
  );
  return PLAIN_VERBS.has(verb) && rest.length > 0 && rest.every((word) => hasClass(word, CLASS.ADV));
}

/** `before` is all that was said before the request, back to any point. */
export function continuesSentence(before: string, asksFor: 'key' | 'sending' | 'other' = 'other'): boolean {
  const sentence = openSentence(before);
  const words = wordsOf(sentence);
  const start = words.findIndex((word) => !RUN_UP.has(word));
  const first = words[start] ?? '';
  const isSaidToProgram = asksFor === 'key' && isOrderToProgram(words.slice(start), words);
  return (
    (JOINS.has(words.at(-1) ?? '') && words.some(isVerb) && !isSaidToProgram) ||
    leadsToVerb(before) ||
    (OPENS_A_CONDITION.has(first) && !HAS_ITS_END.test(sentence)) ||
    (asksFor !== 'sending' && USES_A_COMPUTER.has(first))
  );
}
