// Which alarm is to go: "cancel my 7 am alarm", "شيل منبه الساعه سبعه". One that is named in a way that we cannot place is
// left alone, since the user did not mean just any.
import { either, inOrder, type Rule } from '../../times/grammar/rule.ts';
import { isWeekday } from '../../times/grammar/calendar.ts';
import { correction, joined, type SaidTime } from '../../times/grammar/said-time.ts';
import { momentOf } from '../../times/moment.ts';
import { sentencesOf } from '../../text/sentences.ts';
import { ALARM, anyOfWords, CLOSINGS, LEADS, TIMER } from './request-words.ts';
import { isOnly, type Sentence, sentenceOf, withoutOwningDays } from './sentence.ts';

interface AlarmTime {
  hour: number;
  minute: number;
  /** No half of the day was said, so that 7 is also 19. */
  eitherHalf: boolean;
}

export interface CancelledAlarms {
  all: boolean;
  at: AlarmTime | null;
  /** A moment on the day that was named. */
  day: number | null;
  /** "Stop the alarm" means the one that rings, and none that is still to come. */
  onlyRinging: boolean;
  /** Only what was set "in ten minutes" is a timer. */
  isTimer?: true;
}

const stop = anyOfWords('stop', 'وقف,اوقف');
const verb = either(
  anyOfWords(
    'cancel,delete,remove,clear,disable,turn off,switch off,get rid of,drop',
    'الغي,الغ,الغيلي,الغاء,لغي,احذف,احذفلي,امسح,امسحلي,شيل,شيلي,شيله,كنسل,اقفل,سكر,بطل,عطل,طفي',
    'تلغي,تلغيلي,تحذف,تمسح,تشيل,تكنسل,تقفل,تسكر,تبطل,تطفي',
  ),
  stop,
);
const SEVERAL = ['alarms', 'منبهات,المنبهات,الارمات,الالارمات'];
const timer = anyOfWords(...TIMER);
const alarm = either(anyOfWords(...ALARM, ...SEVERAL), timer);
const each = anyOfWords('all,every', 'كل,جميع');
const every = either(each, anyOfWords(...SEVERAL));
/** Ways to name an alarm that say nothing of its time. */
const anyAlarm = anyOfWords(
  "is,my,the,of,of my,of the,next,upcoming,morning,wake up,wakeup,for,at,set,o'clock,i have,i've got,i set,i've set,that i set,that i have",
  'بتاع,بتاعه,بتاعي,اللي,علي,ع,في,تبع,حق,حقي,ال,المضبوط,المظبوط',
);
const closing = anyOfWords(...CLOSINGS);
const polite = either(anyOfWords(...LEADS), closing);
const naming = either(every, anyAlarm, alarm, closing, anyOfWords('any more,anymore,any longer', 'خلاص'));
/** "I don't need my alarm any more, cancel it" */
const cancelIt = either(
  inOrder(verb, anyOfWords('it,that,them')),
  anyOfWords('turn it off,switch it off', 'الغيه,احذفه,امسحه,شيله,كنسله,اقفله,سكره,بطله,طفيه,وقفه'),
);
const owned = anyOfWords('my,the', 'المنبه,الالارم');
/** "No, wait, don't", "not the one at seven" */
const takesBack = either(correction, anyOfWords("not,don't,do not,but,except", 'مش,مو,الا,ما عدا'));
/** "All alarms after eight" are not those at eight. */
const range = anyOfWords('after,before,until,till,from', 'بعد,قبل,لحد,من');

function find(rule: Rule<unknown>, { words }: Sentence, from = 0): number | null {
  const at = words.findIndex((_, index) => index >= from && rule(words, index) !== null);
  return at < 0 ? null : at;
}

/** The clock time of its next ring, whatever the day. */
function alarmTime({ clock, part, prayer }: SaidTime, now: number): AlarmTime | null {
  if (!clock && !prayer) return null;
  const moment = momentOf(
    { ...(clock && { clock }), ...(part && { part }), ...(prayer && { prayer }) },
    { now, alarm: true },
  );
  if (!moment) return null;
  const at = new Date(moment.at);
  const isTold = part ?? prayer ?? clock?.half ?? (clock && (clock.hour === 0 || clock.hour > 12));
  return { hour: at.getHours(), minute: at.getMinutes(), eitherHalf: !isTold };
}

/** A part of what was said, and where the words begin in it that say which alarm is meant. */
interface Named {
  sentence: Sentence;
  named: number;
  /** "Stop" may be said of one that rings. */
  stops: boolean;
}

/** "Cancel my alarm" */
function directly(sentence: Sentence): Named | null {
  const start = find(verb, sentence);
  if (start === null || !isOnly(polite, sentence.words, 0, start) || find(alarm, sentence, start) === null)
    return null;
  const named = verb(sentence.words, start)?.next ?? start;
  return { sentence, named, stops: stop(sentence.words, start) !== null };
}

/** "I have an alarm at eight, cancel it": what was said before ends in naming the user's own alarm. */
function beforeIt(sentence: Sentence, { words }: Sentence): Named | null {
  const start = words.findIndex((_, at) => cancelIt(words, at) !== null);
  const next = cancelIt(words, start)?.next;
  if (next === undefined || !isOnly(polite, words, 0, start) || !isOnly(polite, words, next, words.length))
    return null;
  const [time] = sentence.times;
  const itsTime: Rule<unknown> = (_, at) => (time?.from === at ? { value: true, next: time.next } : null);
  const named = sentence.words.findIndex((_, at, { length }) =>
    isOnly(either(itsTime, naming), sentence.words, at, length),
  );
  if (named < 0) return null;
  const isOwn = time !== undefined || find(owned, sentence, named) !== null;
  return isOwn && find(alarm, sentence, named) !== null ? { sentence, named, stops: false } : null;
}

/** "Send Sara the report. Cancel my alarm." */
function saysMore(said: string): boolean {
  const sentences = sentencesOf(said).map((text) => sentenceOf(text));
  return sentences.filter(({ words }) => !isOnly(polite, words, 0, words.length)).length > 1;
}

/** Null when no alarm is to go, or none that can be placed. */
export function alarmsToCancel(said: string, now = Date.now()): CancelledAlarms | null {
  const isAll = !saysMore(said);
  const parts = withoutOwningDays(said)
    .split(/(?<!\b[ap]\.m)[.,;!?،؛؟]+(?=\s|$)/i)
    .filter((part) => part.trim())
    .map((part) => sentenceOf(part));
  const [which] = parts.flatMap((part, at) => {
    const before = parts[at - 1];
    return (isAll ? directly(part) : null) ?? (before && beforeIt(before, part)) ?? [];
  });
  if (!which) return null;
  const { sentence, named, stops } = which;
  const { words } = sentence;
  // "My morning alarm" is the next one.
  const times = sentence.times.filter(({ from, next }) => !isOnly(anyAlarm, words, from, next));
  // "The eight o'clock alarm for tomorrow"
  const time = times.reduce<SaidTime | null>((whole, { said: more }) => whole && joined(whole, more), {});
  const aTime: Rule<unknown> = (_, at) => {
    const found = times.find(({ from }) => from === at);
    return found ? { value: true, next: found.next } : null;
  };
  const isPlaced = isOnly(either(aTime, naming), words, named, words.length);
  // "The first alarm" names no day, and a weekend has several.
  const isVague = times.some(
    ({ said: part, doubt, from }) =>
      (doubt === 'word' && !part.clock && !isWeekday(part.day)) ||
      part.length !== undefined ||
      (part.day?.kind === 'part' && part.day.part === 'weekend') ||
      range(words, from) !== null,
  );
  // "No, wait, don't", and "set another one for seven", which asks for more
  const goesOn = parts
    .slice(parts.indexOf(sentence) + 1)
    .some((part) => takesBack(part.words, 0) !== null || part.times.length > 0);
  if (!time || !isPlaced || isVague || goesOn) return null;
  // "I want to sleep in on Friday, cancel the alarm"
  const elsewhere = times.length > 0 ? undefined : sentenceOf(said).times.find((other) => other.said.day);
  const day = time.day ?? elsewhere?.said.day;
  const isTimer = find(timer, sentence, named) !== null;
  const onlyRinging = stops && !isTimer && times.length === 0 && !day && find(each, sentence) === null;
  return {
    all: !onlyRinging && find(every, sentence) !== null,
    at: alarmTime(time, now),
    day: day ? (momentOf({ day }, { now })?.at ?? null) : null,
    onlyRinging,
    ...(isTimer && { isTimer }),
  };
}
