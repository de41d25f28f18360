// The proper spelling of a heard name or term of the built-in vocabulary, found exactly or by sound.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { NON_LATIN_LETTER } from '../../../../shared/language/scripts.ts';
import { isCommonWord } from './common-words.ts';
import { AI, DESIGN } from './lists/vocabulary.ts';
import { normalizePhrase, normalizeToken } from './normalize.ts';
import { boundedDistance, soundKey } from './phonetics.ts';

/** In the dictionary, yet nearly always said of the model. */
const RATHER_A_NAME = 'grok';

/** The longest run of words worth offering to `canonical`. */
export const MAX_VOCAB_WORDS = 4;

const vocabTerms = lazy((): readonly string[] =>
  `${DESIGN}\n${AI}`
    .split(/[|\n]/)
    .map((term) => term.trim())
    .filter(Boolean),
);

const exactTerms = lazy(() => new Map(vocabTerms().map((term) => [normalizePhrase(term), term])));

/** A key that two terms share ("Grok", "Groq") says nothing, so it is left out. */
const termsBySound = lazy(() => {
  const index = new Map<string, string>();
  for (const [key, terms] of Map.groupBy(new Set(vocabTerms()), (term) => soundKey(term))) {
    if (terms.length === 1 && terms[0]) index.set(key, terms[0]);
  }
  return index;
});

function allowedEdits(length: number): number {
  if (length >= 10) return 3;
  return length >= 6 ? 2 : 1;
}

function termBySound(words: readonly string[]): string | undefined {
  const heard = words.join('');
  const term = termsBySound().get(soundKey(heard));
  if (!term) return undefined;
  // One heard word may stand for a term of several; several must match it word for word.
  if (words.length > 1 && words.length !== normalizePhrase(term).split(' ').length) return undefined;
  const written = normalizeToken(term);
  return boundedDistance(heard, written, allowedEdits(written.length)) < 0 ? undefined : term;
}

export function canonical(phrase: string | null | undefined): string | undefined {
  // No term is written in another script.
  if (!phrase || NON_LATIN_LETTER.test(phrase)) return undefined;
  const heard = normalizePhrase(phrase);
  if (heard.length < 3) return undefined;
  const words = heard.split(' ');
  const ordinary = heard !== RATHER_A_NAME && words.every(isCommonWord);
  const term = exactTerms().get(heard);
  // "runway" and "cursor" are far more often the ordinary words than the products.
  if (term) return ordinary && words.length === 1 && term !== heard ? undefined : term;
  return ordinary ? undefined : termBySound(words);
}

export function isKnownVocab(phrase: string | null | undefined): boolean {
  return canonical(phrase) !== undefined;
}
