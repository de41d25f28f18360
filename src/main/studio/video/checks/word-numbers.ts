// Reads numbers that are written as words.
import { normalizeForMatch, westernDigits, withoutArticle } from '../../../../shared/language/arabic.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { ENGLISH_NUMBERS } from '../../../../shared/language/english-numbers.ts';
import { ARABIC } from '../../../../shared/times/words/arabic.ts';
import { ENGLISH } from '../../../../shared/times/words/english.ts';
import { numbersIn } from '../facts/numbers.ts';

const WORD_NUMBERS: ReadonlyMap<string, number> = new Map([
  ...ENGLISH_NUMBERS,
  ...Object.entries({
    واحد: 1,
    واحدة: 1,
    اثنان: 2,
    اثنين: 2,
    ثلاثة: 3,
    ثلاث: 3,
    أربعة: 4,
    اربعة: 4,
    أربع: 4,
    خمسة: 5,
    خمس: 5,
    ستة: 6,
    ست: 6,
    سبعة: 7,
    سبع: 7,
    ثمانية: 8,
    ثماني: 8,
    تسعة: 9,
    تسع: 9,
    عشرة: 10,
    عشر: 10,
  }),
]);
/** Each closes the group of words before it. */
const MULTIPLES: ReadonlyMap<string, number> = new Map([
  ['thousand', 1e3],
  ['million', 1e6],
  ['billion', 1e9],
]);
/** Each is a number of its own, whatever stands beside it. */
const LONE_WORDS: ReadonlyMap<string, number> = new Map([
  ['half', 0.5],
  ['twice', 2],
  ['double', 2],
  ['triple', 3],
  ['dozen', 12],
]);

const ORDINALS: ReadonlyMap<string, number> = new Map([...ENGLISH.ordinal, ...ARABIC.ordinal]);

/** In digits, with the scale word that belongs to them. */
const WRITTEN_NUMBER =
  /[\d٠-٩][\d٠-٩.,]*\s*(?:thousand|million|billion|trillion|ألف|آلاف|مليون|ملايين|مليارات|مليار)?/g;

/** "twelve teams of twenty five" gives 12 and 25. Numbers in digits are left out. */
export function wordNumbers(text: string): number[] {
  const words = text
    .toLowerCase()
    .replace(WRITTEN_NUMBER, ' ')
    .split(/[^\p{L}]+/u);
  const found: number[] = [];
  let total = 0;
  let group = 0;
  let isOpen = false;
  const close = () => {
    if (isOpen) found.push(total + group);
    [total, group, isOpen] = [0, 0, false];
  };

  for (const word of words) {
    const lone = LONE_WORDS.get(word);
    const multiple = MULTIPLES.get(word);
    const small = WORD_NUMBERS.get(word);
    if (lone !== undefined) {
      close();
      found.push(lone);
    } else if (word === 'hundred') {
      group = (group || 1) * 100;
      isOpen = true;
    } else if (multiple !== undefined) {
      total += (group || 1) * multiple;
      group = 0;
      isOpen = true;
    } else if (small !== undefined) {
      group += small;
      isOpen = true;
    } else close();
  }
  close();
  return found;
}

/** By the minutes of an hour that they are. */
const FRACTIONS = [...ENGLISH.fraction, ...ARABIC.fraction].flatMap(([words, minutes]) =>
  words.split(',').map((word) => ({ word: ` ${word} `, minutes })),
);

/** 48% is about half, and 17:00 is five. "Half" is 50%, or thirty minutes past six. */
function saidOtherwise(text: string): number[] {
  const words = ` ${normalizeForMatch(text).replace(/ و(?=\S)/g, ' ')} `;
  const parts = FRACTIONS.filter(({ word }) => words.includes(word)).flatMap(({ minutes }) => [
    minutes,
    (100 * minutes) / 60,
  ]);
  const shares = [...text.matchAll(/(\d+(?:\.\d+)?)\s*[%٪]/g)].map(([, share]) => Number(share) / 100);
  const hours = [...text.matchAll(/\b(1[3-9]|2[0-3]):\d\d\b/g)].map(([, hour]) => Number(hour) - 12);
  return [...shares, ...hours, ...parts];
}

/** What a source names, in digits, in words or as an ordinal: "her 40th", "her fortieth" and "her seventh" let a video say 40 and 7. */
export function namedNumbers(text: string): number[] {
  const counted = text.replace(/(?<=\d)(?:st|nd|rd|th)\b/gi, '').replace(/tieth\b/gi, 'ty');
  const others = normalizeForMatch(text)
    .split(' ')
    .flatMap((word) => ARABIC_NUMBERS.get(withoutArticle(word)) ?? ORDINALS.get(word) ?? []);
  return [...numbersIn(counted), ...wordNumbers(counted), ...others, ...saidOtherwise(westernDigits(text))];
}

/** A sign belongs to its number, and the dash of "7-9am" stands between two. */
const DIGITS = /(?<![\d.,]|(?<!\d)[-−])\d+(?:[.,]\d+)*/g;

/** Whatever stands there in digits, also with its unit joined to it: "200g", "10am", "5k", "1.150 €" and "4,5 stars". */
export function writtenNumbers(text: string): number[] {
  return (westernDigits(text).match(DIGITS) ?? [])
    .flatMap((digits) => [
      Number(digits.replaceAll(',', '')),
      Number(digits.replaceAll('.', '').replace(',', '.')),
    ])
    .filter(Number.isFinite);
}
