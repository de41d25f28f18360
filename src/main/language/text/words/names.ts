// People's names that look like misspelt English: "marcus" is no slip for "marks".
import { lazy } from '../../../../shared/basics/lazy.ts';
import { shippedWords } from './shipped-words.ts';

const names = lazy(() => shippedWords('names.txt', 'names may be spelled as words'));

/** The lookup is exact: pass a normalised word. */
export function isName(word: string): boolean {
  return names().has(word);
}
