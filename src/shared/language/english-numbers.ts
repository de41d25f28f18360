// The English words for numbers.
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

/** "Forty-five", "forty five" and "45" are 45. Not a number for anything else. */
export function spokenNumber(said: string): number {
  return NUMBERS_BELOW_HUNDRED.get(said.replace('-', ' ')) ?? Number(said);
}
