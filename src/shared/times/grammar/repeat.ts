// How often something is to come again: "every weekday", "Mondays and Thursdays", "كل اسبوعين".
import type { Unit } from '../words/time-words.ts';
import { meaning, word } from '../words/lexicon.ts';
import { weekdayName } from './day.ts';
import { count } from './length.ts';
import { partOfDay } from './part.ts';
import { as, either, inOrder, many, maybe, notBefore, type Rule } from './rule.ts';

export interface Rhythm {
  every: Unit | 'workday';
  /** 2 for "every other". */
  count: number;
  /** 0 is Sunday. */
  weekdays?: readonly number[];
}

const DAYS_IN_WEEK = 7;

const every = word((said) => said.every);
const other = word((said) => said.other);
const workday = word((said) => said.workday);
const and = word((said) => said.and);
const on = word((said) => said.on);
const from = word((said) => said.from);
const until = word((said) => said.until);
const except = word((said) => said.except);
const times = meaning((said) => said.times);
const timesWord = word((said) => said.timesWord);
const per = word((said) => said.per);
const unit = meaning((said) => said.unit);
const pluralDay = meaning((said) => said.weekdays);
const inWords = meaning((said) => said.repeat);
const twoUnits = meaning((said) => said.length);

const anyDay = either(
  pluralDay,
  meaning((said) => said.weekdayEach),
  as(weekdayName, ({ weekday }) => weekday),
);

function onDays(first: number, more: readonly number[], weeks = 1): Rhythm {
  return { every: 'week', count: weeks, weekdays: [first, ...more] };
}

/** "Every other Friday", "every Monday and Thursday" */
const everyWeekday: Rule<Rhythm> = as(
  inOrder(every, maybe(other), notBefore(anyDay, unit), many(as(inOrder(and, anyDay), ([, day]) => day))),
  ([, isOther, first, more]) => onDays(first, more, isOther ? 2 : 1),
);
const pluralDays: Rule<Rhythm> = as(
  inOrder(maybe(on), pluralDay, many(as(inOrder(and, pluralDay), ([, day]) => day))),
  ([, first, more]) => onDays(first, more),
);

/** "From Sunday to Thursday" */
const dayRange: Rule<Rhythm> = as(
  inOrder(maybe(from), weekdayName, until, weekdayName),
  ([, first, , last]) => {
    const days = (last.weekday - first.weekday + DAYS_IN_WEEK) % DAYS_IN_WEEK;
    return days === 0
      ? null
      : onDays(
          first.weekday,
          Array.from({ length: days }, (_, day) => (first.weekday + day + 1) % DAYS_IN_WEEK),
        );
  },
);

const everyUnit: Rule<Rhythm> = either(
  as(inOrder(every, workday), (): Rhythm => ({ every: 'workday', count: 1 })),
  as(
    inOrder(
      every,
      maybe(
        either(
          as(other, () => 2),
          count,
        ),
      ),
      unit,
    ),
    ([, times = 1, said]) => ({
      every: said,
      count: times,
    }),
  ),
  as(inOrder(every, twoUnits), ([, [times, said]]) => ({ every: said, count: times })),
);

/** "Every day except Friday" */
const everyDayBut: Rule<Rhythm> = as(
  inOrder(every, unit, except, maybe(on), anyDay, many(as(inOrder(and, anyDay), ([, day]) => day))),
  ([, said, , , first, more]) => {
    const days = [0, 1, 2, 3, 4, 5, 6].filter((day) => day !== first && !more.includes(day));
    return said === 'day' && days[0] !== undefined ? onDays(days[0], days.slice(1)) : null;
  },
);

const HOURS_IN_DAY = 24;
/** "Twice a day" is every twelve hours. */
const timesPer: Rule<Rhythm> = as(
  inOrder(
    either(
      times,
      as(inOrder(count, timesWord), ([said]) => said),
    ),
    per,
    unit,
  ),
  ([said, , period]): Rhythm | null => {
    if (said === 1) return { every: period, count: 1 };
    return period === 'day' ? { every: 'hour', count: HOURS_IN_DAY / said } : null;
  },
);

/** Of "every morning" only the first word belongs here: the other says when. */
const everyPart: Rule<Rhythm> = (words, at) => {
  const read = every(words, at);
  return read && partOfDay(words, read.next) ? { value: { every: 'day', count: 1 }, next: read.next } : null;
};

export const repeat: Rule<Rhythm> = either(
  dayRange,
  everyDayBut,
  timesPer,
  everyWeekday,
  everyUnit,
  everyPart,
  pluralDays,
  as(inWords, (said): Rhythm => ({ every: said, count: 1 })),
);
