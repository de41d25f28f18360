// Numbers as they are said in Egyptian Arabic, always in words.
import {
  type Amount,
  isSayable,
  type Magnitude,
  type NumberSpeech,
  wholeAndCents,
  withoutCommas,
} from './amounts.ts';

const words = (text: string) => text.split(' ');

const ONES = words(
  'صفر واحد اتنين تلاتة أربعة خمسة ستة سبعة تمانية تسعة عشرة حداشر اتناشر تلتاشر أربعتاشر خمستاشر ستاشر سبعتاشر تمنتاشر تسعتاشر',
);
const TENS = words('- - عشرين تلاتين أربعين خمسين ستين سبعين تمانين تسعين');
const HUNDREDS = words('- مية ميتين تلتمية ربعمية خمسمية ستمية سبعمية تمنمية تسعمية');
/** Three to ten, before a plural. */
const COUNTING = words('- - - تلات أربع خمس ست سبع تمن تسع عشر');
const SCALES = [
  { value: 1e12, one: 'تريليون', two: 'تريليونين', many: 'تريليونات' },
  { value: 1e9, one: 'مليار', two: 'مليارين', many: 'مليارات' },
  { value: 1e6, one: 'مليون', two: 'مليونين', many: 'ملايين' },
  { value: 1e3, one: 'ألف', two: 'ألفين', many: 'آلاف' },
] as const;
const MAGNITUDES: Record<Magnitude, string> = {
  thousand: 'ألف',
  million: 'مليون',
  billion: 'مليار',
  trillion: 'تريليون',
};
const MONTHS = words('يناير فبراير مارس أبريل مايو يونيو يوليو أغسطس سبتمبر أكتوبر نوفمبر ديسمبر');

const join = (parts: readonly (string | undefined)[]) => parts.join(' و');

function belowThousand(value: number): string {
  if (value < 20) return ONES[value] ?? '';
  if (value < 100) return join([...(value % 10 ? [ONES[value % 10]] : []), TENS[Math.floor(value / 10)]]);
  return join([HUNDREDS[Math.floor(value / 100)], ...(value % 100 ? [belowThousand(value % 100)] : [])]);
}

export function arabicNumber(value: number): string {
  let rest = Math.floor(Math.abs(value));
  if (!Number.isSafeInteger(rest)) return String(value);
  if (rest < 1000) return belowThousand(rest);
  const parts: string[] = [];
  for (const scale of SCALES) {
    const count = Math.floor(rest / scale.value);
    if (count === 0) continue;
    rest %= scale.value;
    if (count === 1) parts.push(scale.one);
    else if (count === 2) parts.push(scale.two);
    else if (count <= 10) parts.push(`${COUNTING[count]} ${scale.many}`);
    else parts.push(`${arabicNumber(count)} ${scale.one}`);
  }
  if (rest > 0) parts.push(belowThousand(rest));
  return join(parts);
}

const digitByDigit = (digits: string) => Array.from(digits, (digit) => ONES[Number(digit)]).join(' ');

function numberOf(written: string): string {
  const [whole = '', decimals = ''] = withoutCommas(written).split('.');
  const said = isSayable(whole) ? arabicNumber(Number(whole)) : digitByDigit(whole);
  const fraction = decimals.replace(/(?<!0)0+$/, '');
  if (fraction === '') return said;
  if (fraction === '5') return `${said} ونص`;
  if (fraction === '25') return `${said} وربع`;
  return `${said} فاصلة ${digitByDigit(fraction)}`;
}

function sayAmount({ digits, magnitude }: Amount): string {
  return numberOf(digits) + (magnitude ? ` ${MAGNITUDES[magnitude]}` : '');
}

function counted(digits: string, { one, two }: { one: string; two: string }): string {
  const amount = withoutCommas(digits);
  if (amount === '1') return `${one} واحد`;
  if (amount === '2') return two === one ? `اتنين ${one}` : two;
  return `${numberOf(digits)} ${one}`;
}

const MINUTES: Record<number, string> = { 0: '', 15: ' وربع', 20: ' وتلت', 30: ' ونص' };
/** What is missing to the next hour. */
const MINUTES_BEFORE: Record<number, string> = { 40: ' إلا تلت', 45: ' إلا ربع' };

const hourWord = (hour: number) => ONES[hour % 12 || 12] ?? '';

function partOfDay(hour: number): string {
  if (hour >= 5 && hour <= 11) return ' الصبح';
  return hour >= 12 && hour <= 17 ? ' بعد الضهر' : ' بالليل';
}

function hourOfDay(hour: number, half: 'morning' | 'afternoon' | undefined): number {
  if (half === 'afternoon' && hour < 12) return hour + 12;
  return half === 'morning' && hour === 12 ? 0 : hour;
}

export const ARABIC: NumberSpeech = {
  date: (year, month, day) => `${arabicNumber(day)} ${MONTHS[month - 1]} ${arabicNumber(Number(year))}`,
  telephone: (groups, hasPlus) => (hasPlus ? 'زائد ' : '') + groups.map(digitByDigit).join('، '),
  money({ arabic }, from, to) {
    if (to) return `من ${sayAmount(from)} ل${sayAmount(to)} ${arabic.one}`;
    if (from.magnitude) return `${sayAmount(from)} ${arabic.one}`;
    const price = arabic.cent ? wholeAndCents(from.digits) : undefined;
    if (!price) return counted(from.digits, arabic);
    const parts = [
      ...(Number(price.whole) === 0 ? [] : [counted(price.whole, arabic)]),
      ...(price.cents === 0 ? [] : [`${arabicNumber(price.cents)} ${arabic.cent}`]),
    ];
    return parts.length > 0 ? join(parts) : counted('0', arabic);
  },
  time(hour, minutes, half) {
    const before = MINUTES_BEFORE[minutes];
    const clock = before
      ? hourWord(hour + 1) + before
      : hourWord(hour) + (MINUTES[minutes] ?? ` و${arabicNumber(minutes)} دقيقة`);
    return half || hour > 12 ? clock + partOfDay(hourOfDay(hour, half)) : clock;
  },
  percent: (from, to) => `${to ? `من ${numberOf(from)} ل${numberOf(to)}` : numberOf(from)} في المية`,
  ordinal: numberOf,
  measure: (digits, { arabic }) => `${numberOf(digits)} ${arabic}`,
  magnitude: sayAmount,
  range: (from, to) => `${numberOf(from)} ل${numberOf(to)}`,
  about: 'حوالي ',
  plain: numberOf,
};
