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
  isFixed,
  isGone,
  isWeekday,
  partOf,
  within,
} from '../../../../shared/times/grammar/calendar.ts';
import { day, month, type SaidDay } from '../../../../shared/times/grammar/day.ts';
import { as, either, inOrder, maybe, type Rule } from '../../../../shared/times/grammar/rule.ts';
import {
  periodAfter,
  type FoundTime,
  longAgo,
  type SaidTime,
  timesAmong,
} from '../../../../shared/times/grammar/said-time.ts';
import { type Side, type Span, spansOf } from '../../../../shared/times/spans.ts';
import { timeWords, word } from '../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../shared/times/words/said-words.ts';
import { arabicWords, padded } from './arabic-phrases.ts';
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

interface Named {
  said: SaidTime;
  /** Among the words. */
  from: number;
  next: number;
}

const before = word((said) => said.before);
const and = word((said) => said.and);
const until = word((said) => said.until);
const between = word((said) => said.between);
const since = word((said) => said.since);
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

const DAYS_BEFORE = ['today', 'yesterday', 'the day before yesterday'];

function countedLabel(said: Day): string | null {
  if (said.kind === 'past') {
    const isOne = said.count === 1 && said.unit !== 'day';
    return isOne ? `the last ${said.unit}` : `the last ${said.count} ${said.unit}s`;
  }
  if (said.kind !== 'period' || said.ahead === undefined || said.ahead > 0) return null;
  const { unit, ahead } = said;
  if (unit === 'day') return DAYS_BEFORE[-ahead] ?? `${-ahead} days ago`;
  return ahead === 0 ? `this ${unit}` : ahead === -1 ? `last ${unit}` : `${-ahead} ${unit}s ago`;
}

function dayAndMonth(date: Date): string {
  return `${date.getDate()} ${date.toLocaleDateString('en-GB', { month: 'short' })}`;
}

/** A date in a month is called as in `text`: "5th of march". */
function labelOf(said: Day, { first, next }: Span, side: Side, text: string): string {
  const counted = countedLabel(said);
  if (counted) return counted;
  if (said.kind === 'year') return `in ${said.year}`;
  if (said.kind === 'part') {
    const { part, of, which } = said;
    const name = first.toLocaleDateString('en-GB', { month: 'long' });
    if (part === 'month' && !said.count) return of.kind === 'year' ? `in ${name} ${of.year}` : `in ${name}`;
    if (part === 'weekend' && side < 0) return which === 'last' ? 'last weekend' : 'at the weekend';
    if (part === 'day' && of.kind === 'part')
      return text.toLowerCase().replace(/^(?:(?:on|at|in|by|for|from|till|until|the) )+/, '');
  }
  const last = midnightAfter(next, -1);
  const weekday =
    isDate(said) && side < 0 ? '' : `${first.toLocaleDateString('en-GB', { weekday: 'long' })} `;
  return `on ${weekday}${dayAndMonth(first)}${last > first ? ` to ${dayAndMonth(last)}` : ''}`;
}

const isDate = (said: Day) => said.kind === 'part' && said.part === 'day';
const plain = (label: string) => label.replace(/^(?:on|in) /, '');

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
function betweenTwo({ words, today, side }: Asked): DateRange | null {
  const [said] = words.flatMap((_, at) => ends(words, at)?.value ?? []);
  if (!said) return null;
  // "The 3rd" of what the last one is a part of
  const opening = (said.last.kind === 'part' && within(said.first, said.last.of)) || said.first;
  const [near, far] = side > 0 ? [opening, said.last] : [said.last, opening];
  const nearSpan = spanOf(near, today, side);
  const farSpan =
    nearSpan && spanOf(far, isFixed(far) || far.which === 'last' ? today : nearSpan.first, side);
  if (!farSpan) return null;
  const [first, last] = side > 0 ? [nearSpan, farSpan] : [farSpan, nearSpan];
  const [from, to] = [labelOf(opening, first, -1, ''), labelOf(said.last, last, -1, '')].map(plain);
  return first.first < last.next
    ? rangeOf({ first: first.first, next: last.next }, `from ${from} to ${to}`)
    : null;
}

/** "Since Monday", «من يوم الاحد». But «من يومين» is two days ago. */
function isSince({ words }: Asked, { from }: Named): boolean {
  return (since(words, from) ?? since(words, from - 1)) !== null && !longAgo(words, from);
}

/** Where nothing else says which: "how does my day look?" */
const OWN: readonly (readonly [RegExp, RegExp, Day])[] = [
  [wholeWords('my day'), arabicWords('يومي'), TODAY],
  [wholeWords('my week'), arabicWords('أسبوعي'), { kind: 'period', unit: 'week', ahead: 0 }],
];

export function parseDateRange(question: string, now: Date): DateRange | null {
  const text = westernDigits(question);
  const asked: Asked = {
    text,
    words: timeWords(text.replace(/['’]s\b/g, '  ')),
    today: midnightAfter(now, 0),
    side: asksOfPlans(question) ? 1 : -1,
  };
  const both = betweenTwo(asked);
  if (both) return both;
  const [found] = namedIn(asked)
    .flatMap((named) => {
      const range = periodOf(named, asked);
      return range ? [{ named, range, rank: rankOf(named, range, asked) }] : [];
    })
    .toSorted((one, other) => one.rank - other.rank);
  if (found) {
    const { named, range } = found;
    const first = new Date(range.from);
    return isSince(asked, named)
      ? rangeOf({ first, next: midnightAfter(now, 1) }, `since ${plain(range.label)}`)
      : range;
  }
  const own = OWN.find(([english, arabic]) => english.test(question) || arabic.test(padded(question)))?.[2];
  return own ? periodOf({ said: { day: own }, from: 0, next: 0 }, asked) : null;
}
