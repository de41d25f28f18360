// What both languages need to read a number as it was written.

export type Magnitude = 'thousand' | 'million' | 'billion' | 'trillion';

/** An amount as written, such as "1,250.5", and the "million" or "M" after it. */
export interface Amount {
  digits: string;
  magnitude?: Magnitude;
}

/** Below this, a number is exact. A longer one is no amount that anybody says. */
const LONGEST = 15;

const MAGNITUDES: readonly (readonly [Magnitude, readonly string[]])[] = [
  ['thousand', ['thousand', 'k', 'ألف', 'آلاف']],
  ['million', ['million', 'm', 'mn', 'مليون', 'ملايين']],
  ['billion', ['billion', 'b', 'bn', 'مليار', 'مليارات']],
  ['trillion', ['trillion', 't', 'tn', 'تريليون', 'تريليونات']],
];

export function magnitudeOf(written: string | undefined): Magnitude | undefined {
  const word = written?.trim().toLowerCase() ?? '';
  return MAGNITUDES.find(([, forms]) => forms.includes(word))?.[0];
}

export function withoutCommas(digits: string): string {
  return digits.replaceAll(',', '');
}

export function isSayable(digits: string): boolean {
  return (/^\d*/.exec(withoutCommas(digits))?.[0].length ?? 0) <= LONGEST;
}

/** "5.50" as 5 and 50, for a price with exactly two decimals. */
export function wholeAndCents(digits: string): { whole: string; cents: number } | undefined {
  const [whole = '', decimals = ''] = withoutCommas(digits).split('.');
  return decimals.length === 2 ? { whole, cents: Number(decimals) } : undefined;
}

/** One language's way of saying what the rules find. */
export interface NumberSpeech {
  date(year: string, month: number, day: number): string;
  /** Each group is a run of digits. */
  telephone(groups: readonly string[], hasPlus: boolean): string;
  money(currency: Currency, from: Amount, to?: Amount): string;
  time(hour: number, minutes: number, half: 'morning' | 'afternoon' | undefined): string;
  percent(from: string, to?: string): string;
  ordinal(digits: string): string;
  measure(digits: string, unit: Unit): string;
  magnitude(amount: Amount): string;
  range(from: string, to: string): string;
  about: string;
  /** A number that no rule has taken. */
  plain(digits: string): string;
}

export interface Currency {
  written: readonly string[];
  english: { one: string; many: string; cent?: string; cents?: string };
  arabic: { one: string; two: string; cent?: string };
}

export interface Unit {
  written: readonly string[];
  one: string;
  many: string;
  arabic: string;
}
