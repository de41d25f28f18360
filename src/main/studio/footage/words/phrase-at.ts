// Finds a phrase in what is said. Case, marks and the spellings of Arabic letters do not count.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

/** The words of each place where it is said. */
export function phrasesAt<Word extends { w: string }>(phrase: string, words: readonly Word[]): Word[][] {
  const wanted = splitWords(phrase).map(wordForMatch).filter(Boolean);
  if (wanted.length === 0) return [];
  const said = words.map(({ w }) => wordForMatch(w));
  return words.flatMap((_, first) =>
    wanted.every((word, index) => said[first + index] === word)
      ? [words.slice(first, first + wanted.length)]
      : [],
  );
}

/** The words of the first place where it is said; null when it never is. */
export function phraseAt<Word extends { w: string }>(phrase: string, words: readonly Word[]): Word[] | null {
  return phrasesAt(phrase, words)[0] ?? null;
}
