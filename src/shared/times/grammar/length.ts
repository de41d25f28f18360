// How long something takes: "forty minutes", "an hour and a half", "ساعه الا ربع".
import type { Unit } from '../words/time-words.ts';
import { meaning, word } from '../words/lexicon.ts';
import { number } from './clock.ts';
import { as, either, inOrder, many, maybe, notBefore, type Rule, shaped } from './rule.ts';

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
const unit = meaning((said) => said.unit);
const fraction = meaning((said) => said.fraction);
const one = shaped(/^an?$/, () => 1);
const decimal = shaped(/^\d{1,4}\.\d$/, ([said]) => Number(said));
export const count = either(
  meaning((said) => said.count),
  number,
  decimal,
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

function sum(first: Length, second: Length): Length {
  return {
    minutes: first.minutes + second.minutes,
    days: first.days + second.days,
    months: first.months + second.months,
  };
}

/** "Half an hour", "three quarters of an hour", "ربع ساعه" */
const partOfUnit: Rule<Length> = as(inOrder(fraction, maybe(of), maybe(one), unit), ([minutes, , , said]) =>
  said === 'hour' || said === 'minute' || said === 'day' ? lengthOf(minutes / 60, UNITS[said]) : null,
);

interface Counted {
  amount: number;
  unit: Unit;
}

/** "Two and a half hours", "10 minutes", "ساعتين" */
const counted: Rule<Counted> = either(
  as(
    inOrder(count, maybe(inOrder(plusPart, maybe(one), half)), maybe(more), unit),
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
/** "… and twenty minutes", "… less ten minutes" */
const andCounted: Rule<Length> = as(
  inOrder(
    maybe(
      either(
        as(either(plus, plusPart), () => 1),
        as(less, () => -1),
      ),
    ),
    count,
    unit,
  ),
  ([side = 1, amount, said]) => lengthOf(side * amount, UNITS[said]),
);

function withMore(first: Rule<Counted>): Rule<Length> {
  return as(inOrder(first, many(andPart), many(andCounted)), ([{ amount, unit: said }, parts, more]) =>
    more.reduce(
      sum,
      lengthOf(
        parts.reduce((total, part) => total + part, amount),
        UNITS[said],
      ),
    ),
  );
}

const oneUnit = as(unit, (said): Counted => ({ amount: 1, unit: said }));
/** "ساعه و نص" has no number of its own. */
const unitAndPart = as(inOrder(oneUnit, andPart), ([{ unit: said }, part]): Counted => ({
  amount: 1 + part,
  unit: said,
}));

export const length: Rule<Length> = either(partOfUnit, withMore(counted), withMore(unitAndPart));

/** Also without its number, as after "in": "بعد ساعه" */
export const lengthOfOne: Rule<Length> = either(length, withMore(oneUnit));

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
