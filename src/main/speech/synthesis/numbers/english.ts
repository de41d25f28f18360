// Numbers as they are said in English. Most stay in digits, which the voice reads well by itself.
import { belowHundred, UNITS } from '../../../../shared/language/english-numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { type Amount, isSayable, type NumberSpeech, wholeAndCents, withoutCommas } from './amounts.ts';

const SCALES = [
  [1e12, 'trillion'],
  [1e9, 'billion'],
  [1e6, 'million'],
  [1e3, 'thousand'],
] as const;
const IRREGULAR_ORDINALS: Record<string, string> = {
  one: 'first',
  two: 'second',
  three: 'third',
  five: 'fifth',
  eight: 'eighth',
  nine: 'ninth',
  twelve: 'twelfth',
};
const MONTHS = splitWords(
  'January February March April May June July August September October November December',
);

function belowThousand(value: number): string {
  if (value < 100) return belowHundred(value, '-');
  const rest = value % 100;
  return `${UNITS[Math.floor(value / 100)]} hundred${rest ? ` ${belowHundred(rest, '-')}` : ''}`;
}

export function englishNumber(value: number): string {
  let rest = Math.floor(Math.abs(value));
  if (!Number.isSafeInteger(rest)) return String(value);
  if (rest < 1000) return belowThousand(rest);
  const parts: string[] = [];
  for (const [scale, name] of SCALES) {
    if (rest < scale) continue;
    parts.push(englishNumber(Math.floor(rest / scale)), name);
    rest %= scale;
  }
  if (rest > 0) parts.push(belowThousand(rest));
  return parts.join(' ');
}

function englishOrdinal(value: number): string {
  return englishNumber(value).replace(
    /[a-z]+$/,
    (last) => IRREGULAR_ORDINALS[last] ?? (last.endsWith('y') ? `${last.slice(0, -1)}ieth` : `${last}th`),
  );
}

function isYear(digits: string): boolean {
  return /^\d{4}$/.test(digits) && Number(digits) >= 1100 && Number(digits) <= 2099;
}

/** Four digits are said in full: a voice would read "1234" as two pairs, like a year. */
function amountOf(written: string, { mayBeYear = false } = {}): string {
  if (mayBeYear && isYear(written)) return written;
  const digits = withoutCommas(written);
  return /^\d{4}$/.test(digits) && Number(digits) % 100 !== 0 ? englishNumber(Number(digits)) : digits;
}

function sayAmount({ digits, magnitude }: Amount): string {
  return magnitude ? `${withoutCommas(digits)} ${magnitude}` : amountOf(digits);
}

const isOne = (digits: string) => Number(withoutCommas(digits)) === 1;

export const ENGLISH: NumberSpeech = {
  date: (year, month, day) => `${MONTHS[month - 1]} ${englishOrdinal(day)}, ${year}`,
  telephone: (groups, hasPlus) =>
    (hasPlus ? 'plus ' : '') + groups.map((group) => [...group].join(' ')).join(', '),
  money({ english: { one, many, cent, cents } }, from, to) {
    if (to) return `${sayAmount(from)} to ${sayAmount(to)} ${many}`;
    const price = from.magnitude || !cent ? undefined : wholeAndCents(from.digits);
    if (!price) return `${sayAmount(from)} ${!from.magnitude && isOne(from.digits) ? one : many}`;
    const change = price.cents === 0 ? '' : `${price.cents} ${price.cents === 1 ? cent : cents}`;
    if (Number(price.whole) === 0) return change || `0 ${many}`;
    const whole = `${amountOf(price.whole)} ${isOne(price.whole) ? one : many}`;
    return change ? `${whole} and ${change}` : whole;
  },
  time(hour, minutes, half) {
    const suffix = half ? (half === 'morning' ? ' AM' : ' PM') : '';
    // "14 30" is said, but not "18 o'clock".
    if (minutes === 0) return hour > 12 && !half ? `${hour - 12} PM` : `${hour}${suffix || " o'clock"}`;
    return `${hour} ${minutes < 10 ? 'oh ' : ''}${minutes}${suffix}`;
  },
  percent: (from, to) => `${amountOf(from)}${to ? ` to ${amountOf(to)}` : ''} percent`,
  ordinal: (digits) => (isSayable(digits) ? englishOrdinal(Number(digits)) : digits),
  measure: (digits, { one, many }) => `${amountOf(digits)} ${isOne(digits) ? one : many}`,
  magnitude: sayAmount,
  range: (from, to) => `${amountOf(from, { mayBeYear: true })} to ${amountOf(to, { mayBeYear: true })}`,
  about: 'about ',
  plain: (digits) => (digits.includes(',') ? amountOf(digits) : digits),
};
