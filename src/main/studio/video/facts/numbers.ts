// Reads the numbers in an English or Arabic text, and tells when two of them say the same.
import { isFiniteNumber, toText } from '../../../../shared/basics/records.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';

/** The power of ten that each word stands for, in the order in which they are tried. */
const SCALE: Readonly<Record<string, number>> = {
  k: 3,
  thousand: 3,
  mn: 6,
  mm: 6,
  m: 6,
  million: 6,
  millions: 6,
  bn: 9,
  b: 9,
  billion: 9,
  billions: 9,
  tn: 12,
  t: 12,
  trillion: 12,
  ألف: 3,
  آلاف: 3,
  مليون: 6,
  ملايين: 6,
  مليار: 9,
  مليارات: 9,
  تريليون: 12,
};

const ENGLISH_SCALES = Object.keys(SCALE).filter((word) => /^[a-z]/.test(word));
const ARABIC_SCALES = Object.keys(SCALE).filter((word) => !/^[a-z]/.test(word));
/** What goes on like this is a unit: "44 m³" and "5 m/s" are no millions. */
export const UNIT_GOES_ON = String.raw`[a-z²³]|[23]\b|/(?:s|min|h|ha)\b`;
const SCALE_WORD = new RegExp(
  String.raw`\s*(?:(${ENGLISH_SCALES.join('|')})(?!${UNIT_GOES_ON})|(${ARABIC_SCALES.join('|')}))`,
  'iy',
);
/** The first form is a telephone's, which is the same number however it is parted. */
const DIGITS = /([-−])?(\b0\d(?:[ -]?\d){7,}|\d{1,3}(?:,\d{3}(?!\d))+(?:\.\d+)?|\d+(?:\.\d+)?|\.\d+)/g;
const ASCII_LETTER = /[a-z]/i;

/** How far people round: relative to the reference, or absolute for one of at least 1. */
const TOLERANCE = { share: 0.05, rounding: 0.5 };
/** Beyond these a number only differs by how it was reckoned. */
const DIGITS_KEPT = 12;

export interface FoundNumber {
  value: number;
  /** Where its sign or first digit stands. */
  at: number;
  /** Where it ends, with its scale word. */
  end: number;
}

/** "1,234.5" and "3.5 مليار" are numbers. "10x", "A4" and "COVID-19" hold none. */
export function findNumbers(text: string): FoundNumber[] {
  // "9:00" is nine.
  const folded = westernDigits(text).replace(/(?<=\d):00(?!\d)/g, ':::');
  const found: FoundNumber[] = [];
  DIGITS.lastIndex = 0;
  for (let match = DIGITS.exec(folded); match; match = DIGITS.exec(folded)) {
    const [whole, sign, digits = ''] = match;
    const lastDigit = match.index + whole.length;
    SCALE_WORD.lastIndex = lastDigit;
    const [scaled = '', english, arabic] = SCALE_WORD.exec(folded) ?? [];
    const end = lastDigit + scaled.length;
    DIGITS.lastIndex = end;
    const followsLetter = ASCII_LETTER.test(folded.charAt(match.index - 1));
    if (followsLetter || (!scaled && ASCII_LETTER.test(folded.charAt(end)))) continue;
    // Read with its exponent: a multiplication would turn 2.3 billion into 2299999999.9999995.
    const power = SCALE[english?.toLowerCase() ?? arabic ?? ''] ?? 0;
    const value = Number(`${digits.replace(/[, -]/g, '')}e${power}`);
    if (Number.isFinite(value)) found.push({ value: sign ? -value : value, at: match.index, end });
  }
  return found;
}

export function numbersIn(value: unknown): number[] {
  return findNumbers(toText(value)).map((number) => number.value);
}

export function normalizeNumber(value: unknown): number | null {
  if (typeof value === 'number') return isFiniteNumber(value) ? value : null;
  return numbersIn(value)[0] ?? null;
}

/** What one more in a number's last digit would add: 100 for 1,900, and 0.1 for 2.5. */
function lastPlace(number: number): number {
  const [digits = '', power] = Number(number.toPrecision(DIGITS_KEPT)).toExponential().split('e');
  const decimals = digits.split('.')[1]?.length ?? 0;
  return 10 ** (Number(power) - decimals);
}

/**
 * Whether a number that was found may stand for the reference. Rounding only drops digits: 1,943 may be called 1,900 or
 * 2,000, but 92 is never 95.
 */
export function sameNumber(found: number, reference: number): boolean {
  if (found === reference) return true;
  const difference = Math.abs(found - reference);
  if (found === 0 || reference === 0) return difference < 1e-9;
  if (Math.sign(found) !== Math.sign(reference)) return false;
  const size = Math.abs(reference);
  if (difference >= lastPlace(found)) return false;
  return difference <= TOLERANCE.share * size || (size >= 1 && difference <= TOLERANCE.rounding);
}

/** With a comma between every three digits of the whole part: "1,234,567.5". */
export function formatPlain(value: number): string {
  const [whole = '', ...rest] = String(value).split(/(?=[.e])/);
  return [whole.replace(/\B(?=(?:\d{3})+$)/g, ','), ...rest].join('');
}
