// What a text means that a person types into a cell: an amount, a share, a date, or else just the text. Where it could
// mean two things it stays a text.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { isCurrency, isCurrencySign, mayHaveThreeDecimals } from './currencies.ts';
import { exactLength, FIRST_DAY, FIRST_SURE, type Exactness } from './dates.ts';
import { CLOCK, CLOCK_WITH_SECONDS, DAY, DAY_AND_CLOCK, lengthLike } from './number-formats.ts';

export interface TypedValue {
  value: number;
  /** The number format without which it would look different; empty when it needs none. */
  look: string;
}

export type DecimalMark = '.' | ',' | '';

/** What the other cells of its column say of a text. */
export interface ColumnSays {
  /** Its numbers are names, such as versions or rooms, so a text that looks like one stays a text. */
  keepsTexts?: boolean;
  decimalMark?: DecimalMark;
  /** The format of a column in which "19:48" are minutes and seconds. */
  secondsLook?: string;
}

const DIGITS = String.raw`\d+(?:[.,]\d+)*`;
const BEFORE = String.raw`[\p{L}\p{M}\p{Sc}.]*\p{Sc}|[\p{L}\p{M}.\u200F]{1,5}(?= )|[A-Z]{3}|`;
const AFTER = String.raw`[\p{L}\p{M}\p{Sc}][\p{L}\p{M}\p{Sc}\p{Cf}. ]{0,40}|%|`;
const AMOUNT = new RegExp(
  String.raw`^(?<minus>[-−]?) ?(?<before>${BEFORE}) ?(?<digits>${DIGITS}) ?(?<after>${AFTER})$`,
  'u',
);
/** "007" is a code, and of a longer number than this a sheet loses the last digits. */
const CODE = /^0\d/;
const MAX_DIGITS = 15;

const DATE = /^(?=\d)(\d{4}-\d\d-\d\d)?(?:(?:^|[ T])(\d\d?:\d\d(?::\d\d)?))?$/;

const TIME = /^(-?)(\d{1,4}):([0-5]\d)(?::([0-5]\d))?$/;
/** "1:02.4", "1:02:18.05" and "9.8 s". */
const EXACT = /^(?:(?:(\d+):)?(\d\d?):([0-5]\d[.,]\d{1,3})|(\d+[.,]\d{1,3}) ?(?:s|secs?|sek\.?|ث))$/i;
const HOURS = 24;

interface ExactTime extends Exactness {
  seconds: number;
}

function exactTime(text: string): ExactTime | null {
  const [written, hours, minutes, rest, alone] = EXACT.exec(text) ?? [];
  const seconds = (rest ?? alone ?? '').replace(',', '.');
  if (!written) return null;
  return {
    seconds: (Number(hours ?? 0) * 60 + Number(minutes ?? 0)) * 60 + Number(seconds),
    decimals: seconds.length - seconds.indexOf('.') - 1,
    from: hours ? 'h' : minutes ? 'm' : 's',
  };
}

/** A time of day, or a length of time that no clock shows. */
function typedTime(text: string, inSeconds: string): TypedValue | null {
  const exact = exactTime(text);
  if (exact) return { value: exact.seconds / (DAY_MS / 1000), look: exactLength(exact) };
  const [time, minus, first = '', second = '', third] = TIME.exec(text) ?? [];
  if (!time) return null;
  const [hours, minutes, seconds] =
    inSeconds && third === undefined
      ? [0, Number(first), Number(second)]
      : [Number(first), Number(second), Number(third ?? 0)];
  const look = inSeconds || (third === undefined ? CLOCK : CLOCK_WITH_SECONDS);
  const value = ((hours * 60 + minutes) * 60 + seconds) / (DAY_MS / 1000);
  return { value: minus ? -value : value, look: minus || hours >= HOURS ? lengthLike(look) : look };
}

/** A day, a time or both, as the sheet's dates are shown to the model. Excel shows them in the way of the country. */
export function typedDate(text: string, inSeconds = ''): TypedValue | null {
  const ofDay = typedTime(text, inSeconds);
  if (ofDay) return ofDay;
  const [written, day, time = '00:00'] = DATE.exec(text) ?? [];
  if (!written || !day) return null;
  const at = new Date(`${day}T${time.replace(/^\d:/, '0$&')}Z`);
  // February has no 31st.
  if (Number.isNaN(at.getTime()) || !at.toISOString().startsWith(day)) return null;
  const value = (at.getTime() - FIRST_DAY) / DAY_MS;
  return value < FIRST_SURE ? null : { value, look: written === day ? DAY : DAY_AND_CLOCK };
}

/** The mark before the decimals, where the digits tell: of "1.234" nobody can say. */
function decimalMarkIn(digits: string): DecimalMark {
  const marks = digits.match(/[.,]/g) ?? [];
  const last = marks.at(-1);
  if (last !== '.' && last !== ',') return '';
  if (marks.some((mark) => mark !== last)) return last;
  if (marks.length > 1) return last === '.' ? ',' : '.';
  return /\D\d{3}$/.test(digits) && !/^0\D/.test(digits) ? '' : last;
}

function amountIn(text: string): Record<string, string | undefined> | undefined {
  const amount = AMOUNT.exec(
    westernDigits(text)
      .replace(/\u00A0|\u202F/g, ' ')
      .replace('٪', '%')
      .trim(),
  )?.groups;
  const { before = '', after = '' } = amount ?? {};
  const isAmount =
    (!before || isCurrency(before, true)) && (!after || after === '%' || isCurrency(after, false));
  return isAmount ? amount : undefined;
}

/** The mark that all texts agree on whose digits tell it. */
export function decimalMarkOf(texts: readonly string[]): DecimalMark {
  const marks = new Set(texts.map((text) => decimalMarkIn(amountIn(text)?.digits ?? '')).filter(Boolean));
  const [mark = ''] = marks;
  return marks.size === 1 ? mark : '';
}

/** The number with a decimal point, or null when its digits are not grouped as those of a number. */
function plainNumber(digits: string, decimalMark: '.' | ','): string | null {
  const [whole = '', decimals, ...more] = digits.split(decimalMark);
  const grouped = decimalMark === '.' ? /^\d{1,3}(?:,\d{3})+$/ : /^\d{1,3}(?:\.\d{3})+$/;
  if (more.length > 0 || /\D/.test(decimals ?? '') || !(/^\d+$/.test(whole) || grouped.test(whole)))
    return null;
  return `${whole.replace(/\D/g, '')}${decimals === undefined ? '' : `.${decimals}`}`;
}

function lookOf(digits: string, plain: string, before: string, after: string): string {
  const decimals = /\.(\d+)$/.exec(plain)?.[1] ?? '';
  const shown = decimals && `.${'0'.repeat(decimals.length)}`;
  if (after === '%') return `0${shown}%`;
  const gap = /[\p{L}.]$/u.test(before) ? ' ' : '';
  if (before || after) return `${before && `"${before}${gap}"`}#,##0${shown}${after && ` "${after}"`}`;
  // A plain number shows neither its groups nor a last zero.
  const isGrouped = digits.replace(/\d/g, '').length > (decimals ? 1 : 0);
  return isGrouped ? `#,##0${shown}` : decimals.endsWith('0') ? `0${shown}` : '';
}

/** Null for a text that is to stay one. */
export function typedValue(
  given: string,
  { keepsTexts, decimalMark = '', secondsLook: inSeconds }: ColumnSays = {},
): TypedValue | null {
  const { minus = '', before = '', digits = '', after = '' } = amountIn(given) ?? {};
  // A version or a room has no currency, and "RM 204" may be one.
  if (keepsTexts && !isCurrencySign(before || after) && after !== '%') return null;
  if (!digits) return typedDate(westernDigits(given).trim(), inSeconds);
  if (CODE.test(digits) || digits.replace(/\D/g, '').length > MAX_DIGITS) return null;
  const hasCurrency = Boolean(before || (after && after !== '%'));
  const own = /\.\d{3}$/.test(digits) && mayHaveThreeDecimals(before || after) ? '.' : decimalMarkIn(digits);
  // Three digits after a lone mark may be thousands in one country and decimals in the other.
  if (
    hasCurrency &&
    ((!own && /^\d+\.\d{3}$/.test(digits)) || (!own && digits.includes(',') && decimalMark === ','))
  )
    return null;
  const plain = plainNumber(digits, own || decimalMark || '.');
  if (plain === null) return null;
  const value = Number((minus && '-') + plain) / (after === '%' ? 100 : 1);
  return { value, look: lookOf(digits, plain, before, after) };
}

/** Whether it reads as a number to a person, though it may be left as a text. */
export const looksLikeNumber = (text: string) => amountIn(text) !== undefined;
