// Reads numbers, days and times as their values, in both languages: "half past four" is 4:30, and «خمس مئة» is 500.
import { ARABIC_NUMBERS } from '../../../../../shared/language/arabic-numbers.ts';
import { clockFace, number as small } from '../../../../../shared/times/grammar/clock.ts';
import {
  as,
  either,
  inOrder,
  type Read,
  type Rule,
  shaped,
} from '../../../../../shared/times/grammar/rule.ts';
import { mayOpenTime, meaning } from '../../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../../shared/times/words/said-words.ts';

const HUNDRED = 100;
const THOUSAND = 1000;

const SCALES = new Map([
  ['hundred', HUNDRED],
  ['ميه', HUNDRED],
  ['مئه', HUNDRED],
  ['ميت', HUNDRED],
  ['مايه', HUNDRED],
  ['مائه', HUNDRED],
  ['thousand', THOUSAND],
  ['الف', THOUSAND],
  ['الفا', THOUSAND],
  ['الاف', THOUSAND],
  ['تلاف', THOUSAND],
  ['million', 1e6],
  ['مليون', 1e6],
  ['ملايين', 1e6],
  ['billion', 1e9],
  ['مليار', 1e9],
]);
/** What holds its scale: "ألفين", and "خمسمية" behind a stem that says how many. */
const IN_ONE_WORD = new Map([
  ...['الفين', 'الفان'].map((word) => [word, 2 * THOUSAND] as const),
  ...['ميتين', 'متين', 'ميتان', 'مئتين', 'مئتان', 'مايتين', 'مائتين', 'مائتان'].map(
    (word) => [word, 2 * HUNDRED] as const,
  ),
  ...[...ARABIC_NUMBERS, ['ربع', 4] as const, ['خمسو', 5] as const, ['سبعو', 7] as const]
    .filter(([stem, value]) => value > 2 && value < 10 && !stem.includes(' '))
    .flatMap(([stem, value]) =>
      ['ميه', 'مئه', 'مايه', 'مائه'].map((hundred) => [stem + hundred, value * HUNDRED] as const),
    ),
]);
/** The words for numbers that no other grammar knows. */
export const LARGE_NUMBERS: ReadonlySet<string> = new Set([...SCALES.keys(), ...IN_ONE_WORD.keys()]);
const AND = /^(?:and|و)$/;
const POINT = /^(?:point|dot|فاصله)$/;
const AND_A_HALF = ['and', 'a', 'half'];
const ZERO = /^(?:oh|صفر|زيرو)$/;
const TIMES_SAID = new Map([
  ['double', 2],
  ['triple', 3],
]);
const PART_OF_HOUR = /^(?:past|to|till|half|quarter|نص|نصف|ربع|تلت|ثلث|الا)$/;

/** "Point five", "فاصلة خمسة" */
function decimalsAt(words: readonly SaidWord[], from: number): Read<string> {
  let digits = '';
  let next = from;
  const isHalf = AND_A_HALF.every((word, offset) => words[from + offset]?.text === word);
  if (isHalf) return { value: '.5', next: from + AND_A_HALF.length };
  if (!POINT.test(words[from]?.text ?? '')) return { value: '', next };
  for (let read = small(words, from + 1); read && read.value < 10; read = small(words, next)) {
    digits += read.value;
    next = read.next;
  }
  return { value: digits && `.${digits}`, next };
}

/** A number that may stand before a scale, or behind a larger one. */
function partAt(words: readonly SaidWord[], at: number): Read<number> | null {
  const { text = '' } = words[at] ?? {};
  const written = /^\d+(?:\.\d+)?$/.test(text) ? Number(text) : undefined;
  // Behind thousands, a hundred stands alone: «ألف ومية».
  const inWord = SCALES.get(text) === HUNDRED ? HUNDRED : IN_ONE_WORD.get(text);
  const value = written ?? inWord;
  const whole = value === undefined ? small(words, at) : { value, next: at + 1 };
  if (!whole) return null;
  const decimals = decimalsAt(words, whole.next);
  return { value: Number(whole.value + decimals.value), next: decimals.next };
}

/** "Two thousand five hundred" is 2500, while "nineteen ninety" is 19, with 90 behind it. */
function amountAt(words: readonly SaidWord[], from: number): Read<number> | null {
  let thousands = 0;
  let rest = 0;
  /** What may follow is smaller. */
  let below = Infinity;
  let next = from;
  for (;;) {
    const isGoingOn = next > from;
    if (isGoingOn && words[next]?.marks) break;
    const { text = '' } = words[next] ?? {};
    const scale = isGoingOn && text === 'k' ? THOUSAND : SCALES.get(text);
    if (scale && below !== THOUSAND) {
      if (scale === HUNDRED) rest = (rest || 1) * HUNDRED;
      else [thousands, rest] = [thousands + (rest || 1) * scale, 0];
      below = Math.min(scale, THOUSAND);
      next++;
      continue;
    }
    const isJoined = isGoingOn && below > 0 && AND.test(words[next]?.text ?? '');
    const part = partAt(words, next + Number(isJoined));
    if (!part || part.value >= below) break;
    rest += part.value;
    below = [THOUSAND, HUNDRED].find((scale) => part.value >= scale && part.value % scale === 0) ?? 0;
    next = part.next;
  }
  return next > from ? { value: thousands + rest, next } : null;
}

const ordinal = either(
  // «الساعة التاسعة»
  meaning((said) => said.namedHour),
  shaped(/^(\d{1,2})(?:st|nd|rd|th)$/, ([, day]) => Number(day)),
  meaning((said) => said.ordinal),
);

/** Only what no other numbers say: "half past four", «أربعة ونص». "Nine to five" are two hours. */
const clock: Rule<string> = (words, at) => {
  const isTold = words.slice(at + 1, at + 3).some(({ text }) => PART_OF_HOUR.test(text));
  const read = isTold ? clockFace(words, at) : null;
  if (!read || read.value.minute === 0 || read.value.minute % 5 > 0) return null;
  const { hour, minute } = read.value;
  return { value: `${hour}${String(minute).padStart(2, '0')}`, next: read.next };
};

/** Digits that are said one by one keep their zeros. */
const singleDigits: Rule<string> = (words, at) => {
  const { text = '' } = words[at] ?? {};
  const times = TIMES_SAID.get(text);
  const repeated = times && small(words, at + 1);
  if (repeated && repeated.value < 10)
    return { value: String(repeated.value).repeat(times), next: repeated.next };
  const isZero = ZERO.test(text) && (text !== 'oh' || small(words, at + 1) !== null);
  return isZero || /^0\d/.test(text) ? { value: isZero ? '0' : text, next: at + 1 } : null;
};

const writtenTime = shaped(/^(\d{1,2}):(\d\d)$/, ([, hour = '', minute = '']) =>
  minute === '00' ? hour : hour + minute,
);

/** "140/90", "50/50" */
const besideSlash = shaped(/^\d+(?:\/\d+)+$/, ([said]) => said.replaceAll('/', ''));

const amount: Rule<string> = as(amountAt, String);

/** Most words need no further look. */
export function mayOpenNumber(word: SaidWord): boolean {
  const { text } = word;
  return mayOpenTime(word) || LARGE_NUMBERS.has(text) || TIMES_SAID.has(text) || ZERO.test(text);
}

/** The digits of the number that begins at a word. */
export const numberAt: Rule<string> = either(
  clock,
  writtenTime,
  besideSlash,
  singleDigits,
  amount,
  as(ordinal, String),
);

const weekday = either(
  meaning((said) => said.weekday),
  meaning((said) => said.weekdays),
  meaning((said) => said.weekdayBeside),
);
/** «الخامس من مارس» */
const month = either(
  meaning((said) => said.month),
  as(
    inOrder(
      shaped(/^من$/, () => true),
      meaning((said) => said.month),
    ),
    ([, named]) => named,
  ),
);

/** The day or month that begins at a word, by a name that it has in both languages. */
export const dateNameAt: Rule<string> = (words, at) => {
  const day = weekday(words, at);
  if (day) return { value: `day ${day.value}`, next: day.next };
  // «اب» is more than August.
  const named = words[at]?.text === 'اب' ? null : month(words, at);
  return named && { value: `month ${named.value}`, next: named.next };
};
