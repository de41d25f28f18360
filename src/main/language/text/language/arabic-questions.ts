// Tells from its words whether an Arabic sentence asks something. Recognisers often end a question with a stop.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { readSentence, type Reading } from './reading.ts';

// The tables hold bare forms: no hamza on an alef, and a yā' for an alef maqsura.

/** They ask wherever they stand: "عملت كده ليه وأنت عارف" */
const ASK_ANYWHERE = wordSet('ايه فين ليه امتي مين ازاي منين بكام لمين بايه انهي ليش');
/** They ask first or last in a clause: "وين رايح", "رايح وين". "كيف" and "متى" join clauses as well. */
const ASK_AT_EDGE = wordSet(`
  كام هل وش ويش ايش شو شنو اشنو واش شكون ماذا لماذا كيف كيفاش شلون وين اين متي ايمتي فوقاش كم قديش شحال علاش ايهما اليس`);
/** «ايه» is "yes" in the Gulf and the Levant, and "what" in Egypt. */
const RUN_UP = wordSet('و طب طيب بس يعني ف اه ايه لا ماشي تمام اوكي اوك معلش عفوا');
const GREETS =
  /^(?:(?:لو سمحت(?:ي|وا)?|من فضلك|(?:صباح|مساء) \S+|السلام عليكم|(?:هلا(?: والله)?|مرحبا|اهلا(?: وسهلا)?)(?: بكم?)?|يا(?: (?:ابو|ام|استاذه?|دكتوره?|عم|طنط))? \S+) )+(?=\S)/;

/**
 * Behind a verb of knowing, telling, asking, seeing or sending, a question is only spoken of: "عرفت ليه", "قالي هييجي امتى".
 * "تعرف هو فين" asks whoever hears it.
 */
const SPEAKS_OF_QUESTION =
  /^(?!تعرف|تدري)[وف]?(?:ه|ح|س|ب|م)?[انيت]?(?:عارف|عرف|فاهم|فهم|فاكر|متاكد|دري|علم|نسي|نسا|ستغرب|مستغرب|محتار|سال|قول|قال|قلتل|حكي|شوف(?!ك)|بص|شرح|وضح|خبر|ذكر|فكر|وري|حدد|ابعت|اكتب)\S*$/;
/** So it is in front of these: "هييجي امتى مش مهم", "إزاي حصل أنا معرفش" */
const NOT_KNOWN =
  /(?:^| )(?:(?:مش|مو|غير|لا|ما) (?:مهم|فارق|[يت]?فرق|[يت]?هم\S*|عارفه?|ا?دري|اعلم|اعرف|ادري)|معرفش|(?:ده|هذا) (?:عنوان|موضوع|اسم))(?: |$)/;

/** What opens like a question and only wonders, scolds or counts: "كام يوم", "كيف ما تبي", "شو حلو", "كم أنا سعيد" */
const ASKS_NOTHING = new RegExp(
  `^(?:${[
    'سواء ',
    '(?:كيف|ازاي|شو|مين|من|كم|وين|فين|اين|متي|امتي) ما ',
    '(?:\\S+ )*كا?م \\S+ (?:و|كده)',
    '(?:كم|قديش) (?:من (?!ال)|ه[وي] (?!ال)|مره قل|انا |انت |كنت |كنا |ا?حب|اشتق|\\S{3,}ني )',
    '(?:كيف|ازاي) (?:ان|لا|الواحد|لي|لنا)(?: |$)',
    '(?:شو|وش|ايش) (?:ه?ال|حل|\\p{L}{2}يل)',
    '(?:فين|وين) ايام ',
    'مين (?:كان يصدق|زي)',
  ].join('|')})`,
  'u',
);

/** Whole questions, which no question word tells */
const SURE = new RegExp(
  `(?:${[
    '^يعني (?:ايه|شو|ايش|وش)(?: |$)',
    // "ايه ده", "ايه المشكلة لو اتأخرنا", "ايه سبب التأخير", but "ايه وصلت البيت", "ايه الحمد لله", "ايه الحلاوة دي"
    '^(?:(?:طب|طيب) )?ايه (?:د[اهي](?: |$)|ال(?!له|حمد|حين|يوم|\\S+ د[اهي](?: |$))|\\S*[^ت ] ال\\S+$)',
    // "ايه اسمك", "ايه رقم تليفونك", but "ايه عندك حق" and "ايه بحبك"
    '^(?:(?:طب|طيب) )?ايه (?:(?!والله)\\S*[^ت ] )?(?!عند|مع|ب)\\S{2,}[^ت ]ك(?: |$)',
    // "ما رأيك", "ما هي المشكلة", but "ما الحياة إلا لعبة"
    '^ما (?:ه[وي] |ال\\S{3,}|راي(?:ك|كم)|اسم|سبب|سعر|موعد|معني|عدد|رقم|عنوان|عاصمه)(?!(?:.* )?الا )',
    '^من (?:اين|المس[وي]ول\\S*|هو|هي|الذي|اللي)(?: |$)',
    // "من يعرف الطريق", but "من يزرع الخير يحصد الخير"
    '^من ي(?!وم|نا|وني|ولي)\\S+ (?!.*(?:^| )ي(?!وم)\\S{3})',
    // "بكم التفاح", "التفاح بكم", but "نرحب بكم"
    '^بكم \\S|(?:^| )[وف]?(?:ال\\S+|هذ[اه]|ده|دي) بكم$',
    '^(?:شلون|شخبار|كيف|ازي|وين|فين|شو اخبار)(?:ك|كم|كو|كن)(?: |$)',
    ' (?:وين|فين)(?:ك|كم|كو|كن)$',
    '(?:^| )(?:وش|شو|ايش|ايه) (?:اخبار|راي)(?:ك|كم)',
    '^ه[وي] (?:انت|احنا)',
    '^ينفع [انت]',
    // "And you?", but not "me and you"
    '(?<!انا |احنا |بيني |معاه )و(?:انت|انتي|انتو|حضرتك)$',
    '^صح$',
    // "حلو مش كده", but "الموضوع مش كده" and "لا مش كده"
    '^(?!.*(?:^| )(?:ال\\S+|لا|ه[وي]|هم|انا|احنا) مش)(?:.* )?مش كد[اه]$',
  ].join('|')})`,
  'u',
);

/** What is said to somebody like this mostly asks: "معاك فكة", "تقدر تمر علي", "حد شاف", "القهوة سادة ولا زيادة" */
const LIKELY = new RegExp(
  `^(?:${[
    '(?:عند|مع|معا)(?:ك|كي|كم) (?!حق|موعد|ميعاد|اجتماع|\\S+ من )',
    '(?:تقدر|تحب|تيج|تبي?|تبغ|تعرف|تفتكر|تتوقع|تظن|تدر)(?:ي|ين|ون|وا)? (?!ان )',
    // "ممكن نأجل لبكرة", but "ممكن نتأخر"
    'ممكن [تن](?!ت?اخر|كون|مطر)\\S{2}',
    '(?:بد|ود)(?:ك|كي|كم) ',
    '(?:فيه? )?(?:حدا?|احد) ',
    'ا(?:لم|لا) [تين]\\S{2}',
    '(?:وصل|عجب)ت?(?:ك|كم) ',
    'ه[وي] ال(?!لي )\\S+ (?!ال)\\S+$',
  ].join('|')})`,
  'u',
);
const DENIES = /(?:^| )(?:لا|ما|مش|مو|لم|لن|ليس|سواء|اذا|من غير|بدون|م\S+ش)(?: |$)/;
/** "جاي ولا قاعد", but "ولا حد" and "ولا تنسى" */
const OFFERS_TWO = /\S ولا (?!ت\S*(?<!ت)(?: |$)|حد|واحد|حاجه|شي|مره|يوم|كلمه|في|ا?ي )/;

/** The speaker goes on to something else: "فين المفتاح أنا مش لاقيه", "هل وصل الدواء أريد أن أعطيه للمريض" */
const STATES_MORE = / ال\S+ (?:انا|اريد|احتاج|اود|بدي|ابغي) /;

function readClause(clause: string): Reading {
  const said = splitWords(clause).map(wordForMatch).filter(Boolean).join(' ').replace(GREETS, '');
  if (!said || said.startsWith('يا ')) return 'unknown';
  if (SURE.test(said)) return 'asks';
  const words = splitWords(said);
  const first = words.findIndex((word, at) => !RUN_UP.has(word) || at === words.length - 1);
  const body = words.slice(Math.max(0, first));
  const text = body.join(' ');
  if (ASKS_NOTHING.test(text)) return 'unknown';
  const isOneOf = (names: ReadonlySet<string>, word: string) =>
    names.has(word) || names.has(word.replace(/^[وف]/, ''));
  // "جاي ولا لأ", "مش كده ولا إيه"
  const isOrNot = (place: number) => body[place] === 'ولا' && /^(?:ايه|لا|لسه)$/.test(body[place + 1] ?? '');
  const at = body.findIndex(
    (word, place) =>
      isOrNot(place) ||
      isOneOf(ASK_ANYWHERE, word) ||
      ([0, body.length - 1].includes(place) && isOneOf(ASK_AT_EDGE, word)),
  );
  if (at >= 0) {
    if (STATES_MORE.test(text)) return 'unknown';
    const verb = body.slice(0, at).findLastIndex((word) => SPEAKS_OF_QUESTION.test(word));
    // "قالك إيه": right behind the verb it is what was said, but "هقولك إيه اللي حصل".
    const isObject = verb === at - 1 && body[at] === 'ايه' && body[at + 1] !== 'اللي';
    return (verb >= 0 && !isObject) || NOT_KNOWN.test(text) ? 'tells' : 'asks';
  }
  // The search for "or" is slow on long texts without one.
  const offersTwo = text.includes(' ولا ') && OFFERS_TWO.test(text) && !DENIES.test(text);
  if (offersTwo || LIKELY.test(text)) return 'may ask';
  // "فين المفتاح، أنا مش لاقيه" ends in a statement.
  return body.length > 1 ? 'tells' : 'unknown';
}

export function readArabic(sentence: string): Reading {
  // Alone, they answer.
  if (/^(?:صح|مش كد[هاة])$/.test(sentence.trim())) return 'unknown';
  // "لا، مش كده" and "إيه، تمام" answer. «أية مشاكل» are any, and no «إيه».
  const meant = sentence.replace(/(?<!\p{L})أية(?!\p{L})/gu, 'أي');
  return readSentence(meant.replace(/^(?:(لا|[إا]يه)[،,]?\s+)+/, '$1 '), readClause);
}
