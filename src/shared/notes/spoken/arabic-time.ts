// Turns a time said in Arabic into the English phrase that `parseWhen` understands. The text, and so every word here, is
// in the spelling of `normalizeArabic`.
import { anyOf } from '../../text/word-sets.ts';
import { whole } from './pieces.ts';

const NUMBERS = new Map<string, number>(
  Object.entries({
    1: 'واحد,واحده',
    2: 'اتنين,اثنين,اثنان',
    3: 'تلاته,تلات,ثلاثه,ثلاث',
    4: 'اربعه,اربع',
    5: 'خمسه,خمس',
    6: 'سته,ست',
    7: 'سبعه,سبع',
    8: 'تمانيه,تمان,تمن,ثمانيه,ثماني',
    9: 'تسعه,تسع',
    10: 'عشره,عشر',
    11: 'حداشر,احداشر',
    12: 'اتناشر,اثناشر',
    15: 'خمستاشر',
    20: 'عشرين',
    25: 'خمسه وعشرين',
    30: 'تلاتين,ثلاثين',
    40: 'اربعين',
    50: 'خمسين',
    60: 'ستين',
  }).flatMap(([value, words]) => words.split(',').map((word): [string, number] => [word, Number(value)])),
);

/** `two` marks the dual forms, which say their count themselves. */
const UNITS: readonly { words: string; unit: 'minutes' | 'hours' | 'seconds'; two?: true }[] = [
  { words: 'دقيقتين', unit: 'minutes', two: true },
  { words: 'دقايق,دقيقه,دقيقا,دقيقي', unit: 'minutes' },
  { words: 'ساعتين', unit: 'hours', two: true },
  { words: 'ساعات,ساعه', unit: 'hours' },
  { words: 'ثانيتين', unit: 'seconds', two: true },
  { words: 'ثواني,ثوان,ثانيه', unit: 'seconds' },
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
  ['الليله', 'tonight'],
  ['النهارده', 'today'],
  ['انهارده', 'today'],
]);

const WEEKDAYS = new Map([
  ['الاحد', 'sunday'],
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
/** "and" may stand before the second part of a time, attached to it or not. */
const AND = String.raw`\s(?:و\s?)?`;

const RELATIVE = whole(
  String.raw`(?:في خلال|بعد|كمان|خلال)\s(?:(?<part>نصف|نص|ربع|تلت|ثلث)\sساعه|` +
    String.raw`(?:(?<count>\d{1,4}|${NUMBER})\s)?(?<unit>${UNIT})(?:${AND}(?<more>نص|ربع))?)`,
);

const TO_THE_HOUR = new Map([
  ['الا ربع', 45],
  ['الا تلت', 40],
]);
const PART_OF_HOUR = 'الا ربع|الا تلت|نص|ربع|تلت';
const CLOCK_FORMS = [
  whole(
    String.raw`(?:(?:علي|ع)\s)?(?:الساعه|ساعه|علي|منبه)\s(?<hour>\d{1,2})(?::(?<minute>\d{2}))?` +
      String.raw`(?:${AND}(?:(?<part>${PART_OF_HOUR})|(?<minutes>\d{1,2})(?:\s(?:دقيقه|دقايق))?))?`,
  ),
  whole(String.raw`(?:(?:علي|ع)\s)?(?:الساعه|ساعه)\s(?<hour>${NUMBER})(?:${AND}(?<part>${PART_OF_HOUR}))?`),
];

const MORNING = whole('الصبح|صباحا|صباح|الفجر|بدري');
const NIGHT = whole('بالليل|بليل|الليل');
const EVENING = whole('بالليل|بليل|الليل|مساءا|مساء|بالمسا|المسا|العصر|بعد الضهر|بعد الظهر|المغرب');
/** What they are beside a day, when no hour is said. */
const PARTS_OF_DAY = [
  { said: MORNING, english: 'morning' },
  { said: NIGHT, english: 'night' },
  { said: EVENING, english: 'evening' },
];
const DAY = whole(anyOf([...DAYS.keys()].join(',')));
/** Without "day" before it, "الاتنين" may as well mean "both". */
const WEEKDAY = whole(`يوم (?<day>${anyOf([...WEEKDAYS.keys()].join(','))})`);
const EVERY_DAY = whole('كل يوم');

export interface ArabicTime {
  /** Such as "at 5:30 pm tomorrow". */
  english: string;
  /** The words that it came from. */
  consumed: string[];
}

function numberOf(words: string): number {
  return NUMBERS.get(words) ?? Number(words);
}

function relativeTime(text: string): ArabicTime | null | undefined {
  const match = RELATIVE.exec(text);
  if (!match) return undefined;
  const consumed = [match[0]];
  const { part, count, unit: word = '', more } = match.groups ?? {};
  if (part) return { english: `in ${FRACTIONS.get(part)} minutes`, consumed };
  const unit = UNITS.find(({ words }) => words.split(',').includes(word));
  const amount = unit?.two ? 2 : count === undefined ? 1 : numberOf(count);
  if (!unit || amount <= 0) return null;
  if (unit.unit === 'hours' && more)
    return { english: `in ${amount * 60 + (FRACTIONS.get(more) ?? 0)} minutes`, consumed };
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
  const { hour: said = '', minute = '0', part = '', minutes } = match.groups ?? {};
  let hour = numberOf(said);
  if (hour > 24) return null;
  const short = TO_THE_HOUR.get(part);
  if (short) hour = hour === 0 ? 23 : hour === 1 ? 12 : hour - 1;
  const past = short ?? FRACTIONS.get(part) ?? Number(minutes ?? minute);
  const suffix = hour <= 12 ? suffixOf(text, hour) : null;
  return {
    english: `at ${hour}:${String(past).padStart(2, '0')}${suffix?.suffix ?? ''}`,
    consumed: suffix ? [match[0], suffix.said] : [match[0]],
  };
}

function dayOf(text: string): ArabicTime | null {
  const day = DAY.exec(text)?.[0];
  if (day) return { english: DAYS.get(day) ?? '', consumed: [day] };
  const weekday = WEEKDAY.exec(text);
  if (weekday) return { english: `on ${WEEKDAYS.get(weekday.groups?.day ?? '')}`, consumed: [weekday[0]] };
  const everyDay = EVERY_DAY.exec(text)?.[0];
  return everyDay ? { english: 'every day', consumed: [everyDay] } : null;
}

function partOfDay(text: string): ArabicTime | null {
  for (const { said, english } of PARTS_OF_DAY) {
    const words = said.exec(text)?.[0];
    if (words) return { english, consumed: [words] };
  }
  return null;
}

export function arabicTime(text: string): ArabicTime | null {
  const relative = relativeTime(text);
  if (relative !== undefined) return relative;
  const clock = clockTime(text);
  if (clock === null) return null;
  const day = dayOf(text);
  const parts = [clock, day, clock || !day ? null : partOfDay(text)].filter((part) => !!part);
  if (parts.length === 0) return null;
  return {
    english: parts.map(({ english }) => english).join(' '),
    consumed: parts.flatMap(({ consumed }) => consumed),
  };
}
