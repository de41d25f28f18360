// How a request opens that can stand on its own, in both languages. Arabic is in the spelling of `normalizeForMatch`.
import { hasArabic, normalizeForMatch } from '../../language/arabic.ts';
import { ARABIC_FORGET, ARABIC_REMIND, ARABIC_WAKE } from '../../notes/spoken/request-words.ts';
import { FRIENDLY_AR } from './answer-phrases.ts';
import { opensWith } from '../../text/phrase-forms.ts';
import { splitWords } from '../../text/strings.ts';
import { anyOf, wordSet } from '../../text/word-sets.ts';

export interface RequestOpening {
  /**
   * 'elsewhere' is clear from two words on: "call Sam". "Add a table" and "translate to French" may be about what is in
   * hand.
   */
  kind: 'elsewhere' | 'anything' | 'question';
  /** The sentence without its "okay, please" and the like. */
  request: string;
  /** The verb has its object joined to it, as in «ابعته لمنى». */
  sendsIt: boolean;
}

const LEAD_INS = `please, hey dorvane, dorvane, can you, could you, would you, i want you to, i need you to, go and, just, quickly,
  hey, oh, ok, okay, i want to know, i'd like to know, by the way, while you're at it, while you're at that, while you are at it, don't forget,
  and while you're at it, and by the way`;
const LEAD_INS_AR = `طيب, طب, تمام, اوكي, لو سمحت, ولو سمحت, من فضلك, ممكن, عايزك, عاوزك, محتاجك, ابيك, ابغاك, بدي ياك, اريدك, يلا, بسرعه, بالمره,
  وبالمره, علي فكره, وعلي فكره, يا دورفين, هو, هي, لا تنسي, ما تنساش, متنساش, صحيح, اه صحيح, بالمناسبه, وبالمناسبه, بقولك, بقولك ايه, اسمع, اسمعي, قبل ما انسي, بعد اذنك, ما عليك امر, بعد ما عليك امر, وبعد ما عليك امر, في نفس الوقت, وفي نفس الوقت, سوال تاني, سوال ثاني, سوال علي الماشي, سوال سريع, علي الماشي, الا صح, الا صحيح, لو تكرمت, لو تكرمتي, اه, ايوه, وبالله`;
/** "While you're searching, play …", «وانت بتدور شغل …» */
const MEANWHILE = String.raw`while (?:you're|you are) \w+ing(?: \w+){0,2}, |وانت[يو]? (?:بت|عم ت|قاعد ت|ت|شغال)\S* |و?علي طاري \S+ `;
const LEAD_IN = new RegExp(
  String.raw`^(?:${MEANWHILE})?(?:(?:${anyOf(LEAD_INS)}[,\s]+)+|(?:${anyOf(LEAD_INS_AR)} )+)?`,
);

const ELSEWHERE =
  anyOf(`open, play, pause, resume, call, text, message, google, search, look up, book, order, buy, turn,
  launch, start, close, download, install, set, schedule, remind, wake, i have an appointment, i have a meeting`);
const MEDIA = 'the (?:music|song|film|movie|video|radio|podcast)|(?:this|that) song';
const QUESTION =
  anyOf(`what's, what is, what are, what was, what were, what time, who, where, when, how much, how many, how do,
  how does, how to, how long`);
const ANYTHING =
  anyOf(`send, write, email, find, create, go to, translate, summarise, summarize, read, show, tell me, check,
  draft, reply, post, publish, delete, remove, add, put, move, copy, rename`);
const NEW_THING = anyOf('folder, file, event, account, playlist, reminder, note');
const OPENS_ELSEWHERE = new RegExp(
  String.raw`^(?:${ELSEWHERE}\s+\S|(?:create|make) (?:an? )?(?:new )?${NEW_THING}\b|(?:stop|continue)\s+(?:${MEDIA}))`,
);
const OPENS_QUESTION = new RegExp(String.raw`^${QUESTION}\b`);
const OPENS_ANYTHING = new RegExp(String.raw`^(?:${ANYTHING}|make(?!\s+sure))\b`);

/** "And mail Karim that I'm late" says all that it takes, and needs nothing of what is in hand. */
const TELLS_SOMEBODY =
  /^(?:(?:and|also)\s+)?((?:e-?mail|mail|text|message|tell|write to|write)\s+(?:\S+\s+){1,3}?)that\s+(?=\S+\s+\S)/;
const TELLS_SOMEBODY_AR =
  /^و?((?:ابعت|ابعث|ارسل|رسل|طرش|دز|قول|قل|بلغ|خبر|اكتب)(?:ي|لي)? (?:\S+ ){1,4}?)(?:اني|انه|انها|اننا|انهم|ان) (?=\S)/;

/** «ابعث لأخوي اللوكيشن» */
const SENDS_SOMEBODY_AR = /^(?:ابعت|ابعث|ارسل|رسل|طرش|دز)ي? ل\S{2,} \S/;
/** «هات الريموت يا عمر»: said to somebody in the room. What is played, sought or written may be called so. */
const SAID_TO_SOMEBODY_AR = new RegExp(
  `^(?!(?:شغل|سمع|دور|ابحث|اكتب|ابعت|ابعث|ارسل|رسل|قول|ترجم|هات\\S* اغني)).* يا (?!(?:${FRIENDLY_AR}|دور\\S+)$)\\S+$`,
);

/** «ألو، مين معايا» */
const ON_THE_PHONE_AR = /^(?:الو|هالو)(?: |$)/;

/** «شغلي حاجة لفيروز على ما تخلص»: until the work is done */
const MEANWHILE_AR = /(?:^| )(?:علي (?:بال )?ما|عبال ما|لين|لحد ما|لغايه ما) تخلص\S*(?: الشغل)?(?= |$)/;

/** What is stopped or played besides the work. */
const MEDIA_AR =
  'الاغنيه|الاغاني|الموسيقي|الموسيقا|المزيكا|الفيلم|المسلسل|الحلقه|الفيديو|الراديو|البودكاست|القران|الصوت|المنبه|التايمر|المؤقت';
/** "كام الساعة؟" */
const ASKS_THE_TIME_AR = /^(?:كا?م الساعه|الساعه كا?م)$/;

/** «ذكريني», «تفكرني», «لا تخليني انسي» */
const REMIND_ME_AR = [...ARABIC_REMIND, ...ARABIC_WAKE, ...ARABIC_FORGET].join('|');

const opensElsewhereInArabic = opensWith(
  `(اعمل~|سو~|سوي~|انشي~) (فولدر|مجلد|مجلدا|ملف|ملفا|فايل) |
   (افتح~|اقفل~|سكر~|شغل~|سمعني|كلم~|اتصل~|احجز~|اشتري~|اطلب~|ابحث~|دور~|نزل~|طفي~|اطفي~|${REMIND_ME_AR}) |
   [ابدا~|شغل~|ضبط~|ظبط~] (موقت|تايمر|منبه|عداد) |
   (وريني|ورني|ورجيني|اعرض~|هات~) (مواعيد|ايميلات|رسايل|رسائل|صور|اجتماعات|تذكيرات|ملاحظات|مهام) |
   (شوف~|قول~|هات~) [لي] (الجو|الطقس|حاله (الجو|الطقس)|درجه الحراره|الاخبار) |
   (وطي~|علي~|ارفع~|اخفض~) الصوت | (عندي|عايز|عاوز|محتاج|بدي|ابي|ابغي|اريد) (موعد|ميعاد|اجتماع|حجز|امتحان) |
   (وقف~|اوقف~|كمل~|سكت~|اسكت~|قفل~|اغلق~) (${MEDIA_AR}) |
   (عايز|عاوز|محتاج|بدي|ابي|ابغي|اريد ان) (احجز|اشتري|اطلب|اكلم|اتصل|اسمع)`,
);
const opensAnythingInArabic = opensWith(
  `(ابعت~|ابعث~|ارسل~|رسل~|طرش~|دز~|اكتب~|رد~|لخص~|ترجم~|اعمل~|سو~|سوي~|هات~|جيب~|قول~|قوللي|قل~|خبرني|عرفني|وريني|حط~|ضيف~|اضف~|احذف~|امسح~|شيل~|
    شوف~|اقرا~|جهز~|حضر~|نظم~|رتب~|ادفع~|علمني|ضع~|اعطني|اعطيني|عطني|اديني|اخبرني|اشرح~|احسب~|الغي~|سجل~|طلع~|اطبع~|انقل~|حول~|اضبط~) | (عايز|عاوز|بدي|ابي|ابغي|اريد ان) اعرف`,
);
const QUESTION_WORDS_AR = wordSet(
  'ايه ايش وش شو شنو مين منو فين وين اين امتي متي ايمتي كام كم قديش اديش شحال بكام بكم ازاي كيف شلون ماذا هل',
);

/** «ما عاصمة كازاخستان؟» asks, and «ما أبي» denies. */
const ASKS_WHAT_AR =
  /^\s*ما\s(?:.*[?؟]\s*$|(?:هو|هي|اسم|آخر|اخر|أول|سعر|سبب|معنى|رقم|عدد|موعد|أفضل|عاصمة|عملة|لغة|مساحة|ترجمة|درجة|نتيجة|حالة|قصة|فائدة|أعراض|طريقة|تاريخ|مواعيد|أخبار|حكم|الفرق|أقرب|أكبر|أسرع)\s)/;

/** "What are you doing?", "how many are left?", "what's the status?" */
const ABOUT_THE_WORK =
  /\b(?:(?:are|have|did) you|you doing|left|longer|so far|done|finished|ready|remaining)\b|\b(?:going on|happening|the (?:status|progress)|so long|(?:this|it) take|are we)[?.!]*$|(?<!\S)(?:انت|انتي|وصلت|خلصت|عملت|لقيت|بتعمل\S*|تعمل|تسوي\S*|(?:فاضل|باقي)(?! علي| عن| ل\S)|خلص|معك|معاك)(?!\S)/;

function asksInArabic(words: readonly string[]): boolean {
  // "في أي وقت تفتح السفارة"
  if (/^(?:في|من|علي|ل)$/.test(words[0] ?? '') && words[1] === 'اي') return true;
  // «وين ملفي», «الجو عامل ايه بكرة», and the question word that an Egyptian puts last.
  return [...words.slice(0, 3), words.at(-1) ?? ''].some((word) => QUESTION_WORDS_AR.has(word));
}

const JOINED_OBJECT = /^\S{3,}(?:ه|ها|هم)(?:ا?لي|لنا)?(?!\S)/;

/** "ممكن تشوف لي", "عايزك تحجز لي": what is asked politely is an order without its "ت". */
const ASKED_POLITELY =
  /^(?:ممكن|تقدري?|عايزك|عاوزك|محتاجك|ابيك|ابغاك|بدي ياك|اريدك|اريد منك ان|هل يمكنك ان) ت(?=\p{L}{2})/u;

function openingInArabic(sentence: string): RequestOpening | null {
  const said = normalizeForMatch(sentence);
  const order = said.replace(ASKED_POLITELY, '');
  if (order !== said) return openingInArabic(order) ?? openingInArabic(`ا${order}`);
  const request = said.replace(MEANWHILE_AR, '').trim().replace(LEAD_IN, '');
  if (TELLS_SOMEBODY_AR.test(request))
    return { kind: 'elsewhere', request: request.replace(TELLS_SOMEBODY_AR, '$1'), sendsIt: false };
  if (SAID_TO_SOMEBODY_AR.test(request) || ON_THE_PHONE_AR.test(request)) return null;
  if (SENDS_SOMEBODY_AR.test(request) || ASKS_THE_TIME_AR.test(request))
    return { kind: 'elsewhere', request, sendsIt: false };
  // Before the verbs: «كلمة» is spelt like "call him" here.
  if (asksInArabic(splitWords(request)) || ASKS_WHAT_AR.test(sentence))
    return ABOUT_THE_WORK.test(request) ? null : { kind: 'question', request, sendsIt: false };
  const sendsIt = JOINED_OBJECT.test(request);
  if (opensElsewhereInArabic(request)) return { kind: 'elsewhere', request, sendsIt };
  return opensAnythingInArabic(request) ? { kind: 'anything', request, sendsIt } : null;
}

/** "And remind me to call Mum", «وشغل لي فيروز» */
const AND = /^(?:and(?: also)?[,\s]+|وكمان |و(?=\p{L}{3}))/iu;

/**
 * Null when the sentence does not open as a request that can stand on its own. After an "and" that is only one that must
 * be about something else.
 */
export function openingOf(sentence: string): RequestOpening | null {
  const opening = plainOpening(sentence);
  const rest = sentence.trim().replace(AND, '');
  if (opening || rest === sentence.trim()) return opening;
  const joined = plainOpening(rest);
  return joined?.kind === 'elsewhere' ? joined : null;
}

function plainOpening(sentence: string): RequestOpening | null {
  if (hasArabic(sentence)) return openingInArabic(sentence);
  const request = sentence.trim().toLowerCase().replaceAll('’', "'").replace(LEAD_IN, '');
  if (TELLS_SOMEBODY.test(request))
    return { kind: 'elsewhere', request: request.replace(TELLS_SOMEBODY, '$1'), sendsIt: false };
  if (OPENS_ELSEWHERE.test(request)) return { kind: 'elsewhere', request, sendsIt: false };
  if (OPENS_ANYTHING.test(request)) return { kind: 'anything', request, sendsIt: false };
  return OPENS_QUESTION.test(request) && !ABOUT_THE_WORK.test(request)
    ? { kind: 'question', request, sendsIt: false }
    : null;
}
