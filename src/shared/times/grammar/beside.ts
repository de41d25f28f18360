// Times that are told by another one, which stands beside them or elsewhere in the text: "an hour before", "a week before
// Christmas", "قبل الاجتماع ب ساعه", "the evening before".
import { word } from '../words/lexicon.ts';
import { type Clock, clock, number } from './clock.ts';
import { type Day } from './calendar.ts';
import { day, feast } from './day.ts';
import { month, ordinal } from './whole.ts';
import { aBit, length, lengthOfOne, type Length } from './length.ts';
import { partOfDay, type SaidPart } from './part.ts';
import { as, either, inOrder, maybe, notBefore, type Rule } from './rule.ts';

export interface Offset {
  length: Length;
  side: 1 | -1;
}

/** The other time, as far as it stands here. */
interface BesideTime {
  clock?: Clock;
  part?: SaidPart;
  day?: Day;
  offset?: Offset;
}

const before = word((said) => said.before);
const after = word((said) => said.after);
const previous = word((said) => said.previous);
const previousPart = word((said) => said.previousPart);
const sameDay = word((said) => said.sameDay);
const eveOf = word((said) => said.eveOf);
const by = word((said) => said.by);
const the = word((said) => said.the);
const that = word((said) => said.that);

const DAY_BEFORE: Offset = { length: { minutes: 0, days: 1, months: 0 }, side: -1 };
const SAME_DAY: Offset = { length: { minutes: 0, days: 0, months: 0 }, side: 1 };

/** "The previous day", "on the day" */
export const dayOfAnother: Rule<Offset> = either(
  as(previous, () => DAY_BEFORE),
  as(sameDay, () => SAME_DAY),
);

export const side = either(
  as(before, () => -1 as const),
  as(after, () => 1 as const),
);
/** "An hour before", "the day before", "قبلها ب ساعه" */
export const offset: Rule<Offset> = either(
  as(inOrder(maybe(the), either(lengthOfOne, aBit), side, maybe(that)), ([, said, to]) => ({
    length: said,
    side: to,
  })),
  as(inOrder(side, by, lengthOfOne), ([to, , said]) => ({ length: said, side: to })),
  // "Remind me before two days", as a second language has it
  as(inOrder(before, length), ([, said]) => ({ length: said, side: -1 as const })),
);

const anything: Rule<true> = (words, at) => (words[at] ? { value: true, next: at + 1 } : null);

/** "قبل الاجتماع ب ساعه": what it is before may be a time itself, or a word or two that name it. */
function beforeThing(thing: Rule<BesideTime>): Rule<BesideTime> {
  return as(inOrder(side, thing, by, lengthOfOne), ([to, anchor, , said]) => ({
    ...anchor,
    offset: { length: said, side: to },
  }));
}
/** "A week before Ramadan" */
const besideMonth: Rule<BesideTime> = notBefore(
  as(inOrder(lengthOfOne, side, month), ([said, to, { day: first }]) => ({
    day: first,
    offset: { length: said, side: to },
  })),
  either(ordinal, number),
);

/** "قبل ميعاد الساعه اتنين ب عشر دقايق" */
const LONGEST_NAME = 3;
const timeOfThing: Rule<BesideTime> = (words, from) => {
  for (let at = from; at <= from + LONGEST_NAME; at++) {
    const read = either(
      as(inOrder(either(day, month), maybe(clock)), ([said, hour]) => ({
        day: said.day,
        ...(hour && { clock: hour }),
      })),
      as(clock, (said) => ({ clock: said })),
    )(words, at);
    if (read) return read;
  }
  return null;
};

/** "قبل الدوام ب ساعه": its hour has a name of its own. */
const besidePart: Rule<BesideTime> = (words, from) => {
  const to = side(words, from);
  const read = to && inOrder(partOfDay, by, lengthOfOne)(words, from);
  if (!read) return null;
  const [part, , said] = read.value;
  return { value: { part, offset: { length: said, side: to.value } }, next: read.next };
};

const offsetBehind = either(
  besidePart,
  besideMonth,
  beforeThing(timeOfThing),
  beforeThing(as(partOfDay, (part) => ({ part }))),
  beforeThing(as(anything, () => ({}))),
  beforeThing(as(inOrder(anything, anything), () => ({}))),
);

/** "After the weekend", "بعد يوم 20" */
const dayAfter: Rule<BesideTime> = as(inOrder(after, day), ([, said]) =>
  said.day.kind === 'part' && said.day.part === 'weekend'
    ? { day: { ...said.day, over: true } }
    : said.day.kind === 'period'
      ? null
      : { day: said.day, offset: { ...DAY_BEFORE, side: 1 } },
);

/** "The evening before", "the previous evening" */
const partBefore: Rule<BesideTime> = as(
  either(
    // "الرابعه عصرا قبل الموعد ب ساعه" says how long before.
    notBefore(
      as(inOrder(maybe(the), notBefore(partOfDay, partOfDay), before, maybe(that)), ([, part]) => part),
      by,
    ),
    as(inOrder(previousPart, partOfDay), ([, part]) => part),
  ),
  (part) => ({ part, offset: DAY_BEFORE }),
);

/** "ليله العيد" */
const evening: Rule<BesideTime> = as(inOrder(eveOf, feast), ([, said]) => ({
  day: said.day,
  part: { part: 'night', today: false, bare: false },
  offset: DAY_BEFORE,
}));

export const besideAnother: Rule<BesideTime> = either(evening, offsetBehind, dayAfter, partBefore);
