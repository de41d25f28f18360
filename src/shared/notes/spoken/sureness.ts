// Whether a request was understood whole. Its time is sure when the words that touch it say nothing of time, and when no other
// time stands in what is to be done. Any other request is not carried out by the rules alone.
import { fraction, number } from '../../times/grammar/clock.ts';
import { daysFromNow } from '../../times/grammar/calendar.ts';
import { lengthOfOne } from '../../times/grammar/length.ts';
import { as, either, inOrder, many, maybe, type Rule, shaped } from '../../times/grammar/rule.ts';
import { correction, type FoundTime, isWide, type SaidTime } from '../../times/grammar/said-time.ts';
import type { Moment } from '../../times/moment.ts';
import { meaning, word } from '../../times/words/lexicon.ts';
import type { SaidWord } from '../../times/words/said-words.ts';
import { isPartOfName, type RequestTime } from './request-time.ts';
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
  TIMER,
  UNREAD,
} from './request-words.ts';
import type { Request } from './requests.ts';
import { isOnly, type Sentence } from './sentence.ts';

const lead = anyOfWords(...LEADS);
const joiner = anyOfWords(...JOINERS);
const closing = anyOfWords(...CLOSINGS);
const purpose = anyOfWords(...PURPOSE);
const unread = anyOfWords(...UNREAD);
const thing = anyOfWords(...REMINDER, ...ALARM, ...TIMER);
const since = anyOfWords('from');
const sinceOrFor = anyOfWords('from,for');

/** "Reply to the mail from Monday", "order a taxi for six". But "set a reminder to call Ben for six". */
export function isOfMatter({ words }: Sentence, { from, said }: FoundTime, cueEnd: number): boolean {
  if (said.rhythm || isOnly(lead, words, cueEnd, from)) return false;
  // "From four to six" is when it is.
  if (said.clock?.isBetween) return false;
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
  { cueEnd, next: end }: Request,
): boolean {
  const isThisPeriod = day?.kind === 'period' && day.unit !== 'day' && day.ahead === 0;
  const isBeforeIt = offset !== undefined && !isOnly(either(closing, joiner), words, next, end);
  return (isThisPeriod || isBeforeIt) && !isOnly(lead, words, cueEnd, from);
}

interface Understood {
  /** Where the words before the request begin that belong to no other. */
  head: number;
  own: readonly RequestTime[];
  times: readonly Moment[];
}

/** A request with its own times as they stand in it, and the others. */
interface Reading extends Understood {
  sentence: Sentence;
  request: Request;
  found: readonly FoundTime[];
  others: readonly FoundTime[];
  /** "An hour before": another time belongs to it. */
  holdsAnchor: boolean;
  /** Behind a time that stands beside the words that ask, what is to be done may have times of its own. */
  matter: number;
}

type Part = Pick<FoundTime, 'from' | 'next'>;
const isIn = (at: number, { from, next }: Part) => from <= at && at < next;

function isOwn({ request: { cue, cueEnd }, found }: Reading, at: number): boolean {
  return isIn(at, { from: cue, next: cueEnd }) || found.some((time) => isIn(at, time));
}

function readingOf(sentence: Sentence, request: Request, understood: Understood): Reading {
  const { words } = sentence;
  const { from, cue, cueEnd, next } = request;
  const found = understood.own.flatMap((time) => time.found).toSorted((one, other) => one.from - other.from);
  const aTime: Rule<unknown> = (_, at) => {
    const time = found.find((one) => one.from === at);
    return time ? { value: true, next: time.next } : null;
  };
  const isBeside = (time: Part) => time.next <= cue || isOnly(either(lead, aTime), words, cueEnd, time.from);
  const beside = found.findLast(isBeside);
  return {
    ...understood,
    sentence,
    request,
    found,
    others: sentence.times.filter(
      (time) => time.from >= from && time.next <= next && !found.some((one) => isIn(time.from, one)),
    ),
    holdsAnchor: understood.own.some(({ said }) => said.offset ?? said.pastHour !== undefined),
    matter: beside ? Math.max(beside.next, cueEnd) : next,
  };
}

const numbered = word((said) => said.numbered);
const counting = word((said) => said.counting);
const owner = anyOfWords('my,your,his,her,our,their');
const before = word((said) => said.before);
const instead = anyOfWords('instead', 'بدل,بدالها,بداله');
const severalTimes = either(anyOfWords('twice', 'مرتين'), inOrder(number, anyOfWords('times', 'مرات')));
/** "The door *ten* tonight", "*or* on Friday", "when they *open* at nine" */
const speaksOfTime = either(
  as(number, (said) => (said <= 24 ? said : null)),
  fraction,
  meaning((said) => [...said.weekday, ...said.weekdayBeside, ...said.weekdays, ...said.month]),
  meaning((said) => [...said.unit, ...said.units]),
  word((said) => said.ago),
  word((said) => said.between),
  before,
  correction,
  instead,
  severalTimes,
  anyOfWords('or,is,are,starts,begins,leaves,ends,opens,open,closes,close', 'او,ولا'),
  anyOfWords('يبدا,تبدا,بيبدا,بتبدا,يفتح,بيفتح,يقفل,بيقفل'),
);

/** What touches a time may be the rest of it. */
function isTouched(reading: Reading): boolean {
  const { sentence, request, head, found, others } = reading;
  const { words } = sentence;
  // "Read for twenty minutes tonight"
  const lasts = ({ said: { length }, from }: FoundTime) => length && !length.days && sinceOrFor(words, from);
  const speaks = (at: number) =>
    at >= head &&
    at < request.next &&
    !isOwn(reading, at) &&
    !others.some((time) => isIn(at, time) && lasts(time)) &&
    // "Chapter five", "a table for eight"
    !(number(words, at) && either(numbered, counting)(words, at - 1)) &&
    speaksOfTime(words, at) !== null;
  // "My ten o'clock"
  const isOwned = (at: number) => !isOwn(reading, at) && owner(words, at) !== null;
  return found.some(({ from, next }) => speaks(from - 1) || isOwned(from - 1) || speaks(next));
}

/** "Set my alarm for 7 instead of 6" changes what was set before. */
function changesEarlier({ sentence: { words }, found }: Reading): boolean {
  return found.some((time) => words.some((_, at) => isIn(at, time) && instead(words, at) !== null));
}

/** "The 2nd" *to* "the 4th" */
const joins = either(
  word((said) => said.of),
  word((said) => said.until),
  word((said) => said.from),
);

/** Not "for six" alone, or "the parents' evening" */
const isPlain = ({ doubt, said: { day, offset } }: FoundTime) =>
  doubt === 'none' || (doubt === 'word' && (day ?? offset) !== undefined);

/** "In two weeks" "on Monday" */
function isBound({ sentence: { words }, holdsAnchor, found, others }: Reading): boolean {
  const bind = (one: FoundTime, other: FoundTime) =>
    one.next === other.from
      ? isPlain(one) && isPlain(other)
      : one.next < other.from && isOnly(joins, words, one.next, other.from);
  return !holdsAnchor && found.some((time) => others.some((other) => bind(time, other) || bind(other, time)));
}

/**
 * "Join the 9:30 call tomorrow", but not "the ten o'clock meeting at quarter to ten". "An hour before" needs one other time,
 * and has none of its kind.
 */
function hasOther({ sentence, holdsAnchor, others, own, matter }: Reading): boolean {
  const hasClock = own.some(({ said }) => said.clock);
  return others.some((time) => {
    if (!isPlain(time)) return false;
    return holdsAnchor ? time.said.offset : time.from < matter && !(hasClock && isPartOfName(sentence, time));
  });
}

/** "Remind me at nine to pack for the flight tomorrow": that may be the day of the flight. */
function mayBeDayOfMatter({ found }: Reading): boolean {
  return found.some(({ from, said: { day } }, place) => {
    const earlier = found[place - 1];
    return earlier !== undefined && from > earlier.next && (daysFromNow(day) ?? 0) > 0;
  });
}

/** "Before Friday": the reminder must not come when it is too late. "Before work" has an hour of its own. */
function isSomeTimeBefore({ sentence: { words }, found }: Reading): boolean {
  return found.some((time) => {
    const { offset, prayer, part } = time.said;
    const isTold = offset ?? prayer?.shift ?? (part && !isWide(part));
    return !isTold && words.some((_, at) => isIn(at, time) && before(words, at) !== null);
  });
}

/** "Wake me up tomorrow morning": nobody may sleep until nine because no hour was said. */
function hasNoHour({ clock, prayer, length, offset, pastHour, sameTime, part }: SaidTime): boolean {
  return !(clock ?? prayer ?? length ?? offset ?? pastHour ?? sameTime) && (!part || isWide(part));
}

const DAY_BEGINS = 6;

/** "The dentist is on Tuesday at seven, remind me two hours before": hardly at five in the morning. */
function mayBeOtherHalf({ sentence, own, times }: Reading): boolean {
  return (
    own.some(({ said }) => said.offset) &&
    times.some(({ at }) => new Date(at).getHours() < DAY_BEGINS) &&
    sentence.times.some(
      ({ said: { clock, part, prayer } }) => clock && !(part ?? prayer) && !clock.half && !clock.hasZero,
    )
  );
}

const lasting = inOrder(anyOfWords('for', 'لمده,مده'), maybe(anyOfWords('the next,the coming')), lengthOfOne);

/** "At nine for a week", "for the next five days": every day for so long, and not so much later. */
function isForDays({ sentence: { words }, request: { cueEnd, next }, own }: Reading): boolean {
  const lasts = (at: number) => {
    const [, , { days, months } = { days: 0, months: 0 }] = lasting(words, at)?.value ?? [];
    return days + months > 0;
  };
  return (
    own.some(({ said: { clock, length, rhythm } }) => !rhythm?.ends && (clock ?? rhythm ?? length?.days)) &&
    words.some((_, at) => isIn(at, { from: cueEnd, next }) && lasts(at))
  );
}

const condition = anyOfWords(...CONDITIONS);
const timeNoun = anyOfWords(...TIME_NOUNS);

/** "When I get home", "at the usual time" */
function dependsOnOther(reading: Reading): boolean {
  const { sentence, request, matter, own } = reading;
  const says = own.length > 0 ? condition : either(condition, timeNoun);
  return sentence.words.some(
    (_, at) =>
      isIn(at, { from: request.from, next: matter }) &&
      !isOwn(reading, at) &&
      says(sentence.words, at) !== null,
  );
}

const PAUSE = /[.,;:!?،؛؟–—]/;
const also = anyOfWords('also,again,maybe,then', 'كمان,برضه,تاني');

/** Behind a pause or an "and". */
function opensClause(words: readonly SaidWord[], at: number): boolean {
  if (at === 0) return false;
  if (PAUSE.test(words[at]?.marks ?? '') || joiner(words, at - 1)?.next === at) return true;
  return also(words, at - 1)?.next === at && opensClause(words, at - 1);
}

/** What opens a clause with a time of its own. */
const opening = either(
  severalTimes,
  // "…, and another for the eggs", but not "and one more lemon"
  inOrder(
    anyOfWords('another,another one,one more,the other', 'واحد تاني,التاني,الثاني'),
    either(number, anyOfWords('for', 'ل,علي,عشان,علشان')),
  ),
  // «و اربعه اجيب …», "and four for the eggs": what is not counted follows an hour.
  inOrder(
    number,
    either(
      shaped(/^ا(?!ل)\p{L}{3,}$/u, () => true),
      anyOfWords('for,to', 'عشان,علشان'),
    ),
  ),
  // "…, no, fifteen"
  inOrder(either(correction, anyOfWords('not', 'مش,مو,ليس')), speaksOfTime),
);

function saysMore(reading: Reading): boolean {
  const { words } = reading.sentence;
  return words.some(
    (_, at) =>
      isIn(at, reading.request) &&
      !isOwn(reading, at) &&
      opensClause(words, at) &&
      opening(words, at) !== null,
  );
}

/** "In the next three days", "after the meeting": words that lead to a time, and none was read. */
function leadsToNone({ sentence: { words }, request: { cueEnd }, own }: Reading): boolean {
  const at = inOrder(many(either(closing, joiner)), maybe(purpose))(words, cueEnd)?.next ?? cueEnd;
  return own.length === 0 && unread(words, at) !== null;
}

/** What makes a time unsure. */
const DOUBTS: readonly ((reading: Reading) => boolean)[] = [
  // A time was said, but none to come.
  ({ own, times }) => own.length > 0 && times.length === 0,
  ({ own }) => own.some(({ said }) => said.rhythm?.isOpen),
  ({ own, request }) => request.kind === 'alarm' && own.some(({ said }) => hasNoHour(said)),
  ({ sentence, request, found }) => found.some((time) => isOfMatter(sentence, time, request.cueEnd)),
  mayBeOtherHalf,
  isTouched,
  isBound,
  hasOther,
  mayBeDayOfMatter,
  isSomeTimeBefore,
  changesEarlier,
  isForDays,
  dependsOnOther,
  leadsToNone,
  saysMore,
];

/** Whether `times` are all that the request says of when. */
export function isUnderstood(sentence: Sentence, request: Request, understood: Understood): boolean {
  const reading = readingOf(sentence, request, understood);
  return !DOUBTS.some((makesUnsure) => makesUnsure(reading));
}
