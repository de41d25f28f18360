// Which of the wanted words a sound is named by.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { SoundEntry } from '../library/entry.ts';
import { expand, wordsOf } from '../words/search-words.ts';

/** What the stored words of an entry leave out. A search asks for it of every entry. */
const furtherWords = new WeakMap<SoundEntry, readonly string[]>();

function furtherWordsOf(entry: SoundEntry): readonly string[] {
  const { words, ucs, description } = entry;
  if (!ucs && !description) return [];
  const known = furtherWords.get(entry);
  if (known) return known;
  const further = wordsOf(ucs?.replace('/', ' ') ?? '').concat(wordsOf(description ?? ''));
  const added = further.filter((word) => !words.includes(word));
  furtherWords.set(entry, added);
  return added;
}

/** Every word that an entry can be matched by. */
export function entryWords(entry: SoundEntry): Set<string> {
  return new Set([...entry.words, ...furtherWordsOf(entry)]);
}

export interface WantedWords {
  words: readonly string[];
  places: ReadonlyMap<string, number>;
  weights: readonly number[];
}

/** The first words count most. */
export function wantedWords(given: readonly string[]): WantedWords {
  const words = expand(given.flatMap(wordsOf));
  return {
    words,
    places: new Map(words.map((word, place) => [word, place])),
    weights: words.map((_, place) => 1 / (1 + 0.35 * place)),
  };
}

/** The places of the wanted words that the entry has, in their order. */
function placesIn(entry: SoundEntry, { places }: WantedWords): number[] {
  if (places.size === 0) return [];
  const found: number[] = [];
  for (const words of [entry.words, furtherWordsOf(entry)]) {
    for (const word of words) {
      const place = places.get(word);
      if (place !== undefined && !found.includes(place)) found.push(place);
    }
  }
  return found.sort((first, second) => first - second);
}

export interface TextFit {
  /** 0.5 when nothing is wanted. */
  score: number;
  matched: string[];
}

export function textFit(entry: SoundEntry, wanted: WantedWords): TextFit {
  if (wanted.words.length === 0) return { score: 0.5, matched: [] };
  const found = placesIn(entry, wanted);
  return {
    score: sum(found.map((place) => wanted.weights[place] ?? 0)) / sum(wanted.weights),
    matched: found.map((place) => wanted.words[place] ?? ''),
  };
}

/** Its name says nothing of it, so only its measurements can speak for it. */
export function isUnnamed({ words }: SoundEntry): boolean {
  let names = 0;
  for (const word of words) if (word.length > 2 && !/^\d+$/.test(word) && ++names === 2) return false;
  return true;
}
