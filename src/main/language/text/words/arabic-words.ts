// Whether people say a word in Arabic with a meaning of its own, with an article, in the dual or with an ending too.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { ARABIC_SMALL_WORDS } from '../../../../shared/language/small-words.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { shippedWords } from './shipped-words.ts';

const commonWords = lazy(() => shippedWords('common-ar.txt', 'Arabic words may be taken for misheard names'));

/** "and", "so", a preposition and the article, as they are joined in front of a word. */
const JOINED_IN_FRONT = /^[وف]?(?:[بك]?ال|لل|[بكل])?/u;
/** Of the dual, the plural and whose it is. */
const ENDING = /(?:ين|ان|ون|ات|ه|ها|هم|هن|ك|كم|نا|ي|ا)$/u;
const TYPED_TWICE = /(.)\1$/u;
const MARKS = /[\u064B-\u0652\u0640]/g;
const SHORTEST_STEM = 3;

function stemsOf(word: string): string[] {
  const fronts = [word, word.replace(/^[وف]/u, ''), word.replace(JOINED_IN_FRONT, '')];
  return fronts
    .flatMap((rest) => {
      // «كتابيي» has a letter too many, and not an ending.
      const stem = TYPED_TWICE.test(rest) ? rest : rest.replace(ENDING, '');
      // Before an ending, the ة of "دورة" is a ت: "دورتين".
      return [rest, stem, stem.replace(/ت$/u, 'ة'), rest.replace(/ات$/u, 'ة')];
    })
    .filter((stem) => stem.length >= SHORTEST_STEM);
}

/** False for anything but Arabic. */
export function isOrdinaryArabic(phrase: string): boolean {
  const words = splitWords(phrase.normalize('NFC').replace(MARKS, ''));
  const isCommon = (word: string) =>
    commonWords().has(word) || stemsOf(word).some((stem) => commonWords().has(stem));
  return words.length > 0 && words.every(isCommon);
}

/**
 * Whether it is written more often than the other, as «مني» is than «منى», and «ايه» than «آية». The list has what is said
 * most first.
 */
export function isCommonerArabic(word: string, other: string): boolean {
  if (ARABIC_SMALL_WORDS.has(searchForm(word))) return true;
  const plain = word.normalize('NFC').replace(MARKS, '');
  if (plain === other) return false;
  for (const common of commonWords()) if (common === plain || common === other) return common === plain;
  return false;
}
