// Tells from its words whether an Arabic sentence asks something. Recognisers often end a question with a stop.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

// The tables hold bare forms: no hamza on an alef, and a yā' for an alef maqsura.
const OPENERS = wordSet(
  'هل ليه ليش لماذا ازاي كيف فين وين اين امتي متي مين من ايه ماذا ايش شو كام كم منين انهي',
);
const TAILS = wordSet('ايه فين امتي ليه ازاي كام مين صح منين انهي');
const RUN_UP = wordSet('و طب طيب بس يعني يا ف اه لا');
const TAG_PAIRS = new Set(['ولا ايه', 'ولا لا', 'مش كده', 'مش كدا', 'ولا اي']);
/** "من" is "from" far more often than "who". It asks only before one of these, or a verb in the present. */
const AFTER_WHO = wordSet('انت انتي انتم هو هي هم الذي التي الذين اللي هذا هذه ده دي كان قال فعل معي معك');

function followsWho(word: string): boolean {
  // "From a day, January, June, July, or a hand".
  return AFTER_WHO.has(word) || /^ي(?!وم|ناير|ونيو|ونيه|وليو|وليه|دي?$)\S{2}/.test(word);
}

export function isQuestionWord(word: string): boolean {
  return OPENERS.has(wordForMatch(word)) || TAILS.has(wordForMatch(word));
}

export function asksQuestion(body: string): boolean {
  const words = splitWords(body).map(wordForMatch).filter(Boolean);
  const start = words.findIndex((word, position) => !RUN_UP.has(word) || position === words.length - 1);
  const [first = '', second = ''] = words.slice(start);
  const opener = OPENERS.has(first) ? first : first.replace(/^[وف]/, '');
  if (OPENERS.has(opener) && (opener !== 'من' || followsWho(second))) return true;
  // "لا لا، مش كده" says no to something: a tag needs words to hang on.
  const hasTag = words.length - start > 2 && TAG_PAIRS.has(words.slice(-2).join(' '));
  return hasTag || (words.length >= 2 && TAILS.has(words.at(-1) ?? ''));
}
