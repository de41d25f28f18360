// The English words for numbers, and the number that several of them say together.
import { splitWords } from '../text/strings.ts';

/** From zero on: a word's position is its value. */
export const UNITS = splitWords(`
  zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen`);
export const TENS = splitWords('twenty thirty forty fifty sixty seventy eighty ninety');

/** Those of one word, up to ninety. */
export const ENGLISH_NUMBERS: ReadonlyMap<string, number> = new Map([
  ...UNITS.map((word, value) => [word, value] as const),
  ...TENS.map((word, at) => [word, 10 * (at + 2)] as const),
]);

export function belowHundred(value: number, joint = ' '): string {
  const unit = value % 10 ? [UNITS[value % 10]] : [];
  return UNITS[value] ?? [TENS[Math.floor(value / 10) - 2], ...unit].join(joint);
}

/** From zero to ninety-nine, with a blank in "forty five". */
export const NUMBERS_BELOW_HUNDRED: ReadonlyMap<string, number> = new Map(
  Array.from({ length: 100 }, (_, value) => [belowHundred(value), value]),
);

export const SCALES = new Map([
  ['hundred', 100],
  ['thousand', 1e3],
  ['million', 1e6],
  ['billion', 1e9],
]);

type WordKind = 'unit' | 'tens' | 'scale';

function mayAddUnit(unit: number, last: WordKind | undefined): boolean {
  if (unit === 0) return last === undefined;
  return last !== 'unit' && !(unit >= 10 && last === 'tens');
}

/** "two thousand twenty four" gives "2024". Words that are not one number, like "nineteen ninety", give nothing. */
export function spokenNumber(text: string): string | undefined {
  const said = text.trim().toLowerCase();
  if (/^[\d.,]+$/.test(said)) return said.replaceAll(',', '');
  let total = 0;
  let group = 0;
  let last: WordKind | undefined;
  for (const word of said.replace(/^an?\s+/, '').split(/[\s-]+(?:and\s+)?/)) {
    const unit = /^\d+$/.test(word) ? Number(word) : UNITS.indexOf(word);
    const scale = SCALES.get(word);
    if (unit >= 0 && mayAddUnit(unit, last)) {
      group += unit;
      last = 'unit';
    } else if (TENS.includes(word) && last !== 'unit' && last !== 'tens') {
      group += (TENS.indexOf(word) + 2) * 10;
      last = 'tens';
    } else if (scale && !(scale === 100 && group >= 100)) {
      const scaled = (group || 1) * scale;
      group = scale === 100 ? scaled : 0;
      total += scale === 100 ? 0 : scaled;
      last = 'scale';
    } else {
      return undefined;
    }
  }
  return Number.isSafeInteger(total + group) ? String(total + group) : undefined;
}

/** Digits said one by one: "oh five" gives "05", and "double four" "44". */
export function spokenDigits(text: string): string | undefined {
  const digits = text
    .toLowerCase()
    .replace(/\bdouble (\w+)/g, '$1 $1')
    .replace(/\btriple (\w+)/g, '$1 $1 $1')
    .split(/[\s,-]+/)
    .map((word) => (/^\d$/.test(word) ? Number(word) : UNITS.indexOf(word === 'oh' ? 'zero' : word)));
  return digits.every((digit) => digit >= 0 && digit <= 9) ? digits.join('') : undefined;
}

const DIGIT = `(?:${UNITS.slice(1, 10).join('|')})`;
const IN_TWOS = new RegExp(
  String.raw`\b(?:${UNITS.slice(10).join('|')}|(?:${TENS.join('|')})(?:[\s-]+${DIGIT})?|${DIGIT}\s+hundred)\b`,
  'gi',
);

/** The same, with some of them in twos or hundreds: "nineteen eighty", "oh seven, twenty two, nine hundred" */
export function digitsReadOut(text: string): string | undefined {
  return spokenDigits(text.replace(IN_TWOS, (pair) => [...(spokenNumber(pair) ?? pair)].join(' ')));
}
