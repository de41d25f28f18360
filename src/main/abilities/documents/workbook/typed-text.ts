// What a text means that a person types into a cell: an amount, a share, a date, yes or no, or else just the text.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { withDecimalPoint } from './amounts.ts';
import type { CellValue } from './cells.ts';
import { FIRST_DAY } from './dates.ts';

export interface TypedValue {
  value: number | boolean;
  /** The number format for a cell that has none, if it needs one. */
  look: string;
}

/** Its digits may stand in groups of three. With a decimal comma, there are two decimals. */
const WITH_POINT = String.raw`(?:\d+|\d{1,3}(?:,\d{3})+)(?:\.\d+)?`;
const WITH_COMMA = String.raw`(?:\d+|\d{1,3}(?:\.\d{3})+),\d{2}`;
const AMOUNT = new RegExp(
  String.raw`^(?<minus>-?)(?<before>\p{Sc}?) ?(?<digits>${WITH_POINT}|${WITH_COMMA}) ?(?<after>[\p{Sc}%]?)$`,
  'u',
);
/** "007" is a code, and of a longer number than this Excel loses the last digits. */
const CODE = /^0\d/;
const MAX_DIGITS = 15;

const DATE = /^(?=\d)(\d{4}-\d\d-\d\d)?(?:(?:^|[ T])(\d\d?:\d\d(?::\d\d)?))?$/;

/** A day, a time or both, as the sheet's dates are shown to the model. Excel shows them in the way of the country. */
export function typedDate(text: string): TypedValue | null {
  const [written, day, time = '00:00'] = DATE.exec(text) ?? [];
  if (!written) return null;
  const at = new Date(`${day ?? '1899-12-30'}T${time.replace(/^\d:/, '0$&')}Z`);
  // February has no 31st.
  if (Number.isNaN(at.getTime()) || (day && !at.toISOString().startsWith(day))) return null;
  const parts = [day && 'm/d/yyyy', written !== day && 'h:mm'];
  return { value: (at.getTime() - FIRST_DAY) / DAY_MS, look: parts.filter(Boolean).join(' ') };
}

function lookOf(hasDecimals: boolean, before: string, after: string): string {
  if (after === '%') return hasDecimals ? '0.00%' : '0%';
  const digits = hasDecimals ? '#,##0.00' : '#,##0';
  if (before) return `"${before}"${digits}`;
  return after && `${digits} "${after}"`;
}

/** Null for a text that is to stay one. */
export function typedValue(given: string): TypedValue | null {
  const text = westernDigits(given).replace('٪', '%').trim();
  if (/^(?:true|false)$/i.test(text)) return { value: text.toLowerCase() === 'true', look: '' };
  const { minus = '', before = '', digits = '', after = '' } = AMOUNT.exec(text)?.groups ?? {};
  if (!digits) return typedDate(text);
  if (CODE.test(digits) || digits.replace(/\D/g, '').length > MAX_DIGITS) return null;
  const plain = withDecimalPoint(digits);
  const value = Number(minus + plain) / (after === '%' ? 100 : 1);
  return { value, look: lookOf(plain.includes('.'), before, after) };
}

/** An amount that came as text is to count. One with a currency, and a date, would lose their look in the file. */
export function countable(value: CellValue): CellValue {
  const typed = typeof value === 'string' ? typedValue(value) : null;
  return typed && !typed.look ? typed.value : value;
}
