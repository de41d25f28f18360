// Reads one request: what it is about and when, with the sentence around it.
import { lengthOf, UNITS } from '../../times/grammar/length.ts';
import { inOrder, maybe } from '../../times/grammar/rule.ts';
import { joined, type SaidTime } from '../../times/grammar/said-time.ts';
import { type Moment, momentOf, momentsOf, type Reading } from '../../times/moment.ts';
import { timeWords, word } from '../../times/words/lexicon.ts';
import { calendarDistance } from '../due-text.ts';
import { isEitherHalf, namesAppointment } from './appointment.ts';
import { hasHour, type RequestTime, severalOf, timesOf } from './request-time.ts';
import { anyOfWords, KNOWN_WORDS, LEADS, PRONOUNS, TIMER } from './request-words.ts';
import { asksForOther } from './other-requests.ts';
import { behindJoiners, type Request } from './requests.ts';
import {
  isOnly,
  matterIn,
  purposeIn,
  type Sentence,
  sentenceOf,
  textBetween,
  withoutEndMarks,
} from './sentence.ts';
import { holdsLater, isOfMatter, isUnderstood } from './sureness.ts';
import { note, type Thought } from './thought.ts';

export interface Context {
  now: number;
  /** What was said before, in the same breath. */
  before: string;
  /** It follows "note to self". */
  isNote?: boolean;
}

const lead = anyOfWords(...LEADS);
/** Names nothing to be done: "remind me of that", "put a timer on for ten minutes". */
const nothing = anyOfWords(...PRONOUNS, 'on,again', 'واحد,ب');

/** "Remind me about it every year or I'm in trouble": what was said before it. */
const isAboutIt = anyOfWords('about it,of it', 'بيه,بيها,به,بها');

function isMadeOf(rule: typeof lead, text: string): boolean {
  const words = timeWords(text, KNOWN_WORDS);
  return isOnly(rule, words, 0, words.length);
}

/** The other time that "an hour before" belongs to: the last one before it, in this sentence or an earlier one. */
function anchorsOf(sentence: Sentence, chosen: RequestTime, { now, before }: Context): Moment[] {
  const others = [
    ...sentenceOf(before).times,
    ...sentence.times.filter((time) => !chosen.found.includes(time)),
  ].map(({ said }) => said);
  // "Tomorrow I have to leave at seven" says it in two places.
  const whole = others.map((said, place) => {
    const earlier = others.slice(0, place).findLast((other) => other.day && !other.clock);
    return (!said.day && said.clock && earlier && joined(earlier, said)) || said;
  });
  return (
    whole
      .toReversed()
      .map((said) => momentsOf(said, { now }))
      .find((moments) => moments.length > 0) ?? []
  );
}

/** "Gym is every Monday at seven, remind me an hour before" comes every Monday too. */
function asOftenAs({ at: anchor, repeat, onlyOnce }: Moment, moment: Moment): Moment {
  const isHeld = repeat !== 'weekdays' || calendarDistance(anchor, moment.at) === 0;
  return {
    ...moment,
    ...(moment.repeat === 'none' && isHeld && { repeat }),
    ...((onlyOnce ?? !isHeld) && { onlyOnce: true as const }),
  };
}

function timesChosen(
  sentence: Sentence,
  chosen: readonly RequestTime[],
  kind: Pick<Reading, 'alarm' | 'wakes' | 'follows'>,
  context: Context,
): Moment[] {
  let { follows } = kind;
  return chosen.flatMap((time) => {
    const isBesideAnother = time.said.offset !== undefined || time.said.pastHour !== undefined;
    // "At five in the morning and another at half past"
    const reading = { now: context.now, ...kind, ...(follows !== undefined && { follows }) };
    const anchors = isBesideAnother ? anchorsOf(sentence, time, context) : [];
    const moments =
      anchors.length === 0
        ? momentsOf(time.said, reading)
        : anchors.flatMap((anchor) =>
            momentsOf(time.said, { ...reading, anchor: anchor.at }).map((moment) =>
              asOftenAs(anchor, moment),
            ),
          );
    follows = moments.at(-1)?.at;
    return moments;
  });
}

export interface ReadRequest {
  thought: Thought;
  /** It is about what was said before it: "the dentist is on Friday at ten, remind me an hour before". */
  isAboutHead: boolean;
  /** It only says when, of what the request before it was about. */
  isOnlyWhen: boolean;
  /** As it was understood, with the day that was said before. */
  said: SaidTime | undefined;
}

/** An hour alone may belong to a day that was said before: "the party is on Friday, remind me at six". */
function onDayBefore(
  own: RequestTime,
  { times }: Sentence,
  { cue, what, last }: { cue: number; what: string; last: SaidTime | undefined },
  { now }: Context,
): RequestTime {
  const { clock, part, prayer, ...rest } = own.said;
  if (!(clock ?? part ?? prayer) || part?.today || Object.keys(rest).length > 0) return own;
  const named = times.findLast(({ said, next }) => next <= cue && (said.day ?? said.rhythm))?.said;
  const followsOn = Boolean(what && last?.day && hasHour(last));
  const before = followsOn ? last : named;
  // "The bins go out every Tuesday night, remind me at eight"
  if (!what && before?.rhythm) return { ...own, said: { ...before, ...own.said } };
  if (!before?.day) return own;
  const said = { ...own.said, day: before.day };
  // With a matter of its own it must come before what was named.
  const isBefore = () => (momentOf(said, { now })?.at ?? Infinity) < (momentOf(before, { now })?.at ?? 0);
  return !what || followsOn || (before.clock && isBefore()) ? { ...own, said } : own;
}

const timer = anyOfWords(...TIMER);

const until = word((said) => said.untilThen);

/** "A timer for 10": the number counts minutes, and is no hour. */
function inMinutes({ words }: Sentence, { said, found }: RequestTime): RequestTime {
  const { clock, ...rest } = said;
  const isUntil = found.some((time) => until(words, time.from) !== null);
  const isNumber = clock && clock.doubt !== 'none' && !isUntil && Object.keys(rest).length === 0;
  return { said: isNumber ? { length: lengthOf(clock.hour, UNITS.minute) } : said, found };
}

const and = anyOfWords('and');
const condition = anyOfWords('if,unless', 'لو,اذا');

/** "If it rains tomorrow, remind me to …", but not "if you could, …" */
function isConditional({ words }: Sentence, head: number): boolean {
  const courtesy = lead(words, head);
  return condition(words, head) !== null && (!courtesy || courtesy.next === head + 1);
}

/** «والغاز» of "the electricity on Wednesday and the gas on Thursday" */
const withoutAnd = (text: string, isSecond: boolean) =>
  isSecond ? text.replace(/^و(?=\p{L}{3})/u, '') : text;

const choice = inOrder(anyOfWords('or', 'او,ولا'), maybe(anyOfWords('maybe,perhaps,even', 'يمكن,ممكن')));

/** "Wake me up at 7 or 7:30": the second time names nothing. */
function withoutChoice(what: string): string {
  const { words, times } = sentenceOf(what);
  const next = choice(words, 0)?.next;
  const time = times.find(({ from }) => from === next);
  return time ? purposeIn(what.slice(time.end)) : what;
}

/** The earliest time that may have been meant, where it is not sure which. None where it belongs to the matter. */
function firstNamed(
  sentence: Sentence,
  { from, cueEnd, next }: Request,
  own: readonly RequestTime[],
  read: (time: RequestTime) => Moment[],
): Moment[] {
  const isFree = ({ found }: RequestTime) => !found.some((time) => isOfMatter(sentence, time, cueEnd));
  const inMatter = sentence.times
    .filter((time) => time.from >= from && time.next <= next && time.doubt === 'none')
    .map((time) => ({ said: time.said, found: [time] }));
  const moments = (times: readonly RequestTime[]) =>
    times
      .filter(isFree)
      .flatMap(read)
      .toSorted((first, second) => first.at - second.at);
  const [first = moments(inMatter)[0]] = moments(own);
  return first ? [first] : [];
}

/** `before` is where the words before the request begin that belong to no other. */
export function readRequest(
  sentence: Sentence,
  request: Request,
  { before, last, follows }: { before: number; last?: SaidTime | undefined; follows?: number | undefined },
  context: Context,
): ReadRequest {
  const { from, cue, cueEnd, next, kind, wakes } = request;
  const head = behindJoiners(sentence.words, before, from);
  const beside = timesOf(sentence, request);
  const found = beside.flatMap((time) => time.found);
  const opening = textBetween(
    sentence,
    from,
    cue,
    sentence.times.filter((time) => time.from >= from && time.next <= cue),
  );
  const behind = withoutAnd(textBetween(sentence, cueEnd, next, found), cue === cueEnd);
  const named = matterIn(behind);
  const said = named || (isMadeOf(lead, opening) ? '' : purposeIn(opening));
  const what = isMadeOf(nothing, said) || isAboutIt(timeWords(said), 0) ? '' : said;
  const isTimer = sentence.words.some((_, at) => at >= from && at < cueEnd && timer(sentence.words, at));
  // "Alarms for 5 and 10 minutes"
  const countsMinutes = isTimer || (kind === 'alarm' && beside.some(({ said: { length } }) => length));
  const own = beside.map((time) =>
    countsMinutes ? inMinutes(sentence, time) : onDayBefore(time, sentence, { cue, what, last }, context),
  );
  const inHead = sentence.times.filter(
    (time) => time.from >= head && time.next <= from && time.doubt !== 'number',
  );
  // "Her birthday is on 21 March, remind me every year"
  const isOnlyRhythm = own.every(({ said: { rhythm, ...rest } }) => rhythm && Object.keys(rest).length === 0);
  const headTime = isOnlyRhythm ? inHead.at(-1) : undefined;
  const isAboutHead = head < from && (!what || headTime !== undefined);
  const chosen = headTime
    ? severalOf(sentence, { said: { ...headTime.said, ...own[0]?.said }, found: [headTime] }, inHead)
    : own;
  const headWhat = isAboutHead
    ? purposeIn(textBetween(sentence, head, from, headTime ? chosen.flatMap(({ found }) => found) : []))
    : '';
  const reading = { alarm: kind === 'alarm', wakes, ...(follows !== undefined && { follows }) };
  const times = timesChosen(sentence, chosen, reading, context);
  const rest = isMadeOf(nothing, named) ? '' : behind;
  // "Book a table and remind me at five" may ask for both.
  const mayBeTwo =
    isAboutHead && !inHead.some(({ doubt }) => doubt === 'none') && and(sentence.words, from - 1) !== null;
  // "My flight is at nine, remind me to bring the charger" has no time of its own, and "in a week on Friday, …" two.
  const isUntimed = Boolean(what && own.length === 0 && (headTime?.said.clock ?? inHead.length > 1));
  // "Remind me about dinner on Friday at 8"
  const isAtEitherHalf =
    own.some(({ said: time }) => (time.day ?? time.rhythm) && isEitherHalf(time)) && namesAppointment(what);
  // "My lectures are on Sunday and Tuesday at nine, remind me half an hour before"
  const hasSeveralAnchors =
    own.some(({ said: { offset } }) => offset) &&
    inHead.some((time) => severalOf(sentence, { said: time.said, found: [time] }, inHead).length > 1);
  const isClear =
    !isUntimed && !isAtEitherHalf && !hasSeveralAnchors && !(isAboutHead && isConditional(sentence, head));
  const start = isAboutHead ? head : behindJoiners(sentence.words, from, cue);
  const text = withoutEndMarks(textBetween(sentence, start, next));
  const sure = isClear && isUnderstood(sentence, request, { head, own, times });
  const isForMatter = found.some(
    (time) => (!sure && isOfMatter(sentence, time, cueEnd)) || (what && holdsLater(sentence, time, request)),
  );
  const thought: Thought = {
    kind,
    text,
    what: isForMatter ? matterIn(textBetween(sentence, cueEnd, next)) : withoutChoice(what || headWhat),
    times: sure
      ? times
      : firstNamed(sentence, request, own, (time) => timesChosen(sentence, [time], reading, context)),
    asked: true,
    sure,
    ...(mayBeTwo && { mayBeTwo }),
  };
  return {
    thought: asksForOther(sentence, request, rest) ? { ...note(text), asked: true, sure: false } : thought,
    isAboutHead,
    isOnlyWhen: !what && !isAboutHead && own.length > 0,
    said: chosen[0]?.said,
  };
}
