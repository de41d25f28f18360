// Whether two names mean the same person or thing, however each was written.
import { searchForm } from './search.ts';

/** "C#" and "C++" are not "C". */
const WORD = /[\p{L}\p{M}\p{N}']+[+#]*/gu;
const WRITTEN_WITHOUT_BLANKS = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u;
const ARTICLE = /^ال(?=\p{L}{2})/u;
/** «لأحمد» is "to Ahmed". */
const TO = /^(?:لل|ل)(?=\p{L}{2})/u;

/** Its words in one writing: "O’Neil, Zoë" gives "oneil", "zoe". */
export function nameWords(name: string): string[] {
  return (searchForm(name).match(WORD) ?? []).map((word) => word.replaceAll("'", ''));
}

/** By which a name is kept and found again. A name of signs alone stays as it is. */
export function nameKey(name: string): string {
  return nameWords(name).join(' ') || searchForm(name);
}

/** "Wi-Fi" and "wifi", «عبد الله» and «عبدالله». */
const unspaced = (name: string) => nameKey(name).replaceAll(' ', '');

export function isSameName(one: string, other: string): boolean {
  return unspaced(one) === unspaced(other);
}

function holdsRun(words: readonly string[], wanted: string): boolean {
  return words.some((_, from) => words.some((__, to) => words.slice(from, to + 1).join('') === wanted));
}

/** Whether a name answers to what somebody said: "Ana Lopez" does to "Ana", but "Juliana" does not. */
export function answersTo(name: string, said: string): boolean {
  const wanted = unspaced(said);
  if (!wanted) return false;
  if (WRITTEN_WITHOUT_BLANKS.test(wanted)) return unspaced(name).includes(wanted);
  if (unspaced(name) === wanted || holdsRun(nameWords(name), wanted)) return true;
  const bare = (text: string) => nameWords(text).map((word) => word.replace(ARTICLE, ''));
  return holdsRun(bare(name), bare(said).join(''));
}

/**
 * Those that somebody means by a name: whoever is called exactly so, otherwise whoever is spelt otherwise, and otherwise
 * whoever answers to it, at last without the "to" that Arabic joins to a name. Several are for the person to choose from.
 */
export function meantBy<T>(
  things: readonly T[],
  said: string,
  namesOf: (thing: T) => readonly string[],
): readonly T[] {
  const wanted = unspaced(said);
  if (!wanted) return [];
  const called = (fits: (name: string) => boolean) => things.filter((thing) => namesOf(thing).some(fits));
  const exact = called((name) => name.trim() === said.trim());
  if (exact.length > 0) return exact;
  const same = called((name) => unspaced(name) === wanted);
  if (same.length > 0) return same;
  const answering = called((name) => answersTo(name, said));
  return answering.length > 0 ? answering : called((name) => answersTo(name, said.trim().replace(TO, '')));
}
