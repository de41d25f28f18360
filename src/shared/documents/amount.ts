// Reads an amount as people write it in tables and charts: "-$1.2M", "(7,200)", "1 250,50 €", "٢٠٠ ألف".
import { westernDigits } from '../language/arabic.ts';

const MAGNITUDES: readonly [words: RegExp, factor: number][] = [
  [/^(?:k|thousand|[أا]لف|آلاف)$/i, 1e3],
  [/^(?:m|mn|million|مليون|ملايين)$/i, 1e6],
  [/^(?:b|bn|billion|مليار|مليارات)$/i, 1e9],
];
const MAGNITUDE = String.raw`(?:(?:k|mn?|bn?)|\s*(?:thousand|million|billion|[أا]لف|آلاف|مليون|ملايين|مليار|مليارات))(?!\p{L})`;
const SIGN = '[-−–+]';
const CURRENCY = String.raw`(?:\p{Sc}|[A-Z]{2,3}\p{Sc}?)`;
/** Digits in groups, or with a decimal mark, or both. "4.1.0" is a version, and "3.2.2026" a day. */
const NUMBER = String.raw`\d{1,3}(?:[ \u00A0\u202F'’]\d{3})+(?:[.,]\d+)?|\d{1,3}(?:,\d{2,3})+(?:\.\d+)?|\d{1,3}(?:\.\d{3})+(?:,\d+)?|\d*[.,]?\d+`;
const AMOUNT = new RegExp(
  String.raw`^(?<owed>\()?[~≈]?(?<sign>${SIGN})?\s*${CURRENCY}?\s*(?<minus>${SIGN})?(?<number>${NUMBER})(?<size>${MAGNITUDE})?(?<unit>[^\d]*)$`,
  'iu',
);
const OWES = /[-−–]/;
const THOUSANDS = /^\d{1,3},\d{3}$/;

/** With a decimal point, and without the marks between groups of digits. */
function plainNumber(written: string): number {
  const digits = written.replace(/[^\d.,]/g, '');
  const marks = digits.match(/[.,]/g) ?? [];
  const last = marks.at(-1);
  const isGrouped = marks.length > 1 ? marks.every((mark) => mark === last) : THOUSANDS.test(digits);
  const decimalAt = last && !isGrouped ? digits.lastIndexOf(last) : digits.length;
  const whole = digits.slice(0, decimalAt).replace(/[.,]/g, '');
  return Number(`${whole || 0}.${digits.slice(decimalAt + 1) || 0}`);
}

export interface Amount {
  value: number;
  /** What follows the number, such as "km" or "€". */
  unit: string;
}

export function readAmount(text: string): Amount | null {
  const written = westernDigits(text).trim();
  const { owed, sign = '', minus = '', number, size = '', unit = '' } = AMOUNT.exec(written)?.groups ?? {};
  if (!number) return null;
  const factor = MAGNITUDES.find(([words]) => words.test(size.trim()))?.[1] ?? 1;
  const isNegative = Boolean(owed) || OWES.test(sign + minus);
  return {
    value: plainNumber(number) * factor * (isNegative ? -1 : 1),
    unit: unit.replace(/\)$/, '').trim(),
  };
}
