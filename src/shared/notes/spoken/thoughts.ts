// Takes apart what was said in one breath: notes, reminders and alarms, each with its time.
import { splitWords } from '../../text/strings.ts';
import { sentencesOf } from '../../text/sentences.ts';
import { either, inOrder, maybe } from '../../times/grammar/rule.ts';
import { correction, joined, type SaidTime } from '../../times/grammar/said-time.ts';
import { type Moment, momentOf, momentsOf, type Reading } from '../../times/moment.ts';
import { timeWords } from '../../times/words/lexicon.ts';
import { calendarDistance } from '../due-text.ts';
import { anyCue, beforeJoiners, cueWithin, type Request, requestsIn, wakesWithin } from './requests.ts';
import {
  anyOfWords,
  APPOINTMENTS,
  CLOSINGS,
  HAVING,
  JOINERS,
  KNOWN_WORDS,
  LEADS,
  PRONOUNS,
} from './request-words.ts';
import { hasHour, type RequestTime, secondPurpose, severalOf, timesOf } from './request-time.ts';
import { isOnly, purposeIn, type Sentence, sentenceOf, textBetween, withoutEndMarks } from './sentence.ts';
import { isPlainNote, splitAtBreaks } from './sentences.ts';
import { asksForOther, isOfMatter, isUnderstood } from './sureness.ts';

export interface Thought {
  kind: 'note' | 'reminder' | 'alarm';
  /** As it was said. */
  text: string;
  /** What to remind of, without the words that ask and those of the time. May be empty. */
  what: string;
  /** Empty for a note, and where no time was understood. */
  times: readonly Moment[];
  /** Whether the words ask for it. An appointment among notes gets its reminder unasked, and an alarm without a time is a note. */
  asked: boolean;
  /** Whether all that was said of its time was understood. Otherwise it has at most one time, the earliest that was named. */
  sure: boolean;
}

interface Context {
  now: number;
  /** What was said before, in the same breath. */
  before: string;
  /** It follows "note to self". */
  isNote?: boolean;
}

const polite = anyOfWords(...CLOSINGS);
const lead = anyOfWords(...LEADS);
const joiner = anyOfWords(...JOINERS);
/** Names nothing to be done: "remind me of that", "put a timer on for ten minutes". */
const nothing = anyOfWords(...PRONOUNS, 'on,again', 'واحد');

/** "Remind me about it every year or I'm in trouble": what was said before it. */
const isAboutIt = anyOfWords('about it,of it', 'بيه,بيها,به,بها');

const note = (text: string): Thought => ({
  kind: 'note',
  text,
  what: text,
  times: [],
  asked: false,
  sure: true,
});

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
  return chosen.flatMap((time) => {
    const isBesideAnother = time.said.offset !== undefined || time.said.pastHour !== undefined;
    const reading = { now: context.now, ...kind };
    const anchors = isBesideAnother ? anchorsOf(sentence, time, context) : [];
    if (anchors.length === 0) return momentsOf(time.said, reading);
    return anchors.flatMap((anchor) =>
      momentsOf(time.said, { ...reading, anchor: anchor.at }).map((moment) => asOftenAs(anchor, moment)),
    );
  });
}

interface ReadRequest {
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

/** `head` is where the words before the request begin that belong to no other. */
function readRequest(
  sentence: Sentence,
  request: Request,
  { head, last, follows }: { head: number; last?: SaidTime | undefined; follows?: number | undefined },
  context: Context,
): ReadRequest {
  const { from, cue, cueEnd, next, kind, wakes } = request;
  const beside = timesOf(sentence, request);
  const found = beside.flatMap((time) => time.found);
  const opening = textBetween(
    sentence,
    from,
    cue,
    sentence.times.filter((time) => time.from >= from && time.next <= cue),
  );
  const behind = withoutAnd(textBetween(sentence, cueEnd, next, found), cue === cueEnd);
  const named = purposeIn(behind);
  const said = named || (isMadeOf(lead, opening) ? '' : purposeIn(opening));
  const what = isMadeOf(nothing, said) || isAboutIt(timeWords(said), 0) ? '' : said;
  const own = beside.map((time) => onDayBefore(time, sentence, { cue, what, last }, context));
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
  const isClear = !isUntimed && !mayBeTwo && !(isAboutHead && isConditional(sentence, head));
  const text = withoutEndMarks(textBetween(sentence, isAboutHead ? head : from, next));
  const sure = isClear && isUnderstood(sentence, request, { head, own, times, rest });
  const isForMatter = !sure && found.some((time) => isOfMatter(sentence, time, cueEnd));
  const thought: Thought = {
    kind,
    text,
    what: isForMatter ? purposeIn(textBetween(sentence, cueEnd, next)) : withoutChoice(what || headWhat),
    times: sure
      ? times
      : firstNamed(sentence, request, own, (time) => timesChosen(sentence, [time], reading, context)),
    asked: true,
    sure,
  };
  return {
    thought: asksForOther(sentence, request, rest) ? { ...note(text), asked: true, sure: false } : thought,
    isAboutHead,
    isOnlyWhen: !what && !isAboutHead && own.length > 0,
    said: chosen[0]?.said,
  };
}

/** "Doctor's appointment", "my interview with Nadia", "I have …". Not "the dentist charged me". */
const event = anyOfWords(...APPOINTMENTS);
const having = anyOfWords(...HAVING);
const mine = anyOfWords('my,our,the,a,an');
const others = anyOfWords('his,her,their,your,he,she,they,you,i,we,it');
const aboutIt = anyOfWords('with,at,in,for,to,about,of,is,and,مع,في,عند,بتاع,بتاعي,ل,ب,حق,علي,بخصوص');

function namesAppointment(what: string): boolean {
  const words = timeWords(what, KNOWN_WORDS);
  if (having(words, 0)) return true;
  const from = mine(words, 0)?.next ?? 0;
  const place = [from, from + 1, from + 2].find((at) => event(words, at) !== null);
  if (place === undefined || words.slice(0, place).some((_, at) => others(words, at) !== null)) return false;
  const next = event(words, place)?.next ?? place;
  // «موعد الأسنان»
  const isOfThing = /^ال./.test(words[next]?.text ?? '');
  return next === words.length || isOfThing || aboutIt(words, next) !== null || event(words, next) !== null;
}

/** "Doctor's appointment on the 22nd at 10:15" wants a reminder, although nobody asks for one. */
function appointment(sentence: Sentence, now: number): Thought | null {
  const { text, words } = sentence;
  const [time, second] = sentence.times.filter(({ doubt }) => doubt === 'none');
  if (!time || second || /[?؟]$/.test(text)) return null;
  const { clock, day, rhythm } = time.said;
  const isAtAnEnd = time.from === 0 || isOnly(polite, words, time.next, words.length);
  const what = purposeIn(textBetween(sentence, 0, words.length, [time]));
  if (!clock || !day || rhythm || !isAtAnEnd || !namesAppointment(what)) return null;
  const moment = momentOf(time.said, { now });
  return moment && { kind: 'reminder', text, what, times: [moment], asked: false, sure: true };
}

/** Each with the second purpose that it may have as a request of its own. */
function withSecondPurposes(sentence: Sentence, requests: readonly Request[]): Request[] {
  return requests.flatMap((request) => {
    const second = secondPurpose(sentence, request);
    if (second === null) return [request];
    const { end, from } = second;
    const rest = { ...request, from: Math.min(end + 1, from), cue: from, cueEnd: from };
    return [
      { ...request, next: beforeJoiners(sentence.words, end) },
      ...withSecondPurposes(sentence, [rest]),
    ];
  });
}

/**
 * One matter that two requests speak of: "don't let me forget the visa, so nudge me on Monday to apply". The second says
 * when, also where the time of the first is that of an event.
 */
function together(first: Thought, second: Thought): Thought {
  const what = [second.what, first.what].filter(Boolean).join(' — ');
  return {
    ...second,
    text: `${first.text}, ${second.text}`,
    what,
    sure: second.sure && (first.sure || first.times.length > 0),
  };
}

/** An alarm without a time cannot ring. */
function settled(thought: Thought): Thought {
  const isMute = thought.kind === 'alarm' && thought.times.length === 0;
  return isMute ? { ...thought, kind: 'note' } : thought;
}

/** "Note that Ben comes on Friday, and remind me on Thursday to tidy up" */
function isBesideNote({ words, times }: Sentence, { from, next }: Request): boolean {
  const follows = from > 0 && isOnly(joiner, words, from - 1, from);
  return follows && times.some((time) => time.from >= from && time.next <= next);
}

function readSentence(text: string, context: Context): Thought[] {
  const sentence = sentenceOf(text, anyCue);
  const isPlain = isPlainNote(text);
  const asked = requestsIn(sentence).filter((request) => !isPlain || isBesideNote(sentence, request));
  const requests = withSecondPurposes(sentence, asked);
  if (requests.length === 0)
    return [(!isPlain && !context.isNote && appointment(sentence, context.now)) || note(text)];
  const thoughts: Thought[] = [];
  let head = 0;
  let before: SaidTime | undefined;
  for (const request of requests) {
    const follows = thoughts.at(-1)?.times[0]?.at;
    const read = readRequest(sentence, request, { head, last: before, follows }, context);
    const { thought, isAboutHead, isOnlyWhen } = read;
    before = read.said;
    const last = thoughts.at(-1);
    if (!isAboutHead && !isOnly(lead, sentence.words, head, request.from))
      thoughts.push(
        note(withoutEndMarks(textBetween(sentence, head, beforeJoiners(sentence.words, request.from)))),
      );
    const isOfLast = request.isSameMatter || (isOnlyWhen && last?.what && thought.kind === 'reminder');
    if (last && last.kind !== 'note' && isOfLast) thoughts.splice(-1, 1, together(last, thought));
    else thoughts.push(settled(thought));
    head = request.next;
  }
  return thoughts;
}

/** "Tomorrow at nine." or "No, make that ten.", as a sentence of its own */
function isOnlyTime(text: string): boolean {
  const { words, times } = sentenceOf(text);
  const [time] = times;
  return (
    time !== undefined &&
    isOnly(either(lead, correction), words, 0, time.from) &&
    isOnly(polite, words, time.next, words.length)
  );
}

/** A time or a word of thanks that follows a request belongs to it. */
function belongsTo(last: Thought | undefined, text: string): boolean {
  return last !== undefined && last.kind !== 'note' && (isOnlyTime(text) || splitWords(text).length < 2);
}

/** A request that does not say what it is about. */
function isOpenRequest([request, another]: readonly Thought[]): boolean {
  return request?.kind === 'reminder' && request.asked && !request.what && !another;
}

/** Two sentences that are one matter: a time behind a full stop still belongs to what stands before it. */
function readTogether(first: string, second: string, now: number): Thought[] {
  const read = readSentence(`${first}, ${second}`, { now, before: '' });
  const [only, another] = read;
  return only && !another ? [{ ...only, text: `${first}. ${second}` }] : read;
}

/** "Set an alarm.", where the time stands in a sentence beside it */
function isMuteAlarm([request, another]: readonly Thought[]): boolean {
  return request?.kind === 'note' && request.asked && !request.what && !another;
}

interface Matter {
  text: string;
  read: readonly Thought[];
}

const asksIn = (read: readonly Thought[]) => read.some(({ asked }) => asked);

/** Sentences that belong together are read as one. */
function matters(part: string, now: number): Matter[] {
  const joinedUp: Matter[] = [];
  let isNote = false;
  for (const text of sentencesOf(part)) {
    const read = readSentence(text, { now, before: '', isNote });
    // "Note to self. The gym closes on Friday at eight."
    isNote ||= isPlainNote(text);
    const last = joinedUp.at(-1);
    const lastRead = last?.read ?? [];
    // "My flight is at six. Remind me three hours before.", "New reminder. Tomorrow at two. Call the insurance."
    const isOne = asksIn(read)
      ? !asksIn(lastRead) && isOpenRequest(read)
      : asksIn(lastRead) && isOpenRequest(lastRead);
    const isRepeated = asksIn(read) && asksIn(lastRead) && (isMuteAlarm(read) || isMuteAlarm(lastRead));
    if (last && isRepeated)
      joinedUp.splice(-1, 1, { text: `${last.text} ${text}`, read: isMuteAlarm(read) ? lastRead : read });
    else if (!last || !isOne) joinedUp.push({ text, read });
    else {
      const first = withoutEndMarks(last.text);
      joinedUp.splice(-1, 1, { text: `${first}. ${text}`, read: readTogether(first, text, now) });
    }
  }
  return joinedUp;
}

/** The notes of one part stay together, so that each break makes a note. */
export function thoughtsIn(said: string, now = Date.now()): Thought[] {
  const thoughts: Thought[] = [];
  for (const part of splitAtBreaks(said)) {
    let open = false;
    for (const { text, read } of matters(part, now)) {
      const last = thoughts.at(-1);
      if (belongsTo(last, text)) {
        thoughts.splice(-1, 1, ...readTogether(last?.text ?? '', text, now));
        continue;
      }
      const before: string = open && asksIn(read) ? (last?.text ?? '') : '';
      for (const thought of before ? readSentence(text, { now, before }) : read) {
        const previous = thoughts.at(-1);
        if (open && thought.kind === 'note' && previous?.kind === 'note')
          thoughts.splice(-1, 1, note(`${previous.text} ${thought.text}`));
        else thoughts.push(thought);
        open = thought.kind === 'note';
      }
    }
  }
  return thoughts;
}

/** For words that are known to ask for a reminder or an alarm, however they say it. */
export function requestIn(said: string, kind: 'reminder' | 'alarm', now = Date.now()): Thought {
  const sentence = sentenceOf(said, anyCue);
  const cue = cueWithin(sentence) ?? { from: 0, next: 0 };
  const whole = {
    kind,
    from: 0,
    cue: cue.from,
    cueEnd: cue.next,
    next: sentence.words.length,
    isSameMatter: false,
    wakes: wakesWithin(sentence.words, cue.from, cue.next),
  };
  return readRequest(sentence, whole, { head: 0 }, { now, before: '' }).thought;
}
