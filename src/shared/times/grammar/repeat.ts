// How often something is to come again: "every weekday", "Mondays and Thursdays", "كل اسبوعين".
import type { Unit } from '../words/time-words.ts';
import { meaning, word } from '../words/lexicon.ts';
import { weekendDays, workingDays } from '../home.ts';
import { day, weekdayName } from './day.ts';
import { ordinal } from './whole.ts';
import { count, length, partOfUnit } from './length.ts';
import { partOfDay } from './part.ts';
import { as, either, inOrder, many, maybe, notBefore, type Rule } from './rule.ts';
import { unit } from './unit.ts';

export interface Rhythm {
  every: Unit | 'workday';
  /** 2 for "every other". */
  count: number;
  /** 0 is Sunday. */
  weekdays?: readonly number[];
  /** An end was said, which no reminder has. */
  ends?: true;
  /** "Twice a day" does not say at which hours. */
  isOpen?: true;
}

const WEEK: readonly number[] = [0, 1, 2, 3, 4, 5, 6];
const DAYS_IN_WEEK = WEEK.length;

const every = word((said) => said.every);
const other = word((said) => said.other);
const daysOf = word((said) => said.daysOf);
const workday = word((said) => said.workday);
const and = word((said) => said.and);
const at = word((said) => said.at);
const on = word((said) => said.on);
const from = word((said) => said.from);
const until = word((said) => said.until);
const untilThen = word((said) => said.untilThen);
const near = word((said) => said.near);
const next = word((said) => said.next);
const comingPeriod = meaning((said) => said.period);
const except = word((said) => said.except);
const times = meaning((said) => said.times);
const timesWord = word((said) => said.timesWord);
const per = word((said) => said.per);
const pluralDay = meaning((said) => said.weekdays);
const inWords = meaning((said) => said.repeat);
const weekends = word((said) => said.weekends);
const weekend = word((said) => said.weekend);
const the = word((said) => said.the);
const twoUnits = meaning((said) => said.length);

const anyDay = either(
  pluralDay,
  meaning((said) => said.weekdayEach),
  as(weekdayName, ({ weekday }) => weekday),
);

export function onDays(weekdays: readonly number[], weeks = 1): Rhythm {
  return { every: 'week', count: weeks, weekdays };
}

/** "Monday, Wednesday and Friday" */
function listOf(day: Rule<number>): Rule<number[]> {
  return as(
    inOrder(day, many(as(inOrder(maybe(and), maybe(on), day), ([, , more]) => more))),
    ([first, more]) => [first, ...more],
  );
}

/** "Monday" was said before it: ", Wednesday and Friday" */
const moreWeekdays: Rule<number[]> = as(inOrder(maybe(and), listOf(anyDay)), ([, days]) => days);

/** "… until Friday", "… for the next two weeks", "… this week" */
const ending: Rule<true> = either(
  as(inOrder(untilThen, day), () => true as const),
  as(inOrder(near, maybe(the), maybe(next), length), ([, , , { days, months }]) =>
    days + months > 0 ? true : null,
  ),
  as(comingPeriod, ([, ahead]) => (ahead === 0 ? true : null)),
);

/** What may still be said of it behind other words for the time. */
export function moreOfRhythm(rhythm: Rhythm): Rule<Rhythm> {
  const { weekdays } = rhythm;
  const ended = as(ending, (ends): Rhythm => ({ ...rhythm, ends }));
  return weekdays
    ? either(
        as(moreWeekdays, (days) => onDays([...weekdays, ...days])),
        ended,
      )
    : ended;
}

/** "Every other Friday", "every Monday and Thursday" */
const everyWeekday: Rule<Rhythm> = as(
  inOrder(every, maybe(other), listOf(notBefore(anyDay, unit))),
  ([, isOther, days]) => onDays(days, isOther ? 2 : 1),
);
const pluralDays: Rule<Rhythm> = as(inOrder(maybe(on), listOf(pluralDay)), ([, days]) => onDays(days));
/** «ايام الحد و التلات» */
const daysByName: Rule<Rhythm> = as(inOrder(maybe(on), daysOf, listOf(anyDay)), ([, , days]) => onDays(days));
/** "At weekends" */
const everyWeekend: Rule<Rhythm> = as(inOrder(maybe(either(at, on)), weekends), () => onDays(weekendDays()));

/** "From Sunday to Thursday" */
const dayRange: Rule<Rhythm> = as(
  inOrder(maybe(from), weekdayName, until, weekdayName),
  ([, first, , last]) => {
    const days = (last.weekday - first.weekday + DAYS_IN_WEEK) % DAYS_IN_WEEK;
    return days === 0
      ? null
      : onDays(Array.from({ length: days + 1 }, (_, day) => (first.weekday + day) % DAYS_IN_WEEK));
  },
);

const everyUnit: Rule<Rhythm> = either(
  as(inOrder(every, partOfUnit), ([, { minutes }]): Rhythm => ({ every: 'minute', count: minutes })),
  as(inOrder(every, workday), (): Rhythm => ({ every: 'workday', count: 1 })),
  as(
    inOrder(
      every,
      maybe(
        either(
          as(other, () => 2),
          ordinal,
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

/** "…, but not on Friday" */
export const exceptDays: Rule<readonly number[]> = as(
  inOrder(
    except,
    maybe(either(at, on)),
    either(
      as(inOrder(maybe(the), either(weekend, weekends)), () => weekendDays()),
      listOf(anyDay),
    ),
  ),
  ([, , days]) => days,
);

/** Null where a repeat has no days to leave out. */
export function withoutDays(rhythm: Rhythm, except: readonly number[]): Rhythm | null {
  const all = rhythm.weekdays ?? (rhythm.every === 'workday' ? workingDays() : WEEK);
  if (rhythm.count !== 1 || (rhythm.every !== 'day' && rhythm.every !== 'workday' && !rhythm.weekdays))
    return null;
  return onDays(all.filter((day) => !except.includes(day)));
}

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
    return period === 'day' ? { every: 'hour', count: HOURS_IN_DAY / said, isOpen: true } : null;
  },
);

/** Of "every morning" only the first word belongs here: the other says when. */
const everyPart: Rule<Rhythm> = (words, at) => {
  const read = every(words, at);
  return read && partOfDay(words, read.next) ? { value: { every: 'day', count: 1 }, next: read.next } : null;
};

export const repeat: Rule<Rhythm> = either(
  dayRange,
  timesPer,
  everyWeekend,
  as(inWords, ([times, said]): Rhythm => ({ every: said, count: times })),
  everyWeekday,
  everyUnit,
  everyPart,
  daysByName,
  pluralDays,
);
