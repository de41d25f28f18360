// Longer times, which hold the days that are meant: "next week", "March 2028", "the last three days", "the first half of July",
// "last summer".
import { meaning, word } from '../words/lexicon.ts';
import type { Unit } from '../words/time-words.ts';
import { any, type Day, lengthOf, monthOf, partOf, type Period } from './calendar.ts';
import { digits, number } from './clock.ts';
import { count } from './length.ts';
import { as, either, inOrder, maybe, notBefore, type Rule, shaped } from './rule.ts';
import { unit } from './unit.ts';

export interface SaidDay {
  day: Day;
  /** Words like any others, unless another one for a time stands beside them. */
  bare: boolean;
}

const on = word((said) => said.on);
const the = word((said) => said.the);
const of = word((said) => said.of);
const next = word((said) => said.next);
const coming = word((said) => said.coming);
const lastOne = word((said) => said.lastOne);
const beforeLast = word((said) => said.beforeLast);
const few = word((said) => said.few);
const recently = word((said) => said.recently);
const inMonth = word((said) => said.inMonth);
const goneAfter = word((said) => said.goneAfter);
const periodName = meaning((said) => said.period);
const monthName = meaning((said) => said.month);
const ordinalWord = meaning((said) => said.ordinal);
export const halfOfDay = either(
  meaning((said) => [...said.part, ...said.partBeside, ...said.prayer]),
  meaning((said) => said.halfOfDay),
);
export const onThe = inOrder(maybe(on), maybe(the));

export const isDay = (value: number) => (value >= 1 && value <= 31 ? value : null);
export const ordinal = as(
  either(
    ordinalWord,
    shaped(/^(\d{1,2})(?:st|nd|rd|th)$/, ([, said]) => Number(said)),
  ),
  isDay,
);
export const sure = (day: Day): SaidDay => ({ day, bare: false });

/** "Next week", "last month", "السنه اللي فاتت", "the week before last" */
export const counted: Rule<Day> = either(
  as(inOrder(maybe(the), periodName), ([, [said, ahead]]) => periodOf(said, ahead)),
  as(
    inOrder(
      maybe(the),
      unit,
      either(
        as(beforeLast, () => -2),
        as(goneAfter, () => -1),
      ),
    ),
    ([, said, ahead]) => periodOf(said, ahead),
  ),
);
const yearFromNow = as(counted, (said) => (lengthOf(said) === 'year' ? said : null));

/** Before that, four digits are rather a clock time. */
const isYear = (value: number) => (value >= 1960 && value < 2100 ? value : null);
const yearLead = word((said) => said.yearLead);
/** "2027", «سنه 2027» */
export const year: Rule<Day> = as(inOrder(maybe(yearLead), as(digits, isYear)), ([, said]) => ({
  kind: 'year',
  year: said,
}));
export const isMonth = (value: number) => (value >= 1 && value <= 12 ? value - 1 : null);
/** «شهر سبعه» is July, and «شهر سبعه الصبح» has an hour. */
const monthByName = either(
  monthName,
  notBefore(
    as(
      inOrder(
        word((said) => said.monthNumber),
        as(number, isMonth),
      ),
      ([, said]) => said,
    ),
    halfOfDay,
  ),
);
/** "March", "March 2028", "March of last year" */
const namedMonth: Rule<Day> = as(
  inOrder(
    monthByName,
    maybe(
      either(
        year,
        as(inOrder(maybe(of), yearFromNow), ([, said]) => said),
      ),
    ),
  ),
  ([month, inYear]) => monthOf(month, inYear),
);

const isPeriod = (said: Unit): said is Period => said === 'week' || said === 'month' || said === 'year';
function periodOf(said: Unit, ahead?: number): Day | null {
  return isPeriod(said) ? { kind: 'period', unit: said, ...(ahead !== undefined && { ahead }) } : null;
}
/** "The month" is this one, or another when the day that is meant is over. */
export const whole: Rule<Day> = either(
  counted,
  as(inOrder(maybe(inMonth), namedMonth), ([, said]) => said),
  as(inOrder(maybe(the), unit), ([, said]) => periodOf(said)),
  year,
);

const A_FEW = 5;
/** Those of today */
const LAST_HOURS: Day = { kind: 'past', unit: 'day', count: 1 };
const RECENT: Day = { kind: 'past', unit: 'week', count: 2 };
/** "The last" three days. «اخر الشهر» is its end. */
const lastOnes: Rule<true> = (words, from) => {
  const read = lastOne(words, from);
  return words[read?.next ?? from]?.text.startsWith('ال') ? null : read;
};
const lastPeriods: Rule<SaidDay> = as(
  either(
    as(
      inOrder(
        lastOnes,
        meaning((said) => said.length),
      ),
      ([, said]) => said,
    ),
    as(
      inOrder(
        lastOnes,
        maybe(
          either(
            as(few, () => A_FEW),
            count,
          ),
        ),
        notBefore(unit, monthName),
      ),
      ([, amount, said]) => (amount === undefined && !isPeriod(said) ? null : ([amount ?? 1, said] as const)),
    ),
  ),
  ([amount, said]) =>
    sure(
      said === 'day' || isPeriod(said)
        ? { kind: 'past', unit: said, count: Math.max(1, Math.floor(amount)) }
        : LAST_HOURS,
    ),
);
const lately: Rule<SaidDay> = as(recently, () => sure(RECENT));

export const hijriMonth = meaning((said) => said.hijriMonth);
export const hijri = (day: number, month: number): Day => ({ kind: 'hijri', dates: [[day, month]] });
const wholeHijriMonth = (month: number): Day => ({ kind: 'hijri', dates: [[1, month]], isMonth: true });

/** "March", where something else says that it is a time */
export const month: Rule<SaidDay> = either(
  as(namedMonth, sure),
  as(hijriMonth, (said) => sure(wholeHijriMonth(said))),
);
/** "In March", "next April", "in 2029" */
export const inWhole: Rule<SaidDay> = either(
  as(inOrder(inMonth, month), ([, said]) => said),
  as(inOrder(yearLead, year), ([, said]) => ({ day: said, bare: true })),
  as(inOrder(maybe(on), counted), ([, said]) => sure(said)),
);

const halfWord = meaning((said) => said.fraction);
const isShare = (minutes: number) => (minutes === 30 ? 'half' : minutes === 15 ? 'quarter' : null);
/** "The first half of July", "the second quarter", «النصف الاول من يوليو» */
const share: Rule<SaidDay> = as(
  inOrder(
    onThe,
    either(
      as(inOrder(ordinal, halfWord), ([count, said]) => ({ count, said })),
      as(inOrder(halfWord, ordinal), ([said, count]) => ({ count, said })),
    ),
    maybe(inOrder(maybe(of), whole)),
  ),
  ([, { count, said }, inWholeOf]) => {
    const part = isShare(said);
    if (!part || (part === 'half' && !inWholeOf)) return null;
    return { day: partOf(inWholeOf?.[1] ?? any('year'), part, count), bare: !inWholeOf };
  },
);

const season: Rule<SaidDay> = as(
  inOrder(
    maybe(on),
    maybe(the),
    maybe(
      either(
        as(lastOne, () => 'last' as const),
        as(next, () => 'coming' as const),
      ),
    ),
    meaning((said) => said.season),
    maybe(
      either(
        as(goneAfter, () => 'last' as const),
        as(coming, () => 'coming' as const),
      ),
    ),
  ),
  ([led, , which, first, behind]) => {
    const turned = which ?? behind;
    const summer = { ...partOf(any('year'), 'month', first + 1), count: 3 };
    return led || turned ? sure(turned ? { ...summer, which: turned } : summer) : null;
  },
);

/** "Last summer", "the first half of July", "the last three days" */
export const longTime = either(share, season, lastPeriods, lately);
