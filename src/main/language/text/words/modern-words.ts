// Words of software, business and everyday computer talk that dictionaries lack.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { AI, BUSINESS, CREATOR, EVERYDAY, FORMATS, LANGUAGES, SOFTWARE } from './lists/modern.ts';

export const modernWords = lazy((): ReadonlySet<string> => {
  const words = [SOFTWARE, AI, FORMATS, LANGUAGES, BUSINESS, CREATOR, EVERYDAY].flatMap(splitWords);
  return new Set(words.filter((word) => word.length >= 2));
});

/** The lookup is exact: pass a normalised word. */
export function isModernWord(word: string): boolean {
  return modernWords().has(word);
}
