// Turns a time said in Arabic into the English phrase that `parseWhen` understands. The text, and so every word here, is
// in the spelling of `normalizeArabic`.
import { anyOf } from '../../text/word-sets.ts';
import { whole } from './pieces.ts';

const SMALL_NUMBERS = new Map<string, number>(
  Object.entries({
    1: 'واحد,واحده,الواحده',
    2: 'اتنين,اثنين,اثنان,الثانيه',
    3: 'تلاته,تلات,ثلاثه,ثلاث,الثالثه',
    4: 'اربعه,اربع,الرابعه',
    5: 'خمسه,خمس,الخامسه',
    6: 'سته,ست,السادسه',
    7: 'سبعه,سبع,السابعه',
    8: 'تمانيه,تمان,تمن,ثمانيه,ثماني,الثامنه',
    9: 'تسعه,تسع,التاسعه',
    10: 'عشره,عشر,العاشره',
    11: 'حداشر,احداشر,الحاديه عشره,الحاديه عشر',
    12: 'اتناشر,اثناشر,الثانيه عشره,الثانيه عشر',
    15: 'خمستاشر',
  }).flatMap(([value, words]) => words.split(',').map((word): [string, number] => [word, Number(value)])),
);
const TENS = new Map([
  ['عشرين', 20],
  ['تلاتين', 30],
  ['ثلاثين', 30],
  ['اربعين', 40],
  ['خمسين', 50],
  ['ستين', 60],
]);
/** "خمسه وعشرين" is twenty-five. */
const COMPOUNDS = [...SMALL_NUMBERS].flatMap(([word, value]) =>
  value < 10 ? Array.from(TENS, ([ten, tens]): [string, number] => [`${word} و${ten}`, tens + value]) : [],
);
const NUMBERS = new Map([...SMALL_NUMBERS, ...TENS, ...COMPOUNDS]);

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

const FRACTIONS = new Map([
  ['نص', 30],
  ['نصف', 30],
  ['ربع', 15],
  ['تلت', 20],
  ['ثلث', 20],
]);

const DAYS = new Map([
  ['بعد بكره', 'the day after tomorrow'],
  ['بعد بكرا', 'the day after tomorrow'],
  ['بكره', 'tomorrow'],
  ['بكرا', 'tomorrow'],
  ['بعد غد', 'the day after tomorrow'],
  ['غدا', 'tomorrow'],
  ['الليله', 'tonight'],
  ['النهارده', 'today'],
  ['انهارده', 'today'],
]);

const WEEKDAYS = new Map([
  ['الاحد', 'sunday'],
  ['الحد', 'sunday'],
  ['الاتنين', 'monday'],
  ['الاثنين', 'monday'],
  ['التلات', 'tuesday'],
  ['الثلاثاء', 'tuesday'],
  ['الاربع', 'wednesday'],
  ['الاربعاء', 'wednesday'],
  ['الخميس', 'thursday'],
  ['الجمعه', 'friday'],
  ['السبت', 'saturday'],
]);

const NUMBER = anyOf([...NUMBERS.keys()].join(','));
const UNIT = anyOf(UNITS.map(({ words }) => words).join(','));
/**
 * What is added to an hour or taken from it: "ونص", "الا خمسه", "وعشر دقايق". Without "and" before it, it may not begin
 * with any of `others`.
 */
function aroundTheHour(others: string): string {
  const amount = String.raw`${anyOf([...FRACTIONS.keys()].join(','))}|\d{1,2}|${NUMBER}`;
  return String.raw`(?:\s(?:(?<less>الا)\s|و\s?|(?!${others}))(?<more>${amount})(?:\s(?:دقيقه|دقايق))?)?`;
}

const RELATIVE = whole(
  String.raw`(?:في خلال|بعد|كمان|خلال)\s(?:(?<part>نصف|نص|ربع|تلت|ثلث)\sساعه|` +
    String.raw`(?:(?<count>\d{1,4}|${NUMBER})\s)?(?<unit>${UNIT})${aroundTheHour(String.raw`\d|${NUMBER}`)})`,
);

const CLOCK_FORMS = [
  whole(
    String.raw`(?:(?:علي|ع)\s)?(?:الساعه|ساعه|علي|منبه)\s(?<hour>\d{1,2})(?::(?<minute>\d{2}))?` +
      aroundTheHour(NUMBER),
  ),
  whole(String.raw`(?:(?:علي|ع)\s)?(?:الساعه|ساعه)\s(?<hour>${NUMBER})${aroundTheHour(NUMBER)}`),
];

/** "Good morning" and "good evening" */
const NO_GREETING = '(?! (?:الخير|النور))';
const MORNING = whole(`الصبح|صباحا|صباح${NO_GREETING}|الفجر|بدري`);
const NIGHT = whole('بالليل|بليل|الليل');
const NOON = whole('الضهر|الظهر');
const EVENING = whole(
  `بالليل|بليل|الليل|مساءا|مساء${NO_GREETING}|بالمسا|المسا|العصر|بعد الضهر|بعد الظهر|المغرب`,
);
/** What they are when no hour is said. */
const PARTS_OF_DAY = [
  { said: MORNING, english: 'morning' },
  { said: NIGHT, english: 'night' },
  { said: EVENING, english: 'evening' },
  { said: NOON, english: 'noon' },
];
const DAY = whole(anyOf([...DAYS.keys()].join(',')));
/** Without "day" before it, "الاتنين" may as well mean "both". */
const WEEKDAY = whole(
  `يوم (?<day>${anyOf([...WEEKDAYS.keys()].join(','))})|(?<clear>الاحد|الحد|الخميس|الجمعه|السبت)`,
);
/** Without "day", "every two" is no Monday. */
const EVERY_WEEKDAY = whole(
  'كل (?:يوم )?(?:ال)?(?<day>جمعه|خميس|سبت|حد)|كل يوم (?:ال)?(?<named>احد|اتنين|اثنين|تلات|ثلاثاء|اربع|اربعاء)',
);
const REPEATS = new Map([
  ['كل يوم', 'every day'],
  ['كل اسبوع', 'every week'],
  ['كل شهر', 'every month'],
]);
const REPEAT = whole(anyOf([...REPEATS.keys()].join(',')));

const MONTHS = new Map(
  Object.entries({
    january: 'يناير',
    february: 'فبراير',
    march: 'مارس',
    april: 'ابريل',
    may: 'مايو',
    june: 'يونيو,يونيه',
    july: 'يوليو,يوليه',
    august: 'اغسطس',
    september: 'سبتمبر',
    october: 'اكتوبر',
    november: 'نوفمبر',
    december: 'ديسمبر',
  }).flatMap(([english, words]) => words.split(',').map((word): [string, string] => [word, english])),
);
const DATE = whole(
  String.raw`(?:يوم )?(?<date>\d{1,2}) (?<month>${anyOf([...MONTHS.keys()].join(','))})|يوم (?<day>\d{1,2})`,
);

export interface ArabicTime {
  /** Such as "at 5:30 pm tomorrow". */
  english: string;
  /** The words that it came from. */
  consumed: string[];
}

function numberOf(words: string): number {
  return NUMBERS.get(words) ?? Number(words);
}

/** Negative for what is taken from the hour. */
function minutesAround({ less, more = '' }: Record<string, string | undefined> = {}): number {
  const minutes = FRACTIONS.get(more) ?? numberOf(more);
  return less ? -minutes : minutes;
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

/** Twelve and the small hours "at night" belong to the morning. */
function suffixOf(text: string, hour: number): { suffix: string; said: string } | null {
  const morning = MORNING.exec(text)?.[0];
  if (morning) return { suffix: ' am', said: morning };
  const evening = EVENING.exec(text)?.[0];
  if (!evening) return null;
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
  const { day: named = '', clear = named } = weekday?.groups ?? {};
  return weekday && { english: `on ${WEEKDAYS.get(clear)}`, consumed: [weekday[0]] };
}

function dateInEnglish({ date, month = '', day }: Record<string, string | undefined> = {}): string {
  return date ? `on ${MONTHS.get(month)} ${date}` : `on the ${day}th`;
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
