// Days as they are said: "tomorrow", "next Friday", "on the 22nd", "the end of the month", "يوم 25 يناير".
import { meaning, word } from '../words/lexicon.ts';
import { digits, number } from './clock.ts';
import type { HijriDate } from '../words/time-words.ts';
import { as, either, inOrder, maybe, notBefore, type Rule, shaped } from './rule.ts';
import { unit } from './unit.ts';

export type Period = 'week' | 'month' | 'year';

interface Vague {
  /** The words name a longer time, such as "in March" or "next week", and this day stands for it. */
  isVague?: true;
}

export type Day =
  | { kind: 'ahead'; days: number }
  /** With `weeks`, so many after the nearest. */
  | { kind: 'weekday'; weekday: number; which: 'nearest' | 'coming' | 'next'; weeks?: number }
  /** Of the month so many ahead, or of any when neither is known. The 31st may stand for the last day of a month. */
  | ({ kind: 'date'; day: number; month?: number; year?: number; ahead?: number; orLast?: true } & Vague)
  /** The first of these to come. */
  | ({ kind: 'hijri'; dates: readonly HijriDate[] } & Vague)
  /** The first or last day of this week, month or year, or of one to come. */
  | ({ kind: 'edge'; edge: 'start' | 'end'; period: Period; ahead: number } & Vague)
  /** With `over`, the first working day after it. */
  | { kind: 'weekend'; ahead: number; over?: true }
  /** "The last Friday of the month": place -1 is the last. Without a period, counted from tomorrow. */
  | {
      kind: 'placed';
      place: number;
      weekday: number | 'workday';
      period?: Period;
      ahead: number;
      month?: number;
      year?: number;
    }
  /** "Yesterday" */
  | { kind: 'gone' };

export interface SaidDay {
  day: Day;
  /** Words like any others, unless another one for a time stands beside them. */
  bare: boolean;
}

const at = word((said) => said.at);
const on = word((said) => said.on);
const the = word((said) => said.the);
const of = word((said) => said.of);
const thisOne = word((said) => said.this);
const workday = word((said) => said.workday);
const next = word((said) => said.next);
const coming = word((said) => said.coming);
const fromNow = word((said) => said.fromNow);
const pluralDay = meaning((said) => said.weekdays);
const afterNext = word((said) => said.afterNext);
const end = word((said) => said.end);
const start = word((said) => said.start);
const last = word((said) => said.last);
const middle = word((said) => said.middle);
const mid = word((said) => said.mid);
const weekendWord = word((said) => said.weekend);
const dayLead = word((said) => said.dayNumber);
const inMonth = word((said) => said.inMonth);
const noDay = word((said) => said.noDay);
const gone = word((said) => said.gone);
const goneAfter = word((said) => said.goneAfter);
const comingPeriod = meaning((said) => said.period);
const monthName = meaning((said) => said.month);
const ordinalWord = meaning((said) => said.ordinal);

const onThe = inOrder(maybe(on), maybe(the));
const onOrThe = either(inOrder(on, the), on, the);
/** Stands for the last day of a month. */
export const lastOfMonth = 31;
const MIDDLE = 15;
/** Every other month of the Hijri calendar ends with it. */
const SURE_HIJRI_DAYS = 29;
const isDay = (value: number) => (value >= 1 && value <= 31 ? value : null);
export const ordinal = as(
  either(
    ordinalWord,
    shaped(/^(\d{1,2})(?:st|nd|rd|th)$/, ([, said]) => Number(said)),
  ),
  isDay,
);
/** No hour is so late. */
const lateNumber = as(number, (value) => (value > 12 && value <= 31 ? value : null));
const dayOfMonth = either(ordinal, as(number, isDay));
const yearLead = word((said) => said.yearLead);
/** "2027", «سنه 2027» */
export const year = as(
  inOrder(
    maybe(yearLead),
    as(digits, (value) => (value >= 2000 && value < 2100 ? value : null)),
  ),
  ([, said]) => said,
);

const sure = (day: Day): SaidDay => ({ day, bare: false });

const atOrOn = maybe(either(on, at));

const aheadDays = meaning((said) => said.day);
const namedAhead: Rule<SaidDay> = as(aheadDays, (days) => sure({ kind: 'ahead', days }));
const ahead = as(inOrder(atOrOn, namedAhead), ([, said]) => said);

/** Some Arabic days are also numbers. */
const weekdayName: Rule<{ weekday: number; isNumber: boolean }> = either(
  as(
    meaning((said) => said.weekday),
    (weekday) => ({ weekday, isNumber: false }),
  ),
  as(
    meaning((said) => said.weekdayBeside),
    (weekday) => ({ weekday, isNumber: true }),
  ),
);

const weeks = as(
  inOrder(
    maybe(
      either(
        shaped(/^a$/, () => 1),
        number,
      ),
    ),
    unit,
  ),
  ([count = 1, said]) => (said === 'week' ? count : null),
);
const weekdayInWeeks: Rule<SaidDay> = as(
  either(
    // "On Friday of next week"
    as(inOrder(onThe, weekdayName, maybe(of), comingPeriod), ([, { weekday }, , [said, ahead]]) =>
      said === 'week' && ahead > 0 ? { weekday, which: 'next' as const, weeks: ahead - 1 } : null,
    ),
    as(inOrder(weeks, on, weekdayName), ([count, , { weekday }]) => ({ weekday, weeks: count })),
    // "Friday week"
    as(inOrder(maybe(on), weekdayName, weeks), ([, { weekday }, count]) => ({ weekday, weeks: count })),
    as(inOrder(onThe, weekdayName, afterNext), ([, { weekday }]) => ({ weekday, weeks: 1 })),
  ),
  (said) => sure({ kind: 'weekday', which: 'nearest', ...said }),
);

const whichOne = either(
  as(thisOne, () => 'nearest' as const),
  as(next, () => 'next' as const),
);
const weekday: Rule<SaidDay> = notBefore(
  as(
    inOrder(atOrOn, maybe(the), maybe(whichOne), weekdayName, maybe(thisOne), maybe(coming)),
    ([led, , which, said, , isComing]) => ({
      day: { kind: 'weekday', weekday: said.weekday, which: isComing ? 'coming' : (which ?? 'nearest') },
      bare: !(which ?? isComing) && (!led || said.isNumber),
    }),
  ),
  goneAfter,
);

/** "Of this month" is 0, and "of next month" 1. */
const period: Rule<{ period: Period; ahead: number }> = either(
  as(inOrder(maybe(the), comingPeriod), ([, [said, count]]) => ({ period: said, ahead: count })),
  as(inOrder(maybe(either(thisOne, the)), unit), ([, said]) =>
    said === 'week' || said === 'month' || said === 'year' ? { period: said, ahead: 0 } : null,
  ),
);
export const ofMonth = as(inOrder(maybe(of), period), ([, said]) =>
  said.period === 'month' ? said.ahead : null,
);

/** "Tuesday 20", "Monday 6th", «الخميس الرابع عشر من هذا الشهر» */
const weekdayAndDate: Rule<SaidDay> = notBefore(
  as(inOrder(onThe, weekdayName, either(lateNumber, ordinal), maybe(ofMonth)), ([, , date, ahead]) =>
    sure({ kind: 'date', day: date, ...(ahead !== undefined && { ahead }) }),
  ),
  monthName,
);

const hijriMonth = meaning((said) => said.hijriMonth);
const hijri = (day: number, month: number, isVague = false) =>
  sure({ kind: 'hijri', dates: [[day, month]], ...(isVague && { isVague }) });

/** "April 2028" */
const monthOfYear: Rule<SaidDay> = as(inOrder(maybe(inMonth), monthName, year), ([, month, said]) =>
  sure({ kind: 'date', day: 1, month, year: said, isVague: true }),
);

/** "Mid February", "the end of Ramadan", "in March" */
const inNamedMonth: Rule<SaidDay> = as(
  inOrder(
    either(
      as(inOrder(maybe(on), end), () => lastOfMonth),
      as(inOrder(maybe(on), start), () => 1),
      as(mid, () => MIDDLE),
      as(inMonth, () => 1),
    ),
    either(
      as(monthName, (month) => ({ month, isHijri: false })),
      as(hijriMonth, (month) => ({ month, isHijri: true })),
    ),
  ),
  ([day, { month, isHijri }]) => {
    const isEnd = day === lastOfMonth;
    return isHijri
      ? hijri(Math.min(day, SURE_HIJRI_DAYS), month, !isEnd)
      : sure({ kind: 'date', day, month, ...(isEnd ? { orLast: true } : { isVague: true }) });
  },
);

/** "March", where something else says that it is a time */
export const month: Rule<SaidDay> = either(
  as(monthName, (said) => sure({ kind: 'date', day: 1, month: said, isVague: true })),
  as(hijriMonth, (said) => hijri(1, said, true)),
);

/** "At Christmas", "on the day of Arafah" */
export const feast: Rule<SaidDay> = as(
  inOrder(
    maybe(either(on, at)),
    maybe(dayLead),
    either(
      as(
        meaning((said) => said.feast),
        ([day, month]): Day => ({ kind: 'date', day, month }),
      ),
      as(
        meaning((said) => said.hijriFeast),
        (dates): Day => ({ kind: 'hijri', dates }),
      ),
    ),
  ),
  ([led, ledDay, said]) => ({ day: said, bare: !(led ?? ledDay) }),
);

const written: Rule<SaidDay> = either(
  shaped(/^(\d{4})[-/](\d{1,2})[-/](\d{1,2})$/, ([, inYear, month, day]) =>
    sure({ kind: 'date', day: Number(day), month: Number(month) - 1, year: Number(inYear) }),
  ),
  // The day comes first, as in most of the world.
  as(
    inOrder(
      maybe(either(dayLead, on)),
      shaped(/^(\d{1,2})(?:\/|[.-](?=\d+[.-]))(\d{1,2})(?:[./-](\d{4}))?$/, ([, day, month, inYear]) =>
        Number(month) >= 1 && Number(month) <= 12
          ? { day: Number(day), month: Number(month) - 1, inYear }
          : null,
      ),
    ),
    ([led, { day, month, inYear }]): SaidDay => ({
      day: { kind: 'date', day, month, ...(inYear && { year: Number(inYear) }) },
      bare: !led,
    }),
  ),
);

function dated(day: number, month: number, inYear?: number): SaidDay {
  return sure({ kind: 'date', day, month, ...(inYear !== undefined && { year: inYear }) });
}

/** "The 3rd of March", "March 3", "يوم 25 يناير" */
const dateInMonth: Rule<SaidDay> = either(
  as(inOrder(maybe(dayLead), onThe, dayOfMonth, maybe(of), hijriMonth), ([, , day, , month]) =>
    hijri(day, month),
  ),
  as(
    inOrder(maybe(dayLead), onThe, dayOfMonth, maybe(of), monthName, maybe(year)),
    ([, , day, , month, inYear]) => dated(day, month, inYear),
  ),
  notBefore(
    as(inOrder(maybe(on), monthName, maybe(the), dayOfMonth, maybe(year)), ([, month, , day, inYear]) =>
      dated(day, month, inYear),
    ),
    noDay,
  ),
);

/** "On the 22nd", "the day 31", "يوم خمسه و عشرين", each also "of next month" */
const dateOfMonth: Rule<SaidDay> = notBefore(
  as(
    inOrder(
      either(
        as(inOrder(maybe(on), dayLead, dayOfMonth), ([, , day]) => day),
        as(inOrder(onOrThe, ordinal), ([, day]) => day),
        as(inOrder(on, the, lateNumber), ([, , day]) => day),
      ),
      maybe(ofMonth),
    ),
    ([day, monthsAhead]) => ({
      day: { kind: 'date', day, ...(monthsAhead !== undefined && { ahead: monthsAhead }) },
      bare: monthsAhead === undefined,
    }),
  ),
  either(noDay, monthName),
);
/** "The 28 of this month" */
const numberOfMonth: Rule<SaidDay> = as(inOrder(onThe, dayOfMonth, of, ofMonth), ([, day, , monthsAhead]) =>
  sure({ kind: 'date', day, ahead: monthsAhead }),
);

/** "In the middle of next month" */
const midMonth: Rule<SaidDay> = either(
  as(inOrder(maybe(on), mid, comingPeriod), ([, , [said, ahead]]) =>
    said === 'month' ? sure({ kind: 'date', day: MIDDLE, ahead, isVague: true }) : null,
  ),
  as(middle, () => sure({ kind: 'date', day: MIDDLE, isVague: true })),
);

/** "Next week". "Some time this week" has its end to spare. */
const comingEdge: Rule<SaidDay> = as(inOrder(maybe(on), comingPeriod), ([, [said, count]]) =>
  sure({ kind: 'edge', edge: count > 0 ? 'start' : 'end', period: said, ahead: count, isVague: true }),
);

/** "The end of the month" is its last day, and the start of a week its first. The start of a month is no single day. */
const edge: Rule<SaidDay> = either(
  as(
    inOrder(
      maybe(on),
      either(
        as(end, () => 'end' as const),
        as(start, () => 'start' as const),
      ),
      period,
    ),
    ([, side, said]) => {
      const isVague = side === 'start' && said.period !== 'week';
      return sure({ kind: 'edge', edge: side, ...said, ...(isVague && { isVague }) });
    },
  ),
  comingEdge,
);

const weekend: Rule<SaidDay> = as(inOrder(onThe, maybe(whichOne), weekendWord), ([, which]) =>
  sure({ kind: 'weekend', ahead: which === 'next' ? 1 : 0 }),
);

const place = either(
  as(last, () => -1),
  ordinalWord,
  meaning((said) => said.place),
);
const anyWeekday = either(
  as(weekdayName, (said) => said.weekday),
  meaning((said) => said.weekdayEach),
);
/** "The last Friday", "the first working day", of a month that is yet to be said */
export const placedWeekday = as(
  inOrder(
    onThe,
    place,
    either(
      anyWeekday,
      as(workday, () => 'workday' as const),
    ),
  ),
  ([, count, said]) => ({ place: count, weekday: said }),
);
/** "The last Friday of the month", "the first Monday in March", "the next working day" */
const placed: Rule<SaidDay> = as(
  either(
    as(
      inOrder(
        placedWeekday,
        either(
          as(inOrder(maybe(of), period), ([, said]) => said),
          as(inOrder(of, monthName), ([, month]) => ({ period: 'month' as const, ahead: 0, month })),
        ),
      ),
      ([said, month]) => ({ ...said, ...month }),
    ),
    as(inOrder(onThe, either(next, place), workday), ([, count]) =>
      count === true || count > 0
        ? { place: count === true ? 1 : count, weekday: 'workday' as const, ahead: 0 }
        : null,
    ),
    as(inOrder(onThe, workday, coming), () => ({ place: 1, weekday: 'workday' as const, ahead: 0 })),
  ),
  (said) => sure({ kind: 'placed', ...said }),
);

const over: Rule<SaidDay> = as(
  either(gone, inOrder(last, weekdayName), inOrder(weekdayName, goneAfter)),
  () => sure({ kind: 'gone' }),
);

export const day: Rule<SaidDay> = either(
  placed,
  over,
  written,
  dateInMonth,
  dateOfMonth,
  numberOfMonth,
  weekdayInWeeks,
  monthOfYear,
  inNamedMonth,
  edge,
  weekend,
  midMonth,
  feast,
  ahead,
  weekdayAndDate,
  weekday,
);

/** Days that hold a word which elsewhere says how long before or after: "the week after next". */
export const wholeDay: Rule<SaidDay> = either(
  dateInMonth,
  // "A week tomorrow", "tomorrow week"
  as(inOrder(weeks, maybe(on), aheadDays), ([count, , days]) =>
    sure({ kind: 'ahead', days: days + 7 * count }),
  ),
  as(inOrder(aheadDays, weeks), ([days, count]) => sure({ kind: 'ahead', days: days + 7 * count })),
  // "In two Fridays"
  as(inOrder(maybe(on), number, pluralDay, maybe(fromNow)), ([, count, said]) =>
    count > 0 ? sure({ kind: 'weekday', weekday: said, which: 'nearest', weeks: count - 1 }) : null,
  ),
  // "اليوم الثاني" is not today.
  as(inOrder(dayLead, ordinal, maybe(ofMonth)), ([, date, monthsAhead]) =>
    sure({ kind: 'date', day: date, ...(monthsAhead !== undefined && { ahead: monthsAhead }) }),
  ),
  namedAhead,
  comingEdge,
);

export { weekdayName };
