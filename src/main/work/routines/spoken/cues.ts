// Whether a sentence asks for work to be done later, and not now.
import { DAY_NAMES } from '../../../../shared/basics/time.ts';
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../../../shared/language/english-numbers.ts';
import { arabicTime } from '../../../../shared/notes/spoken/arabic-time.ts';
import { either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';

export const DAY_NAME = either(...DAY_NAMES);

const CLOCK = String.raw`\d{1,2}(?::\d{2})?`;
const AM_PM = String.raw`\s*[ap]m`;
const DOTTED_AM_PM = String.raw`\s*[ap]\.?m`;
const ANYTHING = String.raw`\b[\s\S]*\b`;
const withinSentence = (chars: number) => String.raw`\b[^.?!]{0,${chars}}\b`;

const THEIR_OWN_PLANS = wholeWords(
  'schedule (?:a|an|the|my) (?:meeting|call|appointment|event|interview|post|tweet|email)',
);
const COUNT = either(
  String.raw`\d+|other|second|few|couple of|half an?|half`,
  ...NUMBERS_BELOW_HUNDRED.keys(),
);
const REPEATS = wholeWords(
  `every (?:day|morning|afternoon|evening|night|hour|week|weekday|weekend|month|${DAY_NAME})`,
  String.raw`every ${COUNT}\s*(?:minute|min|hour|day|week|month)s?`,
  '(?:once|twice|(?:three|four) times) (?:a|every) (?:day|week|month)',
  `each (?:day|morning|evening|night|week|${DAY_NAME})`,
  'daily|nightly|weekly|hourly|schedule|every single day',
  `at ${CLOCK}${AM_PM}${ANYTHING}(?:every|each|daily)`,
  `(?:every|each)${ANYTHING}at ${CLOCK}(?:${AM_PM})?`,
);

/** In the spelling of `normalizeArabic`. */
const ARABIC_REPEATS = new RegExp(
  String.raw`(?<!\p{L})(?:كل (?:${[
    'يوم|يومين|صباح|مساء|ليله|ساعه|ساعتين|(?:نص|نصف|ربع) ساعه|اسبوع|اسبوعين|شهر|شهرين',
    '(?:ال)?(?:جمعه|خميس|سبت|احد|حد|اثنين|ثلاثاء|اربعاء)',
    String.raw`(?:\d+|${anyPhrase(ARABIC_NUMBERS.keys(), ' ')}) (?:دقيقه|دقايق|ساعه|ساعات|يوم|ايام)`,
  ].join('|')})|يوميا|اسبوعيا|شهريا)(?!\p{L})`,
  'u',
);

const CALENDAR_THINGS = [
  wholeWords('calendar|meeting|appointment|event|invite|interview|call with|reminder|remind me'),
  /اجتماع|موعد|ميعاد|كالندر|التقويم|فكرني|ذكرني|نبهني|صحيني/,
];
const OUR_SCHEDULE = wholeWords('jobs?|scheduled page|dorvane|automation|the schedule|to schedule');
const ADD_TO_SCHEDULE = wholeWords('add (?:it|this|that) to (?:the )?(?:scheduled?|jobs?|automations?)');
const LATER_TIMES = [
  wholeWords(
    'tomorrow|tonight|later today|this (?:evening|afternoon|morning)',
    `next (?:week|${DAY_NAME})|on ${DAY_NAME}`,
    String.raw`in (?:an?|\d+) (?:minute|hour|day)s?`,
  ),
  /بكر[ةه]|بالليل|الليلة|بعد\s+(?:ساع[ةه]|ساعتين|يوم)/,
];
/** A later time alone is not enough: "what is on tomorrow" is for now. */
const MEANT_FOR_LATER = [
  wholeWords(`at ${CLOCK}(?:${DOTTED_AM_PM})?|${CLOCK}${AM_PM}`),
  /الساع[ةه]\s*\d{1,2}/,
  wholeWords(
    "(?:only|just) (?:once|one time|tomorrow|that day)|no repeat(?:ing|s)?|one(?:-| )time|don'?t repeat",
  ),
  wholeWords(
    `(?:you'?re going to|you are going to|you will|please|go and|then)${withinSentence(80)}(?:tomorrow|tonight)`,
    `(?:tomorrow|tonight)${withinSentence(40)}you(?:'?re| are)? (?:going to|will)`,
  ),
];

const QUESTIONS = [
  /[?؟]$/,
  openingWords('what|who|why|how|which|when|where|is|are|does|do you see|can you tell'),
  /^(?:ايه|إيه|مين|ليه|ازاي|إزاي|هل)(?=[\s\p{P}]|$)/u,
];

const matchesAny = (patterns: RegExp[], text: string) => patterns.some((pattern) => pattern.test(text));

function looksScheduledOnce(text: string): boolean {
  const folded = normalizeArabic(text);
  if (matchesAny(CALENDAR_THINGS, folded) && !OUR_SCHEDULE.test(text)) return false;
  const inArabic = arabicTime(folded);
  const said = inArabic ? `${text} ${inArabic.english}` : text;
  return ADD_TO_SCHEDULE.test(text) || (matchesAny(LATER_TIMES, said) && matchesAny(MEANT_FOR_LATER, said));
}

/** "Remind me every day" in Arabic is left to the run, which sets a reminder. */
function repeatsInArabic(text: string): boolean {
  const folded = normalizeArabic(text);
  return ARABIC_REPEATS.test(folded) && !matchesAny(CALENDAR_THINGS, folded);
}

export function looksScheduled(text: string): boolean {
  if (THEIR_OWN_PLANS.test(text)) return false;
  return REPEATS.test(text) || repeatsInArabic(text) || looksScheduledOnce(text);
}

export function asksAboutScreen(text: string): boolean {
  return matchesAny(QUESTIONS, text.trim());
}
