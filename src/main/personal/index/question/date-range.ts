// The period that a question speaks of. Its days are read as everywhere, and what comes again is the latest one, unless the
// question is about plans: "on Friday" is last Friday in "what did I say on Friday?".
import { midnightAfter } from '../../../../shared/basics/time.ts';
import { hasArabic, westernDigits } from '../../../../shared/language/arabic.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { number } from '../../../../shared/times/grammar/clock.ts';
import {
  any,
  type Day,
  isDate,
  isFixed,
  isGone,
  isWeekday,
  partOf,
  within,
} from '../../../../shared/times/grammar/calendar.ts';
import { day } from '../../../../shared/times/grammar/day.ts';
import { month, type SaidDay } from '../../../../shared/times/grammar/whole.ts';
import { as, either, inOrder, maybe, type Rule } from '../../../../shared/times/grammar/rule.ts';
import {
  periodAfter,
  type FoundTime,
  longAgo,
  type SaidTime,
  timesAmong,
} from '../../../../shared/times/grammar/said-time.ts';
import { type Side, type Span, spansOf } from '../../../../shared/times/spans.ts';
import { meaning, timeWords, word } from '../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../shared/times/words/said-words.ts';
import { arabicWords, padded } from './arabic-phrases.ts';
import { labelOf, plain } from './period-label.ts';
import { asksOfPlans } from './plans.ts';

/** Both ends belong to it, in ms. */
export interface DateRange {
  from: number;
  to: number;
  label: string;
}

interface Asked {
  text: string;
  words: readonly SaidWord[];
  today: Date;
  side: Side;
}

/** Among the words of the question. */
interface Place {
  from: number;
  next: number;
}

interface Named extends Place {
  said: SaidTime;
}

interface Found extends Place {
  range: DateRange;
}

const before = word((said) => said.before);
const and = word((said) => said.and);
const until = word((said) => said.until);
const between = word((said) => said.between);
const since = word((said) => said.since);
const limit = meaning((said) => said.limit);
const the = word((said) => said.the);
const on = word((said) => said.on);
const dayLead = word((said) => said.dayNumber);
const goesOn = either(
  on,
  word((said) => said.purpose),
);

const TODAY: Day = { kind: 'period', unit: 'day', ahead: 0 };

/** A day that its month does not have is one of the next: 30 February is 2 March. */
function spanOf(named: Day, today: Date, side: Side): Span | null {
  // Nobody calls today "Friday" when asking about plans.
  const said: Day = side > 0 && isWeekday(named) && !named.which ? { ...named, which: 'coming' } : named;
  const [span] = spansOf(said, today, side);
  if (span || said.kind !== 'part' || said.part !== 'day' || said.of.kind !== 'part') return span ?? null;
  const [inMonth] = spansOf(said.of, today, side);
  const first = inMonth && midnightAfter(inMonth.first, said.place - 1);
  return first ? { first, next: midnightAfter(first, 1) } : null;
}

function rangeOf({ first, next }: Span, label: string): DateRange {
  return { from: first.getTime(), to: next.getTime() - 1, label };
}

const EVENING = 18;
const NIGHT_ENDS = 5;

/** What a time of day says of its day, and "three days before" without what it is before. */
function dayOf({ day: named, offset, part, length }: SaidTime): Day | null {
  if (length) return periodAfter(length, 1);
  if (named?.kind === 'part' && named.third) return partOf(named.of, 'third', named.third);
  if (!offset) return named ?? (part?.today ? TODAY : null);
  const { days, months, minutes } = offset.length;
  if (!named) return periodAfter(offset.length, -1);
  return months > 0 || minutes > 0 ? null : { ...named, later: (named.later ?? 0) + offset.side * days };
}

function periodOf({ said, from, next }: Named, { text, words, today, side }: Asked): DateRange | null {
  const named = dayOf(said);
  const span = named && spanOf(named, today, side);
  if (!span) return null;
  if (said.part?.part === 'night' && isGone(named))
    return {
      from: span.first.setHours(EVENING),
      to: span.next.setHours(NIGHT_ENDS) - 1,
      label: 'last night',
    };
  return rangeOf(span, labelOf(named, span, side, text.slice(words[from]?.start, words[next - 1]?.end)));
}

const ABOUT = wordSet('about regarding عن بخصوص بشان');
const OWNERS = wordSet('the my our');

/** "About Friday's dinner" and «عن عزومه الجمعه» say when the dinner is, and not when somebody spoke. */
function isOfThing({ text, words }: Asked, { from, next }: Pick<FoundTime, 'from' | 'next'>): boolean {
  const wordAt = (at: number) => words[at]?.text ?? '';
  const lead = OWNERS.has(wordAt(from - 1)) ? from - 2 : from - 1;
  if (ABOUT.has(wordAt(from)) || ABOUT.has(wordAt(lead)))
    return (
      /^['’]s\b/.test(text.slice(words[next - 1]?.end)) ||
      (words[next]?.marks === '' && goesOn(words, next) === null)
    );
  // «عن العقد الجمعه» and «عن احمد امبارح» tell when.
  const isGoneDay = isGone(day(words, from)?.value.day);
  const isJoined = hasArabic(wordAt(from)) && !isGoneDay && !dayLead(words, from) && !on(words, from);
  return isJoined && ABOUT.has(wordAt(from - 2)) && !wordAt(from - 1).startsWith('ال');
}

/** "The third meeting", "third-party" and "at first" name no day. */
function standsAlone(words: readonly SaidWord[], { from, next }: FoundTime): boolean {
  if (isWeekday(day(words, from)?.value.day)) return true;
  const follows = words[next];
  const isLed = on(words, from) !== null || words.slice(from, next).some(({ text }) => /\d/.test(text));
  return isLed && (!follows || /[^-]/.test(follows.marks) || goesOn(words, next) !== null);
}

/** Arabic also names a month alone, where "May" is rather a verb and «اب» a father. */
const arabicMonth: Rule<SaidDay> = (words, at) =>
  /^\p{Script=Arabic}{3}/u.test(words[at]?.text ?? '') ? month(words, at) : null;

function namedIn(asked: Asked): Named[] {
  const { words } = asked;
  const found = timesAmong(words);
  const times = found.filter((time) => {
    if (asked.side < 0 && isOfThing(asked, time)) return false;
    const { day: named, length, offset, part } = time.said;
    if (named ?? length) return time.doubt === 'none' || (named !== undefined && standsAlone(words, time));
    return offset ? before(words, time.from) !== null && offset.length.minutes === 0 : part?.today === true;
  });
  const months = words.flatMap((_, from): Named[] => {
    const read = arabicMonth(words, from);
    const isFree = read && !found.some((time) => time.from <= from && from < time.next);
    const isMeant = isFree && !isOfThing(asked, { from, next: read.next });
    return isMeant ? [{ said: { day: read.value.day }, from, next: read.next }] : [];
  });
  return [...times, ...months];
}

/** "Yesterday" says most surely which time was meant, and "next week" rather what it was about. */
function rankOf({ said }: Named, { from }: DateRange, { today, side }: Asked): number {
  const named = dayOf(said);
  const isOne = named !== null && (isFixed(named) || named.which === 'last');
  if (isOne && from <= today.getTime()) return 0;
  return isOne && side < 0 ? 2 : 1;
}

/** "From 3 to 7 March" */
const dayNumber: Rule<SaidDay> = as(inOrder(maybe(the), number), ([, said]) =>
  said >= 1 && said <= 31 ? { day: partOf(any('month'), 'day', said), bare: true } : null,
);
const end = either(day, month);
const join = either(until, and);
/** "Between the 3rd and the 7th", "from Monday to Wednesday", "in May and June" */
const ends = either(
  as(inOrder(maybe(between), end, join, end), ([led, first, , last]) =>
    first.bare && last.bare && !led && !isWeekday(first.day) ? null : { first: first.day, last: last.day },
  ),
  as(inOrder(maybe(between), dayNumber, join, end), ([, first, , last]) =>
    isDate(last.day) ? { first: first.day, last: last.day } : null,
  ),
);

/** The nearer end is sought from today, and the other from there. */
function betweenTwo({ words, today, side }: Asked): Found | null {
  const [said] = words.flatMap((_, from) => {
    const read = ends(words, from);
    return read ? [{ ...read.value, from, next: read.next }] : [];
  });
  if (!said) return null;
  // "The 3rd" of what the last one is a part of
  const opening = (said.last.kind === 'part' && within(said.first, said.last.of)) || said.first;
  const [near, far] = side > 0 ? [opening, said.last] : [said.last, opening];
  const nearSpan = spanOf(near, today, side);
  const farSpan =
    nearSpan && spanOf(far, isFixed(far) || far.which === 'last' ? today : nearSpan.first, side);
  if (!farSpan) return null;
  const [first, last] = side > 0 ? [nearSpan, farSpan] : [farSpan, nearSpan];
  if (first.first >= last.next) return null;
  const [from, to] = [labelOf(opening, first, -1, ''), labelOf(said.last, last, -1, '')].map(plain);
  const range = rangeOf({ first: first.first, next: last.next }, `from ${from} to ${to}`);
  return { range, from: said.from, next: said.next };
}

/** "Since Monday", «من يوم الاحد», "before Christmas", "by Friday". But «من يومين» is two days ago. */
function openedUp({ words, today, side }: Asked, named: Named, range: DateRange): Found {
  const leads = [named.from, named.from - 1];
  const from = leads.find((at) => either(since, limit)(words, at) !== null);
  const place = { from: from ?? named.from, next: named.next };
  if (from === undefined || longAgo(words, named.from) || named.said.offset) return { range, ...place };
  const end = limit(words, from)?.value;
  const span = end
    ? { first: side > 0 ? today : new Date(0), next: new Date(end === 'before' ? range.from : range.to + 1) }
    : { first: new Date(range.from), next: midnightAfter(today, 1) };
  return { range: rangeOf(span, `${end ?? 'since'} ${plain(range.label)}`), ...place };
}

/** Where nothing else says which: "how does my day look?" */
const OWN: readonly (readonly [RegExp, RegExp, Day])[] = [
  [wholeWords('my day'), arabicWords('يومي'), TODAY],
  [wholeWords('my week'), arabicWords('أسبوعي'), { kind: 'period', unit: 'week', ahead: 0 }],
];

function foundIn(question: string, asked: Asked): Found | null {
  const both = betweenTwo(asked);
  if (both) return both;
  const [found] = namedIn(asked)
    .flatMap((named) => {
      const range = periodOf(named, asked);
      return range ? [{ named, range, rank: rankOf(named, range, asked) }] : [];
    })
    .toSorted((one, other) => one.rank - other.rank);
  if (found) return openedUp(asked, found.named, found.range);
  const own = OWN.find(([english, arabic]) => english.test(question) || arabic.test(padded(question)))?.[2];
  const range = own && periodOf({ said: { day: own }, from: 0, next: 0 }, asked);
  return range ? { range, from: 0, next: 0 } : null;
}

/** The period, and the question without the words that name it. */
export function periodIn(question: string, now: Date): { range: DateRange; rest: string } | null {
  const text = westernDigits(question);
  const words = timeWords(text.replace(/['’]s\b/g, '  '));
  const asked: Asked = { text, words, today: midnightAfter(now, 0), side: asksOfPlans(question) ? 1 : -1 };
  const found = foundIn(question, asked);
  if (!found) return null;
  const { range, from, next } = found;
  const [start = 0, end = 0] = next > from ? [words[from]?.start, words[next - 1]?.end] : [];
  return { range, rest: `${question.slice(0, start)} ${question.slice(end)}`.trim() };
}

export function parseDateRange(question: string, now: Date): DateRange | null {
  return periodIn(question, now)?.range ?? null;
}
