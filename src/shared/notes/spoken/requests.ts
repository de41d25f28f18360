// Finds where a request for a reminder or an alarm begins, and takes a sentence apart there. Words like "wake me up"
// count only at the beginning of a sentence or of a part of one, so that nothing comes of "she will wake me up at 6" or of
// "don't remind me".
import { hasArabic } from '../../language/arabic.ts';
import { as, either, inOrder, maybe, type Rule } from '../../times/grammar/rule.ts';
import { isGone } from '../../times/grammar/calendar.ts';
import type { FoundTime } from '../../times/grammar/said-time.ts';
import type { SaidWord } from '../../times/words/said-words.ts';
import {
  ALARM,
  anyOfWords,
  ARABIC_REMEMBER,
  ARTICLE,
  ASKING,
  COUNT_DOWN,
  GET_UP,
  JOINERS,
  LEADS,
  PRONOUNS,
  PURPOSE,
  REMIND,
  REMINDER,
  ASKING_INSIDE,
  SET,
  TELL,
  TELLING,
  TIMER,
  WAKE,
  WANT,
  WOKEN_BY,
} from './request-words.ts';
import { isOnly, type Sentence } from './sentence.ts';

export interface Request {
  kind: 'reminder' | 'alarm';
  /** Where its part of the sentence begins, among the words, … */
  from: number;
  /** … the words that ask, … */
  cue: number;
  cueEnd: number;
  /** … and where the next request begins. */
  next: number;
  /** "…, so remind me": it is about what the request before it said. */
  isSameMatter: boolean;
  /** Somebody is to get up, and not only to hear an alarm. */
  wakes: boolean;
}

type Kind = Request['kind'];

const reminder = as(anyOfWords(...REMINDER), (): Kind => 'reminder');
const alarm = as(anyOfWords(...ALARM, ...TIMER), (): Kind => 'alarm');
const thing = either(reminder, alarm);
const set = anyOfWords(...SET);
const article = maybe(anyOfWords(...ARTICLE));
/** "The reminder at nine was early" asks for none. */
const aThing: Rule<Kind> = as(
  inOrder(maybe(anyOfWords('a,an,another,one,two,three,four')), thing, maybe(anyOfWords('تاني,ثاني,اخر'))),
  ([, kind]) => kind,
);
const remindWords = anyOfWords(...REMIND);
const remember = anyOfWords(ARABIC_REMEMBER.join());
const dontForget = inOrder(remember, maybe(anyOfWords('ان,انك')));
/** «متنساش تفكرني» */
const remind = as(either(remindWords, inOrder(dontForget, remindWords)), (): Kind => 'reminder');
/** «متنساش ميعاد الدكتور» */
const rememberThat = as(remember, (): Kind => 'reminder');
const wakeWords = as(
  either(anyOfWords(...WAKE), inOrder(dontForget, anyOfWords(...WAKE))),
  (): Kind => 'alarm',
);
const wokenBy = anyOfWords(...WOKEN_BY);
/** "Wake me up" */
const wake: Rule<Kind> = (words, at) => {
  const read = wakeWords(words, at);
  return read && !wokenBy(words, read.next) ? read : null;
};
const getUp = as(anyOfWords(...GET_UP), (): Kind => 'alarm');
const countDown = as(anyOfWords(...COUNT_DOWN), (): Kind => 'alarm');
const tell = either(
  as(anyOfWords(...TELL), (): Kind => 'reminder'),
  countDown,
);
const setThing: Rule<Kind> = as(inOrder(set, article, article, thing), ([, , , kind]) => kind);
const wantThing: Rule<Kind> = as(inOrder(anyOfWords(...WANT), article, thing), ([, , kind]) => kind);
/** "Tell me to stretch in an hour" */
const tellTo: Rule<Kind> = as(inOrder(anyOfWords('tell me to')), () => 'reminder');
/** "Remind me again why we bought it" */
const asking = inOrder(maybe(anyOfWords('again', 'تاني')), anyOfWords(...ASKING));
/** "Set an alarm to wake me up", "set an alarm and get me out of bed" */
const thingToWake: Rule<Kind> = as(
  inOrder(setThing, maybe(anyOfWords('to,and', 'عشان,علشان,و')), either(remind, wake)),
  ([, , kind]) => kind,
);
const lead = anyOfWords(...LEADS);
const joiner = anyOfWords(...JOINERS);
const plus = anyOfWords('also,oh', 'كمان');
const so = anyOfWords('so', 'ف');
const purpose = anyOfWords(...PURPOSE);
/** "Remind me the name of …" */
const noName = anyOfWords('the,of the,of what,his,her,their', 'اسم,ب اسم');

const itself = anyOfWords(...PRONOUNS);
const denies = anyOfWords('مش,مو,ما,لا,بلاش,مابي,ما ابي,ما بدي');

const condition = anyOfWords('when,if i,if we');
const QUESTION_MARK = /[?؟]\s*$/;

const LONGEST_LEAD = 3;
const PAUSE = /[.,;:!?،؛؟–—-]/;

/** What may stand right behind a time: "in the five tell me". */
export const anyCue = either(remind, wake, tell, setThing);

/** The first words that ask, wherever they stand. */
export function cueWithin({ words }: Sentence): { from: number; next: number } | null {
  for (let from = 0; from < words.length; from++) {
    const read = anyCue(words, from);
    if (read) return { from, next: read.next };
  }
  return null;
}

/** Where the rule's words begin when they end here. */
function behind(rule: Rule<unknown>, words: readonly SaidWord[], at: number): number | null {
  for (let from = Math.max(0, at - LONGEST_LEAD); from < at; from++)
    if (rule(words, from)?.next === at) return from;
  return null;
}

const opensPart = (words: readonly SaidWord[], at: number) =>
  at === 0 || PAUSE.test(words[at]?.marks ?? '') || behind(lead, words, at) !== null;

/** Where the part of the sentence begins that opens with this request; null when it stands in the middle of one. */
function openingOf({ words, times }: Sentence, cue: number): { from: number; isSameMatter: boolean } | null {
  let from = cue;
  /** "It moved to Friday, remind me": behind the pause, when the time before it opens nothing. */
  let atPause: { from: number; isSameMatter: boolean } | null = null;
  while (from > 0) {
    const time = times.find(({ next }) => next === from);
    // "Tomorrow at ten, remind me", but not all of "I fly tomorrow at ten, remind me".
    // "At noon and at eight, remind me": the second is no opening of its own.
    const isListed = time && times.some(({ next }) => next === behind(joiner, words, time.from));
    const opensHere = time && !isListed && opensPart(words, time.from);
    const before = time ? (opensHere ? time.from : from) : behind(lead, words, from);
    const joined = behind(joiner, words, from);
    const isOpen = PAUSE.test(words[from]?.marks ?? '') || (joined ?? 0) > 0;
    if (before === from || (isOpen && !time)) return { from, isSameMatter: behind(so, words, from) !== null };
    if (before === null) return atPause;
    if (isOpen) atPause = { from, isSameMatter: behind(so, words, from) !== null };
    from = before;
  }
  return { from, isSameMatter: false };
}

/** "Set a ten-minute timer" has its time inside. */
function timedThing({ words, times }: Sentence, at: number): { value: Kind; next: number } | null {
  const opening = inOrder(maybe(set), article)(words, at);
  const time = times.find(({ from }) => from === opening?.next || from === at);
  return time ? thing(words, time.next) : null;
}

/** Words that ask only beside a time: "tell me at five", "alarm for seven". */
function besideTime(
  rule: Rule<Kind>,
  { words, times }: Sentence,
  at: number,
): { value: Kind; next: number } | null {
  const read = rule(words, at);
  if (!read) return null;
  // Nobody counts down to an hour: "count down from ten".
  const fits = ({ said }: FoundTime) => countDown(words, at) === null || said.length !== undefined;
  const follows = times.some(
    (time) => time.from >= read.next && isOnly(lead, words, read.next, time.from) && fits(time),
  );
  return follows || times.some(({ next }) => next === at) ? read : null;
}

/** "Remind me what he said", "remind me the name", "فكرني هو قال ايه؟" */
function asksSomething({ text, words, times }: Sentence, next: number): boolean {
  // "Remind me when it is four"
  if (times.some(({ from }) => from === next)) return false;
  // "Remind me when I get home to plug in the drill"
  const matter = words.findIndex((_, at) => at > next + 1 && purpose(words, at) !== null);
  if (condition(words, next) && matter > 0 && !QUESTION_MARK.test(text)) return false;
  if (asking(words, next) !== null) return true;
  const asked = words.findIndex((_, at) => at >= next && asking(words, at) !== null);
  const isQuestion = asked >= 0 && (asked === words.length - 1 || QUESTION_MARK.test(text));
  return (isQuestion && !purpose(words, next)) || (times.length === 0 && noName(words, next) !== null);
}

/** «عندي اجتماع الساعة حداشر ابقى فكرني بيه»: Arabic needs no pause before a request about what was just said. */
function isAboutAllBefore(
  { words, times }: Sentence,
  { from, next }: { from: number; next: number },
): boolean {
  const end = itself(words, next)?.next ?? next;
  if (end !== words.length || times.length === 0 || !hasArabic(words[from]?.text ?? '')) return false;
  let at = from;
  for (let before = behind(lead, words, at); before !== null; before = behind(lead, words, at)) at = before;
  return at > 1 && !denies(words, at - 1);
}

const askingInside = anyOfWords(...ASKING_INSIDE);
const telling = anyOfWords(...TELLING);

/** "It would be great if you could remind me tomorrow": what asks and has a time is no note, however it begins. */
function asksInside({ words, times }: Sentence, cue: number): { from: number; isSameMatter: boolean } | null {
  const from = words.findLastIndex(({ marks }, at) => at <= cue && (at === 0 || PAUSE.test(marks)));
  const isTold = words.some((_, at) => at >= from && at < cue && telling(words, at) !== null);
  const isTimed = times.some((time) => time.from > cue && time.doubt === 'none' && !isGone(time.said.day));
  return askingInside(words, cue) && isTimed && !isTold ? { from, isSameMatter: false } : null;
}

const speaker = anyOfWords('i,we');
const mayThey = anyOfWords('can,could,may,shall,should');

/** "I set an alarm for six and slept through it", but not "can I set an alarm" */
function tellsOfSetting(words: readonly SaidWord[], at: number): boolean {
  return set(words, at) !== null && speaker(words, at - 1) !== null && mayThey(words, at - 2) === null;
}

/** "Reminder: call Ben at six", "reminder to call Ben at six" */
const titled: Rule<Kind> = (words, at) => {
  const read = at === 0 ? reminder(words, at) : null;
  const matter = read && words[read.next];
  return matter && (PAUSE.test(matter.marks) || purpose(words, read.next)) ? read : null;
};

function cueAt(sentence: Sentence, at: number): { value: Kind; next: number } | null {
  const { words } = sentence;
  if (tellsOfSetting(words, at)) return null;
  const sure = either(remind, wake, thingToWake, setThing)(words, at) ?? timedThing(sentence, at);
  const wanted =
    sentence.times.length > 0 ? either(wantThing, tellTo, titled, rememberThat)(words, at) : null;
  // "I have to get up at three every night" complains.
  const rises = sentence.times.some(({ said }) => said.clock && !said.rhythm) ? getUp(words, at) : null;
  const read = sure ?? wanted ?? rises ?? besideTime(either(tell, aThing), sentence, at);
  // "Wake me when the bread is done" asks for no fact.
  return read && (wake(words, at) ?? !asksSomething(sentence, read.next)) ? read : null;
}

export function wakesWithin(words: readonly SaidWord[], from: number, next: number): boolean {
  return words.some((_, at) => at >= from && at < next && either(wake, getUp)(words, at) !== null);
}

/** "Buy bread and remind me …": the "and" belongs to neither. */
export function beforeJoiners(words: readonly SaidWord[], next: number): number {
  const before = next > 0 ? behind(either(joiner, plus), words, next) : null;
  return before === null ? next : beforeJoiners(words, before);
}

/** "And also remind me …": where the request itself begins, up to `next`. */
export function behindJoiners(words: readonly SaidWord[], at: number, next: number): number {
  const read = either(joiner, plus)(words, at);
  return read && read.next <= next ? behindJoiners(words, read.next, next) : at;
}

export function requestsIn(sentence: Sentence): Request[] {
  const { words } = sentence;
  const found: Request[] = [];
  for (let at = 0; at < words.length;) {
    const cue = cueAt(sentence, at);
    const isAboutThat = cue !== null && isAboutAllBefore(sentence, { from: at, next: cue.next });
    const opening =
      cue &&
      (openingOf(sentence, at) ??
        (isAboutThat ? { from: at, isSameMatter: false } : asksInside(sentence, at)));
    if (cue && opening) {
      const last = found.at(-1);
      if (last) last.next = beforeJoiners(words, opening.from);
      const wakes = wakesWithin(words, at, cue.next);
      found.push({ kind: cue.value, cue: at, cueEnd: cue.next, next: words.length, wakes, ...opening });
    }
    at = cue?.next ?? at + 1;
  }
  return found;
}
