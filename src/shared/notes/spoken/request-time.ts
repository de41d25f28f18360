// Which of the times in a request says when to remind. It stands beside the words that ask, or at the end: in "remind me
// tomorrow to prepare for the meeting on Friday" it is tomorrow.
import { daysFromNow } from '../../times/grammar/calendar.ts';
import { corrected, type FoundTime, joined, type SaidTime } from '../../times/grammar/said-time.ts';
import { anyOfWords, CLOSINGS, LEADS, PURPOSE } from './request-words.ts';
import { word } from '../../times/words/lexicon.ts';
import type { SaidWord } from '../../times/words/said-words.ts';
import type { Request } from './requests.ts';
import { isOnly, type Sentence } from './sentence.ts';
import { either, type Rule, shaped } from '../../times/grammar/rule.ts';

export interface RequestTime {
  said: SaidTime;
  /** Those that said it. */
  found: readonly FoundTime[];
}

const lead = anyOfWords(...LEADS, 'for,on,at,in,me,about,by,one,from', 'علي,في,واحد');
const closing = anyOfWords(...CLOSINGS);
const that = anyOfWords('that', 'ان,انه,اني');
const between = word((said) => said.between);
const owner = anyOfWords('the,a,an,my,your,his,her,our,their');
const purpose = anyOfWords(...PURPOSE);
const and = anyOfWords('and', 'و');
/** "One for seven and one for eight" */
const another = anyOfWords(
  'one,another,the other,again,also,then,a backup,a second one',
  'واحد,التاني,الثاني,كمان',
);

const changed = anyOfWords(
  'moved,changed,shifted,postponed,rescheduled,delayed,pushed',
  'انتقل,انتقلت,اتنقل,اتنقلت,اتاجل,اتاجلت,تاجل,تاجلت,اتغير,اتغيرت,تغير',
);
const changeLead = anyOfWords('from,to,until,back to', 'من,ل,الي');

/** A time of day, and not only a day. */
export const hasHour = ({ clock, part, prayer, length, offset }: SaidTime) =>
  Boolean(clock ?? part ?? prayer ?? length ?? offset);

/** "Remind me at five to call Ben tomorrow": the one says the hour, the other which day. "Tonight" says both. */
function complements(beside: SaidTime, end: SaidTime): boolean {
  if (!hasHour(beside)) return !end.day && !end.rhythm;
  const saysDay = beside.day ?? beside.rhythm ?? beside.part?.today;
  return !saysDay && !hasHour(end) && (daysFromNow(end.day) !== undefined || end.rhythm !== undefined);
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

/** "The meeting moved from Monday to Thursday" says nothing of when to remind. */
function tellsChange(words: readonly SaidWord[], { from }: FoundTime): boolean {
  const at = changeLead(words, from - 1) ? from - 1 : from;
  return changed(words, at - 1) !== null || changed(words, from) !== null;
}

function placesOf({ words, times }: Sentence, { from, cue, cueEnd, next, kind }: Request) {
  const own = times.filter(
    (time) => time.from >= from && time.next <= next && !(time.from >= cueEnd && tellsChange(words, time)),
  );
  // "Set a ten-minute timer" has it inside.
  const beside = own.filter(
    (time) =>
      (time.next <= cue && isOnly(lead, words, time.next, cue)) || (time.from >= cue && time.next <= cueEnd),
  );
  let behind = cueEnd;
  for (const time of own.filter((found) => found.from >= cueEnd)) {
    // "At 7 and 7:30" are two times.
    // What follows "that" is what to remind of.
    if (!isOnly(lead, words, behind, time.from) || and(words, behind) || that(words, behind)) break;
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
  return { own, beside, end, others };
}

/** Whether a second time follows at once: "at 8 and 9", "at 6, then again at 7", "on Tuesday and Thursday". */
function isFollowedBy({ words }: Sentence, first: FoundTime, second: FoundTime): boolean {
  const isListed = /[,،]/.test(words[first.next]?.marks ?? '');
  const areAlike =
    (hasHour(first.said) && hasHour(second.said)) ||
    (first.said.day !== undefined && second.said.day !== undefined);
  const next = and(words, first.next)?.next ?? (isListed ? first.next : undefined);
  return areAlike && next !== undefined && isOnly(another, words, next, second.from);
}

/** The times that are listed with this one, in their order. */
function seriesWith(sentence: Sentence, time: FoundTime, own: readonly FoundTime[]): FoundTime[] {
  const at = own.indexOf(time);
  let first = at;
  let last = at;
  while (first > 0 && isFollowedBy(sentence, own[first - 1] ?? time, own[first] ?? time)) first--;
  while (last + 1 < own.length && isFollowedBy(sentence, own[last] ?? time, own[last + 1] ?? time)) last++;
  return own.slice(first, last + 1);
}

/** "At 8 in the morning and 8 at night, every day": each with what only one of them says. */
export function severalOf(sentence: Sentence, chosen: RequestTime, own: readonly FoundTime[]): RequestTime[] {
  const listed = chosen.found
    .map((time) => seriesWith(sentence, time, own))
    .find((series) => series.length > 1);
  const [first] = listed ?? [];
  const last = listed?.at(-1);
  if (!listed || !first || !last) return [chosen];
  const {
    clock: _clock,
    length: _length,
    day,
    rhythm,
    part: _part,
    prayer: _prayer,
    ...shared
  } = listed.reduce<SaidTime>((all, { said }) => ({ ...all, ...said }), chosen.said);
  const { clock } = listed.find(({ said }) => said.clock)?.said ?? chosen.said;
  const chosenHour = clock && { clock };
  const all = { ...first, end: last.end, next: last.next };
  const others = chosen.found.filter((time) => !listed.includes(time));
  const sharedDay = { ...(day && { day }), ...(rhythm && { rhythm }) };
  // "At seven and eight in the evening", but not "at 8 in the morning and 4"
  const { part, prayer } = [...others, last].findLast(({ said }) => said.part ?? said.prayer)?.said ?? {};
  const sharedHalf = { ...(part && { part }), ...(prayer && { prayer }) };
  return listed.map(({ said, doubt }, place) => ({
    said:
      // "At five and again an hour later", but not "in an hour and at five"
      clock && said.length && place > 0 && doubt !== 'number'
        ? { ...shared, ...sharedDay, ...sharedHalf, clock, offset: { length: said.length, side: 1 } }
        : {
            ...shared,
            ...(!said.day && !said.rhythm && sharedDay),
            // "On the 1st and 15th of every month"
            ...(said.day?.kind === 'part' && rhythm?.every === 'month' && { rhythm }),
            ...(!said.part && !said.prayer && sharedHalf),
            // "At six today and tomorrow"
            ...(!hasHour(said) && chosenHour),
            ...said,
          },
    found: place === 0 ? [...others, all] : [],
  }));
}

/** "Remind me of the dentist on Tuesday at five, an hour before": the other times say what it is before. */
function beforeTheRest(others: readonly FoundTime[], beside: readonly FoundTime[]): RequestTime | null {
  const before = [...beside, ...others].find(({ said }) => said.offset && Object.keys(said).length === 1);
  const anchor =
    before && merged([...beside, ...others].filter((time) => time !== before && time.doubt !== 'number'));
  return before && anchor ? { said: { ...anchor.said, offset: before.said.offset }, found: [before] } : null;
}

/** "The 9 o'clock train" */
export function isPartOfName({ words }: Sentence, { from, next }: FoundTime): boolean {
  return owner(words, from - 1) !== null && words[next]?.marks === '' && purpose(words, next) === null;
}

/** None when no time was understood. */
export function timesOf(sentence: Sentence, request: Request): RequestTime[] {
  const times = sentence.times.filter((time) => !time.corrects);
  const chosen = timesAsFirstSaid({ ...sentence, times }, request);
  const [only, another] = chosen;
  if (!only || another) return chosen;
  // "Remind me on Tuesday to call Ben, no, on Wednesday"
  const corrections = sentence.times.filter(
    (time) => time.corrects && time.from >= request.cueEnd && time.next <= request.next,
  );
  return [
    corrections.reduce((time, correction) => {
      const said = corrected(time.said, correction.said);
      return said ? { said, found: [...time.found, correction] } : time;
    }, only),
  ];
}

function timesAsFirstSaid(sentence: Sentence, request: Request): RequestTime[] {
  const { words } = sentence;
  const { own, beside, end, others } = placesOf(sentence, request);
  const early = beforeTheRest(others, beside);
  if (early) return [early];
  // "Friday after lunch, remind me at ten": only the second says when to remind.
  const behindCue = beside.filter((time) => time.from >= request.cue);
  const all = merged(beside);
  const besideTime =
    all && all.found.length < beside.length && behindCue.length > 0 ? merged(behindCue) : all;
  const [endTime] = end.slice(-1);
  if (besideTime) {
    const behind = besideTime.found.at(-1)?.next ?? request.cueEnd;
    const tellsFact = that(words, Math.max(behind, request.cueEnd)) !== null;
    const more = endTime && !tellsFact && complements(besideTime.said, endTime.said) ? endTime : undefined;
    return severalOf(sentence, merged([...besideTime.found, ...(more ? [more] : [])]) ?? besideTime, own);
  }
  const chosen =
    endTime ??
    others.find(
      (time) =>
        (time.doubt === 'none' && !isPartOfName(sentence, time)) ||
        (request.kind === 'alarm' && time.said.length),
    );
  return chosen ? severalOf(sentence, { said: chosen.said, found: [chosen] }, own) : [];
}

/** "…, Sunday to sign the papers" */
function isListed({ words }: Sentence, { from, next }: FoundTime): boolean {
  return /^[,،;؛]/.test(words[from]?.marks ?? '') && purpose(words, next) !== null;
}

/** "و الغاز": behind a time this opens the next thing, also where the "and" is written together with it. */
const joinedWord = shaped(/^و\p{L}{3,}$/u, () => true);

/** Where the "and" stands that joins what begins here: "…, and then", "… and another one". */
function joinedAt(words: readonly SaidWord[], at: number): number | null {
  const opening = words.findLastIndex((_, from) => from < at && and(words, from) !== null);
  return opening >= 0 && isOnly(another, words, opening + 1, at) ? opening : null;
}

/** Where one thing to be reminded of ends and the next begins. */
export interface NextPurpose {
  end: number;
  from: number;
}

/** "Call Ben on Tuesday and Sam on Thursday": the time of each stands behind it. */
function secondMatter(
  { words }: Sentence,
  { next }: Request,
  others: readonly FoundTime[],
): NextPurpose | null {
  const [first, second] = others.filter((time) => time.doubt !== 'number' && !time.corrects);
  // "Between Monday and Wednesday"
  if (!first || !second || between(words, first.from - 1)) return null;
  const end = first.next;
  const from = and(words, end)?.next ?? (joinedWord(words, end) ? end : null);
  if (from === null || second.from < from) return null;
  // "At eight and four and midnight" are three times of one matter.
  const aTime: Rule<unknown> = (_, at) => {
    const time = others.find((found) => found.from === at);
    return time ? { value: true, next: time.next } : null;
  };
  const isMore = isOnly(either(aTime, another, and, closing), words, from, next);
  return isMore ? null : { end, from };
}

/** "On Friday to call Sam and on Sunday to write to Ann" */
export function secondPurpose(sentence: Sentence, request: Request): NextPurpose | null {
  const { words } = sentence;
  const { beside, end: atEnd, others } = placesOf(sentence, request);
  const behind = Math.max(request.cueEnd, ...beside.map((found) => found.next));
  if (beside.length === 0) return secondMatter(sentence, request, others);
  if (that(words, behind)) return null;
  for (const time of others) {
    const isPlain = (hasHour(time.said) || time.said.day) && time.doubt !== 'number' && !time.corrects;
    const end = joinedAt(words, time.from) ?? (isListed(sentence, time) ? time.from : null);
    // The first has its own purpose.
    if (isPlain && end !== null && end > behind && !atEnd.includes(time)) return { end, from: time.from };
  }
  return null;
}
