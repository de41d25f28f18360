// Turns a time said in Arabic into the English phrase that `parseWhen` understands. The text, and so every word here, is
// in the spelling of `normalizeArabic`.
import { ARABIC_MONTHS, HIJRI_MONTHS } from '../../language/arabic-months.ts';
import { ARABIC_NUMBERS, ARABIC_ORDINALS } from '../../language/arabic-numbers.ts';
import { splitWords } from '../../text/strings.ts';
import { anyOf, anyPhrase } from '../../text/word-sets.ts';
import { whole } from './pieces.ts';

/** "The fifth" hour, and so on. */
const NAMED_HOURS = new Map(
  [
    'الواحده',
    'الثانيه',
    'الثالثه',
    'الرابعه',
    'الخامسه',
    'السادسه',
    'السابعه',
    'الثامنه',
    'التاسعه',
    'العاشره',
    'الحاديه عشره',
    'الثانيه عشره',
  ].map((name, position) => [name, position + 1]),
);

/** `two` marks the dual forms, which say their count themselves. */
const UNITS: readonly { words: string; unit: string; two?: true }[] = [
  { words: 'دقيقتين', unit: 'minutes', two: true },
  { words: 'دقايق,دقيقه,دقيقا,دقيقي', unit: 'minutes' },
  { words: 'ساعتين', unit: 'hours', two: true },
  { words: 'ساعات,ساعه', unit: 'hours' },
  { words: 'ثانيتين', unit: 'seconds', two: true },
  { words: 'ثواني,ثوان,ثانيه', unit: 'seconds' },
  { words: 'يومين', unit: 'days', two: true },
  { words: 'ايام,يوم', unit: 'days' },
  { words: 'اسبوعين', unit: 'weeks', two: true },
  { words: 'اسابيع,اسبوع', unit: 'weeks' },
  { words: 'شهرين', unit: 'months', two: true },
  { words: 'شهور,اشهر,شهر', unit: 'months' },
];

const FRACTIONS = new Map(
  Object.entries({ 30: 'نص,نصف,النصف,نصفا', 15: 'ربع,الربع,ربعا', 20: 'تلت,ثلث,التلت,الثلث,ثلثا' }).flatMap(
    ([minutes, words]) => words.split(',').map((word): [string, number] => [word, Number(minutes)]),
  ),
);

const DAYS = new Map([
  ['بعد بكره', 'the day after tomorrow'],
  ['بعد بكرا', 'the day after tomorrow'],
  ['بكره', 'tomorrow'],
  ['بكرا', 'tomorrow'],
  ['باكر', 'tomorrow'],
  ['غدوه', 'tomorrow'],
  ['بعد غد', 'the day after tomorrow'],
  ['بعد الغد', 'the day after tomorrow'],
  ['غدا', 'tomorrow'],
  ['غد', 'tomorrow'],
  ['يوم غد', 'tomorrow'],
  ['الغد', 'tomorrow'],
  ['الليله', 'tonight'],
  ['اليوم', 'today'],
  ['النهارده', 'today'],
  ['انهارده', 'today'],
]);

const WEEKDAYS = new Map(
  Object.entries({
    sunday: 'الاحد,الحد',
    monday: 'الاتنين,الاثنين',
    tuesday: 'التلات,التلاتا,الثلاثاء,الثلاثا',
    wednesday: 'الاربع,الاربعا,الاربعاء',
    thursday: 'الخميس',
    friday: 'الجمعه',
    saturday: 'السبت',
  }).flatMap(([english, words]) => words.split(',').map((word): [string, string] => [word, english])),
);

const NUMBER = anyPhrase(ARABIC_NUMBERS.keys(), ' ');
const UNIT = anyOf(UNITS.map(({ words }) => words).join(','));
const HOUR_WORDS = [...ARABIC_NUMBERS].flatMap(([word, value]) => (value <= 12 ? [word] : []));
const NAMED_HOUR = anyPhrase(NAMED_HOURS.keys(), ' ');
const HOUR = `(?:${NAMED_HOUR}|(?:ال)?${anyPhrase(HOUR_WORDS, ' ')})`;
/**
 * What is added to an hour or taken from it: "ونص", "الا خمسه", "وعشر دقايق", and "ونص وخمسه". Without "and" before it,
 * it may not begin with any of `others`.
 */
function aroundTheHour(others: string): string {
  const amount = String.raw`${anyPhrase(FRACTIONS.keys())}|\d{1,2}|${NUMBER}`;
  return (
    String.raw`(?:\s(?:(?<less>الا)\s|و\s?|(?!${others}))(?<more>${amount})(?:\s(?:دقيقه|دقايق))?` +
    String.raw`(?:(?<=نصف?)\s(?<five>الا\s|و)(?:5|خمسه|خمس)(?:\sدقايق)?)?)?`
  );
}

const RELATIVE = whole(
  String.raw`(?:في خلال|بعد|كمان|خلال|عقب)\s(?:(?<part>نصف|نص|ربع|تلت|ثلث)\sساعه|` +
    String.raw`(?:(?<count>\d{1,4}|${NUMBER})\s)?(?<unit>${UNIT})${aroundTheHour(String.raw`\d|${NUMBER}`)})`,
);

/** "Good morning" and "good evening" */
const NO_GREETING = '(?! (?:الخير|النور))';
const MORNING = whole(`الصبح|صباحا|الصباح|صباح${NO_GREETING}|الفجر|فجرا|بدري`);
const NIGHT_WORDS = 'بالليل|بليل|الليل|ليلا';
const NIGHT = whole(NIGHT_WORDS);
const NOON = whole('الضهر|الظهر|ظهرا');
const AFTERNOON_WORDS = 'العصر|عصرا|بعد الضهر|بعد الظهر';
const EVENING = whole(
  [NIGHT_WORDS, AFTERNOON_WORDS, `مساءا|المساء|مساء${NO_GREETING}|بالمسا|المسا|العشيه|المغرب`].join('|'),
);
/** What they are when no hour is said. */
const PARTS_OF_DAY = [
  { said: MORNING, english: 'morning' },
  { said: NIGHT, english: 'night' },
  { said: whole(AFTERNOON_WORDS), english: 'afternoon' },
  { said: EVENING, english: 'evening' },
  { said: NOON, english: 'noon' },
];
const DAY = whole(anyPhrase(DAYS.keys(), ' '));

const BESIDE_AN_HOUR = [MORNING, EVENING, NOON].map(({ source }) => source).join('|');
const THE_HOUR = '(?:في تمام |في |علي |ع )?(?:الساعه|ساعه|للساعه|عالساعه)';
const CLOCK_FORMS = [
  whole(String.raw`(?:${THE_HOUR}|علي|منبه)\s(?<hour>\d{1,2})(?::(?<minute>\d{2}))?${aroundTheHour(NUMBER)}`),
  whole(String.raw`${THE_HOUR}\s(?<hour>${HOUR})${aroundTheHour(NUMBER)}`),
  // "In the second" is rather of that unit, and "in the fifth of" of something else.
  whole(
    String.raw`(?:في|علي|عند)\s(?!الثانيه(?! عشره))(?<hour>${NAMED_HOUR})${aroundTheHour(NUMBER)}(?! من )`,
  ),
  // "At seven" is a time at the end, or beside another word for one. "On three contracts" is none.
  whole(
    String.raw`(?:في|علي|ع|مع(?=\sال))\s(?<hour>${HOUR})${aroundTheHour(NUMBER)}` +
      String.raw`(?=[.،,!]?$|\s(?:في )?(?:${BESIDE_AN_HOUR}|${DAY.source}))`,
  ),
  // "8 in the morning"
  whole(
    String.raw`(?<hour>\d{1,2}|${anyPhrase(HOUR_WORDS, ' ')})(?::(?<minute>\d{2}))?${aroundTheHour(NUMBER)}` +
      String.raw`(?=\s(?:${BESIDE_AN_HOUR}))`,
  ),
];

const COMING = ' (?:الجاي|اللي جاي|القادم|المقبل|الجايه|القادمه|المقبله)';
/** Days whose names are numbers too: "الاتنين" is also "both". */
const NUMBER_DAYS = 'الاتنين|الاثنين|التلات|الاربع';
const WEEKDAY = whole(
  [
    `يوم (?<day>${anyPhrase(WEEKDAYS.keys())})(?:${COMING})?`,
    `(?<clear>الاحد|الحد(?! الا(?:قصي|دني))|الثلاثاء?|التلاتا|الاربعاء?|الخميس|الجمعه|السبت)(?:${COMING})?`,
    `(?<timed>${NUMBER_DAYS})(?:${COMING}|(?= (?:${THE_HOUR}|${MORNING.source}|${EVENING.source})))`,
  ].join('|'),
);
/** Without "day", "every two" is no Monday. */
const EVERY_WEEKDAY = whole(
  [
    'كل (?:يوم )?(?:ال)?(?<day>جمعه|خميس|سبت|احد|حد|اثنين(?! (?:دق|ساع|ايام))|ثلاثاء|اربعاء)',
    'كل يوم (?:ال)?(?<named>احد|اتنين|اثنين|تلات|اربع)',
  ].join('|'),
);
const REPEATS = new Map([
  ['كل يوم', 'every day'],
  ['يوميا', 'every day'],
  ['كل صباح', 'every morning'],
  ['كل اسبوع', 'every week'],
  ['اسبوعيا', 'every week'],
  ['كل شهر', 'every month'],
  ['شهريا', 'every month'],
]);
const REPEAT = whole(anyPhrase(REPEATS.keys(), ' '));

const ENGLISH_MONTHS = splitWords(
  'january february march april may june july august september october november december',
);
const MONTHS = new Map(
  ARABIC_MONTHS.flatMap((names, month) =>
    names.map((name): [string, string] => [name, ENGLISH_MONTHS[month] ?? '']),
  ),
);
const MONTH_DAY = String.raw`(?<date>\d{1,2}|${anyPhrase([...ARABIC_ORDINALS.keys(), ...ARABIC_NUMBERS.keys()], ' ')})`;
const DATE = whole(
  [
    String.raw`(?:يوم |في )*${MONTH_DAY}(?: من)?(?: شهر)? (?<month>${anyPhrase(MONTHS.keys(), ' ')})(?: (?<year>20\d\d))?`,
    String.raw`يوم (?<first>\d{1,2})/(?<second>\d{1,2})(?:/(?<full>20\d\d))?`,
    String.raw`يوم (?<day>\d{1,2})(?!/)`,
  ].join('|'),
);
const HIJRI_DATE = whole(String.raw`\d{1,2}(?: من)?(?: شهر)? ${anyPhrase(HIJRI_MONTHS, ' ')}`);

export interface ArabicTime {
  /** Such as "at 5:30 pm tomorrow". */
  english: string;
  /** The words that it came from. */
  consumed: string[];
}

function numberOf(words: string): number {
  return NAMED_HOURS.get(words) ?? ARABIC_NUMBERS.get(words.replace(/^ال/, '')) ?? Number(words);
}

/** Negative for what is taken from the hour. */
function minutesAround({ less, more = '', five }: Record<string, string | undefined> = {}): number {
  const minutes = FRACTIONS.get(more) ?? numberOf(more);
  const beside = five ? (five === 'و' ? 5 : -5) : 0;
  return less ? -minutes : minutes + beside;
}

function relativeTime(text: string): ArabicTime | null | undefined {
  const match = RELATIVE.exec(text);
  if (!match) return undefined;
  const consumed = [match[0]];
  const { part, count, unit: word = '' } = match.groups ?? {};
  if (part) return { english: `in ${FRACTIONS.get(part)} minutes`, consumed };
  const unit = UNITS.find(({ words }) => words.split(',').includes(word));
  const amount = unit?.two ? 2 : count === undefined ? 1 : numberOf(count);
  if (!unit || amount <= 0) return null;
  const more = minutesAround(match.groups);
  if (unit.unit === 'hours' && more) return { english: `in ${amount * 60 + more} minutes`, consumed };
  return { english: `in ${amount} ${unit.unit}`, consumed };
}

/** Twelve and the small hours "at night" belong to the morning, and so do the last hours before noon. */
function suffixOf(text: string, hour: number): { suffix: string; said: string } | null {
  const morning = MORNING.exec(text)?.[0];
  if (morning) return { suffix: ' am', said: morning };
  const evening = EVENING.exec(text)?.[0];
  const noon = NOON.exec(text)?.[0];
  if (!evening) return noon ? { suffix: hour === 10 || hour === 11 ? ' am' : ' pm', said: noon } : null;
  return { suffix: NIGHT.test(evening) && (hour === 12 || hour < 5) ? ' am' : ' pm', said: evening };
}

/** Undefined without a clock time, null when its hour is none. */
function clockTime(text: string): ArabicTime | null | undefined {
  const match = CLOCK_FORMS.map((form) => form.exec(text)).find(Boolean);
  if (!match) return undefined;
  const { hour: said = '', minute = '0' } = match.groups ?? {};
  let hour = numberOf(said);
  if (hour > 24) return null;
  let past = minutesAround(match.groups) || Number(minute);
  if (past < 0) {
    past += 60;
    hour = hour === 0 ? 23 : hour === 1 ? 12 : hour - 1;
  }
  const suffix = hour <= 12 ? suffixOf(text, hour) : null;
  return {
    english: `at ${hour}:${String(past).padStart(2, '0')}${suffix?.suffix ?? ''}`,
    consumed: suffix ? [match[0], suffix.said] : [match[0]],
  };
}

function repeatOf(text: string): ArabicTime | null {
  const weekday = EVERY_WEEKDAY.exec(text);
  const { day, named = day } = weekday?.groups ?? {};
  if (weekday) return { english: `every ${WEEKDAYS.get(`ال${named}`)}`, consumed: [weekday[0]] };
  const repeat = REPEAT.exec(text)?.[0];
  return repeat ? { english: REPEATS.get(repeat) ?? '', consumed: [repeat] } : null;
}

function dayOf(text: string): ArabicTime | null {
  const day = DAY.exec(text)?.[0];
  if (day) return { english: DAYS.get(day) ?? '', consumed: [day] };
  const date = DATE.exec(text);
  if (date) return { english: dateInEnglish(date.groups), consumed: [date[0]] };
  const weekday = WEEKDAY.exec(text);
  const { day: named, clear, timed } = weekday?.groups ?? {};
  return weekday && { english: `on ${WEEKDAYS.get(named ?? clear ?? timed ?? '')}`, consumed: [weekday[0]] };
}

/** The day comes before the month, as the whole region writes them. */
function dateInEnglish({
  date,
  month,
  year,
  first,
  second,
  full,
  day,
}: Record<string, string | undefined> = {}) {
  const inYear = (year ?? full) ? ` ${year ?? full}` : '';
  if (month)
    return `on ${MONTHS.get(month)} ${ARABIC_ORDINALS.get(date ?? '') ?? numberOf(date ?? '')}${inYear}`;
  if (second) return `on ${ENGLISH_MONTHS[Number(second) - 1]} ${first}${inYear}`;
  return `on the ${day}th`;
}

/** "Night" by itself is tonight. */
function partOfDay(text: string, hasDay: boolean): ArabicTime | null {
  for (const { said, english } of PARTS_OF_DAY) {
    const words = said.exec(text)?.[0];
    if (words) return { english: english === 'night' && !hasDay ? 'tonight' : english, consumed: [words] };
  }
  return null;
}

export function arabicTime(text: string): ArabicTime | null {
  if (HIJRI_DATE.test(text)) return null;
  const relative = relativeTime(text);
  if (relative !== undefined) return relative;
  const clock = clockTime(text);
  if (clock === null) return null;
  const repeat = repeatOf(text);
  const day = dayOf(text.replace(repeat?.consumed[0] ?? '', ' '));
  const part = clock ? null : partOfDay(text, day !== null);
  const parts = [clock, repeat, day, part].filter((found) => found !== null && found !== undefined);
  if (parts.length === 0) return null;
  return {
    english: parts.map(({ english }) => english).join(' '),
    consumed: parts.flatMap(({ consumed }) => consumed),
  };
}
