// Whether the product's name came out right, and what was written when it did not.

import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

export const PRODUCT_WORD = 'Dorvane';

const WHOLE_WORD = /(?<![\p{L}\p{N}])dorvane(?![\p{L}\p{N}])/iu;

export function hasProductWord(text: string): boolean {
  return WHOLE_WORD.test(text.normalize('NFKC'));
}

/** Whoever says no more than this has said the name alone. */
const NAME_ALONE_WORDS = 2;
const LONGEST_MISHEARING_WORDS = 3;

/** Vowels are what is misheard most. */
const consonants = (text: string) => text.toLowerCase().replace(/[aeiou]/g, '');

/** What stands where the name was said. Empty when the result holds the name, or nothing like it. */
export function misheardForm(result: string): string {
  if (hasProductWord(result)) return '';
  const words = splitWords(result).map((word) => word.replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu, ''));
  if (words.length <= NAME_ALONE_WORDS) return words.join(' ').trim();
  const wrongLetters = (run: string[]) => editDistance(consonants(run.join('')), consonants(PRODUCT_WORD));
  const [closest = []] = words
    .flatMap((_, at) =>
      Array.from({ length: LONGEST_MISHEARING_WORDS }, (__, more) => words.slice(at, at + more + 1)),
    )
    .toSorted((first, second) => wrongLetters(first) - wrongLetters(second));
  return wrongLetters(closest) <= 1 ? closest.join(' ') : '';
}
