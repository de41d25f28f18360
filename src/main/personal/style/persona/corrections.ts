// What a request says about how the user wants to be talked to, such as "shorter" or "بالعربي".
import type { PersonaTraits } from '../../../../shared/style/persona.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';

/** A longer text talks about something else. */
const MAX_CHARS = 400;

const NOT_TO = "don'?t|do not|never";
/** "Reply in English" may be about a mail, unless it is said first. */
const TALK =
  '^(?:reply|respond|write)|(?:answer|reply|respond|talk|speak|write)(?: to)? me|answer|talk|speak';
const TALK_IN_ARABIC =
  '^رد|رد علي(?:ا|ّ)?|(?:جاوب|كلم)ني|[اإ]?تكلم(?:ي)?(?: (?:معي|معايا))?|[اإ]حكي (?:معي|معايا)';

/** "In English, please" says it alone. */
const talksIn = (talk: string, language: string) =>
  new RegExp(String.raw`(?:^|(?<!\p{L})(?:${talk}) )${language}`, 'iu');

/** English as whole words, Arabic anywhere. Of two rows about one trait, the later wins. */
const CORRECTIONS: readonly (readonly [english: RegExp, arabic: RegExp, asks: Partial<PersonaTraits>])[] = [
  [
    wholeWords(
      'shorter|too long|(?:be|keep it|way) (?:more )?(?:brief|concise|short)|tl;?dr|less (?:text|words)',
      'just the answer',
    ),
    /اختصر|باختصار|أقصر|اقصر|طويلة?\s(?:قوي|أوي|اوي|جدا)|كلام كتير/,
    { length: 'short' },
  ],
  [
    wholeWords('(?<!\\bno )longer|more detail(?:s|ed)?|in (?:more )?detail|elaborate|go deeper|expand on'),
    /بالتفصيل|تفاصيل [أا]كتر|[أا]طول|وسّ?ع/,
    { length: 'long', explain: 'thorough' },
  ],
  [
    wholeWords('explain (?:why|more|it)|walk me through|why did you|how did you'),
    /اشرح|فهمني|ليه عملت/,
    { explain: 'thorough' },
  ],
  [
    wholeWords(
      "stop explaining|don'?t explain|no need to explain|skip the explanation|just do it|no intro|no preamble",
      'without (?:the )?explanation',
    ),
    /بدون شرح|من غير شرح|مش محتاج شرح|نفذ بس|اعمل بس/,
    { explain: 'minimal', directness: 'direct' },
  ],
  [
    // "Don't use" and "no more" ask for the opposite of "use" and "more".
    wholeWords(`(?:no|no more|without|stop|stop using|drop the|(?:${NOT_TO}) (?:use|add)) emojis?`),
    /بدون\s[اإ]يموجي|من غير\s[اإ]يموجي/,
    { emoji: 'none' },
  ],
  [
    new RegExp(
      String.raw`(?<!\b(?:no|don['’]?t|do\s+not|never)\s+)\b(?:more|add|add\s+some|use)\s+emojis?\b`,
      'i',
    ),
    /ضيف ايموجي|حط ايموجي/,
    { emoji: 'some' },
  ],
  [
    wholeWords('more formal|professional|professionally|less casual'),
    /رسمي|احترافي/,
    { formality: 'formal' },
  ],
  [
    /(?<!\bless\s+)\bcasual\b|\bless\s+formal\b|\bchill(?:er)?\b|\brelax(?:ed)?\b|\blike\s+a\s+friend\b/i,
    /ببساطة|عادي كده|زي صاحبي|مش رسمي/,
    { formality: 'casual' },
  ],
  [
    wholeWords('be (?:more )?direct|straight to the point|get to the point|no fluff|be blunt|be honest'),
    /ادخل في الموضوع|على طول|من ال[آا]خر|بصراحة/,
    { directness: 'direct' },
  ],
  [
    wholeWords('be (?:more )?gentle|softer|be nicer|more polite|kinder'),
    /بلطف|بأدب|براحة/,
    { directness: 'gentle' },
  ],
  [talksIn(TALK, 'in english'), talksIn(TALK_IN_ARABIC, 'بال[اإ]نجليزي'), { language: 'english' }],
  [talksIn(TALK, 'in arabic'), talksIn(TALK_IN_ARABIC, 'بالعربي'), { language: 'arabic' }],
];

/** The trait values that a request asks for; often none. */
export function correctionSignals(text: string): Partial<PersonaTraits> {
  const words = text.trim();
  if (!words || words.length > MAX_CHARS) return {};
  const asked = CORRECTIONS.filter(([english, arabic]) => english.test(words) || arabic.test(words));
  return Object.assign({}, ...asked.map(([, , asks]) => asks));
}
