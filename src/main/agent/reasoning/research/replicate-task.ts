// Recognises a request to market, launch or grow the user's own business, or to copy what worked for someone else.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';

export const REPLICATE_TAG = 'replicate';

export const ARABIC_START = String.raw`(?<![\u0600-\u06FF])`;
export const ARABIC_END = String.raw`(?![\u0600-\u06FF])`;
/** Of one word, where words may be written together and any text could be one. */
const WORD_CHARS = 20;
const upTo = (count: number, word = String.raw`\S+`) => `(?:${word} ){0,${count}}`;
const FEW_WORDS = upTo(3, String.raw`(?:[\w&-]|')+`);

export const BUSINESS = `(?:${[
  'business(?:es)?|compan(?:y|ies)|agenc(?:y|ies)|studio|start-?ups?|saas|brand|store|e-?shop|shop|products?|apps?',
  'services?|firm|practice|clinic|restaurant|cafe|caf(?=é)|bakery|course|podcast|channel|newsletter|consultancy',
  'platform|venture|boutique|salon|gym|school|academy|label|collection|marketplace|side hustle|offer|portfolio',
  'book|event|community|software|website|tool',
].join('|')})`;
const ARABIC_BUSINESS = `(?:${[
  '(?:شرك|وكال|عياد|قنا|خدم|صفح)[ةه]|مشروع|براند|متجر|محل|مطعم|تطبيق|كورس|منتج|منتجات',
  'بي?زنس|كافيه|ا?ستوديو|خدمات|ستارت ?اب|سيرفس',
].join('|')})`;

const OWNERSHIP = phrases(
  [
    `(?:my|our) ${FEW_WORDS}${BUSINESS}`,
    'b2b|b2c|saas|d2c|dtc',
    "i (?:run|own|sell|offer|founded|started)|i(?: am|'m) (?:launching|building|starting)",
    'we (?:sell|offer|run|are launching|are building)',
    'the same for (?:me|my|our)|(?:for|to) us',
  ],
  [
    `${ARABIC_BUSINESS} ${upTo(2)}(?:بتاعت?|بتوع)(?:ي|نا)${ARABIC_END}`,
    `(?:شركت|وكالت|مشروع|براند|متجر|محل|مطعم|تطبيق|كورس|منتج|منتجات|بي?زنس|عيادت|قنات|خدمات|صفحت|شغل)(?:ي|نا)${ARABIC_END}`,
    `الخاص[ةه]? (?:بي|بنا)${ARABIC_END}`,
  ],
);

const NETWORK = 'linked ?in|instagram|tik ?tok|facebook|twitter|x|youtube|social media';
const CUSTOMERS = 'clients|customers|leads|users|sales|sign-?ups|subscribers|followers|buyers|bookings';
export const LAUNCH = [
  'product launch|pre-?launch|waitlist|product hunt|plan (?:the|a|my|our) launch',
  'launch (?:plan|playbook|campaign|strategy|posts?|e-?mails?|announcement|video|sequence|week|day|party)',
  `launch(?:ing)? (?:my|our|a|the) ${FEW_WORDS}${BUSINESS} (?:on|to|in|at|publicly|next|this|soon|before)`,
  `launch(?:ing)? (?:my|our) new ${BUSINESS}`,
];
const OUTCOME = phrases(
  [
    String.raw`promot(?:e[sd]?|ing|ion)|market(?! (?:price|value|cap|share)\b)|marketing|advertis[a-z]*|ads?`,
    String.raw`go[\s-]to[\s-]market|gtm|brand awareness|grow|growing|growth|outreach|funnel|campaigns?|positioning`,
    String.raw`get (?:more |(?:my|our|the) first )?(?:\d+ )?(?:new )?(?:${CUSTOMERS})`,
    'cold (?:e-?mails?|dms?|calls?|pitch(?:es)?)',
    String.raw`(?:e-?mail|sales|follow[\s-]?up|nurture|drip|onboarding|welcome) sequences?`,
    '(?:onboarding|welcome) e-?mails?|(?:landing|pricing|sales) pages?|(?:home ?page|website|site) copy',
    'pitch decks?|investor (?:deck|pitch)|sales (?:deck|script|playbook|pitch|strategy)',
    `(?:${NETWORK}|insta|social) (?:posts?|strategy|content|presence|calendar)`,
    `(?:posts?|content) (?:on|for) (?:${NETWORK})`,
    'content (?:strategy|plan)|referral program(?:me)?',
    ...LAUNCH,
  ],
  [
    `${ARABIC_START}[اأنيت]?(?:سوّ?ق|روّ?ج)${ARABIC_END}|تسويق|ترويج`,
    '[اإأ]علان|حمل(?:[ةه]|ات)|[اإ]طلاق|لانش|كولد|بوست|محتوى|لاندنج',
    `(?:جيب|جذب|زود|زياد[ةه]|كسب) ${upTo(2)}(?:عملاء|زباين|زبان|زبائن|مبيعات|متابعين|ليدز)`,
    'صفح[ةه] ?(?:هبوط|ال[اأ]سعار)|بيتش ?ديك|[لا]لمستثمرين|انتشار|نمو',
    '[اإ]يميلات ?(?:ترحيب|للعملاء الجداد)|سلسل[ةه] ?[اإ]يميلات',
  ],
);

const EXPLICIT = phrases(
  [
    String.raw`(?:replicate|copy|clone|reverse[\s-]engineer) (?:(?:the|their|his|her|how) )?${upTo(3)}` +
      '(?:playbook|strategy|launch|campaign|approach|growth|marketing|funnel)',
    'who did (?:this|it) best',
  ],
  [String.raw`زي ?ما ?\S{1,${WORD_CHARS}} ?عمل`, 'نسخ ?(?:استراتيجي|طريق|خط)[ةه]'],
);

/** About one given item, or about money and figures: not about finding a way to grow. */
const EXCLUSION = phrases(
  [
    '(?:this|that|these|those|the attached) (?:posts?|e-?mails?|photo|picture|image|video|reel|draft|caption|message|file|pdf|doc|document|text)',
    'delete|remove|cancel|unsubscribe|pause|turn off|refund|invoice|receipt|how much|how many|spen[td]',
    'analy[sz]e|analytics|insights|stats|metrics|dashboard|report on',
  ],
  [
    `ال(?:بوست|صور[ةه]|فيديو|[اإ]يميل|رسال[ةه]|ملف) ?د[هيا]${ARABIC_END}`,
    `امسح|احذف|فاتور[ةه]|تقرير|صرفنا|صرفت|${ARABIC_START}(?:[اأإ]لغ[يى]|كام)${ARABIC_END}`,
  ],
);

export const REPLICATE_TASK = {
  /** `isTheirs`: the text names one of the user's businesses. */
  test: (text: string, isTheirs = false): boolean =>
    !EXCLUSION.test(text) &&
    (EXPLICIT.test(text) || (OUTCOME.test(text) && (isTheirs || OWNERSHIP.test(text)))),
};
