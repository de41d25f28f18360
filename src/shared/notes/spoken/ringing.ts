// What is said to an alarm while it rings: to stop, or to come back later. Everything else that is said then, such as a
// dictation, leaves it alone: a part of the sentence must speak of nothing but the alarm.
import { clamp } from '../../basics/numbers.ts';
import { MINUTE_MS } from '../../basics/time.ts';
import { splitWords } from '../../text/strings.ts';
import { momentOf } from '../../times/moment.ts';
import { fraction, number } from '../../times/grammar/clock.ts';
import { as, either, inOrder, notBefore, type Rule } from '../../times/grammar/rule.ts';
import { unit } from '../../times/grammar/unit.ts';
import { anyOfWords, CLOSINGS, TIMER } from './request-words.ts';
import { isOnly, type Sentence, sentenceOf } from './sentence.ts';

export type RingingAnswer = { action: 'stop' } | { action: 'snooze'; minutes: number };

const USUAL_MINUTES = 5;
const MAX_MINUTES = 7 * 24 * 60;
const MAX_WORDS = 16;
const PAUSE = /[.,;:!?،؛؟]+(?=\s|$)|\n+/;

const polite = anyOfWords(
  ...CLOSINGS,
  "yes,yeah,no,nope,alright,right,dorvane,hey,ugh,oh,well,just,already,so,man,i'm,im,i,am,me,have,and,begging,you",
  'خلاص,خلص,طيب,اوك,ماشي,يا,عم,انا,لقد,كمان,و,اه,ايوه,حاضر,والله,والنبي,و النبي,حبيبي,لا',
);

const stopWords = anyOfWords(
  "stop,dismiss,awake,i'm up,im up,i am up,i'm already up,i am already up,wake up,woke up,enough,shut up,quiet,silence,done,getting up,heard you,got it",
  'alarm off,turn it off,turn that off,switch it off,shut it off,turn off,switch off,shut off,off,cancel it,cancel that',
  'اسكت,اسكتي,بس,كفايه,كفاي,كفي,وقف,وقفه,وقفي,وقفها,اوقف,اوقفه,وقفلي,ايقاف,توقف,اقفل,اقفله,اقفلي,اغلق,اطفي,اطفيه,طفي,طفيه,سكر',
  'صحيت,قمت,استيقظت,الغيه,خلاص',
);
const aboutAlarm = anyOfWords(
  ...TIMER,
  'it,that,the alarm,alarm,the ringing,ringing,thing,be,turn,switch,shut,the',
  'المنبه,البتاع,ده,دا,هذا',
);
const stopping = either(stopWords, aboutAlarm, polite);

const laterWords = anyOfWords(
  'snooze,later,not now,more,not yet,a bit,a little,a moment,longer,a little longer,a bit longer,sleep,lie in,sleep in,postpone,delay,put it off,leave me alone',
  'غفوه,اجل,اجله,اجلها,اجلي,نام,نايم,انام,بعدين,لاحقا,شويه,شوي,حبه,كمان شويه,مش دلوقتي,مو الحين,سيبني,اتركني,خلني,خليني',
);
const aboutSnooze = anyOfWords(
  "it,that,the alarm,give,let me,let,for,another,more,remind me,wake me up,wake me,again,come back,ring,till,until,need,want,only,do,this,instead,try,move,push,to,put,make,by,of,can,off,then,i'll get up",
  'المنبه,كمان,زياده,اخري,تاني,تانيه,امهلني,صحيني,صحني,فكرني,ذكرني,نبهني,لي,ليا,بعد,محتاج,عايز,ابي,ابغي,لسه,بدري,خليه,خليها,بدل كده,رن,ل',
);
const snoozing = either(laterWords, aboutSnooze, polite);
const cancel = anyOfWords('cancel', 'الغي');
/** A timer rings only once, while "cancel the alarm" ends a series. */
const cancelling = either(cancel, anyOfWords('the,my', ...TIMER), polite);

const has = (rule: Rule<unknown>, { words }: Sentence) => words.some((_, at) => rule(words, at) !== null);

/** Whether the sentence is made of such words, but for the one time in it. */
function speaksOnly(rule: Rule<unknown>, { words, times: [time] }: Sentence): boolean {
  if (!time) return isOnly(rule, words, 0, words.length);
  return isOnly(rule, words, 0, time.from) && isOnly(rule, words, time.next, words.length);
}

/** «ربع دقيقة»: nobody sleeps on for seconds. */
const partOfMinute = inOrder(
  fraction,
  as(unit, (said) => (said === 'minute' ? said : null)),
);

/** "Snooze for ten": an hour is said with "until". */
const forMinutes = notBefore(
  as(inOrder(anyOfWords('for'), number), ([, count]) => count),
  unit,
);

function snoozeMinutes(sentence: Sentence, now: number): number | null {
  const { words } = sentence;
  if (has(laterWords, sentence) && isOnly(either(laterWords, polite), words, 0, words.length))
    return USUAL_MINUTES;
  const [minutes] = words.flatMap((_, at) => partOfMinute(words, at)?.value ?? []);
  if (typeof minutes === 'number' && speaksOnly(snoozing, sentence)) return minutes;
  const [count] = words.flatMap((_, at) => forMinutes(words, at)?.value ?? []);
  if (count && has(laterWords, sentence) && isOnly(either(forMinutes, snoozing), words, 0, words.length))
    return count;
  const [time, another] = sentence.times;
  if (another || !speaksOnly(snoozing, sentence)) return null;
  // "Ten." means minutes, and "until ten" the hour.
  const few = time?.doubt === 'number' && time.said.clock?.minute === 0 ? time.said.clock.hour : undefined;
  if (few) return few;
  const until = time && momentOf(time.said, { now, alarm: true });
  if (until) return clamp(Math.round((until.at - now) / MINUTE_MS), 1, MAX_MINUTES);
  return has(laterWords, sentence) ? USUAL_MINUTES : null;
}

function stops(sentence: Sentence): boolean {
  const { words, times } = sentence;
  if (times.length > 0) return false;
  const isCancel = has(cancel, sentence) && isOnly(cancelling, words, 0, words.length);
  return isCancel || (has(stopWords, sentence) && isOnly(stopping, words, 0, words.length));
}

/** Null when the words are about something else. */
export function answerToAlarm(said: string, now = Date.now()): RingingAnswer | null {
  if (splitWords(said).length > MAX_WORDS) return null;
  const parts = said
    .split(PAUSE)
    .filter((part) => part.trim())
    // "Five more"
    .map((part) => sentenceOf(part, laterWords));
  // "Let me sleep a little, twenty minutes": the part with a time says it best.
  const timedFirst = parts.toSorted((first, second) => second.times.length - first.times.length);
  const minutes = timedFirst.map((part) => snoozeMinutes(part, now)).find((found) => found !== null);
  if (minutes !== undefined) return { action: 'snooze', minutes };
  return parts.some(stops) ? { action: 'stop' } : null;
}
