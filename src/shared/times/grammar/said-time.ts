// Puts the pieces together: one time, as it stands in a sentence.
import type { SaidWord } from '../words/said-words.ts';
import { mayOpenTime, meaning, timeWords, word } from '../words/lexicon.ts';
import { type Clock, clock, number } from './clock.ts';
import { type Day, day, placedWeekday } from './day.ts';
import type { Doubt } from './doubt.ts';
import { aBit, length, lengthOfOne, type Length } from './length.ts';
import { partOfDay, prayer, type SaidPart, type SaidPrayer } from './part.ts';
import { type Rhythm, repeat } from './repeat.ts';
import { as, either, inOrder, many, maybe, type Read, type Rule } from './rule.ts';

export interface SaidTime {
  clock?: Clock;
  part?: SaidPart;
  prayer?: SaidPrayer;
  day?: Day;
  /** From now. */
  length?: Length;
  /** Before or after another time, which may stand elsewhere in the text. */
  offset?: { length: Length; side: 1 | -1 };
  rhythm?: Rhythm;
}

export interface FoundTime {
  said: SaidTime;
  doubt: Doubt;
  /** In the text. */
  start: number;
  end: number;
  /** Among its words. */
  from: number;
  next: number;
}

interface Piece {
  said: SaidTime;
  doubt: Doubt;
}

const before = word((said) => said.before);
const by = word((said) => said.by);
const the = word((said) => said.the);
const that = word((said) => said.that);
const inWord = word((said) => said.in);
const fromNow = word((said) => said.fromNow);
const inMinutes = word((said) => said.inMinutes);
const every = word((said) => said.every);
const of = word((said) => said.of);
const unit = meaning((said) => said.unit);
const near = word((said) => said.near);
const rather = word((said) => said.rather);
const insteadOf = word((said) => said.insteadOf);

/** "An hour before", "the day before", "قبلها ب ساعه" */
const offset: Rule<Length> = either(
  as(inOrder(maybe(the), lengthOfOne, before, maybe(that)), ([, said]) => said),
  as(inOrder(before, by, lengthOfOne), ([, , said]) => said),
);

const anything: Rule<true> = (words, at) => (words[at] ? { value: true, next: at + 1 } : null);

/** "قبل الاجتماع ب ساعه": what it is before may be a time itself, or a word or two that name it. */
function beforeThing(thing: Rule<SaidTime>): Rule<SaidTime> {
  return as(inOrder(before, thing, by, lengthOfOne), ([, anchor, , said]) => ({
    ...anchor,
    offset: { length: said, side: -1 },
  }));
}
const offsetBehind = either(
  beforeThing(as(partOfDay, (part) => ({ part }))),
  beforeThing(as(anything, () => ({}))),
  beforeThing(as(inOrder(anything, anything), () => ({}))),
);

/** "The evening before" */
const partBefore: Rule<SaidTime> = as(inOrder(maybe(the), partOfDay, before), ([, part]) => ({
  part,
  offset: { length: { minutes: 0, days: 1, months: 0 }, side: -1 },
}));

/** "The last Friday of every month", "كل اول خميس في الشهر" */
const placedEachMonth: Rule<SaidTime> = as(
  either(
    as(inOrder(placedWeekday, every, unit), ([placed, , said]) => (said === 'month' ? placed : null)),
    as(inOrder(every, placedWeekday, maybe(inOrder(of, unit))), ([, placed]) => placed),
  ),
  (placed) => ({ day: { kind: 'placed', ahead: 0, ...placed }, rhythm: { every: 'month', count: 1 } }),
);

const laterThanNow: Rule<Length> = either(
  as(inOrder(inWord, either(lengthOfOne, aBit), maybe(fromNow)), ([, said]) => said),
  as(inOrder(length, fromNow), ([said]) => said),
);

const doubted = (bare: boolean): Doubt => (bare ? 'word' : 'none');

/** The first that can be read. */
const piece: Rule<Piece> = either(
  as(prayer, (said): Piece | null => (said.shift ? { said: { prayer: said }, doubt: 'none' } : null)),
  as(either(placedEachMonth, partBefore, offsetBehind), (said): Piece => ({ said, doubt: 'none' })),
  as(repeat, (rhythm): Piece => ({ said: { rhythm }, doubt: 'none' })),
  as(offset, (said): Piece => ({ said: { offset: { length: said, side: -1 } }, doubt: 'none' })),
  as(day, ({ day: said, bare }): Piece => ({ said: { day: said }, doubt: doubted(bare) })),
  as(partOfDay, (part): Piece => ({ said: { part }, doubt: doubted(part.bare) })),
  as(prayer, (said): Piece => ({ said: { prayer: said }, doubt: doubted(!said.shift) })),
  as(laterThanNow, (said): Piece => ({ said: { length: said }, doubt: 'none' })),
  as(inOrder(maybe(near), length), ([, said]): Piece => ({ said: { length: said }, doubt: 'number' })),
  // "Ping me in five"
  as(inOrder(inMinutes, number), ([, minutes]): Piece => ({
    said: { length: { minutes, days: 0, months: 0 } },
    doubt: 'word',
  })),
  as(clock, (said): Piece => ({ said: { clock: said }, doubt: said.doubt })),
);

/** A weekday and a date are one day: "Monday the 27th", "next week on Thursday". Null for two days. */
function sameDay(first: Day, second: Day): Day | null {
  const weekday = [first, second].find(({ kind }) => kind === 'weekday');
  const other = weekday === first ? second : first;
  if (weekday?.kind !== 'weekday' || other.kind === 'weekday') return null;
  if (other.kind !== 'edge') return other;
  return other.period === 'week' && other.ahead === 1 ? { ...weekday, which: 'next' } : null;
}

/** Null when the second says again what the first has said already. */
export function joined(first: SaidTime, second: SaidTime): SaidTime | null {
  const sharedDay = first.day && second.day ? sameDay(first.day, second.day) : undefined;
  if (sharedDay === null) return null;
  const said = Object.keys(second).filter((key) => key !== 'day' && Object.hasOwn(first, key));
  // "Every day from Sunday to Thursday"
  if (said.some((key) => key !== 'rhythm')) return null;
  return { ...first, ...second, ...(sharedDay && { day: sharedDay }) };
}

const purpose = word((said) => said.purpose);
const corrected = inOrder(rather, many(rather));

const one = word((said) => said.one);
const nothing: Rule<unknown> = () => null;
const PAUSE = /[,.;:!?،؛؟]/;

type ReadAt = (at: number) => Read<Piece> | null;

/** Reads single pieces. No pause may lie within one: "at 10, 12" are two times. */
function pieceReader(words: readonly SaidWord[], follows: Rule<unknown>): ReadAt {
  const closes = either(purpose, insteadOf, piece, follows);
  const pauses = words.flatMap(({ marks }, at) => (PAUSE.test(marks) ? at : []));
  const upTo = new Map(pauses.map((pause) => [pause, words.slice(0, pause)]));
  return (at) => {
    const pause = pauses.find((next) => next > at);
    const read = piece(pause === undefined ? words : (upTo.get(pause) ?? words), at);
    const { said, doubt } = read?.value ?? {};
    if (!read || doubt === 'none' || !(said?.clock ?? (said?.length && doubt === 'word'))) return read;
    // "One for seven, one for eight"
    if (one(words, at)?.next === read.next && !partOfDay(words, read.next)) return null;
    // A number that is no time is followed by what it counts.
    const next = words[read.next];
    return !next || next.marks !== '' || closes(words, read.next) ? read : null;
  };
}

/** "Tomorrow five" is a time, and "two tomorrow" may count things. */
function doubtOf(first: Piece, second: Piece): Doubt {
  if (first.doubt !== 'number') return 'none';
  return (first.said.clock && (second.said.part ?? second.said.prayer)) ||
    (second.doubt === 'none' && second.said.clock)
    ? 'none'
    : 'number';
}

const MAY_PART = /^[,،-]?$/;

/** The pieces that stand one after the other, with what was put right at once. */
function readTime(pieceAt: ReadAt, words: readonly SaidWord[], at: number): Read<Piece> | null {
  const first = pieceAt(at);
  if (!first) return null;
  let { value, next } = first;
  while (next < words.length) {
    const mended = corrected(words, next);
    const more = pieceAt(mended?.next ?? next);
    const said =
      more && (mended ? { ...value.said, ...more.value.said } : joined(value.said, more.value.said));
    if (!more || !said || !(mended ?? MAY_PART.test(words[next]?.marks ?? ''))) break;
    value = { said, doubt: mended ? value.doubt : doubtOf(value, more.value) };
    next = more.next;
  }
  const instead = insteadOf(words, next);
  return { value, next: (instead && pieceAt(instead.next)?.next) ?? next };
}

/** Every time that the words may speak of, in their order. `follows` reads what else may stand right behind one. */
export function timesAmong(words: readonly SaidWord[], follows = nothing): FoundTime[] {
  const pieceAt = pieceReader(words, follows);
  const found: FoundTime[] = [];
  for (let at = 0; at < words.length;) {
    const first = words[at];
    const read = first && mayOpenTime(first) ? readTime(pieceAt, words, at) : null;
    const last = words[(read?.next ?? 0) - 1];
    if (read && first && last)
      found.push({ ...read.value, start: first.start, end: last.end, from: at, next: read.next });
    at = read?.next ?? at + 1;
  }
  return found;
}

export function timesIn(text: string): FoundTime[] {
  return timesAmong(timeWords(text));
}
