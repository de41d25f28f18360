// Whether a request was understood whole. Once its time is taken out, nothing may be left that still says when: another
// time with a matter of its own, how many times, a correction, or words for a time that no rule reads. Such a request is
// not carried out by the rules alone.
import { hasArabic } from '../../language/arabic.ts';
import { daysFromNow, isGone } from '../../times/grammar/day.ts';
import { fraction, number } from '../../times/grammar/clock.ts';
import { lengthOfOne } from '../../times/grammar/length.ts';
import { either, inOrder, many, maybe, type Rule, shaped } from '../../times/grammar/rule.ts';
import { correction, type FoundTime, isWide, joined, type SaidTime } from '../../times/grammar/said-time.ts';
import { word } from '../../times/words/lexicon.ts';
import type { Moment } from '../../times/moment.ts';
import type { SaidWord } from '../../times/words/said-words.ts';
import {
  ALARM,
  anyOfWords,
  CLOSINGS,
  CONDITIONS,
  JOINERS,
  LEADS,
  PURPOSE,
  REMINDER,
  TIME_NOUNS,
  TIME_OPENINGS,
  TIMER,
  UNREAD,
} from './request-words.ts';
import type { RequestTime } from './request-time.ts';
import type { Request } from './requests.ts';
import { isOnly, type Sentence, sentenceOf } from './sentence.ts';

const PAUSE = /[.,;:!?،؛؟–—]/;

const lead = anyOfWords(...LEADS);
const joiner = anyOfWords(...JOINERS);
const courtesies = many(either(anyOfWords(...CLOSINGS), joiner));
const purpose = anyOfWords(...PURPOSE);
const opening = either(anyOfWords(...UNREAD), number);
const condition = anyOfWords(...CONDITIONS);
const timeNoun = anyOfWords(...TIME_NOUNS);
const anyWord: Rule<unknown> = (words, at) => (words[at] ? { value: true, next: at + 1 } : null);

const severalTimes = either(anyOfWords('twice', 'مرتين'), inOrder(number, anyOfWords('times', 'مرات')));
const not = anyOfWords('not', 'مش,مو,ليس');
/** "…, and another for the eggs", but not "and one more lemon" */
const another = inOrder(
  anyOfWords('another,another one,one more,the other', 'واحد تاني,التاني,الثاني'),
  either(opening, anyOfWords('for', 'ل,علي,عشان,علشان')),
);
/** "At the usual time", "في الوقت المناسب" */
const unreadTime = inOrder(
  anyOfWords(...TIME_OPENINGS),
  either(inOrder(timeNoun, maybe(anyWord)), inOrder(anyWord, maybe(anyWord), timeNoun)),
);
/** "و اربعه اجيب …", "and four for the eggs": what is not counted follows an hour. */
const numberAlone = inOrder(
  number,
  either(
    shaped(/^ا(?!ل)\p{L}{3,}$/u, () => true),
    anyOfWords('for,to', 'عشان,علشان'),
  ),
);

const also = anyOfWords('also,again,maybe,then', 'كمان,برضه,تاني');
/** "وأتصل", where the "and" is written together with a word that we do not know */
const joinedWord = shaped(/^و\p{L}{3,}$/u, () => true);

/** Behind a pause or an "and". */
function opensClause(words: readonly SaidWord[], at: number): boolean {
  if (at === 0) return false;
  if (PAUSE.test(words[at]?.marks ?? '') || joiner(words, at - 1)?.next === at) return true;
  return also(words, at - 1)?.next === at && opensClause(words, at - 1);
}

/** "No, the day after that", but not "buy milk, no sugar" */
function takesBack(words: readonly SaidWord[], at: number): boolean {
  const read = PAUSE.test(words[at]?.marks ?? '') ? either(correction, not)(words, at) : null;
  const next = read && words[read.next];
  return read !== null && (!next || next.marks !== '' || opening(words, read.next) !== null);
}

interface Rest {
  /** What the request says beside the words that ask and those of its time. */
  text: string;
  hasTime: boolean;
  /** The time stood behind it. */
  isBeforeTime: boolean;
  /** The time is told by another one, which stands in the text. */
  holdsAnchor: boolean;
}

/** Whether another time stands there that has a matter of its own. */
function hasOwnMatter({ words, times }: Sentence, place: number, isBeforeTime: boolean): boolean {
  const time = times[place];
  if (!time) return false;
  const follows = joiner(words, time.next)?.next ?? (joinedWord(words, time.next) ? time.next : undefined);
  // "Call Ben on Tuesday and Sam" on Thursday
  if (isBeforeTime && follows !== undefined && times[place + 1]?.from !== follows) return true;
  // "About Thursday and Friday"
  const isListed = times[place - 1]?.next === time.from - 1;
  return time.doubt !== 'number' && opensClause(words, time.from) && !isListed;
}

/** Whether the rest of a request says no more of when. */
function saysNoMoreOfWhen({ text, hasTime, isBeforeTime, holdsAnchor }: Rest): boolean {
  const sentence = sentenceOf(text);
  const { words, times } = sentence;
  if (words.length === 0) return true;
  const start = courtesies(words, 0)?.next ?? 0;
  const plain = times.filter(({ doubt }) => doubt !== 'number');
  const inTime = (at: number) => plain.some(({ from, next }) => from <= at && at < next);
  if (!hasTime && plain.length > 0) return false;
  // "The day before and an hour before"
  if (holdsAnchor && plain.some(({ said }) => said.offset)) return false;
  if (severalTimes(words, start) || isOnly(either(fraction, joiner), words, 0, words.length)) return false;
  const hasOwnStart = inTime(start) ? holdsAnchor : opening(words, start) === null;
  if (!purpose(words, start) && !hasOwnStart) return false;
  // "Not tomorrow but …", "in ten minutes, no, fifteen"
  const denied = either(correction, not)(words, start);
  if (denied && (times.some(({ from }) => from === denied.next) || opening(words, denied.next))) return false;
  if (!holdsAnchor && times.some((_, place) => hasOwnMatter(sentence, place, isBeforeTime))) return false;
  return !words.some((_, at) => {
    if (inTime(at)) return false;
    const opens = opensClause(words, at);
    const vague = unreadTime(words, at);
    return (
      (!hasTime && condition(words, at) !== null) ||
      (vague !== null && (vague.next === words.length || opens)) ||
      (opens && (either(another, severalTimes)(words, at) !== null || takesBack(words, at))) ||
      (opens && hasTime && numberAlone(words, at) !== null)
    );
  });
}

/** "Tomorrow, no, the other day, remind me": what came in its place is not known. */
function isTakenBack({ words, times }: Sentence, head: number, next: number): boolean {
  return times.some((time) => time.from >= head && time.next < next && correction(words, time.next) !== null);
}

const or = anyOfWords('or', 'او,ولا');
const tells = anyOfWords(
  'is,are,starts,begins,leaves,ends,opens,open,closes,close',
  'يبدا,تبدا,بيبدا,بتبدا,يفتح,بيفتح,يقفل,بيقفل',
);

/** "… or on Friday", "bring the charger, the flight is at nine": the time is a choice, or that of something else. */
function isOfAnother({ words }: Sentence, { from }: FoundTime, cueEnd: number): boolean {
  return from > cueEnd && either(or, tells)(words, from - 1) !== null;
}

const since = anyOfWords('from');
const sinceOrFor = anyOfWords('from,for');
const thing = anyOfWords(...REMINDER, ...ALARM, ...TIMER);

/** "Reply to the mail from Monday", "order a taxi for six". But "set a reminder to call Ben for six". */
export function isOfMatter({ words }: Sentence, { from, said }: FoundTime, cueEnd: number): boolean {
  if (said.rhythm || isOnly(lead, words, cueEnd, from)) return false;
  const binds = thing(words, cueEnd - 1) ? since : sinceOrFor;
  return binds(words, from) !== null || binds(words, from - 1) !== null;
}

/**
 * "Finish the report this week" says by when, and "leave an hour before the meeting" before what. Both still hold when the
 * reminder comes.
 */
export function holdsLater(
  { words }: Sentence,
  { from, next, said: { day, offset } }: FoundTime,
  request: Request,
): boolean {
  const isThisPeriod = day?.kind === 'period' && day.unit !== 'day' && day.ahead === 0;
  const isBeforeIt = offset !== undefined && (courtesies(words, next)?.next ?? next) < request.next;
  return (isThisPeriod || isBeforeIt) && !isOnly(lead, words, request.cueEnd, from);
}

const begins = either(lead, purpose, anyOfWords('called,named'));

/** "Schedule a reminder email to Tom", "I need an alarm clock". Arabic needs nothing before what is to be done. */
function namesAnother({ words, times }: Sentence, cueEnd: number): boolean {
  const next = words[cueEnd];
  return (
    next?.marks === '' &&
    thing(words, cueEnd - 1) !== null &&
    !hasArabic(next.text) &&
    begins(words, cueEnd) === null &&
    !times.some(({ from }) => from === cueEnd)
  );
}

/** What is to be done follows "to" as a verb. */
const toThing = inOrder(anyOfWords('to'), anyOfWords('the,a,an,my,your,our,his,her,their,this,that'));

/** "Add an alarm to the shopping list" */
function isForList({ words }: Sentence, cueEnd: number, rest: string): boolean {
  return thing(words, cueEnd - 1) !== null && toThing(sentenceOf(rest).words, 0) !== null;
}

const and = anyOfWords('and');

/** "Remind me and Sara about the meeting" */
function remindsOthers({ words, times }: Sentence, { kind, cueEnd }: Request): boolean {
  const who = and(words, cueEnd)?.next;
  return kind === 'reminder' && who !== undefined && !times.some(({ from }) => from === who);
}

const instead = anyOfWords('instead', 'بدل,بدالها,بداله');

/** "Remind me at nine to pack for the flight tomorrow": that may be the day of the flight. */
function mayBeDayOfMatter({ from, said: { day } }: FoundTime, earlier: FoundTime | undefined): boolean {
  if (!earlier || from === earlier.next || !(earlier.said.clock ?? earlier.said.part)) return false;
  return (daysFromNow(day) ?? 0) > 0;
}

const before = word((said) => said.before);

/**
 * "Before Friday", "the night before the flight on Friday": the reminder must not come when it is too late. "Before work" has
 * an hour of its own.
 */
function isSomeTimeBefore({ words }: Sentence, { from, next, said }: FoundTime, cueEnd: number): boolean {
  const hasOwnHour = said.part !== undefined && !isWide(said.part);
  const isSaid = (at: number) => before(words, at) !== null && !(at >= from && hasOwnHour);
  const hasOffset = said.offset ?? said.prayer?.shift;
  return !hasOffset && words.some((_, at) => at >= Math.min(cueEnd, from) && at <= next && isSaid(at));
}

/** "Set my alarm for 7 instead of 6", "remind me of that tomorrow instead": it changes what was set before. */
function changesEarlier({ words }: Sentence, { from, next }: FoundTime): boolean {
  return words.some((_, at) => at >= from && at <= next && instead(words, at) !== null);
}

/** "Alarms for 5 and 10 minutes": the five are minutes too, and no hour. */
function mixesCounts(own: readonly RequestTime[]): boolean {
  return (
    own.some(({ said }) => said.length) &&
    own.some(({ said: { clock } }) => clock !== undefined && clock.doubt !== 'none')
  );
}

/** "Wake me up tomorrow morning": nobody may sleep until nine because no hour was said. */
function isVague({ clock, prayer, length, offset, pastHour, sameTime, part }: SaidTime): boolean {
  return !(clock ?? prayer ?? length ?? offset ?? pastHour ?? sameTime) && (!part || isWide(part));
}

const DAY_BEGINS = 6;

/** "The dentist is on Tuesday at seven, remind me two hours before": hardly at five in the morning. */
function mayBeOtherHalf(sentence: Sentence, own: readonly RequestTime[], times: readonly Moment[]): boolean {
  return (
    own.some(({ said }) => said.offset) &&
    times.some(({ at }) => new Date(at).getHours() < DAY_BEGINS) &&
    sentence.times.some(
      ({ said: { clock, part, prayer } }) => clock && !(part ?? prayer) && !clock.half && !clock.hasZero,
    )
  );
}

const moved = anyOfWords('later,earlier,back,forward,sooner', 'متاخر,بدري');
const existing = anyOfWords('my,the', 'المنبه');

/** "Make my alarm half an hour later" is about the one that is set already. */
function movesAlarm({ words }: Sentence, { kind, cueEnd, next }: Request): boolean {
  const isSet = existing(words, cueEnd - 1) !== null || existing(words, cueEnd - 2) !== null;
  return kind === 'alarm' && isSet && words.some((_, at) => at >= cueEnd && at < next && moved(words, at));
}

const firstPerson = shaped(/^[ان]\p{L}{2,}$/u, () => true);

/** «ذكّرني حديثك أمس بما جرى»: Arabic tells of the past in the form of the request, and what reminded stands first. */
function tellsPast({ words, times }: Sentence, { cue, cueEnd, next }: Request): boolean {
  return (
    hasArabic(words[cue]?.text ?? '') &&
    !firstPerson(words, cueEnd) &&
    times.some(({ from, said }) => from > cueEnd && from < next && isGone(said.day))
  );
}

/** "The 20th *of* the next month", "on the 2nd *to* the 4th" */
const joins = either(
  word(({ of }) => of),
  word(({ until }) => until),
  word(({ from }) => from),
);
const ago = word((said) => said.ago);
/** "2 - 4 pm" */
const NUMBER_BEFORE = /\d\s?[-–/:]\s?$/;

/** A time is sure only when nothing beside it still speaks of time, since that may be the rest of it. */
function isPartOfMore({ text, words, times }: Sentence, own: readonly FoundTime[]): boolean {
  const others = times.filter(
    ({ from, next }) => !own.some((time) => time.from <= from && next <= time.next),
  );
  return own.some(({ from, next, start, said }) => {
    const isBehind = (other: FoundTime) => other.from >= next && isOnly(joins, words, next, other.from);
    // "The lecture at two" "tomorrow at one" are two times, and "the door ten" "tonight" may be one.
    const isBefore = (other: FoundTime) =>
      other.next === from
        ? other.doubt === 'number' && said.part !== undefined && joined(other.said, said) !== null
        : other.next < from && isOnly(joins, words, other.next, from);
    return (
      others.some((other) => isBehind(other) || isBefore(other)) ||
      ago(words, next) !== null ||
      NUMBER_BEFORE.test(text.slice(0, start))
    );
  });
}

const lasting = inOrder(anyOfWords('for', 'لمده,مده'), maybe(anyOfWords('the next,the coming')), lengthOfOne);

/** "At nine for a week", "for the next five days": every day for so long, and not so much later. */
function isForDays({ words }: Sentence, { cueEnd, next }: Request, own: readonly RequestTime[]): boolean {
  const lasts = (at: number) => {
    const [, , { days, months } = { days: 0, months: 0 }] = lasting(words, at)?.value ?? [];
    return days + months > 0;
  };
  return (
    own.some(({ said: { clock, length, rhythm } }) => !rhythm?.ends && (clock ?? rhythm ?? length?.days)) &&
    words.some((_, at) => at >= cueEnd && at < next && lasts(at))
  );
}

/** Whether the words only look like a request for something new to come. `rest` is what it says beside its time. */
export function asksForOther(sentence: Sentence, request: Request, rest: string): boolean {
  const { cueEnd } = request;
  return (
    namesAnother(sentence, cueEnd) ||
    isForList(sentence, cueEnd, rest) ||
    movesAlarm(sentence, request) ||
    tellsPast(sentence, request)
  );
}

interface Understood {
  /** Where the words before the request begin that belong to no other. */
  head: number;
  own: readonly RequestTime[];
  times: readonly Moment[];
  /** What stands behind the words that ask, without the times. */
  rest: string;
}

/** Whether `times` are all that the request says of when. */
export function isUnderstood(
  sentence: Sentence,
  request: Request,
  { head, own, times, rest }: Understood,
): boolean {
  const { from, cueEnd, kind } = request;
  const found = own.flatMap((time) => time.found);
  const holdsAnchor = own.some(({ said }) => said.offset ?? said.pastHour !== undefined);
  return (
    // A time was said, but none to come.
    (own.length === 0 || times.length > 0) &&
    !own.some(({ said: { rhythm } }) => rhythm?.isOpen) &&
    !isTakenBack(sentence, head, from) &&
    !(kind === 'reminder' ? mayBeOtherHalf(sentence, own, times) : own.some(({ said }) => isVague(said))) &&
    !found.some(
      (time, place) =>
        isOfAnother(sentence, time, cueEnd) ||
        isOfMatter(sentence, time, cueEnd) ||
        mayBeDayOfMatter(time, found[place - 1]) ||
        isSomeTimeBefore(sentence, time, cueEnd) ||
        changesEarlier(sentence, time),
    ) &&
    !mixesCounts(own) &&
    !isForDays(sentence, request, own) &&
    (holdsAnchor || !isPartOfMore(sentence, found)) &&
    !remindsOthers(sentence, request) &&
    saysNoMoreOfWhen({
      text: rest,
      hasTime: own.length > 0,
      isBeforeTime: found.every((time) => !isOnly(lead, sentence.words, cueEnd, time.from)),
      holdsAnchor,
    })
  );
}
