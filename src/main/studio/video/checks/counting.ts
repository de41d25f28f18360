// Tells a number that only names a point, and one that is only counted, from one that states an amount.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { wordNumbers } from './word-numbers.ts';

/** "Tip 3 of 5": a word that says what is counted, the number, and perhaps how many there are. */
const POINT = String.raw`(\p{L}+\s+)?(?:(?:no\.|number|nr\.|رقم)\s*)?#?(\d{1,2}|\p{L}+)(?:\s*(?:/|of|من)\s*\d{1,2})?`;
/** What sets a point's number off from its text, as in "3. Go", "3) Go", "3 – Go" and "3️⃣ Go". */
const SET_OFF = String.raw`\s*(?:[.):،|·•–—\uFE0F\u20E3]+\s+|-\s+)(?=\P{N})`;
const HEAD = new RegExp(String.raw`^\s*${POINT}${SET_OFF}`, 'iu');
const ALONE = new RegExp(String.raw`^\s*${POINT}\s*[\uFE0F\u20E3]*$`, 'iu');

const numberOf = (written = '') => (/^\d/.test(written) ? Number(written) : wordNumbers(written)[0]);

/** How many points some texts number: "Step 1: …", "Step 2: …" are 2. */
export function numberedPoints(texts: readonly string[]): number {
  const numbers = new Set(texts.map((text) => numberOf(HEAD.exec(westernDigits(text))?.[2])));
  let points = 0;
  while (numbers.has(points + 1)) points++;
  return points;
}

/**
 * Takes the number of a point away, with what belongs to it. The points of a video are numbered from one, so "Day 30:"
 * names none where there are only five `places`. `mayStandAlone` says whether a text may be nothing but such a number.
 */
export function withoutPointNumber(text: string, places: number, mayStandAlone: boolean): string {
  const folded = westernDigits(text);
  const head = HEAD.exec(folded);
  const match = head ?? (mayStandAlone ? ALONE.exec(folded) : null);
  if (!match) return text;
  const [whole, name, written = ''] = match;
  const number = numberOf(written);
  // "12. Walk" can be nothing else.
  const highest = head && !name ? Infinity : places;
  return number !== undefined && number >= 1 && number <= highest ? text.slice(whole.length) : text;
}

const SIGN = '[%٪‰$€£¥₹°×]';
const UNIT = [
  SIGN,
  String.raw`(?<!\p{L})(?:per\s?cent|points?|times|degrees?|dollars?|euros?|pounds?|[kcm]m|[km]?g|kilos?|kilo(?:gram|met[er]{2})s?|met[er]{2}s?|miles?|lit[er]{2}s?|tons?|tonnes?|seconds?|minutes?|hours?|days?|weeks?|months?|years?|thousands?|millions?|billions?)(?!\p{L})`,
  String.raw`(?:ال)?(?:مئة|مائة|مية|ميه)|دولار|يورو|جنيه|ريال|درهم|كيلو|متر|جرام|غرام|لتر|طن|ثاني[ةه]|ثوان|دقيق[ةه]|دقائق|ساع[ةه]|ساعات|(?<!\p{L})(?:يوم|أيام|ايام|شهر|شهور|أشهر|سن[ةه]|سنين|سنوات|عام|أعوام)(?!\p{L})|أسبوع|أسابيع|درج[ةه]|مرات|ألف|آلاف|مليون|ملايين|مليار`,
].join('|');
const MEASURED = new RegExp(UNIT, 'iu');
/** A label's unit stands alone in brackets, after "in", or is a sign at its end. That of "Day pass" is part of a name. */
const LABEL_UNIT = new RegExp(
  String.raw`(?:[([]\s*(?=\P{L}|\S+\s*[)\]])|(?<!\p{L})(?:in\s+|بال))(${UNIT})|(${SIGN})\s*$`,
  'iu',
);

/** "8%", "$7.50" and "three hours" are measured. "The three of us" are only counted. */
export function hasUnit(text: string): boolean {
  return MEASURED.test(text);
}

/** The unit in which a label says that something is measured: "Revenue (£)", "Distance in km". */
export function namedUnit(label: string): string {
  const [, unit, sign = ''] = LABEL_UNIT.exec(label) ?? [];
  return (unit ?? sign).toLowerCase();
}
