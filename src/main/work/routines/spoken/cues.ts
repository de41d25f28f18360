// Whether a sentence asks for work to be done later, and not now.
import { DAY_NAMES } from '../../../../shared/basics/time.ts';
import { hasArabic, normalizeArabic } from '../../../../shared/language/arabic.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../../../shared/language/english-numbers.ts';
import { either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { withoutMaterial } from '../../../agent/reasoning/goal/names.ts';
import { orderClauses } from '../../../agent/reasoning/goal/orders.ts';
import { daysFromNow, isGone } from '../../../../shared/times/grammar/calendar.ts';
import { type FoundTime, timesIn } from '../../../../shared/times/grammar/said-time.ts';

const DAY_NAME = either(...DAY_NAMES);

const CLOCK = String.raw`\d{1,2}(?::\d{2})?`;
const AM_PM = String.raw`\s*[ap]m`;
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

/** The times of a booking, of what people come to and of reminders are theirs, and not those of the work. */
const CALENDAR_THINGS = [
  openingWords('(?:please )?(?:book|reserve)'),
  wholeWords('calendar|meeting|appointment|event|invite|invitation|interview|call with|reminder|remind me'),
  /(?:^|\s)(?:احجز|تحجز)|اجتماع|موعد|ميعاد|دعوه|كالندر|التقويم|فكرني|ذكرني|نبهني|صحيني|تذكير|منبه/,
];
const OUR_SCHEDULE = wholeWords('jobs?|scheduled page|dorvane|automation|the schedule|to schedule');
const ADD_TO_SCHEDULE = wholeWords('add (?:it|this|that) to (?:the )?(?:scheduled?|jobs?|automations?)');
/** A later time alone is not enough: "what is on tomorrow" is for now. */
const MEANT_FOR_LATER = [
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

const COURTESY = either('please|ok|okay|no|and|can you|could you|would you|dorvane');
/** These have times of their own, and a run sets and changes them: "make the reminder weekly". */
const REMINDING = wholeWords('remind(?:ers?|ing)?|wake (?:me|us|up)|alarms?|timers?');
/**
 * "Stop sending me the news every morning", "make that every day": what is saved or was said before, which only a run
 * knows.
 */
const OF_EARLIER_WORK = openingWords(
  String.raw`(?:${COURTESY}[\s,]+)*` +
    either(
      "stop|cancel|pause|resume|skip|do not|don'?t(?! forget| let)|(?:i|we) (?:do not|don'?t|no longer) (?:need|want)",
      '(?:make|move|change|set|push) (?:it|that|this|them|those)',
    ),
);

const matchesAny = (patterns: readonly RegExp[], text: string) =>
  patterns.some((pattern) => pattern.test(text));

/** After today, or as late as tonight. */
function isLater({ said: { day, part, length } }: FoundTime): boolean {
  if (length) return length.minutes >= 1 || length.days + length.months > 0;
  return day ? !isGone(day) && daysFromNow(day) !== 0 : part?.today === true;
}

/** "Which bus is there tomorrow at six" is answered now. */
const ASKS = openingWords(
  '(?:do|did|am|are|have|should|can|could|will|would|must) (?:i|we)|what|who|whose|which|where|why|how|is|are|does',
);

/**
 * Whether a time belongs to the work, as in "write to Sam tomorrow at nine", or to its subject, as in "book a table for
 * tomorrow at nine", is for the model to say, which reads the schedule.
 */
function looksScheduledOnce(text: string, times: readonly FoundTime[]): boolean {
  if (ASKS.test(text.trim())) return false;
  if (matchesAny(CALENDAR_THINGS, normalizeArabic(text)) && !OUR_SCHEDULE.test(text)) return false;
  if (ADD_TO_SCHEDULE.test(text)) return true;
  return times.some(isLater) && (times.some(({ said }) => said.clock) || matchesAny(MEANT_FOR_LATER, text));
}

/** "Remind me every day" in Arabic is left to the run, which sets a reminder. */
function repeatsInArabic(text: string, times: readonly FoundTime[]): boolean {
  const repeats = hasArabic(text) && times.some(({ said }) => said.rhythm);
  return repeats && !matchesAny(CALENDAR_THINGS, normalizeArabic(text));
}

/** "A card for the fair: Saturday, 10 am": when something takes place, or is open, and not when to make the card. */
const DETAILS = /:(?<=\S\s+\S+\s+\S+:)\s[^.!?؟]*/g;

const sureTimesIn = (text: string) => timesIn(text).filter(({ doubt }) => doubt === 'none');

export function looksScheduled(request: string): boolean {
  const text = withoutMaterial(request);
  if (THEIR_OWN_PLANS.test(text) || OF_EARLIER_WORK.test(text.trim())) return false;
  if (REMINDING.test(text) && !OUR_SCHEDULE.test(text)) return false;
  const wish = text.replace(DETAILS, ' ');
  return (
    REPEATS.test(text) ||
    repeatsInArabic(text, sureTimesIn(wish)) ||
    // "The water is off tomorrow at nine" says nothing of when to write the note.
    looksScheduledOnce(text, orderClauses(wish).flatMap(sureTimesIn))
  );
}

export function asksAboutScreen(text: string): boolean {
  return matchesAny(QUESTIONS, text.trim());
}
