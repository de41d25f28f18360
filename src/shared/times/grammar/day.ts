// Days as they are said: "tomorrow", "next Friday", "on the 22nd", "the end of the month", "يوم 25 يناير"
import { meaning, word } from '../words/lexicon.ts';
import type { HijriDate } from '../words/time-words.ts';
import { any, type Day, inDays, lengthOf, monthOf, type Part, partOf, within } from './calendar.ts';
import { fraction, number } from './clock.ts';
import { as, either, inOrder, maybe, notBefore, type Rule, shaped } from './rule.ts';
import { unit } from './unit.ts';
import {
  counted,
  hijri,
  hijriMonth,
  inWhole,
  isDay,
  isMonth,
  longTime,
  month,
  ordinal,
  type SaidDay,
  sure,
  whole,
  year,
  halfOfDay,
  onThe,
} from './whole.ts';

const at = word((said) => said.at);
const on = word((said) => said.on);
const the = word((said) => said.the);
const of = word((said) => said.of);
const thisOne = word((said) => said.this);
const workday = word((said) => said.workday);
const next = word((said) => said.next);
const coming = word((said) => said.coming);
const after = word((said) => said.after);
const ago = word((said) => said.ago);
const fromNow = word((said) => said.fromNow);
const pluralDay = meaning((said) => said.weekdays);
const afterNext = word((said) => said.afterNext);
const end = word((said) => said.end);
const start = word((said) => said.start);
const last = word((said) => said.last);
const lastAfter = word((said) => said.lastAfter);
const lastOne = word((said) => said.lastOne);
const beforeLast = word((said) => said.beforeLast);
const mid = word((said) => said.mid);
const weekendWord = word((said) => said.weekend);
const dayLead = word((said) => said.dayNumber);
const noDay = word((said) => said.noDay);
const goneAfter = word((said) => said.goneAfter);
const monthName = meaning((said) => said.month);
const ordinalWord = meaning((said) => said.ordinal);

/** Arabic ordinals have their article: «في الخامس». But "at first" is no day. */
const definite: Rule<true> = (words, next) =>
  /^(?:ال|\d)/.test(words[next]?.text ?? '') ? { value: true, next } : null;
const onOrThe = either(inOrder(on, the), inOrder(on, definite), the);
const MIDDLE = 15;
/** No hour is so late. */
const lateNumber = as(number, (value) => (value > 12 && value <= 31 ? value : null));
const dayOfMonth = either(ordinal, as(number, isDay));

const atOrOn = maybe(either(on, at));
const aheadDays = meaning((said) => said.day);
const namedDay: Rule<SaidDay> = as(
  either(
    aheadDays,
    meaning((said) => said.gone),
  ),
  (days) => sure(inDays(days)),
);
const ahead = as(inOrder(atOrOn, namedDay), ([, said]) => said);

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
const weekdayIn = (weekday: number, of = any('week')) => partOf(of, weekday);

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
  ([count = 1, said]) => (said === 'week' ? 7 * count : null),
);
const weekdayInWeeks: Rule<SaidDay> = as(
  either(
    as(inOrder(weeks, on, weekdayName), ([later, , { weekday }]) => ({ weekday, later })),
    // "Friday week"
    as(inOrder(maybe(on), weekdayName, weeks), ([, { weekday }, later]) => ({ weekday, later })),
    as(inOrder(onThe, weekdayName, afterNext), ([, { weekday }]) => ({ weekday, later: 7 })),
  ),
  ({ weekday, later }) => sure({ ...weekdayIn(weekday), later }),
);

const nextWeek: Day = { kind: 'period', unit: 'week', ahead: 1 };
const weekday: Rule<SaidDay> = notBefore(
  as(
    inOrder(
      atOrOn,
      maybe(the),
      maybe(
        either(
          as(thisOne, () => 'this' as const),
          as(next, () => 'next' as const),
        ),
      ),
      weekdayName,
      maybe(thisOne),
      maybe(coming),
    ),
    ([led, , which, said, , isComing]) => ({
      day: {
        ...weekdayIn(said.weekday, which === 'next' ? nextWeek : undefined),
        ...(isComing && { which: 'coming' }),
      },
      bare: !(which ?? isComing) && (!led || said.isNumber),
    }),
  ),
  goneAfter,
);

/** "Tuesday 20", "Monday 6th" */
const weekdayAndDate: Rule<SaidDay> = notBefore(
  as(inOrder(onThe, weekdayName, either(lateNumber, ordinal)), ([, said, date]) =>
    sure({ ...partOf(any('month'), 'day', date), weekday: said.weekday }),
  ),
  monthName,
);

/** "At Christmas", "on the day of Arafah" */
export const feast: Rule<SaidDay> = as(
  inOrder(
    maybe(either(on, at)),
    maybe(dayLead),
    either(
      as(
        meaning((said) => said.feast),
        ([day, inMonthOf]): Day => partOf(monthOf(inMonthOf), 'day', day),
      ),
      as(
        meaning((said) => said.hijriFeast),
        (dates): Day => ({ kind: 'hijri', dates }),
      ),
    ),
  ),
  ([led, ledDay, said]) => ({ day: said, bare: !(led ?? ledDay) }),
);

function dated(day: number, inMonthOf: number, inYear?: Day): Day {
  return partOf(monthOf(inMonthOf, inYear), 'day', day);
}
const written: Rule<SaidDay> = either(
  as(
    inOrder(
      maybe(on),
      shaped(/^(\d{4})[-/](\d{1,2})[-/](\d{1,2})$/, ([, inYear, said, day]) =>
        dated(Number(day), Number(said) - 1, { kind: 'year', year: Number(inYear) }),
      ),
    ),
    ([, said]) => sure(said),
  ),
  // The day comes first, as in most of the world.
  as(
    inOrder(
      maybe(either(dayLead, on)),
      shaped(/^(\d{1,2})(?:\/|[.-](?=\d+[.-]))(\d{1,2})(?:[./-](\d{4}))?$/, ([, day, said, inYear]) => {
        const inMonthOf = isMonth(Number(said));
        const of: Day | undefined = inYear ? { kind: 'year', year: Number(inYear) } : undefined;
        return inMonthOf === null ? null : dated(Number(day), inMonthOf, of);
      }),
    ),
    ([led, day]): SaidDay => ({ day, bare: !led }),
  ),
);

const monthByNumber = word((said) => said.monthByNumber);
const ofMonth = word((said) => said.ofMonthByNumber);
const plus = word((said) => said.plus);
/** «يوم عشره تلاته», «يوم 10-3»: Egypt counts the months. But «يوم عشرين عشره الصبح» has an hour. */
const twoNumbers = notBefore(
  as(inOrder(monthByNumber, as(number, isDay), maybe(ofMonth), as(number, isMonth)), ([, day, , inMonthOf]) =>
    sure(dated(day, inMonthOf)),
  ),
  either(halfOfDay, inOrder(maybe(plus), fraction)),
);
/** «يوم تلات سته» is Tuesday at six. */
const dayAndMonth: Rule<SaidDay> = (words, from) =>
  weekdayName(words, from) ? null : twoNumbers(words, from);

/** "The 3rd of March", "March 3", "يوم 25 يناير" */
const dateInMonth: Rule<SaidDay> = either(
  dayAndMonth,
  as(inOrder(maybe(dayLead), onThe, dayOfMonth, maybe(of), hijriMonth), ([, , day, , inMonthOf]) =>
    sure(hijri(day, inMonthOf)),
  ),
  as(
    inOrder(maybe(dayLead), onThe, dayOfMonth, maybe(of), monthName, maybe(year)),
    ([, , day, , inMonthOf, inYear]) => sure(dated(day, inMonthOf, inYear)),
  ),
  notBefore(
    as(inOrder(maybe(on), monthName, maybe(the), dayOfMonth, maybe(year)), ([, inMonthOf, , day, inYear]) =>
      sure(dated(day, inMonthOf, inYear)),
    ),
    noDay,
  ),
);

/** "On the 22nd", "the day 31", "يوم خمسه و عشرين" */
const dateOfMonth: Rule<SaidDay> = notBefore(
  as(
    either(
      as(inOrder(maybe(on), dayLead, dayOfMonth), ([, , day]) => day),
      as(inOrder(onOrThe, ordinal), ([, day]) => day),
      as(inOrder(on, the, lateNumber), ([, , day]) => day),
    ),
    (day) => ({ day: partOf(any('month'), 'day', day), bare: true }),
  ),
  either(noDay, monthName),
);
/** "The 28 of this month" */
const numberOfMonth: Rule<SaidDay> = as(inOrder(onThe, dayOfMonth, of, whole), ([, day, , said]) => {
  const date = within(partOf(any('month'), 'day', day), said);
  return date && sure(date);
});

/** "The end of the month" is its last day, and that of a week its last working one. The start of a month is no single day. */
const edge: Rule<SaidDay> = as(
  inOrder(
    maybe(on),
    either(
      as(end, () => [-1, 3] as const),
      as(start, () => [1, 1] as const),
      as(mid, () => [MIDDLE, 2] as const),
    ),
    either(as(whole, sure), month),
  ),
  ([, [place, third], { day: of }]) => {
    if (of.kind === 'hijri') {
      const [[, inMonthOf]] = of.dates as [HijriDate];
      // Every other month ends with the 29th.
      return sure(hijri(place < 0 ? 29 : place, inMonthOf));
    }
    const length = lengthOf(of);
    if (length === 'week' && place < 2)
      return sure({ ...partOf(of, place < 0 ? 'workday' : 'day', place), third });
    if (place === MIDDLE && length !== 'month') return null;
    return sure({ ...partOf(of, 'day', place), third });
  },
);

const weekendOf = (of = any('week')) => partOf(of, 'weekend');
const weekend: Rule<SaidDay> = as(
  inOrder(onThe, maybe(thisOne), maybe(next), weekendWord, maybe(goneAfter)),
  ([, , isNext, , isOver]) =>
    sure({ ...weekendOf(isNext ? nextWeek : undefined), ...(isOver && { which: 'last' }) }),
);

const place = either(
  as(last, () => -1),
  ordinal,
  meaning((said) => said.place),
);
const anyWeekday = either(
  as(weekdayName, (said) => said.weekday),
  meaning((said) => said.weekdayEach),
);
/** "The last Friday", "the first working day", of a month that is yet to be said */
export const placedDay: Rule<Part> = as(
  inOrder(
    onThe,
    place,
    either(
      anyWeekday,
      as(workday, () => 'workday' as const),
      as(weekendWord, () => 'weekend' as const),
      as(unit, (said) => (said === 'week' || said === 'day' ? said : null)),
    ),
  ),
  ([, count, part]) => partOf(any('month'), part, count),
);
const placedAfter: Rule<Part> = either(
  as(inOrder(weekdayName, lastAfter), ([{ weekday: said }]) => partOf(any('month'), said, -1)),
  as(
    inOrder(
      unit,
      either(
        as(lastAfter, () => -1),
        ordinalWord,
      ),
    ),
    ([said, count]) => (said === 'week' ? partOf(any('month'), said, count) : null),
  ),
);
/** "The last Friday of the month", "the first Monday in March", "the next working day" */
const placed: Rule<SaidDay> = either(
  // «تاني يوم العيد»
  as(inOrder(onThe, place, unit, maybe(of), feast), ([, count, said, , { day: first }]) =>
    said === 'day' && count > 0 ? sure({ ...first, later: count - 1 }) : null,
  ),
  as(inOrder(placedDay, maybe(of), whole), ([said, , of]) => sure({ ...said, of })),
  // «الخميس الاخير من شهر ابريل», «الاسبوع الاول من يناير»
  as(inOrder(maybe(on), placedAfter, maybe(of), whole), ([, said, , of]) => sure({ ...said, of })),
  as(either(inOrder(onThe, next, workday), inOrder(onThe, workday, coming)), () =>
    sure({ ...partOf({ kind: 'period', unit: 'day' }, 'workday'), which: 'coming' }),
  ),
);
/** "On the second Friday", "the last working day" */
const placedInAny: Rule<SaidDay> = as(placedDay, (said) =>
  said.place > 0 && (typeof said.part === 'number' || said.part === 'workday') ? sure(said) : null,
);

/** "Last Friday", "الجمعه اللي فاتت", "last weekend" */
const latest: Rule<SaidDay> = as(
  either(
    as(inOrder(maybe(on), lastOne, anyWeekday), ([, , said]) => weekdayIn(said)),
    as(inOrder(maybe(on), lastOne, weekendWord), () => weekendOf()),
    as(inOrder(maybe(on), lastOne, monthName), ([, , said]) => monthOf(said)),
    as(inOrder(maybe(on), monthName, goneAfter), ([, said]) => monthOf(said)),
    as(inOrder(onThe, weekdayName, beforeLast), ([, { weekday: said }]) => ({
      ...weekdayIn(said),
      later: -7,
    })),
    as(inOrder(number, pluralDay, ago), ([count, said]) => ({ ...weekdayIn(said), later: 7 - 7 * count })),
    as(inOrder(maybe(on), weekdayName, goneAfter), ([, { weekday: said }]) => weekdayIn(said)),
  ),
  (said) => sure({ ...said, which: 'last' }),
);

/** "Friday of next week", "Thursday next week", "the 3rd of the month" */
const ofWhole: Rule<SaidDay> = as(
  inOrder(
    either(weekday, dateOfMonth),
    either(
      counted,
      as(inOrder(of, whole), ([, said]) => said),
    ),
  ),
  ([{ day: part }, said]) => {
    const placedIn = within(part, said);
    return placedIn && sure(placedIn);
  },
);

export const day: Rule<SaidDay> = either(
  placed,
  placedInAny,
  longTime,
  ofWhole,
  latest,
  written,
  dateInMonth,
  numberOfMonth,
  dateOfMonth,
  weekdayInWeeks,
  edge,
  inWhole,
  weekend,
  feast,
  ahead,
  weekdayAndDate,
  weekday,
);

/** Days that hold a word which elsewhere says how long before or after: "the week after next". */
export const wholeDay: Rule<SaidDay> = either(
  placed,
  dateInMonth,
  // "A week tomorrow", "tomorrow week"
  as(inOrder(weeks, maybe(either(after, on)), aheadDays), ([later, , days]) => sure(inDays(days + later))),
  as(inOrder(aheadDays, weeks), ([days, later]) => sure(inDays(days + later))),
  // "In two Fridays"
  notBefore(
    as(inOrder(maybe(on), number, pluralDay, maybe(fromNow)), ([, count, said]) =>
      count > 0 ? sure({ ...weekdayIn(said), later: 7 * (count - 1) }) : null,
    ),
    ago,
  ),
  // "اليوم الثاني" is not today.
  as(inOrder(dayLead, ordinal), ([, date]) => sure(partOf(any('month'), 'day', date))),
  namedDay,
  as(inOrder(maybe(on), counted), ([, said]) => sure(said)),
);

export { weekdayName };
