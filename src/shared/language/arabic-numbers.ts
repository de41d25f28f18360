// The Arabic words for numbers, as the standard language and the dialects say them. All are in the spelling of
// `normalizeArabic`.
import { normalizeArabic } from './arabic.ts';

/** "خمستاشر", "خمسطعش", "خمسطعشر": the dialects run the two words of a number above ten together. */
const inOneWord = (stems: string, joints: string) =>
  stems
    .split(',')
    .flatMap((stem) =>
      joints.split(',').flatMap((joint) => ['اشر', 'عش', 'عشر'].map((end) => stem + joint + end)),
    );
const JOINTS = 'ت,ط';

/** From one on: a row's position is its value. */
const TO_NINETEEN = [
  'واحد,واحده,وحده',
  'اتنين,اثنين,اثنان,ثنتين,تنتين',
  'تلاته,تلات,تلت,ثلاثه,ثلاث',
  'اربعه,اربع',
  'خمسه,خمس',
  'سته,ست',
  'سبعه,سبع',
  'تمانيه,تمان,تمن,تمنيه,تمانه,تمنه,ثمانيه,ثماني,ثمان',
  'تسعه,تسع',
  'عشره,عشر',
  ['احد عشر', 'احدي عشره', ...inOneWord('حد,احد', ',ا')],
  ['اثنا عشر', 'اثني عشر', 'اثنتا عشره', 'اثنتي عشره', ...inOneWord('اتن,اثن,اطن,تن,ثن,طن', ',ا')],
  ['ثلاثه عشر', 'ثلاث عشره', ...inOneWord('تل,تلت,تلات,ثل,ثلث,ثلاث', JOINTS)],
  ['اربعه عشر', 'اربع عشره', ...inOneWord('اربع', JOINTS)],
  ['خمسه عشر', 'خمس عشره', ...inOneWord('خمس', JOINTS)],
  ['سته عشر', 'ست عشره', ...inOneWord('س,ست', JOINTS)],
  ['سبعه عشر', 'سبع عشره', ...inOneWord('سبع', JOINTS)],
  ['ثمانيه عشر', 'ثماني عشره', ...inOneWord('تمن,تمان,ثمن,ثمان', JOINTS)],
  ['تسعه عشر', 'تسع عشره', ...inOneWord('تسع', JOINTS)],
].map((row) => (typeof row === 'string' ? row.split(',') : row));
const TENS = ['عشر', 'تلات,ثلاث', 'اربع', 'خمس', 'ست', 'سبع', 'تمان,ثمان', 'تسع'].map((row) =>
  row.split(',').flatMap((stem) => [`${stem}ين`, `${stem}ون`]),
);
/** The days of a month: "the fifth", "the twenty first". */
const ORDINALS = [
  'الاول',
  'الثاني,التاني',
  'الثالث,التالت',
  'الرابع',
  'الخامس',
  'السادس',
  'السابع',
  'الثامن,التامن',
  'التاسع',
  'العاشر',
].map((row) => row.split(','));

type Row = [words: string, value: number];

function rows(forms: readonly string[][], valueAt: (position: number) => number): Row[] {
  return forms.flatMap((words, position) => words.map((word): Row => [word, valueAt(position)]));
}

const tens = rows(TENS, (position) => 10 * (position + 2));
/** People mix the genders: "احدي عشر". */
const bothGenders = (word: string) =>
  word.includes(' عشر') ? [word.replace(/ه$/, ''), `${word.replace(/ه$/, '')}ه`] : [word];
const toNineteen = rows(
  TO_NINETEEN.map((row) => row.flatMap(bothGenders)),
  (position) => position + 1,
);
const ordinals = rows(ORDINALS, (position) => position + 1);

/** "خمسه وعشرين" is twenty-five. */
function withTens(units: readonly Row[], article = ''): Row[] {
  return units
    .filter(([, value]) => value < 10)
    .flatMap(([word, value]) => tens.map(([ten, more]): Row => [`${word} و${article}${ten}`, value + more]));
}

/** "خمسا وأربعين درجة" */
const inAccusative = toNineteen
  .filter(([word]) => !word.endsWith('ه'))
  .map(([word, value]): Row => [`${word}ا`, value]);

/** From one to ninety-nine. */
export const ARABIC_NUMBERS: ReadonlyMap<string, number> = new Map([
  ...toNineteen,
  ...tens,
  ...withTens([...toNineteen, ...inAccusative]),
]);

/** From the first to the thirty-first, and on. */
export const ARABIC_ORDINALS: ReadonlyMap<string, number> = new Map([
  ...ordinals,
  ['الحادي عشر', 11],
  ...ordinals.slice(1).flatMap(([word, value]): Row[] => (value < 10 ? [[`${word} عشر`, value + 10]] : [])),
  ...tens.map(([word, value]): Row => [`ال${word}`, value]),
  ...withTens([['الحادي', 1], ...ordinals], 'ال'),
]);

const PERCENT = String.raw`(?:ب|في )الم(?:ي|ئ|ائ|اي)[ةه](?!\p{L})`;
const BEFORE_PERCENT = new RegExp(
  String.raw`(?<!\S)(?:(\S{1,12}) )?((?:(?<!\S)و )?\S{1,12}) ${PERCENT}`,
  'gu',
);

/** "ثلاثة وثمانين بالمئة" as "83%". */
export function percentagesInDigits(text: string): string {
  return text.replace(BEFORE_PERCENT, (words: string, before: string | undefined, last: string) => {
    const whole = before && ARABIC_NUMBERS.get(normalizeArabic(`${before} ${last.replace(/^و /, 'و')}`));
    if (whole) return `${whole}%`;
    const number = /^[\d٠-٩]+$/.test(last) ? last : ARABIC_NUMBERS.get(normalizeArabic(last));
    // "سبعة فاصلة خمسة بالمئة" is a fraction.
    if (number === undefined || before?.startsWith('فاصل')) return words;
    return before ? `${before} ${number}%` : `${number}%`;
  });
}

const ZERO = /^(?:صفر|زيرو)$/;
/** With the pauses of somebody who reads it out */
const DIGITS_FROM_ZERO = /(?<!\S)(?:صفر|زيرو)(?:[،,]? \p{L}{2,8}){4,16}[،,]?/gu;
const SHORTEST_PHONE = 7;
/** "رقم الطلب أربعة سبعة اثنان تسعة" */
const NUMBER_IS = /(?<!\S)((?:ال)?(?:رقم\p{L}{0,3}|كود|رمز|باسورد)) (\p{L}+(?: \p{L}+){2,16})/gu;
const SHORTEST_NUMBER = 3;
/** "The number of the order is": as many words may stand before its digits. */
const LONGEST_OWNER = 3;

const digitOf = (word: string) =>
  ZERO.test(word) ? 0 : (ARABIC_NUMBERS.get(normalizeArabic(word)) ?? Infinity);

/** The digits that the words begin with, when they are enough. */
function digitsTogether(words: readonly string[], fewest: number): string[] | null {
  const digits = words.map(digitOf);
  const end = digits.findIndex((digit) => digit > 9);
  const count = end < 0 ? digits.length : end;
  return count < fewest ? null : [digits.slice(0, count).join(''), ...words.slice(count)];
}

const PAUSE = /[،,]$/;

/** "زيرو عشرة، ستة وتسعين، …": the number that the words begin with, said digit by digit or in twos */
function phoneFrom(words: readonly string[]): string[] | null {
  let phone = '';
  let count = 0;
  while (count < words.length) {
    const [first = '', second = ''] = words.slice(count).map((word) => word.replace(PAUSE, ''));
    const pair = PAUSE.test(words[count] ?? '')
      ? undefined
      : ARABIC_NUMBERS.get(normalizeArabic(`${first} ${second}`));
    // "زيرو مية" opens a mobile number.
    const isHundred = phone === '0' && A_HUNDRED.test(normalizeArabic(first));
    const value = pair ?? (isHundred ? 100 : digitOf(first));
    if (value > 100) break;
    phone += value;
    count += pair === undefined ? 1 : 2;
  }
  const pause = PAUSE.exec(words[count - 1] ?? '')?.[0] ?? '';
  return phone.length < SHORTEST_PHONE ? null : [phone + pause, ...words.slice(count)];
}

/** "صفر واحد صفر اتنين …" as "0102…" */
export function phonesInDigits(text: string): string {
  return text
    .replace(DIGITS_FROM_ZERO, (said) => phoneFrom(said.split(' '))?.join(' ') ?? said)
    .replace(NUMBER_IS, (said, name: string, rest: string) => {
      const words = rest.split(' ');
      const start = words.findIndex((word) => digitOf(word) < 10);
      const digits =
        start <= LONGEST_OWNER && start >= 0 && digitsTogether(words.slice(start), SHORTEST_NUMBER);
      return digits ? [name, ...words.slice(0, start), ...digits].join(' ') : said;
    });
}

/** Four digits take no comma, so that a year can be written so too. */
export function inThousands(number: number): string {
  return number < 10_000 ? String(number) : number.toLocaleString('en-US');
}

/** Before what it counts it ends in ت: "ميت جنيه" */
const A_HUNDRED = /^(?:مي|مئ|ماي|مائ)[هت]$/;
const TWO_HUNDRED = /^(?:مي|مئ|ماي|مائ)ت(?:ي?ن|ان)$/;
/** "خمسمية": the stem says how many. */
const HUNDREDS = /^(\p{L}{2,4})(?:مي|مئ|ماي|مائ)[هت]$/u;
const STEMS = new Map([
  ['ربع', 4],
  ['خمسو', 5],
  ['سبعو', 7],
]);

interface Scale {
  size: number;
  /** One of it, or several: "ألف", "آلاف" */
  name: RegExp;
  two: RegExp;
}

const SCALES: readonly Scale[] = [
  { size: 1e3, name: /^(?:الفا?|الاف|تلاف)$/, two: /^الف(?:ين|ان)$/ },
  { size: 1e6, name: /^(?:مليونا?|ملايين)$/, two: /^مليون(?:ين|ان)$/ },
  { size: 1e9, name: /^(?:مليارا?|مليارات)$/, two: /^مليار(?:ين|ان)$/ },
];
/** Round millions are easier to read in words. */
const WRITTEN_OUT = 1e6;
const LONGEST_AMOUNT = 16;

interface Part {
  value: number;
  /** How many words it takes. */
  count: number;
  /** What follows it is smaller than this: tens after hundreds. */
  above: number;
}

/** One piece of what counts thousands or single things: "خمسمية", "خمس مئة", "خمسة وعشرين", "ستة" */
function partOf([first = '', second = '']: readonly string[]): Part | null {
  const one = (value: number, above: number): Part => ({ value, count: 1, above });
  if (A_HUNDRED.test(first)) return one(100, 100);
  if (TWO_HUNDRED.test(first)) return one(200, 100);
  const stem = HUNDREDS.exec(first)?.[1] ?? '';
  const hundreds = STEMS.get(stem) ?? ARABIC_NUMBERS.get(stem);
  if (hundreds) return one(100 * hundreds, 100);
  const pair = ARABIC_NUMBERS.get(`${first} ${second}`);
  if (pair) return { value: pair, count: 2, above: 0 };
  // «الرياضة تنعش الجسم»: only of an hour is this twelve.
  const value = first === 'تنعش' ? 0 : (ARABIC_NUMBERS.get(first) ?? 0);
  if (value > 2 && value < 10 && A_HUNDRED.test(second)) return { value: 100 * value, count: 2, above: 100 };
  return value ? one(value, 0) : null;
}

/** "ألف" and "مليونين", which say their number themselves */
function roundOf(word: string): { value: number; size: number } | null {
  const scale = SCALES.find(({ name, two }) => name.test(word) || two.test(word));
  return scale ? { value: scale.two.test(word) ? 2 * scale.size : scale.size, size: scale.size } : null;
}

const isNumberPart = (words: readonly string[]) => partOf(words) !== null || roundOf(words[0] ?? '') !== null;

/** "بتلات آلاف", "من عشرين لتلاتين", "خبز وعشرين بيضة": the number is joined to the word before it. */
const JOINED_TO = /^(?:و?[بل]|و(?!احد))(?=\p{L}{2})/u;

/** "ألف ومتين": alone, "متين" is "solid". */
const joinedPart = (word: string) => word.slice(1).replace(/^متين$/, 'ميتين');

const roundNumbers = new Set(SCALES.flatMap(({ size }) => [size, 2 * size]));
/** Up to ten stay words, as do "مية", which is water too, and the thousand of "ألف مبروك". */
const isFigure = (value: number) => value > 10 && value !== 100 && !roundNumbers.has(value);

/** "مليون ومئتين ألف" */
const goesOn = ([next = '', ...more]: readonly string[]) =>
  next.startsWith('و') && isNumberPart([joinedPart(next), ...more]);

/**
 * The whole amount that the words begin with, when it says more than a round number: "ألف وخمسمية", "خمسة وعشرين ألف".
 * Its groups fall from one scale to the next.
 */
function amountOf(words: readonly string[]): { value: number; count: number } | null {
  let total = 0;
  let group = 0;
  let above = Infinity;
  let scale = Infinity;
  let parts = 0;
  let count = 0;
  while (count < words.length) {
    const [first = '', second = ''] = words.slice(count);
    const isJoined = count > 0 && first.startsWith('و');
    const word = isJoined ? joinedPart(first) : first;
    const round = group === 0 && (count === 0 || isJoined) ? roundOf(word) : null;
    const part = round ? null : partOf([word, second]);
    // "تلتمية خمسة وعشرين" needs no "و" between its parts.
    const isNext = count === 0 || isJoined || (above === 100 && (part?.value ?? 0) > 10);
    if (round && round.size < scale) {
      total += round.value;
      scale = round.size;
      above = Infinity;
      count++;
    } else if (part && isNext && part.value < Math.min(above, scale)) {
      group += part.value;
      above = part.above;
      count += part.count;
      const size = SCALES.find(({ name }) => name.test(words[count] ?? ''))?.size ?? Infinity;
      if (size < scale) {
        if (size >= WRITTEN_OUT && total === 0 && !goesOn(words.slice(count + 1))) break;
        total += group * size;
        group = 0;
        scale = size;
        above = Infinity;
        count++;
      }
    } else {
      break;
    }
    parts++;
  }
  const value = total + group;
  return parts > 1 || isFigure(value) ? { value, count } : null;
}

/** "مية وتلاتين على خمسة وتمانين" is a blood pressure, and "مية وعشرين على خمسة" parts them. */
function lowerPressure(words: readonly string[]): { value: number; count: number } | null {
  if (words[0] !== 'علي') return null;
  const part = partOf(words.slice(1));
  const isLast = part !== null && words.length === part.count + 1;
  return part && isLast && part.value >= 40 && part.value <= 130
    ? { value: part.value, count: part.count + 1 }
    : null;
}

const UP_TO = /^(?:الي|لحد|لغايه|حتي|لين)$/;
const MONEY = /^(?:جنيه|ريال|درهم|دولار|دينار|ليره|يورو|شيكل|قرش|سنت)/;
/** "سنة ألفين وأربعتاشر" */
const OF_A_YEAR = /^(?:[بفل]?سنه|[بفل]?عام|منذ|من)$/;

/** Whether the amount before these words counts money: "جنيه", "مليون جنيه", "لعشرين جنيه" */
function countsMoney([first = '', ...more]: readonly string[]): boolean {
  if (MONEY.test(first)) return true;
  if (roundOf(first)) return MONEY.test(more[0] ?? '');
  const end = UP_TO.test(first) ? more : [first.slice(1), ...more];
  const amount = UP_TO.test(first) || /^[لو]/.test(first) ? amountOf(end) : null;
  return amount !== null && MONEY.test(end[amount.count] ?? '');
}

/** An «و» that stands apart belongs to the word behind it: «أربعاً و عشرين» */
const WORD = /(?<!\S)و \S+|\S+/g;

/** Most texts need no further look. */
const MAY_HOLD_AMOUNT = /[اأآ]لا?ف|تلاف|[يئ](?:[ةهت](?!\p{L})|تين|تان)|(?:ين|ون|شر|عش)(?!\p{L})/u;
const CLOSING_MARKS = /[.،,!؟?:؛]*$/;

/**
 * "سبعة آلاف وخمسمية جنيه" as "7500 جنيه", and years, fractions and blood pressure. Plain amounts stay in words, and so
 * does one that opens a sentence.
 */
export function amountsInDigits(text: string): string {
  if (!MAY_HOLD_AMOUNT.test(text)) return text;
  const words = [...text.matchAll(WORD)].map(({ 0: word, index }) => {
    const marks = CLOSING_MARKS.exec(word)?.[0] ?? '';
    const end = index + word.length - marks.length;
    return { bare: normalizeArabic(text.slice(index, end)).replace(/^و /, 'و'), start: index, end, marks };
  });
  let result = '';
  let copied = 0;
  for (let at = 0; at < words.length; at++) {
    const near = words.slice(at, at + LONGEST_AMOUNT);
    const pause = near.findIndex(({ marks }) => marks !== '');
    const said = near.slice(0, pause < 0 ? undefined : pause + 1).map(({ bare }) => bare);
    const preposition = amountOf(said) ? '' : (JOINED_TO.exec(said[0] ?? '')?.[0] ?? '');
    const isApart = text.startsWith('و ', words[at]?.start);
    const joined = /[بل]$/.test(preposition) ? `${preposition}ـ ` : preposition + (isApart ? ' ' : '');
    const amount = amountOf(
      joined ? said.map((word, index) => (index ? word : word.replace(JOINED_TO, ''))) : said,
    );
    const lower = amount && lowerPressure(said.slice(amount.count));
    // "تمانية وتلاتين فاصلة خمسة"
    const [point, tenths = ''] = amount ? said.slice(amount.count) : [];
    const decimal = point === 'فاصله' ? digitOf(tenths) : 10;
    const count = (amount?.count ?? 0) + (lower?.count ?? 0) + (decimal < 10 ? 2 : 0);
    const [before, first, last] = [words[at - 1], words[at], words[at + count - 1]];
    if (!amount || !first || !last) continue;
    const begun = /[لو]$/.test(preposition)
      ? before
      : UP_TO.test(before?.bare ?? '')
        ? words[at - 2]
        : undefined;
    // "بين خمسة وستة آلاف": both ends of a range are written alike.
    const staysInWords = begun && copied !== begun.end && isNumberPart([begun.bare.replace(JOINED_TO, '')]);
    at += count - 1;
    const isYear = amount.value > 1000 && amount.value < 2100 && OF_A_YEAR.test(before?.bare ?? '');
    const opens = !before || /[.!?؟]/.test(before.marks);
    if (opens || staysInWords || !(isYear || lower || decimal < 10 || countsMoney(said.slice(count))))
      continue;
    result +=
      text.slice(copied, first.start) +
      joined +
      inThousands(amount.value) +
      (lower ? `/${lower.value}` : '') +
      (decimal < 10 ? `.${decimal}` : '');
    copied = last.end;
  }
  return result + text.slice(copied);
}

const BEFORE_TIME = /(?:(\S+) )?(\S+)(?= (?:ثاني[ةه]|ثواني?|دقيق[ةه]|دقا[ئي]ق)(?!\p{L}))/gu;

/** "خمس وأربعين ثانية" as "45 ثانية". */
export function timesInDigits(text: string): string {
  return text.replace(BEFORE_TIME, (words: string, before: string | undefined, last: string) => {
    const whole = ARABIC_NUMBERS.get(normalizeArabic(words));
    const number = whole ?? ARABIC_NUMBERS.get(normalizeArabic(last));
    if (number === undefined) return words;
    return whole || !before ? String(number) : `${before} ${number}`;
  });
}
