// Days as they are said: "tomorrow", "next Friday", "on the 22nd", "the end of the month", "يوم 25 يناير".
import { meaning, word } from '../words/lexicon.ts';
import { digits, number } from './clock.ts';
import { as, either, inOrder, maybe, notBefore, type Rule, shaped } from './rule.ts';

type Period = 'week' | 'month' | 'year';

export type Day =
  | { kind: 'ahead'; days: number }
  | { kind: 'weekday'; weekday: number; which: 'nearest' | 'coming' | 'next' | 'a week later' }
  /** Of the month so many ahead, or of any when neither is known. */
  | { kind: 'date'; day: number; month?: number; year?: number; ahead?: number }
  | { kind: 'month'; month: number }
  /** The first or last day of this week, month or year, or of one to come. */
  | { kind: 'edge'; edge: 'start' | 'end'; period: Period; ahead: number }
  | { kind: 'weekend'; ahead: number }
  /** "The last Friday of the month": place -1 is the last. */
  | { kind: 'placed'; place: number; weekday: number; ahead: number; month?: number }
  /** "Yesterday" */
  | { kind: 'gone' };

export interface SaidDay {
  day: Day;
  /** Words like any others, unless another one for a time stands beside them. */
  bare: boolean;
}

const on = word((said) => said.on);
const the = word((said) => said.the);
const of = word((said) => said.of);
const thisOne = word((said) => said.this);
const next = word((said) => said.next);
const coming = word((said) => said.coming);
const end = word((said) => said.end);
const start = word((said) => said.start);
const last = word((said) => said.last);
const middle = word((said) => said.middle);
const weekendWord = word((said) => said.weekend);
const dayLead = word((said) => said.dayNumber);
const inMonth = word((said) => said.inMonth);
const noDay = word((said) => said.noDay);
const gone = word((said) => said.gone);
const goneAfter = word((said) => said.goneAfter);
const comingPeriod = meaning((said) => said.period);
const unit = meaning((said) => said.unit);
const monthName = meaning((said) => said.month);
const ordinalWord = meaning((said) => said.ordinal);

const onThe = inOrder(maybe(on), maybe(the));
const onOrThe = either(inOrder(on, the), on, the);
const isDay = (value: number) => (value >= 1 && value <= 31 ? value : null);
const ordinal = as(
  either(
    ordinalWord,
    shaped(/^(\d{1,2})(?:st|nd|rd|th)$/, ([, said]) => Number(said)),
  ),
  isDay,
);
const dayOfMonth = either(ordinal, as(number, isDay));
const year = as(digits, (value) => (value >= 2000 && value < 2100 ? value : null));

const sure = (day: Day): SaidDay => ({ day, bare: false });

const ahead: Rule<SaidDay> = as(
  meaning((said) => said.day),
  (days) => sure({ kind: 'ahead', days }),
);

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

const aWeek = as(inOrder(maybe(shaped(/^a$/, () => true)), unit), ([, said]) =>
  said === 'week' ? true : null,
);
const weekdayInAWeek: Rule<SaidDay> = as(
  either(
    as(inOrder(aWeek, on, weekdayName), ([, , said]) => said),
    // "Friday week"
    as(inOrder(maybe(on), weekdayName, aWeek), ([, said]) => said),
  ),
  ({ weekday }) => sure({ kind: 'weekday', weekday, which: 'a week later' }),
);

const whichOne = either(
  as(thisOne, () => 'nearest' as const),
  as(next, () => 'next' as const),
);
/** "Tuesday 20": no hour is so late. */
const weekdayAndDate: Rule<SaidDay> = as(inOrder(onThe, weekdayName, number), ([, , date]) =>
  date > 12 && date <= 31 ? sure({ kind: 'date', day: date }) : null,
);
const weekday: Rule<SaidDay> = notBefore(
  as(inOrder(maybe(on), maybe(whichOne), weekdayName, maybe(coming)), ([led, which, said, isComing]) => ({
    day: { kind: 'weekday', weekday: said.weekday, which: isComing ? 'coming' : (which ?? 'nearest') },
    bare: !(which ?? isComing) && (!led || said.isNumber),
  })),
  goneAfter,
);

/** "Of this month" is 0, and "of next month" 1. */
const period: Rule<{ period: Period; ahead: number }> = either(
  as(comingPeriod, ([said, count]) => ({ period: said, ahead: count })),
  as(inOrder(maybe(either(thisOne, the)), unit), ([, said]) =>
    said === 'week' || said === 'month' || said === 'year' ? { period: said, ahead: 0 } : null,
  ),
);
const ofMonth = as(inOrder(maybe(of), period), ([, said]) => (said.period === 'month' ? said.ahead : null));

const written: Rule<SaidDay> = either(
  shaped(/^(\d{4})-(\d\d)-(\d\d)$/, ([, inYear, month, day]) =>
    sure({ kind: 'date', day: Number(day), month: Number(month) - 1, year: Number(inYear) }),
  ),
  // The day comes first, as in most of the world.
  as(
    inOrder(
      maybe(dayLead),
      shaped(/^(\d{1,2})\/(\d{1,2})(?:\/(\d{4}))?$/, ([, day, month, inYear]) =>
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
        as(inOrder(dayLead, dayOfMonth), ([, day]) => day),
        as(inOrder(onOrThe, ordinal), ([, day]) => day),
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

const wholeMonth: Rule<SaidDay> = as(inOrder(inMonth, monthName), ([, month]) =>
  sure({ kind: 'month', month }),
);

const midMonth: Rule<SaidDay> = as(middle, () => sure({ kind: 'date', day: 15 }));

/** "The end of the month", "next week" */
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
    ([, side, said]) => sure({ kind: 'edge', edge: side, ...said }),
  ),
  as(inOrder(maybe(on), comingPeriod), ([, [said, count]]) =>
    sure({ kind: 'edge', edge: 'start', period: said, ahead: count }),
  ),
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
/** "The last Friday", of a month that is yet to be said */
export const placedWeekday = as(inOrder(onThe, place, anyWeekday), ([, count, said]) => ({
  place: count,
  weekday: said,
}));
/** "The last Friday of the month", "the first Monday in March" */
const placed: Rule<SaidDay> = as(
  inOrder(
    placedWeekday,
    either(
      as(ofMonth, (ahead) => ({ ahead })),
      as(inOrder(of, monthName), ([, month]) => ({ ahead: 0, month })),
    ),
  ),
  ([said, month]) => sure({ kind: 'placed', ...said, ...month }),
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
  weekdayInAWeek,
  edge,
  weekend,
  midMonth,
  wholeMonth,
  ahead,
  weekdayAndDate,
  weekday,
);

export { weekdayName };
