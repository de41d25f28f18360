// Puts the pieces together: one time, as it stands in a sentence.
import type { SaidWord } from '../words/said-words.ts';
import { mayOpenTime, timeWords, word } from '../words/lexicon.ts';
import { type Clock, clock } from './clock.ts';
import { type Day, day } from './day.ts';
import type { Doubt } from './doubt.ts';
import { length, lengthOfOne, type Length } from './length.ts';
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
const near = word((said) => said.near);
const rather = word((said) => said.rather);
const insteadOf = word((said) => said.insteadOf);

/** "An hour before", "the day before", "قبلها ب ساعه" */
const offset: Rule<Length> = either(
  as(inOrder(maybe(the), lengthOfOne, before, maybe(that)), ([, said]) => said),
  as(inOrder(before, by, lengthOfOne), ([, , said]) => said),
);

const laterThanNow: Rule<Length> = either(
  as(inOrder(inWord, lengthOfOne, maybe(fromNow)), ([, said]) => said),
  as(inOrder(length, fromNow), ([said]) => said),
);

const doubted = (bare: boolean): Doubt => (bare ? 'word' : 'none');

/** The first that can be read. */
const piece: Rule<Piece> = either(
  as(repeat, (rhythm): Piece => ({ said: { rhythm }, doubt: 'none' })),
  as(offset, (said): Piece => ({ said: { offset: { length: said, side: -1 } }, doubt: 'none' })),
  as(day, ({ day: said, bare }): Piece => ({ said: { day: said }, doubt: doubted(bare) })),
  as(partOfDay, (part): Piece => ({ said: { part }, doubt: doubted(part.bare) })),
  as(prayer, (said): Piece => ({ said: { prayer: said }, doubt: doubted(!said.shift) })),
  as(laterThanNow, (said): Piece => ({ said: { length: said }, doubt: 'none' })),
  as(inOrder(maybe(near), length), ([, said]): Piece => ({ said: { length: said }, doubt: 'number' })),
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

/** A number that is no time is followed by what it counts. */
function pieceBefore(follows: Rule<unknown>): Rule<Piece> {
  const closes = either(purpose, insteadOf, piece, follows);
  return (words, at) => {
    const read = piece(words, at);
    if (!read || read.value.doubt === 'none' || !read.value.said.clock) return read;
    const word = words[read.next];
    return !word || word.marks !== '' || closes(words, read.next) ? read : null;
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
function readTime(pieceAt: Rule<Piece>, words: readonly SaidWord[], at: number): Read<Piece> | null {
  const first = pieceAt(words, at);
  if (!first) return null;
  let { value, next } = first;
  while (next < words.length) {
    const mended = corrected(words, next);
    const more = pieceAt(words, mended?.next ?? next);
    const said =
      more && (mended ? { ...value.said, ...more.value.said } : joined(value.said, more.value.said));
    if (!more || !said || !(mended ?? MAY_PART.test(words[next]?.marks ?? ''))) break;
    value = { said, doubt: mended ? value.doubt : doubtOf(value, more.value) };
    next = more.next;
  }
  const instead = insteadOf(words, next);
  return { value, next: (instead && pieceAt(words, instead.next)?.next) ?? next };
}

const nothing: Rule<unknown> = () => null;

/** Every time that the words may speak of, in their order. `follows` reads what else may stand right behind one. */
export function timesAmong(words: readonly SaidWord[], follows = nothing): FoundTime[] {
  const pieceAt = pieceBefore(follows);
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
