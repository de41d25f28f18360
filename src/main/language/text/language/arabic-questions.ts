// Tells from its words whether an Arabic sentence asks something. Recognisers often end a question with a stop.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

// The tables hold bare forms: no hamza on an alef, and a yā' for an alef maqsura.
const OPENERS = wordSet(`
  هل ليه ليش لماذا ازاي كيف فين وين اين امتي متي مين من ايه ماذا ايش شو كام كم منين انهي
  شلون ايمتي قديش واش علاش كيفاش شكون شنو اشنو شحال فوقاش`);
const TAILS = wordSet('ايه فين امتي ليه ازاي كام مين صح منين انهي');
const RUN_UP = wordSet('و طب طيب بس يعني يا ف اه لا');
const TAG_PAIRS = new Set(['ولا ايه', 'ولا لا', 'مش كده', 'مش كدا', 'ولا اي']);
/** "من" is "who", but also "from": before one of these it opens a statement, as in "من فضلك" (please). */
const AFTER_FROM = wordSet(`
  فضلك فضلكم غير خلال اجل النهارده دلوقتي بكره امبارح هنا هناك ناحيه زمان شويه يوم يومين ساعه اسبوع شهر سنه كام
  دون ثم بين ضمن حيث جهه وجهه ناحيتي جهتي حسن حقك حقي حقنا اهم اول اخر كل عند حوالي وقت حين فتره بدري جديد
  بعد قبل يناير فبراير مارس ابريل مايو يونيو يوليو اغسطس سبتمبر اكتوبر نوفمبر ديسمبر`);
/** "From Cairo", "from the beginning", but "who is responsible", "who is the manager" and "he who" */
const NOUN_AFTER_FROM = /^ال(?!مس[ءوي]ول|مدير|لي$|ذي|تي)\S{2}/;

/** "I don't know why" asks nothing. */
const NOT_KNOWING = /(?:^| )(?:مش|مو|ما|لا|لست) (?:عارفه?|فاهمه?|فاكره?|متاكده?|ا?دري|اعرف|بعرف|اعلم) /;

function followsFrom(word: string): boolean {
  return AFTER_FROM.has(word) || NOUN_AFTER_FROM.test(word) || /^\d/.test(word) || ARABIC_NUMBERS.has(word);
}

export function isQuestionWord(word: string): boolean {
  return OPENERS.has(wordForMatch(word)) || TAILS.has(wordForMatch(word));
}

export function asksQuestion(body: string): boolean {
  const words = splitWords(body).map(wordForMatch).filter(Boolean);
  const start = words.findIndex((word, position) => !RUN_UP.has(word) || position === words.length - 1);
  const [first = '', second = ''] = words.slice(start);
  const opener = OPENERS.has(first) ? first : first.replace(/^[وف]/, '');
  if (OPENERS.has(opener) && !(opener === 'من' && followsFrom(second))) return true;
  if (words.length < 2 || NOT_KNOWING.test(words.join(' '))) return false;
  return TAILS.has(words.at(-1) ?? '') || TAG_PAIRS.has(words.slice(-2).join(' '));
}
