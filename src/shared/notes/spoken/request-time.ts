// Which of the times in a request says when to remind. It stands beside the words that ask, or at the end: in "remind me
// tomorrow to prepare for the meeting on Friday" it is tomorrow.
import { type FoundTime, joined, type SaidTime } from '../../times/grammar/said-time.ts';
import { anyOfWords, CLOSINGS, LEADS } from './request-words.ts';
import type { Request } from './requests.ts';
import { isOnly, type Sentence } from './sentence.ts';

export interface RequestTime {
  said: SaidTime;
  /** Those that said it. */
  found: readonly FoundTime[];
}

const lead = anyOfWords(...LEADS, 'for,on,at,in,me,about,by', 'علي,في');
const closing = anyOfWords(...CLOSINGS);
const that = anyOfWords('that', 'ان,انه,اني');
const and = anyOfWords('and', 'و');

/** A time of day, and not only a day. */
const hasHour = ({ clock, part, prayer, length, offset }: SaidTime) =>
  Boolean(clock ?? part ?? prayer ?? length ?? offset);

/** "Remind me at five to call Ben tomorrow": the one says the hour, the other which day. */
function complements(beside: SaidTime, end: SaidTime): boolean {
  if (!hasHour(beside)) return !end.day && !end.rhythm;
  return (
    !beside.day && !beside.rhythm && !hasHour(end) && (end.day?.kind === 'ahead' || end.rhythm !== undefined)
  );
}

function merged(found: readonly FoundTime[]): RequestTime | null {
  const [first, ...more] = found;
  if (!first) return null;
  return more.reduce<RequestTime>(
    (time, next) => {
      const said = joined(time.said, next.said);
      return said ? { said, found: [...time.found, next] } : time;
    },
    { said: first.said, found: [first] },
  );
}

function placesOf({ words, times }: Sentence, { from, cue, cueEnd, next, kind }: Request) {
  const own = times.filter((time) => time.from >= from && time.next <= next);
  const beside = own.filter((time) => time.next <= cue && isOnly(lead, words, time.next, cue));
  let behind = cueEnd;
  for (const time of own.filter((found) => found.from >= cueEnd)) {
    // "At 7 and 7:30" are two times.
    if (!isOnly(lead, words, behind, time.from) || and(words, behind)) break;
    beside.push(time);
    behind = time.next;
  }
  const others = own.filter((time) => !beside.includes(time) && time.from >= cueEnd);
  // A length alone is one for alarms and timers only: "set a timer for ten minutes".
  const isTimer = kind === 'alarm';
  const end = others.filter(
    (time) =>
      (time.doubt !== 'number' || (isTimer && time.said.length)) && isOnly(closing, words, time.next, next),
  );
  return { beside, end, others };
}

/** Both with what stands between them. */
function across(first: FoundTime, last: FoundTime): FoundTime {
  return { ...first, end: last.end, next: last.next };
}

/** "At 8 in the morning and 8 at night, every day": each with what only one of them says. */
function severalOf({ words }: Sentence, chosen: RequestTime, all: readonly FoundTime[]): RequestTime[] {
  const last = chosen.found.at(-1);
  const second = all.find(
    ({ from, said }) => last && from === last.next + 1 && and(words, last.next)?.next === from && said.clock,
  );
  if (!last || !second || !chosen.said.clock) return [chosen];
  const { clock: _first, part: _firstPart, ...shared } = chosen.said;
  const { clock: _second, part: _secondPart, ...more } = second.said;
  return [
    { said: { ...more, ...chosen.said }, found: [...chosen.found.slice(0, -1), across(last, second)] },
    { said: { ...shared, ...second.said }, found: [] },
  ];
}

/** "Remind me of the dentist on Tuesday at five, an hour before": the other times say what it is before. */
function beforeTheRest(others: readonly FoundTime[], beside: readonly FoundTime[]): RequestTime | null {
  const before = [...beside, ...others].find(({ said }) => said.offset && Object.keys(said).length === 1);
  const anchor =
    before && merged([...beside, ...others].filter((time) => time !== before && time.doubt !== 'number'));
  return before && anchor ? { said: { ...anchor.said, offset: before.said.offset }, found: [before] } : null;
}

/** None when no time was understood. */
export function timesOf(sentence: Sentence, request: Request): RequestTime[] {
  const { words } = sentence;
  const { beside, end, others } = placesOf(sentence, request);
  const early = beforeTheRest(others, beside);
  if (early) return [early];
  const besideTime = merged(beside);
  const [endTime] = end.slice(-1);
  if (besideTime) {
    const behind = besideTime.found.at(-1)?.next ?? request.cueEnd;
    const tellsFact = that(words, Math.max(behind, request.cueEnd)) !== null;
    const more = endTime && !tellsFact && complements(besideTime.said, endTime.said) ? endTime : undefined;
    return severalOf(sentence, merged([...besideTime.found, ...(more ? [more] : [])]) ?? besideTime, others);
  }
  const chosen =
    endTime ??
    others.find(({ doubt, said }) => doubt === 'none' || (request.kind === 'alarm' && said.length));
  if (!chosen) return [];
  // "To take my tablets at 8 and at 9" ends with the second.
  const first = others.find(
    ({ next, said }) => said.clock && next === chosen.from - 1 && and(words, next)?.next === chosen.from,
  );
  return severalOf(sentence, { said: (first ?? chosen).said, found: [first ?? chosen] }, others);
}

/** Where a second thing to be reminded of begins: "at noon to eat and at five to call Sam". */
export function secondPurpose(sentence: Sentence, request: Request): number | null {
  const { words } = sentence;
  const { beside, end, others } = placesOf(sentence, request);
  if (beside.length === 0) return null;
  const next = others.find(
    (time) =>
      time.said.clock &&
      time.doubt !== 'number' &&
      !end.includes(time) &&
      and(words, time.from - 1)?.next === time.from &&
      // The first has its own purpose.
      time.from - 1 > Math.max(request.cueEnd, ...beside.map((found) => found.next)),
  );
  return next?.from ?? null;
}
