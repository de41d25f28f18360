// Turns file names, tags and requests into the words that they are compared by.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { SYNONYMS } from './synonyms.ts';

const STOP_WORDS =
  wordSet(`the a an and or of in on to with for by at from is it its this that into as be are was no not
  but if so my wav wave mp3 flac ogg opus aif aiff aifc m4a aac caf webm khz bit bits kbps st ms lr stereo mono final copy
  new version ver take tk untitled audio file sound sounds sfx fx sample samples`);

/** Between "door" and "Slam", "UI" and "Click", "take" and "2". */
const HIDDEN_GAPS =
  /(?<=\p{Ll})(?=\p{Lu})|(?<=\p{Lu})(?=\p{Lu}\p{Ll})|(?<=\p{L})(?=\p{N})|(?<=\p{N})(?=\p{L})/gu;
const ARABIC = /[\u0600-\u06FF]/;

function isWorthSearching(word: string): boolean {
  if (/^\p{N}*$/u.test(word) || STOP_WORDS.has(word)) return false;
  return word.length >= 2 || ARABIC.test(word);
}

/** In lower case, each once. */
export function wordsOf(text: string): string[] {
  const pieces = searchForm(text.replace(HIDDEN_GAPS, ' ')).split(/[^\p{L}\p{N}]+/u);
  return [...new Set(pieces.filter(isWorthSearching))];
}

/** The heads that each synonym stands for. */
const headsOf = lazy(() => {
  const heads = new Map<string, string[]>();
  for (const [head, synonyms] of Object.entries(SYNONYMS)) {
    for (const synonym of synonyms.map((word) => word.toLowerCase())) {
      const known = heads.get(synonym) ?? [];
      if (synonym !== head && !known.includes(head)) heads.set(synonym, [...known, head]);
    }
  }
  return heads;
});

/** The words, and then the heads of those that are synonyms. */
export function expand(words: readonly string[]): string[] {
  const given = [...new Set(words.map((word) => word.trim().toLowerCase()).filter(Boolean))];
  const expanded = new Set(given);
  const pairs = given.slice(1).map((word, index) => `${given[index]} ${word}`);
  for (const phrase of [...given, ...pairs]) {
    for (const head of headsOf().get(phrase) ?? []) {
      expanded.add(head);
      for (const word of head.split(' ')) expanded.add(word);
    }
  }
  return [...expanded];
}
