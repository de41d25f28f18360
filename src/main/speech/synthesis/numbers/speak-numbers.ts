// Puts the numbers of a text into the words that a listener expects, in English or Egyptian Arabic.
// Every pattern can only begin at the start of its number, so that a hostile text takes no longer than any other.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { countMatches, escapeRegExp } from '../../../../shared/text/strings.ts';
import { type Amount, magnitudeOf, type NumberSpeech } from './amounts.ts';
import { ARABIC } from './arabic.ts';
import { ENGLISH } from './english.ts';
import { CURRENCIES, UNITS } from './tables.ts';

const ANY_DIGIT = /[0-9\u0660-\u0669\u06F0-\u06F9]/;

/** Code, addresses, versions and paths, which are copied as they are. */
const PROTECTED = new RegExp(
  [
    '```[^]*?```',
    '`[^`\\n]+`',
    String.raw`https?:\/\/\S*`,
    String.raw`\bwww\.\S*`,
    String.raw`(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+`,
    String.raw`(?<![\w.])v?\d+(?:\.\d+){2,}`,
    String.raw`\b0x[\da-fA-F]+`,
    String.raw`\b[A-Za-z]:\\\S*`,
  ].join('|'),
  'g',
);

const FREE_LEFT = String.raw`(?<![\p{Script=Latin}\d_.,\/:#@\\-])`;
const FREE_RIGHT = String.raw`(?![\p{L}\d_]|[.,]\d)`;
const AFTER_WORD = String.raw`(?<![\p{L}\d_])`;
const NOT_IN_WORD = String.raw`(?![\p{L}\d])`;
const NUMBER = String.raw`(\d{1,3}(?:,\d{3})+(?!\d)(?:\.\d+)?|\d+(?:\.\d+)?)`;
const DASH = String.raw`\s?([–—-])\s?`;
const MAGNITUDE = String.raw`(\s?(?:[Tt]housand|[Mm]illion|[Bb]illion|[Tt]rillion|ألف|آلاف|مليون|ملايين|مليار|مليارات|تريليون|تريليونات)(?!\p{L})|(?:bn|mn|tn|[kKmMbBT])${NOT_IN_WORD})`;

const SYMBOLS = new Set(['$', 'US$', '€', '£', 'E£', '¥', '₹']);

function anyOf(forms: readonly string[]): string {
  const longestFirst = forms.toSorted((one, other) => other.length - one.length);
  return `(?:${longestFirst.map(escapeRegExp).join('|')})`;
}

const CURRENCY_FORMS = CURRENCIES.flatMap(({ written }) => written);
const CURRENCY = anyOf(CURRENCY_FORMS);
const CURRENCY_WORD = anyOf(CURRENCY_FORMS.filter((form) => !SYMBOLS.has(form)));
const UNIT = UNITS.flatMap(({ written }) => written)
  .map(escapeRegExp)
  .join('|');

/** The row with that written form. The patterns are made of these forms, so there always is one. */
function rowOf<Row extends { written: readonly string[] }>(table: readonly Row[], written: string): Row {
  const row = table.find((each) => each.written.includes(written));
  if (!row) throw new Error(`"${written}" is in no table of numbers`);
  return row;
}

function amount(digits: string, magnitude: string | undefined): Amount {
  return { digits, magnitude: magnitudeOf(magnitude) };
}

function date(say: NumberSpeech, written: string, year: string, month: number, day: number): string {
  return month >= 1 && month <= 12 && day >= 1 && day <= 31 ? say.date(year, month, day) : written;
}

function slashedDate(
  say: NumberSpeech,
  written: string,
  first: number,
  second: number,
  year: string,
): string {
  const isDayFirst = first > 12 || (second <= 12 && say === ARABIC);
  return isDayFirst ? date(say, written, year, second, first) : date(say, written, year, first, second);
}

function telephone(say: NumberSpeech, written: string): string {
  const isDecimalList = /\d\.\d/.test(written) && /\s/.test(written);
  if (isDecimalList || countMatches(written, /\d/g) < 7) return written;
  return say.telephone(written.match(/\d+/g) ?? [], written.startsWith('+'));
}

function halfOfDay(suffix: string | undefined): 'morning' | 'afternoon' | undefined {
  const bare = suffix?.toLowerCase().replaceAll(/[.\s]/g, '');
  if (!bare) return undefined;
  return /^(?:pm|م|مساءً?)$/.test(bare) ? 'afternoon' : 'morning';
}

const longerThanFour = (number: string) => countMatches(number, /\d/g) > 4;

type Rule = [pattern: RegExp, say: (say: NumberSpeech, written: string, ...groups: string[]) => string];

const rule = (source: string, say: Rule[1]): Rule => [new RegExp(source, 'gu'), say];

/** In order: each sees what those before it left. */
const RULES: readonly Rule[] = [
  rule(`${FREE_LEFT}(\\d{4})-(\\d{2})-(\\d{2})${FREE_RIGHT}`, (say, written, year = '', month, day) =>
    date(say, written, year, Number(month), Number(day)),
  ),
  rule(
    `${FREE_LEFT}(\\d{1,2})\\/(\\d{1,2})\\/(\\d{4})${FREE_RIGHT}`,
    (say, written, first, second, year = '') =>
      slashedDate(say, written, Number(first), Number(second), year),
  ),
  rule(
    String.raw`(?<![\p{L}\d_.,])(?:\+\d[\d\s().-]{5,}\d|\(?0\d[\d\s().-]{5,}\d|(?:1[\s.-])?\d{3}[\s.-]\d{3}[\s.-]\d{4}|\d{3}-\d{4})${FREE_RIGHT}`,
    telephone,
  ),
  rule(
    `${AFTER_WORD}(${CURRENCY})\\s?${NUMBER}${MAGNITUDE}?(?:${DASH}${CURRENCY}?\\s?${NUMBER}${MAGNITUDE}?)?${FREE_RIGHT}`,
    (say, _written, currency = '', digits = '', magnitude, _dash, to, toMagnitude) =>
      say.money(
        rowOf(CURRENCIES, currency),
        amount(digits, magnitude),
        to ? amount(to, toMagnitude ?? magnitude) : undefined,
      ),
  ),
  rule(
    `${FREE_LEFT}${NUMBER}${MAGNITUDE}?\\s?(${CURRENCY_WORD})(?![\\p{L}\\d_])`,
    (say, _written, digits = '', magnitude, currency = '') =>
      say.money(rowOf(CURRENCIES, currency), amount(digits, magnitude)),
  ),
  rule(
    String.raw`(?<![\d:.])([01]?\d|2[0-3]):([0-5]\d)(?!:?\d)(\s?[aApP](?:[mM]|\.[mM]\.?)(?!\p{L})|\s?(?:صباح[ًا]*|مساءً?|[صم])(?!\p{L}))?`,
    (say, _written, hour, minutes, suffix) => say.time(Number(hour), Number(minutes), halfOfDay(suffix)),
  ),
  rule(`${FREE_LEFT}${NUMBER}(?:${DASH}${NUMBER})?\\s?%`, (say, _written, from = '', _dash, to) =>
    say.percent(from, to),
  ),
  rule(`${FREE_LEFT}(\\d+)(?:st|nd|rd|th)${NOT_IN_WORD}`, (say, _written, digits = '') =>
    say.ordinal(digits),
  ),
  rule(`${FREE_LEFT}${NUMBER}\\s?(${UNIT})${NOT_IN_WORD}`, (say, _written, digits = '', unit = '') =>
    say.measure(digits, rowOf(UNITS, unit)),
  ),
  // Without a currency, "14B" is a seat, a flat or a class.
  rule(`${FREE_LEFT}${NUMBER}(bn|mn|tn|K|M)${NOT_IN_WORD}`, (say, written, digits = '', magnitude) =>
    // "4K" is a screen, not an amount.
    say === ENGLISH && /^\dK$/.test(written) ? written : say.magnitude(amount(digits, magnitude)),
  ),
  rule(
    `${FREE_LEFT}${NUMBER}${DASH}${NUMBER}${FREE_RIGHT}(?!-\\d)`,
    (say, written, from = '', dash, to = '') =>
      dash === '-' && (longerThanFour(from) || longerThanFour(to)) ? written : say.range(from, to),
  ),
  rule(String.raw`[~≈]\s?(?=\d)`, (say) => say.about),
];

const LEFT_OVER = new RegExp(`${FREE_LEFT}${NUMBER}${FREE_RIGHT}`, 'gu');

function speechFor(sentence: string): NumberSpeech {
  const arabic = countMatches(sentence, /\p{Script=Arabic}/gu);
  return arabic > countMatches(sentence, /\p{Script=Latin}/gu) ? ARABIC : ENGLISH;
}

/** "1." at the start of a line numbers that line. */
function isListNumber(sentence: string, offset: number, length: number, startsLine: boolean): boolean {
  return (
    startsLine &&
    /^[.)](?:\s|$)/.test(sentence.slice(offset + length, offset + length + 2)) &&
    /^\s*$/.test(sentence.slice(0, offset))
  );
}

function speakSentence(written: string, language: 'en' | 'ar' | undefined, startsLine: boolean): string {
  if (!ANY_DIGIT.test(written)) return written;
  let sentence = westernDigits(written).replaceAll('٪', '%');
  const say = language ? { en: ENGLISH, ar: ARABIC }[language] : speechFor(sentence);
  for (const [pattern, speak] of RULES) {
    sentence = sentence.replace(pattern, (found: string, ...groups: string[]) =>
      speak(say, found, ...groups),
    );
  }
  sentence = sentence.replace(LEFT_OVER, (found, _digits, offset: number) =>
    isListNumber(sentence, offset, found.length, startsLine) ? found : say.plain(found),
  );
  // "من 5-10" has the word already.
  return say === ARABIC ? sentence.replaceAll(/(^|[\s(])من\s+من /g, '$1من ') : sentence;
}

function speakStretch(stretch: string, language: 'en' | 'ar' | undefined, startsLine: boolean): string {
  if (!ANY_DIGIT.test(stretch)) return stretch;
  const parts = stretch.split(/((?<=[.!?؟\n])\s+|\n)/);
  return parts
    .map((part, index) => {
      if (index % 2 === 1) return part;
      return speakSentence(part, language, index === 0 ? startsLine : /\n/.test(parts[index - 1] ?? ''));
    })
    .join('');
}

/** Each sentence is read in its own language, unless one is given. */
export function speakNumbers(
  text: string | undefined,
  { language }: { language?: 'en' | 'ar' } = {},
): string {
  if (!text || !ANY_DIGIT.test(text)) return text ?? '';
  const spoken: string[] = [];
  let end = 0;
  const speakUpTo = (next: number) => {
    const startsLine = end === 0 || text[end - 1] === '\n';
    spoken.push(speakStretch(text.slice(end, next), language, startsLine));
  };
  for (const kept of text.matchAll(PROTECTED)) {
    speakUpTo(kept.index);
    spoken.push(kept[0]);
    end = kept.index + kept[0].length;
  }
  speakUpTo(text.length);
  return spoken.join('');
}
