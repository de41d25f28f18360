// Tells from its words whether an Arabic sentence asks something. Recognisers often end a question with a stop.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

// The tables hold bare forms: no hamza on an alef, and a yā' for an alef maqsura.
const OPENERS = wordSet(`
  هل وش ويش ليه ليش لماذا ازاي كيف فين وين اين امتي متي مين من ايه ماذا ايش شو كام كم منين انهي
  شلون ايمتي قديش واش علاش كيفاش شكون شنو اشنو شحال فوقاش
  بكام بكم لمين بايه ايهما`);
const TAILS = wordSet('ايه فين امتي ليه ازاي كام مين منين انهي');
const RUN_UP = wordSet('و طب طيب بس يعني يا ف اه لا ماشي تمام اوكي اوك');
/** "لو سمحت كم سعر الكيلو", "صباح الخير كيف الحال", "يا سعاد فين المفتاح" */
const GREETS =
  /^(?:(?:لو سمحت(?:ي|وا)?|من فضلك|(?:صباح|مساء) (?:الخير|النور|الفل|الورد)|السلام عليكم|(?:يا )?هلا(?: والله)?|مرحبا|اهلا(?: وسهلا)?|بالله(?: عليك)?|معلش|عفوا|(?:كيف|ازي|شلون)(?:ك|كم|كن|كو)|يا(?: (?:ابو|ام|استاذه?|دكتوره?|عم|طنط))? \S+) )+(?=\S)/;
const TAG_PAIRS = new Set(['ولا ايه', 'ولا لا', 'ولا لسه', 'مش كده', 'مش كدا', 'ولا اي']);
const CLOSING_TAG = /[،,]\s*صح$/;
const NEGATIONS = wordSet('لا ما مش مو مب عمره عمرها');
const PRONOUNS = wordSet('انا انت انتي انتو انتم احنا نحن هو هي هم');

/** "من" is far more often "from" or "of" than "who": "من شروط العقد". Who does something, or is in charge? */
const AFTER_WHO =
  /^(?:[بهس]?ي(?!وم|ناير|ونيو|وليو)\p{L}{2,}|اللي|الذي|التي|هو|هي|هم|هذا|هذه|منكم|فيكم|المس[ءوي]ول|المدير)$/u;
/** "كيف ما تبي" is "however you like", but "ليه ما جيت" is "why did you not come". */
const WITH_MA_ANY = wordSet('شو مين من كيف ازاي كم وين فين اين امتي متي');

/** "I know where he is" asks nothing, nor does "I asked him when". */
const TELLS_OF_A_QUESTION =
  /(?:^| )(?:عارفه?|فاهمه?|فاكره?|متاكده?|ا?دري|[ابن]?عرف|م(?:ا ?)?ا?عرفش|اعلم|سال\p{L}*|قول\p{L}*|قال\p{L}*|شوف\p{L}*|بصي?|[فذ]كرني|خبرني|وريني) /u;

/** "شو حلو": how nice. "شو رأيك" asks. */
const PRAISED = /^(?:حلوه?|\p{L}{2}ي[^كهنا]ه?)$/u;
/** "كم كنت سعيدا": how happy I was */
const OWN_PAST = wordSet('كنت كنا');
/**
 * What opens like a question and only wonders or scolds: "كم من صديق فقدنا", "إزاي الواحد ينسى أمه", "شو هالجمال",
 * "إيه الحلاوة دي", "مين كان يصدق", "كيف لا". "كم من الوقت بقي" asks.
 */
const EXCLAIMS = new RegExp(
  `^(?:${[
    'كم (?:من (?!ال)|احب|مره قل[تن]|\\S+ و)',
    '(?:كم|قديش) (?:\\S{3,}ني|حلوه?|كبيره?|اشتقت\\S*|بحب\\S*|زعلت|فرحت)(?: |$)',
    'كيف ان ',
    '(?:ازاي|كيف) (?:الواحد|لا)(?: |$)',
    '(?:شو|ايش|وش) هال',
    'وش (?:حليل|دعوه)',
    '(?:ليه|ليش) (?:لا|لاء)$',
    '(?:فين|وين) ايام ',
    'كيف (?:لي|لنا) ان ',
    'ايه ال(?!لي )\\p{L}+ (?:ده|دي|دا)(?: |$)',
    '(?:مين|من) كان ي(?:صدق|توقع|تخيل)',
    'هل هلال ',
    'مين زي(?:ك|كم|ه|ها) ',
  ].join('|')})`,
  'u',
);

/** "ست الكل عاملة ايه النهارده" */
const ASKS_AFTER =
  /(?:^| )(?:يعني|معنا\p{L}{1,3}|عامل(?:ه|ين)?|اخبار\p{L}{1,3}|راي\p{L}{1,3}|قصد\p{L}{1,3}|اسم\p{L}{1,3}|[بهت]ت?عمل\p{L}{0,2}) ايه(?: |$)/u;

/** A question word and what is said behind it are looked for in so many last words. */
const LONGEST_END = 12;
const ASKS_BEFORE_DETAILS =
  /^(?!.*(?:معروف|نسيت|مش|مو|اي) ).*\S (?:ايه|فين|امتي|ليه|ازاي|ب?كام|بكم)(?: (?:دلوقتي|بالظبط|بالضبط|النهارده|بكره|امبارح|بقي|لو سمحت|من فضلك|بالليل|الصبح|بعد ال\S+|يا \S+|في \S+|وانتي? (?:ب|م)\S+))+$/;
/** "من زمان ما شفناك يا فيصل وينك", but not "على كيفك" */
const ASKS_AFTER_YOU = /(?<!(?:^| )(?:علي|ع|من)) (?:وين|فين|شلون|كيف|ازي|شخبار)(?:ك|كم|كن|كو)$/;

/** "إزاي حصل أنا نفسي معرفش": how it happened I do not know. */
const DOES_NOT_KNOW = /(?:^| )(?:معرفش|م?ا ?اعرفش?|ما ?ا?دري|لا (?:اعلم|ادري|اعرف|ا?ت?ذكر)|مش عارفه?)$/;

/** "من يزرع الخير يحصده", but "من يقدر يوصلني" */
const WHOEVER =
  /^من (?!ي(?:قدر|عرف|حب|بي|بغي|ريد|ستطيع|ود|مكن|قول)\S* )ي\S+ (?:\S+ ){0,3}?(?<!ان )ي(?!وم)\S{2,}(?: \S+){0,4}$/;

/** "ازاي وصلنا هنا مش مهم", "لماذا تأخر المشروع موضوع سنناقشه": the question is what is being talked about. */
const IS_THE_SUBJECT =
  /(?:^| )\S+ \S+(?<! (?:ايه|ما|شو|ايش|وش|شنو|مين)|^(?:ايه|ما|شو|ايش|وش|شنو|مين)) (?:ده|دي|دا|هذا|هذه|هاد|هاي|هو|هي) (?:اسم|عنوان|موضوع|شعار|مثل|سوال) \S|(?:مش|مو|ما|غير|لا) (?:مهم|فارق\S*|[يت]فرق|[يت]هم\S*)(?: |$)|(?: )(?:موضوع|سؤال|امر|قصه) (?:س|اخر|تاني|طويل|مهم|صعب)/;

/** "فين المفتاح، أنا مش لاقيه": the sentence ends with what is said, not with the question. */
const STATES_AT_THE_END =
  /[،,]\s*(?:[أا]نا|[إا]حنا|نحن|كل(?:نا|هم|كم)|يمكن|[أا]كيد)\s(?!.*[،,])(?<clause>.+)$/u;

function opensQuestion(opener: string, next: string, third = '', isProverb = false): boolean {
  if (!OPENERS.has(opener) || (next === 'ما' && WITH_MA_ANY.has(opener))) return false;
  if (opener === 'من') return AFTER_WHO.test(next) && !isProverb;
  if (opener === 'شو') return !PRAISED.test(next);
  // "وش الباب" is the front of the door.
  if (opener === 'وش') return !/^ال(?!لي$|سالفه|اخبار|خبر|حل$|موضوع|مشكله|قصه|سبب|وضع)/.test(next);
  // "كام يوم كده": a few days
  // And "كام يوم وهرد عليك"
  if (opener === 'كام') return third !== 'كده' && !/^و\S{2}/.test(third);
  // "كم أنا سعيد": how happy I am.
  if (/^كانت?$/.test(next)) return opener !== 'كم' || third.startsWith('ال');
  return opener !== 'كم' || !(PRONOUNS.has(next) || OWN_PAST.has(next));
}

export function asksQuestion(body: string): boolean {
  const said = splitWords(body).map(wordForMatch).filter(Boolean);
  const words = splitWords(said.join(' ').replace(GREETS, ''));
  if (words.length > 3 && DOES_NOT_KNOW.test(words.join(' '))) return false;
  const start = words.findIndex((word, position) => !RUN_UP.has(word) || position === words.length - 1);
  const [first = '', second = '', third = ''] = words.slice(start);
  // "يعني إيه الكلام ده" asks what it means, but "إيه الكلام ده" scolds.
  if (/^(?:(?:و|طب|طيب) )?يعني (?:ايه|شو|شنو|ايش|وش)(?: |$)/.test(words.join(' ')) && !/[،,]/.test(body))
    return true;
  const isProverb = WHOEVER.test(words.slice(start).join(' '));
  const stated = STATES_AT_THE_END.exec(body)?.groups?.clause;
  if (stated && !asksQuestion(stated)) return false;
  if (IS_THE_SUBJECT.test(words.join(' '))) return false;
  // "شلونك اليوم", but not "ازيك يا سارة ابعتيلي الملف بتاع امبارح"
  if (/^(?:(?:يا )?هلا )?(?:شلون|شخبار|كيف|ازي)(?:ك|كم|كن|كو)(?: \S+){0,3}$/.test(said.join(' '))) return true;
  if (EXCLAIMS.test(words.slice(start).join(' '))) return false;
  if (opensQuestion(OPENERS.has(first) ? first : first.replace(/^[وف]/, ''), second, third, isProverb))
    return true;
  // "ما رأيك في العرض", "ما هي المشكلة", "أليس هذا رائعا", but "ما الحياة إلا لعبة"
  const asksWhat =
    /^(?:افضل|رقم|عدد|اسم|سبب|سعر|موعد|مواعيد|معني|عنوان|تاريخ|اقرب|راي(?:ك|كم|كن)|ال\p{L}{3,})$/u.test(
      /^ه[وي]$/.test(second) ? third : second,
    ) && !words.includes('الا');
  if ((first === 'ما' && asksWhat) || first === 'اليس') return true;
  // "هو انت اللي كلمته", "ينفع أجيلك بكرة"
  if (/^ه[وي]$/.test(first) && /^(?:انت|احنا)/.test(second)) return true;
  // "هو الامتحان بكرة ولا بعده", but "هو لا بياكل ولا بيشرب"
  if (/^ه[وي]$/.test(first) && words.includes('ولا') && !words.some((word) => NEGATIONS.has(word)))
    return true;
  // "انت هتيجي ولا لسه ما قررتش"
  if (PRONOUNS.has(first) && words.join(' ').includes(' ولا لسه ')) return true;
  if (first === 'ينفع' && /^[انت](?!ل)\p{L}{2}/u.test(second)) return true;
  // "انت فين دلوقتي", but "هو من القاهرة"
  if (PRONOUNS.has(first) && second !== 'من' && opensQuestion(second, third)) return true;
  if (words.length < 2 || TELLS_OF_A_QUESTION.test(words.join(' '))) return false;
  // "عملت mute ليه وأنت بتتكلم", "هي الساعة كام دلوقتي في لندن"
  if (ASKS_BEFORE_DETAILS.test(words.slice(-LONGEST_END).join(' '))) return true;
  if (ASKS_AFTER.test(words.join(' '))) return true;
  // "لا، مش كده" answers.
  if (words.length === 3 && words[0] === 'لا') return false;
  return TAILS.has(words.at(-1) ?? '') || TAG_PAIRS.has(words.slice(-2).join(' ')) || CLOSING_TAG.test(body);
}

/** What a question to somebody opens with when no question word does: "معاك فكة", "تقدر تمر علي", "ألم تصلكم رسالتنا" */
const ASKS_YOU = new RegExp(
  `^(?:${[
    '(?:في )?(?:عند|مع|معا)(?:ك|كي|كم|كن) (?!(?:حق|موعد|ميعاد|اجتماع|امتحان|مكالمه|رساله|وقت كافي|(?:ال)?(?:مهندس|دكتور|استاذ)\\S*)(?: |$)|\\S+ من )',
    '(?:تقدر|في(?:ك|كي|كم)(?= [تن]))(?:ي|ون|وا)? ?',
    '(?:تحب|تيج|تبي?|تبغ|تفتكر|تتوقع|تظن)(?:ي|ين|ون|وا)? (?!\\S+ها |\\S+هم )',
    '(?:تعرف)(?:ي|ين|ون|وا)? (?!ان)',
    // "ممكن نأجل لبكرة", but "ممكن نتأخر شوية"
    'ممكن [تن](?!ت?(?:[اأ]خر|لا?ق|كون|حتاج|نس|مطر|قع|عجب|حصل|صير))\\p{L}{2}',
    '(?:بد|ود)(?:ك|كي|كم|كن) (?!تنتبه|ترتاح)',
    '(?:فاكر)(?:ه|ين)? (?:ال|لما|يوم)',
    '(?:عجب|وصل)ت?(?:ك|كي|كم) ',
    '(?:يصير|ينفع) (?:[انت]|كده|كذا|هيك)',
    'مش كنت (?:قلت|وعدت)',
    'فيه? حدا بي',
    '(?:فيه? )?(?:حدا?|احد) (?:شاف|يعرف|عنده|معاه|فاضي|رايح|موجود|محتاج|هنا|في|ي)',
    'ا(?:لم|لا) [تين]\\S{2}',
    'ايمكن',
    'ات\\S{3,}ون ',
  ].join('|')})`,
  'u',
);
/** "مفيش ولا واحد", "سواء جيت ولا لأ" */
const DENIES =
  /(?:^| )(?:لا|ما|مش|مو|مب|ليس|لم|لن|سواء|اذا|[يت]سال\S*|محتار\S*|بدون|من غير|مفيش|مافيش|عمر\S{1,2}|م\S+ش)(?: |$)/;
const OR_ELSE =
  / ولا (?!(?:حد|واحد|واحده|حاجه|شي|شيء|مره|يوم|كلمه|فكره|يهمك|في|اجمل|احلي|اروع|كان|زي|اي)(?: |$))\S/;

/** "الدكتور موجود النهارده ولا أجي بكرة" */
function asksWhich(said: string): boolean {
  return OR_ELSE.test(said) && !DENIES.test(said.slice(0, said.lastIndexOf(' ولا ')));
}

/** "تقدر تيجي أي وقت" offers. */
const OFFERS = /(?:^| )(?:اي وقت|براحتك|وقت ما|زي ما|متي ما)(?: |$)/;

/** Whether a sentence without any mark at its end reads as a question to somebody. */
export function seemsToAsk(body: string): boolean {
  const said = splitWords(body).map(wordForMatch).filter(Boolean);
  const words = [said.join(' ')];
  const [, clause] = /[،,]([^،,]*)$/.exec(body) ?? [];
  // "من زمان ما شفناك يا فيصل وينك", "سألتك امبارح ومردتش عليا، هتسافر إمتى"
  const asksLast = clause !== undefined && splitWords(clause).length > 1 && asksQuestion(clause);
  if (asksLast || ASKS_AFTER_YOU.test(words[0] ?? '')) return true;
  // "معلش يا أستاذ هاني، ينفع أعدي عليك"
  if (clause) words.push(splitWords(clause).map(wordForMatch).join(' '));
  if (said.length < 2 || TELLS_OF_A_QUESTION.test(words[0] ?? '') || IS_THE_SUBJECT.test(words[0] ?? ''))
    return false;
  // "من زمان ما شفتك وش أخبارك"
  if (/ (?:وش|شو|ايش|شلون|كيف|ايه) (?:اخبار|حال|راي)(?:ك|كم|كن|كو)$/.test(words[0] ?? '')) return true;
  return (
    asksWhich(words[0] ?? '') ||
    words.some((clauseWords) => ASKS_YOU.test(clauseWords) && !OFFERS.test(clauseWords))
  );
}
