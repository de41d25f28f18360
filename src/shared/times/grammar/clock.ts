// Times of day as they are said: "half past five", "at 16:30", "7 in the morning", "الساعة خمسة إلا ربع".
import { meaning, word } from '../words/lexicon.ts';
import type { Doubt } from './doubt.ts';
import { as, either, inOrder, many, maybe, notBefore, type Rule, shaped } from './rule.ts';
import { unit } from './unit.ts';

export interface Clock {
  /** As it was said, up to 24. */
  hour: number;
  minute: number;
  half?: 'am' | 'pm';
  /** "07:30" is in the morning, unless something else is said. */
  hasZero?: true;
  /** "730", which may as well count or name something. */
  isVague?: true;
  /** "Between two and three" */
  isBetween?: true;
  doubt: Doubt;
}

const HOUR_MINUTES = 60;
const NOON = 12;
const EARLY = 7;

const at = word((said) => said.at);
const near = word((said) => said.near);
const past = word((said) => said.past);
const to = word((said) => said.to);
const plus = word((said) => said.plus);
const plusPart = word((said) => said.plusPart);
const less = word((said) => said.less);
const oClock = word((said) => said.oClock);
const roughly = word((said) => said.roughly);
const halfWord = word((said) => said.half);
const halfOfDay = meaning((said) => said.halfOfDay);
export const fraction = meaning((said) => said.fraction);
export const digits = shaped(/^\d{1,4}$/, ([said]) => Number(said));
export const number = either(
  meaning((said) => said.number),
  digits,
);

const upTo =
  (most: number, least = 0) =>
  (value: number) =>
    value >= least && value <= most ? value : null;

const namedHour = meaning((said) => said.namedHour);
/** "In the second" is rather of a list. */
const SECOND = 2;
export const hour = either(namedHour, as(number, upTo(24)));
const minuteUnit = as(unit, (said) => (said === 'minute' ? true : null));
const fewMinutes = as(number, upTo(59, 1));
const minutes = either(
  fraction,
  as(inOrder(fewMinutes, maybe(minuteUnit)), ([count]) => count),
);
/** "Nine and seven" are two numbers, unless it says minutes. */
const addedMinutes = either(
  fraction,
  as(inOrder(fewMinutes, minuteUnit), ([count]) => count),
  as(fewMinutes, (count) => (count % 5 === 0 ? count : null)),
);

interface Face {
  hour: number;
  minute: number;
  /** It can hardly be anything but a time. */
  isPlain?: boolean;
  /** It has a name that only hours have. */
  isNamed?: boolean;
  hasZero?: boolean;
  /** Its half of the day is said with it, and it counts up to 24. */
  isOfDay?: boolean;
  /** A number like any other, even behind "at". */
  isVague?: boolean;
}

function faceAt(hourSaid: number, minute: number, isPlain = false): Face {
  if (minute >= 0) return { hour: hourSaid, minute, isPlain };
  const before = hourSaid === 0 ? 23 : hourSaid === 1 ? 12 : hourSaid - 1;
  return { hour: before, minute: minute + HOUR_MINUTES, isPlain };
}

/** "16:30" and "0730", but not the beginning of "0100 123 4567" */
const written: Rule<Face> = notBefore(
  shaped(/^(\d{1,2}(?=[:.])|0\d)([:.]?)(\d\d)$/, ([, hourSaid = '', mark, minute]) =>
    Number(hourSaid) <= 24 && Number(minute) < HOUR_MINUTES
      ? {
          hour: Number(hourSaid),
          minute: Number(minute),
          isPlain: mark !== '.',
          hasZero: /^0[1-9]/.test(hourSaid),
        }
      : null,
  ),
  shaped(/^\d{3,}$/, () => true),
);

/** "1740" and "730", which may also count something or be a year */
const onlyDigits: Rule<Face> = shaped(/^([1-9]|[12]\d)([0-5]\d)$/, ([, hourSaid, minute]) =>
  Number(hourSaid) <= 24 ? { ...faceAt(Number(hourSaid), Number(minute)), isVague: true } : null,
);

/** "14h30" */
const hourAndMinutes: Rule<Face> = as(
  inOrder(
    hour,
    shaped(/^h$/, () => true),
    as(number, upTo(59)),
  ),
  ([hourSaid, , minute]) => faceAt(hourSaid, minute, true),
);

/** "Two to three" is an hour long, and "ten to three" one time. */
const minutesTo = either(
  fraction,
  as(inOrder(fewMinutes, minuteUnit), ([count]) => count),
  as(fewMinutes, (count) => ([5, 10, 20, 25].includes(count) ? count : null)),
);
const minutesBeside = either(
  as(inOrder(minutes, past), ([minute]) => minute),
  as(inOrder(minutesTo, to), ([minute]) => -minute),
);
/** "Ten past six", "quarter to three" */
const besideHour: Rule<Face> = as(inOrder(minutesBeside, hour), ([minute, hourSaid]) =>
  faceAt(hourSaid, minute, minute > 0 || minute % 15 === 0),
);

const namedByTime = meaning((said) => said.hourByName);
/** "Quarter to noon", "ten past midnight" */
const besideNamedHour: Rule<Face> = as(inOrder(minutesBeside, namedByTime), ([minute, hourSaid]) => ({
  ...faceAt(hourSaid, minute, true),
  isOfDay: true,
}));

/** "Half four", as the British say it for half past four */
const halfHour: Rule<Face> = as(inOrder(halfWord, hour), ([, hourSaid]) => faceAt(hourSaid, 30));

/** "Seven thirty", "eight oh five" */
const twoNumbers: Rule<Face> = as(
  inOrder(
    hour,
    either(
      as(number, upTo(59, 10)),
      as(
        inOrder(
          shaped(/^oh?$/, () => 0),
          number,
        ),
        ([, few]) => few,
      ),
    ),
  ),
  ([hourSaid, minute]) => faceAt(hourSaid, minute),
);

/** "Nine and a quarter", "خمسه و نص و خمسه", "سبعه الا تلت" */
const around: Rule<number> = either(
  // "Seven and quarter past seven" are two times.
  notBefore(
    as(inOrder(plusPart, either(fraction, as(number, upTo(59, 13)))), ([, minute]) => minute),
    either(past, to),
  ),
  as(inOrder(plus, addedMinutes), ([, minute]) => minute),
  as(inOrder(less, minutes), ([, minute]) => -minute),
);
const withMinutes: Rule<Face> = as(inOrder(hour, around, many(around)), ([hourSaid, first, more]) =>
  faceAt(
    hourSaid,
    [first, ...more].reduce((sum, minute) => sum + minute, 0),
  ),
);

const fullHour: Rule<Face> = either(
  as(namedHour, (hourSaid) => ({ ...faceAt(hourSaid, 0), isNamed: hourSaid !== SECOND })),
  as(hour, (hourSaid) => faceAt(hourSaid, 0)),
);

export const clockFace = either(
  written,
  onlyDigits,
  hourAndMinutes,
  besideNamedHour,
  besideHour,
  halfHour,
  twoNumbers,
  withMinutes,
  fullHour,
);
const noClock = either(
  unit,
  shaped(/^(?:people|of|per|percent|years?|times?|x)$/, () => true),
);

/** How surely what stands before the hour makes it one. */
const lead = either(
  as(at, () => 'at' as const),
  as(inOrder(near, at), () => 'at' as const),
  as(near, () => 'near' as const),
);

function doubtOf(
  led: 'at' | 'near' | undefined,
  { minute, isPlain, isNamed, isVague }: Face,
  isTold: boolean,
): Doubt {
  if (isVague && !isTold) return led === 'at' ? 'word' : 'number';
  if (led === 'at' || isPlain || isTold) return 'none';
  if (!led) return 'number';
  return isNamed || minute > 0 ? 'none' : 'word';
}

/** Whatever follows: "nine" of "nine of the evening", and of "nine people" too */
export const anyClock: Rule<Clock> = as(
  inOrder(maybe(lead), clockFace, maybe(oClock), maybe(roughly), maybe(halfOfDay)),
  ([led, said, sharp, vague, half]) => {
    const isTold = Boolean(sharp ?? vague ?? half);
    return {
      hour: said.hour,
      minute: said.minute,
      ...(half && { half }),
      ...(said.isOfDay && said.hour <= NOON && { half: said.hour < NOON ? 'am' : 'pm' }),
      ...(said.hasZero && { hasZero: true }),
      ...(said.isVague && !isTold && { isVague: true }),
      doubt: doubtOf(led, said, isTold),
    };
  },
);
const until = word((said) => said.until);
/** "9:00-12:00", but not "twenty-second" */
const dash: Rule<true> = (words, next) =>
  /^[-–—]$/.test(words[next]?.marks ?? '') &&
  /\d$/.test(words[next - 1]?.text ?? '') &&
  /^\d/.test(words[next]?.text ?? '')
    ? { value: true, next }
    : null;

/** "Two to three", "9:00-12:00": it begins at the first. "11 to 2 pm" begins in the morning. */
/** "Nine to twelve" begins in the morning. */
export const spansNoon = (first: Clock, last: Clock) =>
  first.hour >= EARLY && first.hour < NOON && (last.hour === NOON || last.hour < first.hour);
const clockSpan: Rule<Clock> = as(inOrder(anyClock, either(until, dash), anyClock), ([first, , last]) => {
  const isSameHalf = first.hour % NOON <= last.hour % NOON;
  const half = last.half && (isSameHalf ? last.half : last.half === 'pm' ? 'am' : 'pm');
  return {
    ...(half && { half }),
    ...(spansNoon(first, last) && { hasZero: true as const }),
    ...first,
    doubt: last.half || last.doubt === 'none' ? last.doubt : first.doubt,
  };
});
export const clock = notBefore(either(clockSpan, anyClock), noClock);

/** "At quarter past", of the hour that was named before */
export const pastHour: Rule<number> = notBefore(
  as(
    inOrder(
      maybe(lead),
      meaning((said) => said.pastHour),
    ),
    ([, minute]) => minute,
  ),
  either(hour, namedByTime),
);
