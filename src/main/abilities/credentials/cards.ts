// What can be told about a payment card without asking its bank.
import { sum } from '../../../shared/basics/numbers.ts';

const EXPIRY = /^(?<month>\d{1,2}) *\/ *(?<year>\d{2}|\d{4})$/;

const BRANDS: readonly [firstDigits: RegExp, brand: string][] = [
  [/^4/, 'visa'],
  [/^(5[1-5]|2[2-7])/, 'mastercard'],
  [/^3[47]/, 'amex'],
  [/^(6011|65)/, 'discover'],
];

export function digitsOf(text: string): string {
  return text.replace(/\D/g, '');
}

export function passesLuhn(digits: string): boolean {
  const weighed = Array.from(digits, Number)
    .reverse()
    .map((digit, place) => (place % 2 === 0 ? digit : digit * 2))
    .map((value) => (value > 9 ? value - 9 : value));
  return sum(weighed) % 10 === 0;
}

export function detectCardBrand(cardNumber: string): string {
  const digits = digitsOf(cardNumber);
  return BRANDS.find(([firstDigits]) => firstDigits.test(digits))?.[1] ?? 'other';
}

function numberProblem(cardNumber: string): string | null {
  const digits = cardNumber.replace(/[\s-]/g, '');
  const valid = /^\d{12,19}$/.test(digits) && passesLuhn(digits);
  return valid ? null : 'That card number is not valid. Check it and try again.';
}

function expiryProblem(expiry: string, now: Date): string | null {
  const written = EXPIRY.exec(expiry.trim())?.groups;
  if (!written?.year) return 'Write the expiry as MM/YY.';
  const month = Number(written.month);
  if (month < 1 || month > 12) return 'That expiry month is not valid.';
  const year = Number(written.year) + (written.year.length === 2 ? 2000 : 0);
  // Months count from 0 here, so this is the first day after the card's last month.
  return new Date(year, month, 1) <= now ? 'That card has expired.' : null;
}

/** The sentence for the first problem among the values that are given. */
export function cardProblem(fields: Record<string, string>, now = new Date()): string | null {
  const { card_number: cardNumber, card_expiry: expiry, card_cvv: code } = fields;
  const problem = (cardNumber && numberProblem(cardNumber)) || (expiry && expiryProblem(expiry, now));
  if (problem) return problem;
  return code && !/^\d{3,4}$/.test(code.trim()) ? 'The security code is 3 or 4 digits.' : null;
}
