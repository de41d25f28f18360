// How long something takes: "forty minutes", "an hour and a half", "ساعه الا ربع".
import type { Unit } from '../words/time-words.ts';
import { meaning, word } from '../words/lexicon.ts';
import { number } from './clock.ts';
import { as, either, inOrder, many, maybe, notBefore, type Rule, shaped } from './rule.ts';
import { oneUnit, unit } from './unit.ts';

/** A month is as long as the calendar says, and so is a day on which the clocks change. */
export interface Length {
  minutes: number;
  days: number;
  months: number;
}

export const UNITS: Record<Unit, Length> = {
  second: { minutes: 1 / 60, days: 0, months: 0 },
  minute: { minutes: 1, days: 0, months: 0 },
  hour: { minutes: 60, days: 0, months: 0 },
  day: { minutes: 0, days: 1, months: 0 },
  week: { minutes: 0, days: 7, months: 0 },
  month: { minutes: 0, days: 0, months: 1 },
  year: { minutes: 0, days: 0, months: 12 },
};

const plus = word((said) => said.plus);
const plusPart = word((said) => said.plusPart);
const less = word((said) => said.less);
const of = word((said) => said.of);
const half = word((said) => said.half);
const more = word((said) => said.more);
const or = word((said) => said.or);
const fraction = meaning((said) => said.fraction);
const one = shaped(/^an?$/, () => 1);
const decimal = shaped(/^\d{1,4}\.\d$/, ([said]) => Number(said));
export const count = either(
  meaning((said) => said.count),
  number,
  decimal,
);
/** "Five or ten minutes": better early than late. */
const countOrMore = either(
  as(inOrder(count, or, count), ([first]) => first),
  count,
);

/** Half a day is twelve hours; half a week three and a half days. */
export function lengthOf(amount: number, { minutes, days, months }: Length): Length {
  const whole = Math.floor(amount * days);
  return {
    minutes: amount * minutes + (amount * days - whole) * 24 * 60,
    days: whole,
    months: Math.round(amount * months),
  };
}

export function sum(first: Length, second: Length): Length {
  return {
    minutes: first.minutes + second.minutes,
    days: first.days + second.days,
    months: first.months + second.months,
  };
}

/** "Half an hour", "three quarters of an hour", "ربع ساعه" */
export const partOfUnit: Rule<Length> = as(
  inOrder(fraction, maybe(of), maybe(one), oneUnit),
  ([minutes, , , said]) =>
    said === 'hour' || said === 'minute' || said === 'day' ? lengthOf(minutes / 60, UNITS[said]) : null,
);

interface Counted {
  amount: number;
  unit: Unit;
}

/** "Two and a half hours", "10 minutes", "ساعتين" */
const counted: Rule<Counted> = either(
  as(
    inOrder(countOrMore, maybe(inOrder(plusPart, maybe(one), half)), maybe(more), unit),
    ([amount, andHalf, , said]): Counted => ({ amount: amount + (andHalf ? 0.5 : 0), unit: said }),
  ),
  as(
    meaning((said) => said.length),
    ([amount, said]): Counted => ({ amount, unit: said }),
  ),
);

/** "… and a half", "… less a quarter": of the unit before it */
const andPart: Rule<number> = as(
  inOrder(
    either(
      as(either(plus, plusPart), () => 1),
      as(less, () => -1),
    ),
    notBefore(fraction, either(one, unit, of)),
  ),
  ([side, minutes]) => (side * minutes) / 60,
);
/** "… and twenty minutes", "… less ten minutes", "… and half an hour" */
const andLength: Rule<Length> = as(
  inOrder(
    maybe(
      either(
        as(either(plus, plusPart), () => 1),
        as(less, () => -1),
      ),
    ),
    either(
      partOfUnit,
      as(inOrder(count, unit), ([amount, said]) => lengthOf(amount, UNITS[said])),
    ),
  ),
  ([side = 1, said]) => lengthOf(side, said),
);
/** "… and twenty", "ساعه و عشره": of the next smaller unit. Other numbers may count something else. */
const few = notBefore(
  as(number, (said) => (said % 5 === 0 && said < 60 ? said : null)),
  unit,
);
const andFew = as(inOrder(either(plus, plusPart), few), ([, said]) => said);
/** "ساعه و نص و خمسه" */
const andPartAndFew = as(inOrder(andPart, andFew), ([part, more]) => part + more / 60);

/** "One hour twenty" */
const hoursAndFew: Rule<Counted> = as(
  inOrder(counted, either(andFew, few)),
  ([{ amount, unit: said }, more]) =>
    said === 'hour' || said === 'minute' ? { amount: amount + more / 60, unit: said } : null,
);

function withMore(first: Rule<Counted>): Rule<Length> {
  return as(
    inOrder(first, many(either(andPartAndFew, andPart)), many(andLength)),
    ([{ amount, unit: said }, parts, more]) =>
      more.reduce(
        sum,
        lengthOf(
          parts.reduce((total, part) => total + part, amount),
          UNITS[said],
        ),
      ),
  );
}

/** "ساعه" has no number of its own. */
const single = as(oneUnit, (said): Counted => ({ amount: 1, unit: said }));
/** The word for a unit alone also stands before a clock time: "ساعه خمسه". */
const singleAndMore: Rule<Length> = either(
  as(inOrder(single, andFew), ([{ unit: said }, more]) =>
    said === 'hour' || said === 'minute' ? lengthOf(1 + more / 60, UNITS[said]) : null,
  ),
  (words, at) => {
    const read = withMore(single)(words, at);
    return read && read.next > at + 1 ? read : null;
  },
);

export const length: Rule<Length> = either(partOfUnit, withMore(either(hoursAndFew, counted)), singleAndMore);

/** Also without its number, as after "in": "بعد ساعه" */
export const lengthOfOne: Rule<Length> = either(length, withMore(single));

const A_BIT: Length = { minutes: 15, days: 0, months: 0 };
export const aBit: Rule<Length> = as(
  word((said) => said.aBit),
  () => A_BIT,
);

/** The moment so much later, or earlier with `side` -1. */
export function shifted(time: number, { minutes, days, months }: Length, side: 1 | -1 = 1): number {
  const date = new Date(time);
  if (months) {
    const day = date.getDate();
    date.setDate(1);
    date.setMonth(date.getMonth() + side * months);
    const last = new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate();
    date.setDate(Math.min(day, last));
  }
  if (days) date.setDate(date.getDate() + side * days);
  return date.getTime() + side * Math.round(minutes * 60) * 1000;
}
