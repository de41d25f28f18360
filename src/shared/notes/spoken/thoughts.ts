// Takes apart what was said in one breath: notes, reminders and alarms, each with its time.
import { splitWords } from '../../text/strings.ts';
import { sentencesOf } from '../../text/sentences.ts';
import { either } from '../../times/grammar/rule.ts';
import { correction, type SaidTime } from '../../times/grammar/said-time.ts';
import { appointment } from './appointment.ts';
import { type Context, readRequest } from './read-request.ts';
import { secondPurpose } from './request-time.ts';
import { anyOfWords, CLOSINGS, JOINERS, LEADS } from './request-words.ts';
import { anyCue, beforeJoiners, cueWithin, type Request, requestsIn, wakesWithin } from './requests.ts';
import { isOnly, type Sentence, sentenceOf, textBetween, withoutEndMarks } from './sentence.ts';
import { isPlainNote, splitAtBreaks } from './sentences.ts';
import { note, type Thought } from './thought.ts';

const polite = anyOfWords(...CLOSINGS);
const lead = anyOfWords(...LEADS);
const joiner = anyOfWords(...JOINERS);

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
    const read = readRequest(sentence, request, { before: head, last: before, follows }, context);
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
function readTogether(opening: string, second: string, now: number): Thought[] {
  const first = withoutEndMarks(opening);
  const read = readSentence(`${first}, ${second}`, { now, before: '' });
  const [only, another] = read;
  return only && !another ? [{ ...only, text: `${first}. ${second}` }] : read;
}

/** "Set an alarm.", where the time stands in a sentence beside it */
function isMuteAlarm([request, another]: readonly Thought[]): boolean {
  return request?.kind === 'note' && request.asked && !request.what && !another;
}

/** "Which is the last train before noon? Remind me an hour before it leaves." wants an answer as well. */
const ASKS_FIRST = /[?؟]$/;

interface Matter {
  text: string;
  read: readonly Thought[];
}

const timed = (read: readonly Thought[]) => read.some(({ times }) => times.length > 0);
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
      ? !asksIn(lastRead) && isOpenRequest(read) && !ASKS_FIRST.test(last?.text ?? '')
      : asksIn(lastRead) && isOpenRequest(lastRead);
    // "In ten minutes. Remind me to turn the rice."
    const isTimeBefore = last && asksIn(read) && !timed(read) && isOnlyTime(last.text);
    const isRepeated = asksIn(read) && asksIn(lastRead) && (isMuteAlarm(read) || isMuteAlarm(lastRead));
    if (last && isRepeated)
      joinedUp.splice(-1, 1, { text: `${last.text} ${text}`, read: isMuteAlarm(read) ? lastRead : read });
    else if (!last || !(isOne || isTimeBefore)) joinedUp.push({ text, read });
    else {
      const joined = `${withoutEndMarks(last.text)}. ${text}`;
      joinedUp.splice(-1, 1, { text: joined, read: readTogether(last.text, text, now) });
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

/** What was changed in a text keeps its place. */
function asWritten(what: string, heard: string, text: string): string {
  const [said, written] = [splitWords(heard), splitWords(text)];
  const count = splitWords(what).length;
  const from = said.findIndex((_, at) => withoutEndMarks(said.slice(at, at + count).join(' ')) === what);
  return from >= 0 && said.length === written.length
    ? withoutEndMarks(written.slice(from, from + count).join(' '))
    : what;
}

/**
 * For a text in which names and grammar were put right. That may have changed the words of a time, such as "twenty eighth",
 * so the time is read from what was `heard`.
 */
export function thoughtsHeard(text: string, heard: string, now = Date.now()): Thought[] {
  const read = thoughtsIn(text, now);
  if (heard === text) return read;
  const asHeard = thoughtsIn(heard, now);
  const areAlike = read.length === asHeard.length && read.every(({ kind }, at) => kind === asHeard[at]?.kind);
  if (!areAlike) return read;
  return read.map((thought, at) => {
    const { times = [], what = '', sure = true } = asHeard[at] ?? {};
    const isSame = sure === thought.sure && JSON.stringify(times) === JSON.stringify(thought.times);
    return isSame ? thought : { ...thought, times, sure, what: asWritten(what, heard, text) };
  });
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
  return readRequest(sentence, whole, { before: 0 }, { now, before: '' }).thought;
}
