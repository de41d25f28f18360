// Reads what is wanted from a request to do for the user's own business what others have done well.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { collapseSpaces, escapeRegExp, splitWords } from '../../../../shared/text/strings.ts';
import {
  ARABIC_END,
  ARABIC_START,
  BUSINESS,
  LAUNCH,
  REPLICATE_TASK,
} from '../../../agent/reasoning/research/replicate-task.ts';

export type Category =
  | 'outreach'
  | 'pitch'
  | 'landing'
  | 'onboarding'
  | 'ads'
  | 'launch'
  | 'social'
  | 'content'
  | 'sales'
  | 'growth';

export interface ReplicateIntent {
  category: Category;
  /** Where it is to happen, such as "LinkedIn" or "email". */
  channel: string | null;
  /** The user's business by its name, else its kind. */
  business: string | null;
  kind: string | null;
  market: string | null;
  language: 'ar' | 'en';
  /** Only the finished texts are wanted, without the research behind them. */
  resultOnly: boolean;
}

/** In each table the first row with a cue in the text holds. */
type Table<Value extends string> = readonly (readonly [value: Value, cues: RegExp])[];

const MAIL = 'e-?mails?';

const CATEGORIES: Table<Category> = [
  [
    'outreach',
    phrases(
      [
        String.raw`cold \w+|outreach|prospect[a-z]*|lead gen[a-z]*`,
        String.raw`(?:e-?mail|outreach|follow[\s-]?up|nurture|drip) sequences?`,
      ],
      ['كولد|سلسل[ةه] ?[اإ]يميلات|ليدز'],
    ),
  ],
  [
    'pitch',
    phrases(['pitch decks?|investor (?:deck|pitch)|fundrais[a-z]*|investors?'], ['بيتش ?ديك|مستثمر']),
  ],
  [
    'landing',
    phrases(
      ['(?:landing|pricing|sales) pages?|(?:home ?page|website|site) copy'],
      ['لاندنج|صفح[ةه] ?(?:هبوط|ال[اأ]سعار)'],
    ),
  ],
  ['onboarding', phrases([`(?:onboarding|welcome) (?:${MAIL}|sequences?)`], ['[اإ]يميلات ?ترحيب'])],
  ['ads', phrases(['ads?|advertis[a-z]*|paid (?:social|search)'], ['[اإأ]علان'])],
  ['launch', phrases(LAUNCH, ['[اإ]طلاق|لانش'])],
  [
    'social',
    phrases(
      [
        String.raw`linked ?in|insta(?:gram)?|tik ?tok|facebook|twitter|x\.com|youtube|social(?: media)?|posts?`,
      ],
      ['لينكد|[اإ]نستا|تيك ?توك|فيس|يوتيوب|بوست'],
    ),
  ],
  ['content', phrases(['content|newsletter|blog|seo'], ['محتوى'])],
  [
    'sales',
    phrases(['sales (?:deck|script|playbook|pitch|funnel|strategy)|funnel|close deals?'], ['مبيعات']),
  ],
];

const CHANNELS: Table<string> = [
  ['LinkedIn', phrases(['linked ?in'], ['لينكد ?[اإ]ن|لينكدين'])],
  ['Instagram', phrases(['insta(?:gram)?'], ['[اإ]نست(?:ا|جرام|غرام)'])],
  ['TikTok', phrases(['tik ?tok'], ['تيك ?توك'])],
  ['Facebook', phrases(['facebook'], [`فيس ?بوك|${ARABIC_START}[وفبلع]?(?:ال)?فيس${ARABIC_END}`])],
  ['X', phrases([String.raw`twitter|x\.com|(?:on|to) x`], ['تويتر'])],
  ['YouTube', phrases(['youtube'], ['يوتيوب'])],
  ['Product Hunt', phrases(['product hunt'])],
  ['WhatsApp', phrases(['whats ?app'], ['واتس'])],
  ['email', phrases([`${MAIL}|newsletter`], ['[اإ]يميل'])],
];

const MARKETS: Table<string> = [
  ['Egypt', phrases(['egypt|egyptian|cairo|alexandria|giza'], ['مصر|القاهر[ةه]|[اإ]سكندري[ةه]|الجيز[ةه]'])],
  ['Saudi Arabia', phrases(['saudi|ksa|riyadh|jeddah'], [`السعودي[ةه]|الرياض|جد[ةه]${ARABIC_END}`])],
  ['the UAE', phrases(['uae|dubai|abu dhabi|emirates'], ['ال[اإ]مارات|دبي|[أا]بوظبي'])],
  [
    'the Middle East',
    phrases(
      ['qatar|doha|kuwait|bahrain|oman|jordan|amman|morocco|tunisia|lebanon|beirut|iraq'],
      ['قطر|الكويت|البحرين|عمان|ال[أا]ردن|المغرب|تونس|لبنان|العراق'],
    ),
  ],
  [
    'the Middle East (MENA)',
    phrases(['mena|gcc|gulf|middle east|arab world'], ['الخليج|الشرق ?الأوسط|الوطن ?العربي']),
  ],
];

const ARABIC_KINDS: Table<string> = (
  [
    ['design agency', 'وكال[ةه] ?(?:ال)?تصميم|وكالت(?:ي|نا) ?(?:بتاع[ةه] )?(?:ال)?تصميم'],
    ['agency', 'وكال[ةهت]'],
    ['restaurant', 'مطعم'],
    ['cafe', 'كافيه'],
    ['clinic', 'عياد'],
    ['online store', 'متجر ?(?:[اأ]ونلاين|[اإ]لكتروني)|ستور'],
    ['shop', 'متجر|محل'],
    ['clothing brand', 'براند ?(?:ال)?(?:لبس|ملابس|هدوم)|ملابس|هدوم'],
    ['brand', 'براند'],
    ['app', 'تطبيق'],
    ['online course', 'كورس'],
    ['startup', 'ستارت ?اب'],
    ['YouTube channel', 'قنا[ةهت]'],
    ['company', 'شرك[ةهت]'],
    ['small business', 'مشروع|بي?زنس'],
  ] as const
).map(([kind, cues]) => [kind, arabic(cues)]);

const RESULT_ONLY = phrases(
  [
    '(?:just|only) (?:write|give|draft|make|send me)|no (?:explanation|research|theory|background)',
    `skip the (?:research|explanation|theory)|just the (?:posts?|${MAIL}|copy|assets?|deck)`,
  ],
  ['بس ?(?:اكتب|ابعت|اديني|هات|عايز)|من ?غير ?(?:شرح|مقدم[ةه]|كلام ?كتير)'],
);

const ARABIC_LETTER = /[\u0600-\u06FF]/;
const B2B = phrases(['b2b']);
const SAAS = phrases(['saas']);
/** As few words as lead to a business. An "é" ends "café". */
const OWN_BUSINESS = new RegExp(
  String.raw`\b(?:my|our)\s+((?:(?:[\w&'’-])+\s+){0,3}?${BUSINESS.replaceAll(' ', String.raw`\s+`)}é?)(?![\p{L}\p{N}_])`,
  'iu',
);
const BEFORE_NAME = String.raw`(?<![\w\u0600-\u06FF])`;
const AFTER_NAME = String.raw`(?![\w\u0600-\u06FF])`;

function arabic(cues: string): RegExp {
  return new RegExp(cues.replaceAll(' ?', String.raw`\s*`).replaceAll(' ', String.raw`\s+`));
}

function lookUp<Value extends string>(table: Table<Value>, text: string): Value | null {
  return table.find(([, cues]) => cues.test(text))?.[0] ?? null;
}

function kindOf(text: string): string | null {
  const named = OWN_BUSINESS.exec(text)?.[1];
  if (named) return collapseSpaces(named);
  const isB2b = B2B.test(text);
  const kind = lookUp(ARABIC_KINDS, text);
  if (kind) return isB2b ? `B2B ${kind}` : kind;
  if (isB2b) return 'B2B company';
  return SAAS.test(text) ? 'SaaS company' : null;
}

/** Written together or apart, as speech recognition may have it. */
function namesVenture(text: string, name: string): boolean {
  const words = splitWords(name)
    .map(escapeRegExp)
    .join(String.raw`\s*`);
  return name.trim().length > 1 && new RegExp(`${BEFORE_NAME}${words}${AFTER_NAME}`, 'i').test(text);
}

/** Null for any other request. `ventures` are the names of the user's businesses. */
export function replicateIntent(
  request: string,
  { ventures = [] }: { ventures?: readonly string[] } = {},
): ReplicateIntent | null {
  const text = request.trim();
  const venture = ventures.find((name) => namesVenture(text, name));
  if (!text || !REPLICATE_TASK.test(text, venture !== undefined)) return null;
  const category = lookUp(CATEGORIES, text) ?? 'growth';
  const isMail = category === 'outreach' || category === 'onboarding';
  const isArabic = ARABIC_LETTER.test(text);
  const kind = kindOf(text);
  return {
    category,
    kind,
    channel: lookUp(CHANNELS, text) ?? (isMail ? 'email' : null),
    business: venture ?? kind,
    market: lookUp(MARKETS, text) ?? (isArabic ? 'Egypt and the Middle East' : null),
    language: isArabic ? 'ar' : 'en',
    resultOnly: RESULT_ONLY.test(text),
  };
}
