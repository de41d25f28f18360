// The Arabic words for numbers, as the standard language and the dialects say them. All are in the spelling of
// `normalizeArabic`.
import { normalizeArabic } from './arabic.ts';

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
  'حداشر,احداشر,احدعش,حدعش,احد عشر,احدي عشره',
  'اتناشر,اثناشر,اطناشر,اثنعش,ثنعش,تنعش,اثنا عشر,اثني عشر,اثنتا عشره,اثنتي عشره',
  'تلتاشر,تلتطاشر,تلتعش,ثلاثه عشر,ثلاث عشره',
  'اربعتاشر,اربعتعش,اربعه عشر,اربع عشره',
  'خمستاشر,خمستعش,خمسه عشر,خمس عشره',
  'ستاشر,ستعش,سته عشر,ست عشره',
  'سبعتاشر,سبعتعش,سبعه عشر,سبع عشره',
  'تمنتاشر,تمنتعش,ثمانيه عشر,ثماني عشره',
  'تسعتاشر,تسعتعش,تسعه عشر,تسع عشره',
].map((row) => row.split(','));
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

/** From one to ninety-nine. */
export const ARABIC_NUMBERS: ReadonlyMap<string, number> = new Map([
  ...toNineteen,
  ...tens,
  ...withTens(toNineteen),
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
const BEFORE_PERCENT = new RegExp(String.raw`(?<!\S)(?:(\S{1,12}) )?(\S{1,12}) ${PERCENT}`, 'gu');

/** "ثلاثة وثمانين بالمئة" as "83%". */
export function percentagesInDigits(text: string): string {
  return text.replace(BEFORE_PERCENT, (words: string, before: string | undefined, last: string) => {
    const whole = before && ARABIC_NUMBERS.get(normalizeArabic(`${before} ${last}`));
    if (whole) return `${whole}%`;
    const number = /^[\d٠-٩]+$/.test(last) ? last : ARABIC_NUMBERS.get(normalizeArabic(last));
    // "سبعة فاصلة خمسة بالمئة" is a fraction.
    if (number === undefined || before?.startsWith('فاصل')) return words;
    return before ? `${before} ${number}%` : `${number}%`;
  });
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
