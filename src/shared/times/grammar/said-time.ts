// Puts the pieces together: one time, as it stands in a sentence.
import type { SaidWord } from '../words/said-words.ts';
import { mayOpenTime, meaning, timeWords, word } from '../words/lexicon.ts';
import { besideAnother, dayOfAnother, offset, type Offset, side } from './beside.ts';
import { anyClock, type Clock, clock, hour, number, pastHour, spansNoon } from './clock.ts';
import { any, type Day, daysFromNow, isGone, isWeekday, partOf, within } from './calendar.ts';
import { day, placedDay, wholeDay } from './day.ts';
import { ordinal, year } from './whole.ts';
import type { Doubt } from './doubt.ts';
import { aBit, length, lengthOf, lengthOfOne, type Length, sum, UNITS } from './length.ts';
import { calledPrayer, partEach, partOfDay, prayer, type SaidPart, type SaidPrayer } from './part.ts';
import { exceptDays, moreOfRhythm, onDays, type Rhythm, repeat, withoutDays } from './repeat.ts';
import { as, either, inOrder, many, maybe, notBefore, type Read, type Rule, shaped } from './rule.ts';
import type { PartOfDay } from '../words/time-words.ts';
import { oneUnit, unit } from './unit.ts';

export interface SaidTime {
  clock?: Clock;
  part?: SaidPart;
  prayer?: SaidPrayer;
  day?: Day;
  /** From now. */
  length?: Length;
  /** Before or after another time, which may stand elsewhere in the text. */
  offset?: Offset;
  /** Minutes of an hour that was named elsewhere. */
  pastHour?: number;
  /** At the time of day that it is now. */
  sameTime?: true;
  rhythm?: Rhythm;
  /** Days that the rhythm leaves out, until both are joined. */
  except?: readonly number[];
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
  /** It takes the place of what was said of the time before it: "…, no, on Friday". */
  corrects?: true;
}

const HOUR_MINUTES = 60;
const fullHourAt = (said: number): Clock => ({ hour: said, minute: 0, doubt: 'number' });

interface Piece {
  said: SaidTime;
  doubt: Doubt;
  /** A number that may be no hour, so that no other words for a time belong to it. */
  isAlone?: true;
}

const at = word((said) => said.at);
const between = word((said) => said.between);
const and = word((said) => said.and);
const until = word((said) => said.until);
const fridayPrayer = word((said) => said.fridayPrayer);
const on = word((said) => said.on);
const workday = word((said) => said.workday);
const roughly = word((said) => said.roughly);
const sameTime = word((said) => said.sameTime);
const start = word((said) => said.start);
const end = word((said) => said.end);
const the = word((said) => said.the);
const inWord = word((said) => said.in);
const fromNow = word((said) => said.fromNow);
const extra = word((said) => said.extra);
const inMinutes = word((said) => said.inMinutes);
const every = word((said) => said.every);
const of = word((said) => said.of);
const near = word((said) => said.near);
const rather = word((said) => said.rather);
const insteadOf = word((said) => said.insteadOf);

/** "Between nine and eleven": it hardly counts anything. */
const clockRange: Rule<Clock> = as(
  either(
    // "From ten to twelve" is no ten minutes to twelve.
    inOrder(between, as(hour, fullHourAt), until, clock),
    inOrder(between, clock, either(and, until), clock),
  ),
  ([, first, , last]) => ({
    ...(last.half && { half: last.half }),
    ...(spansNoon(first, last) && { hasZero: true as const }),
    ...first,
    isBetween: true as const,
    doubt: last.doubt === 'none' || first.doubt === 'none' ? 'none' : 'word',
  }),
);

/** "The last Friday of every month", "كل اول خميس في الشهر" */
const placedEachMonth: Rule<SaidTime> = as(
  either(
    as(inOrder(placedDay, every, unit), ([placed, , said]) => (said === 'month' ? placed : null)),
    // "Every second Friday" is every other one.
    as(inOrder(every, placedDay, maybe(inOrder(of, maybe(the), unit))), ([, placed, month]) =>
      month || (placed.place !== 2 && typeof placed.part === 'number') ? placed : null,
    ),
  ),
  (placed) => ({ day: placed, rhythm: { every: 'month', count: 1 } }),
);

/** "At the end of every month", "the 15th of each month", "every first of the month", "كل اول شهر" */
const dateOfMonth = either(
  as(start, () => 1),
  as(end, () => -1),
  as(inOrder(maybe(on), maybe(the), ordinal), ([, , date]) => date),
);
const aMonth = as(unit, (said) => (said === 'month' ? true : null));
const dateEachMonth: Rule<SaidTime> = as(
  either(
    as(inOrder(dateOfMonth, every, aMonth), ([date]) => date),
    as(inOrder(every, dateOfMonth, maybe(of), maybe(the), aMonth), ([, date]) => date),
    // "Every month on the last day"
    as(inOrder(every, aMonth, end), () => -1),
  ),
  (date) => ({ day: partOf(any('month'), 'day', date), rhythm: { every: 'month', count: 1 } }),
);

const FRIDAY = 5;
const atFridayPrayer: Rule<SaidTime> = as(inOrder(maybe(either(side, at, near)), fridayPrayer), () => ({
  prayer: { prayer: 'dhuhr' },
  day: partOf(any('week'), FRIDAY),
}));

/** "كل جمعه بعد الصلاه" */
const eachFridayPrayer: Rule<SaidTime> = as(inOrder(every, fridayPrayer), () => ({
  prayer: { prayer: 'dhuhr' },
  rhythm: onDays([FRIDAY]),
}));

const agoWord = word((said) => said.ago);
const agoLead = word((said) => said.agoLead);
const afterAgo = either(
  meaning((said) => said.month),
  meaning((said) => said.hijriMonth),
  shaped(/^ما$/, () => true),
);
/** So long after or before today. Two weeks ago is that whole week: nobody means the very day. */
export function periodAfter({ minutes, days, months }: Length, side: 1 | -1): Day | null {
  // "An hour ago" was rather today.
  if (minutes > 0) return side < 0 ? { kind: 'past', unit: 'day', count: 1 } : null;
  if (days + months === 0) return null;
  const [unitSaid, count] =
    months > 0
      ? months % 12 === 0
        ? (['year', months / 12] as const)
        : (['month', months] as const)
      : days % 7 === 0
        ? (['week', days / 7] as const)
        : (['day', days] as const);
  return { kind: 'period', unit: unitSaid, ahead: side * count };
}
/** «من ساعه», but not «من يوم», «من الشهر» and «من ساعه ما …» */
const aPeriod: Rule<Length> = (words, from) =>
  words[from]?.text.startsWith('ال')
    ? null
    : as(oneUnit, (said) => (said === 'day' ? null : UNITS[said]))(words, from);
/** "Two days ago", «من اسبوعين», "a week ago yesterday" */
export const longAgo: Rule<Day> = either(
  as(inOrder(lengthOfOne, agoWord, day), ([{ minutes, days, months }, , { day: from }]) => {
    const isDay = daysFromNow(from) !== undefined || isWeekday(from);
    return isDay && minutes + months === 0 ? { ...from, later: -days } : null;
  }),
  as(inOrder(lengthOfOne, agoWord), ([said]) => periodAfter(said, -1)),
  as(inOrder(agoLead, notBefore(either(length, aPeriod), afterAgo)), ([, said]) => periodAfter(said, -1)),
);
const lastNight: Rule<SaidTime> = as(
  word((said) => said.goneNight),
  () => ({
    day: { kind: 'period', unit: 'day', ahead: -1 },
    part: { part: 'night', today: false, bare: false },
  }),
);

/** "In 2h" */
const shortUnit = shaped(/^[hm]$/, ([said]) => UNITS[said === 'h' ? 'hour' : 'minute']);

const laterThanNow: Rule<Length> = either(
  as(inOrder(inWord, number, shortUnit), ([, amount, said]) => lengthOf(amount, said)),
  as(inOrder(inWord, either(lengthOfOne, aBit), maybe(fromNow)), ([, said]) => said),
  as(inOrder(maybe(near), length, fromNow), ([, said]) => said),
  // «ساعه كمان»
  as(inOrder(lengthOfOne, extra), ([said]) => said),
);

const doubted = (bare: boolean): Doubt => (bare ? 'word' : 'none');

/** The first that can be read. */
const piece: Rule<Piece> = either(
  as(prayer, (said): Piece | null => (said.shift ? { said: { prayer: said }, doubt: 'none' } : null)),
  as(calledPrayer, (said): Piece => ({ said: { prayer: said }, doubt: 'none' })),
  as(
    either(placedEachMonth, dateEachMonth, eachFridayPrayer, atFridayPrayer, besideAnother),
    (said): Piece => ({
      said,
      doubt: 'none',
    }),
  ),
  as(partEach, (part): Piece => ({ said: { rhythm: { every: 'day', count: 1 }, ...part }, doubt: 'none' })),
  as(inOrder(maybe(on), workday, partEach), ([, , part]): Piece => ({
    said: { rhythm: { every: 'workday', count: 1 }, ...part },
    doubt: 'none',
  })),
  // "The morning of the 20th"
  as(inOrder(maybe(on), partOfDay, of, day), ([, part, , { day: said }]): Piece => ({
    said: { part: { ...part, bare: false }, day: said },
    doubt: 'none',
  })),
  // "At nine of the evening"
  as(inOrder(anyClock, of, partOfDay), ([said, , part]): Piece => ({
    said: { clock: said, part: { ...part, bare: false } },
    doubt: 'none',
  })),
  as(repeat, (rhythm): Piece => ({ said: { rhythm }, doubt: 'none' })),
  as(exceptDays, (except): Piece => ({ said: { except }, doubt: 'none' })),
  as(lastNight, (said): Piece => ({ said, doubt: 'none' })),
  as(longAgo, (said): Piece => ({ said: { day: said }, doubt: 'none' })),
  as(dayOfAnother, (said): Piece => ({ said: { offset: said }, doubt: 'none' })),
  as(wholeDay, ({ day: said }): Piece => ({ said: { day: said }, doubt: 'none' })),
  as(offset, (said): Piece => ({ said: { offset: said }, doubt: 'none' })),
  as(inOrder(maybe(either(at, near)), sameTime), (): Piece => ({ said: { sameTime: true }, doubt: 'word' })),
  as(pastHour, (minute): Piece => ({ said: { pastHour: minute }, doubt: 'none' })),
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
  // "بين المغرب و العشا"
  as(inOrder(between, prayer, and, prayer), ([, said]): Piece => ({ said: { prayer: said }, doubt: 'none' })),
  as(clockRange, (said): Piece => ({ said: { clock: said }, doubt: said.doubt })),
  as(clock, (said): Piece => ({ said: { clock: said }, doubt: said.doubt })),
);

/** "Monday the 27th", "next week on Thursday", "next month on the 3rd". Null for two days. */
function oneDay(first: Day, second: Day): Day | null {
  const [weekday, other] = isWeekday(first) ? [first, second] : [second, first];
  // "Last week on Monday" is rather all of it.
  if (isWeekday(other) || (isGone(first) && isWeekday(second))) return null;
  const whole = within(first, second) ?? within(second, first);
  if (whole || weekday.kind !== 'part' || typeof weekday.part !== 'number' || !isWeekday(weekday))
    return whole;
  // «الجمعه … غدا عند عمي» is lunch, and no second day.
  if (daysFromNow(second) === 1) return null;
  const isDay = daysFromNow(other) !== undefined || (other.kind === 'part' && other.part === 'day');
  return isDay ? { ...other, weekday: weekday.part } : other.kind === 'hijri' ? other : null;
}

/** "Mondays" and "Thursdays", "every day" "from Sunday to Thursday", "every morning" "but not on Friday" */
function sharedRhythm(first: SaidTime, second: SaidTime): SaidTime | null {
  const { rhythm } = first;
  if (second.except) {
    const rest = rhythm && withoutDays(rhythm, second.except);
    return rest ? { rhythm: rest } : null;
  }
  if (rhythm?.weekdays && second.rhythm?.weekdays)
    return { rhythm: onDays([...rhythm.weekdays, ...second.rhythm.weekdays]) };
  // "Sunday" "mornings"
  const day = first.day?.kind === 'part' && isWeekday(first.day) ? first.day.part : null;
  return typeof day === 'number' && second.rhythm?.every === 'day' && second.part
    ? { rhythm: onDays([day]) }
    : {};
}

const WIDE_PARTS: readonly PartOfDay[] = ['morning', 'afternoon', 'evening', 'night'];
/** It has many hours, as "noon" has not. */
export const isWide = ({ part }: SaidPart) => WIDE_PARTS.includes(part);

/** "At night, before I sleep": the one that says it closer. */
function closerPart(first: SaidPart, second: SaidPart): SaidPart | null {
  // "Tomorrow after breakfast, at half past ten in the morning"
  if (first.part === second.part) return second;
  const [wide, close] = isWide(first) ? [first, second] : [second, first];
  const isCloser = isWide(wide) && !isWide(close);
  return isCloser ? { ...close, today: first.today || second.today } : null;
}

/** "In ten minutes" says it all, and "in two days" all but the hour. What else is said is another time. */
function isLengthBeside({ length: said }: SaidTime, other: SaidTime): boolean {
  if (!said) return false;
  const { day: on, clock: hour, part, prayer: call, rhythm } = other;
  const isToday = !on || daysFromNow(on) === 0;
  return !isToday || (said.minutes > 0 && Boolean(hour ?? part ?? call ?? rhythm));
}

/** "In two hours, fifteen minutes" */
function longer(first: SaidTime, second: SaidTime): SaidTime | null {
  const isWholeHours = first.length && first.length.minutes % HOUR_MINUTES === 0;
  const isRest = second.length && second.length.minutes > 0 && second.length.minutes < HOUR_MINUTES;
  return first.length && second.length && isWholeHours && isRest
    ? { ...first, length: sum(first.length, second.length) }
    : null;
}

/** Null when the second says again what the first has said already, or cannot be said of the same time. */
export function joined(first: SaidTime, second: SaidTime): SaidTime | null {
  const both = longer(first, second);
  if (both) return both;
  if (isLengthBeside(first, second) || isLengthBeside(second, first)) return null;
  const sharedDay = first.day && second.day ? oneDay(first.day, second.day) : undefined;
  if (sharedDay === null) return null;
  const part = first.part && second.part && closerPart(first.part, second.part);
  const said = Object.keys(second).filter(
    (key) => key !== 'day' && !(key === 'part' && part) && Object.hasOwn(first, key),
  );
  const rhythm = sharedRhythm(first, second);
  if (!rhythm || said.some((key) => key !== 'rhythm')) return null;
  const { except: _, ...whole } = {
    ...first,
    ...second,
    ...(sharedDay && { day: sharedDay }),
    ...(part && { part }),
    ...rhythm,
  };
  return whole;
}

const HALF_HOUR = 30;
/** "April 14, 2027", "the first Monday of March 2028" */
function inYear({ day: said }: SaidTime, words: readonly SaidWord[], at: number): Read<Day> | null {
  const read = said ? year(words, at) : null;
  const value = read && said ? within(said, read.value) : null;
  return read && value ? { value, next: read.next } : null;
}

/**
 * What the second says in the place of the first: "tomorrow at six", "no, at seven". Null for "in ten minutes, no, fifteen",
 * which is no hour.
 */
export function corrected(first: SaidTime, second: SaidTime): SaidTime | null {
  if ((first.length ?? first.offset) && second.clock && second.clock.doubt !== 'none') return null;
  const { length: _length, offset: _offset, pastHour: _pastHour, sameTime: _sameTime, ...rest } = first;
  const { pastHour: minute, ...more } = second;
  // "At six, no, make it half past"
  if (minute !== undefined && rest.clock) {
    const isBefore = minute > HALF_HOUR;
    return { ...rest, ...more, clock: { ...rest.clock, hour: rest.clock.hour - (isBefore ? 1 : 0), minute } };
  }
  return second.length || second.offset ? second : { ...rest, ...second };
}

const purpose = word((said) => said.purpose);
export const correction = inOrder(rather, many(rather));

const one = word((said) => said.one);
/** "Tonight" also says which day: "finish level 8 tonight" names no hour. */
const halfOfDay = either(
  as(partOfDay, (said) => (said.today ? null : true)),
  as(
    meaning((said) => said.prayer),
    () => true,
  ),
);
const numbered = word((said) => said.numbered);
const counting = word((said) => said.counting);
const nothing: Rule<unknown> = () => null;
const LONGEST_OPENING = 4;
const PAUSE = /[,.;:!?،؛؟]/;

interface Place {
  /** Another time stands right before it. */
  isBeside: boolean;
  /** The time that it may be a part of stands on its own, or right behind a request. */
  isOpened: boolean;
  /** It takes the place of the time before it. */
  isMended?: boolean;
}

interface PieceReader {
  read: (at: number, place: Place) => Read<Piece> | null;
  /** Whether a time here stands on its own, or right behind a request. */
  isOpened: (at: number) => boolean;
}

/** Reads single pieces. No pause may lie within one: "at 10, 12" are two times. */
function pieceReader(words: readonly SaidWord[], follows: Rule<unknown>): PieceReader {
  const closes = either(purpose, insteadOf, piece, follows);
  const pauses = words.flatMap(({ marks }, at) => (PAUSE.test(marks) ? at : []));
  const upTo = new Map(pauses.map((pause) => [pause, words.slice(0, pause)]));
  const isAsked = (at: number) =>
    words.slice(Math.max(0, at - LONGEST_OPENING), at).some((_, back, { length: count }) => {
      return follows(words, at - count + back)?.next === at;
    });
  const isOpened = (at: number) => at === 0 || PAUSE.test(words[at]?.marks ?? '') || isAsked(at);

  /**
   * A number is an hour on its own, beside a request or another time, and before a half of the day: "خمسه العصر". Any other
   * one, such as "chapter five", counts or names something.
   */
  const isHour = (at: number, { value: { said }, next }: Read<Piece>, place: Place) =>
    place.isOpened ||
    said.clock?.isBetween ||
    (place.isBeside && !counting(words, at)) ||
    (halfOfDay(words, next) !== null && !said.clock?.isVague);

  const read = (at: number, place: Place): Read<Piece> | null => {
    const { isBeside, isMended } = place;
    const pause = pauses.find((next) => next > at);
    const found = piece(pause === undefined ? words : (upTo.get(pause) ?? words), at);
    const { said, doubt } = found?.value ?? {};
    // "اعمل العشا الساعه سته": dinner, and no prayer.
    const isDinner = doubt === 'word' && said?.prayer && !isBeside && !isAsked(at);
    if (found && isDinner && clock(words, found.next)?.value.doubt === 'none') return null;
    // "Plant number 4 in the evening"
    const isName = number(words, at) !== null && numbered(words, at - 1)?.next === at;
    if (isName && said?.clock && !said.clock.half) return null;
    if (!found || doubt === 'none' || !(said?.clock ?? (said?.length && doubt === 'word'))) return found;
    // "One for seven, one for eight"
    if (one(words, at)?.next === found.next && !partOfDay(words, found.next)) return null;
    // "نبهني سبع و نص": nobody asks for seven and a half things.
    if (isMended || (said.clock && said.clock.minute > 0 && (isBeside || isAsked(at)))) return found;
    // What it counts follows: "six eggs".
    const next = words[found.next];
    if (next?.marks === '' && !(isBeside && doubt === 'word') && !closes(words, found.next)) return null;
    if (!said.clock || isHour(at, found, place)) return found;
    return { ...found, value: { ...found.value, isAlone: true } };
  };
  return { read, isOpened };
}

/** "Tomorrow five" is a time, and "two tomorrow" may count things. */
function doubtOf(first: Piece, second: Piece): Doubt {
  if (first.doubt !== 'number') return 'none';
  return (first.said.clock && (second.said.part ?? second.said.prayer)) ||
    (second.doubt === 'none' && second.said.clock)
    ? 'none'
    : 'number';
}

/** "Every day in ten minutes": what comes back is told by its days. */
function asItRepeats(first: Piece, second: Piece): SaidTime | null {
  const [repeated, once] = first.said.rhythm ? [first, second] : [second, first];
  return repeated.said.rhythm && once.said.length && once.doubt === 'none' ? repeated.said : null;
}

const MAY_PART = /^[,،-]?$/;

/** "The lecture at two" "tomorrow at one": a day between two hours belongs to the second. */
function opensNext(pieces: PieceReader, words: readonly SaidWord[], more: Read<Piece>): boolean {
  if (!more.value.said.day || more.value.said.clock || words[more.next]?.marks !== '') return false;
  const after = pieces.read(more.next, { isBeside: true, isOpened: false })?.value;
  return after?.said.clock !== undefined && after.doubt === 'none';
}

/** The pieces that stand one after the other, with what was put right at once. */
function readTime(
  pieces: PieceReader,
  words: readonly SaidWord[],
  at: number,
  isListed: boolean,
): Read<Piece> | null {
  const isOpened = pieces.isOpened(at);
  const first = pieces.read(at, { isBeside: isListed, isOpened });
  if (!first || first.value.isAlone) return first;
  let { value, next } = first;
  // "The parents' evening on Thursday": the evening is a part of its name.
  if (value.said.part?.bare && !isOpened && on(words, next)) return first;
  while (next < words.length) {
    next = roughly(words, next)?.next ?? next;
    const rhythm = value.said.rhythm && moreOfRhythm(value.said.rhythm)(words, next);
    if (rhythm) {
      value = { ...value, said: { ...value.said, rhythm: rhythm.value } };
      next = rhythm.next;
      continue;
    }
    const dated = MAY_PART.test(words[next]?.marks ?? '') ? inYear(value.said, words, next) : null;
    if (dated) {
      value = { ...value, said: { ...value.said, day: dated.value } };
      next = dated.next;
      continue;
    }
    const mended = correction(words, next);
    // "الساعة اربعة لا خمسة اتصل بالبنك"
    const isMended = mended !== null && value.said.clock !== undefined;
    const more = pieces.read(mended?.next ?? next, { isBeside: true, isOpened, isMended });
    if (more?.value.isAlone || (more && !mended && value.said.clock && opensNext(pieces, words, more))) break;
    const said =
      more &&
      (mended
        ? corrected(value.said, more.value.said)
        : (joined(value.said, more.value.said) ?? asItRepeats(value, more.value)));
    if (!more || !said || !(mended ?? MAY_PART.test(words[next]?.marks ?? ''))) break;
    value = { said, doubt: mended ? value.doubt : doubtOf(value, more.value) };
    next = more.next;
  }
  const instead = insteadOf(words, next);
  const replaced = instead && pieces.read(instead.next, { isBeside: true, isOpened });
  return { value, next: replaced?.next ?? next };
}

/** Every time that the words may speak of, in their order. `follows` reads what else may stand right behind one. */
export function timesAmong(words: readonly SaidWord[], follows = nothing): FoundTime[] {
  const pieces = pieceReader(words, follows);
  const found: FoundTime[] = [];
  for (let at = 0; at < words.length;) {
    const first = words[at];
    const corrects = found.length > 0 && first && PAUSE.test(first.marks) ? correction(words, at) : null;
    const opening = corrects?.next ?? at;
    // "At 6:45 on weekdays and 9 at the weekend"
    const isListed =
      found.length > 0 &&
      found.at(-1)?.next === at - 1 &&
      found.at(-1)?.doubt !== 'number' &&
      and(words, at - 1)?.next === at;
    const read =
      words[opening] && mayOpenTime(words[opening]) ? readTime(pieces, words, opening, isListed) : null;
    const last = words[(read?.next ?? 0) - 1];
    if (read && first && last)
      found.push({
        ...read.value,
        start: first.start,
        end: last.end,
        from: at,
        next: read.next,
        ...(corrects && { corrects: true }),
      });
    at = read?.next ?? at + 1;
  }
  return found;
}

export function timesIn(text: string): FoundTime[] {
  return timesAmong(timeWords(text));
}

/** "On the third" names a day, and "the second draft" counts drafts. */
export function standsAlone(text: string, { start, end }: FoundTime): boolean {
  return /\d/.test(text.slice(start, end)) || !/^\s*\p{L}/u.test(text.slice(end));
}
