// Finds a phrase in what is said. Case, marks and the spellings of Arabic letters do not count.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

/** The words of the first place where it is said; null when it never is. */
export function phraseAt<Word extends { w: string }>(phrase: string, words: readonly Word[]): Word[] | null {
  const wanted = splitWords(phrase).map(wordForMatch).filter(Boolean);
  const said = words.map(({ w }) => wordForMatch(w));
  const at = said.findIndex((_, first) => wanted.every((word, index) => said[first + index] === word));
  return at < 0 || wanted.length === 0 ? null : words.slice(at, at + wanted.length);
}
