// What a chunk is about: its weightiest words and its two most telling lines. A word weighs more the fewer lines have it.
import { sum } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { FileChunk } from './file-index.ts';
import { type PackedTerms, packTerms } from './terms.ts';
import { contentWords } from './words.ts';

const MAX_TERMS = 80;
/** So that a word on every line still counts for something as a term. */
const TERM_BASE_WEIGHT = 0.1;
const FIRST_LINE_BONUS = 1.3;
const MAX_LINE_CHARS = 140;
const LINE_JOINER = ' / ';
const SAMPLED_CHUNKS = 5;
const MAX_FILE_SUMMARY_CHARS = 600;

interface Vocabulary {
  words: Map<string, { count: number; lines: number }>;
  contentLines: number;
}

interface Line {
  text: string;
  words: string[];
  distinct: string[];
}

function vocabularyOf(lines: readonly Line[]): Vocabulary {
  const words: Vocabulary['words'] = new Map();
  function entry(word: string) {
    let use = words.get(word);
    if (!use) words.set(word, (use = { count: 0, lines: 0 }));
    return use;
  }
  for (const line of lines) {
    for (const word of line.words) entry(word).count++;
    for (const word of line.distinct) entry(word).lines++;
  }
  return { words, contentLines: lines.filter((line) => line.words.length > 0).length };
}

function weight({ words, contentLines }: Vocabulary, word: string, base: number): number {
  const use = words.get(word);
  if (!use) return 0;
  return contentLines <= 2 ? use.count : use.count * (base + Math.log(contentLines / use.lines));
}

function termsOf(vocabulary: Vocabulary): PackedTerms {
  const weighed = Array.from(vocabulary.words, ([word, { count }]) => ({
    word,
    count,
    weight: weight(vocabulary, word, TERM_BASE_WEIGHT),
  }));
  weighed.sort(
    (first, second) =>
      second.weight - first.weight ||
      second.word.length - first.word.length ||
      (first.word < second.word ? -1 : 1),
  );
  return packTerms(weighed.slice(0, MAX_TERMS).map(({ word, count }) => [word, count]));
}

function summaryOf(lines: readonly Line[], vocabulary: Vocabulary): string {
  const scored = lines.map(({ text, words, distinct }, position) => {
    const total =
      sum(distinct.map((word) => weight(vocabulary, word, 0))) * (position === 0 ? FIRST_LINE_BONUS : 1);
    return { text, position, score: words.length > 0 ? total / Math.sqrt(words.length) : -1 };
  });
  const telling = scored.filter(({ score }) => score > 0);
  return (telling.length > 0 ? telling : scored.filter(({ text }) => text))
    .sort((first, second) => second.score - first.score)
    .slice(0, 2)
    .sort((first, second) => first.position - second.position)
    .map(({ text }) => (text.length > MAX_LINE_CHARS ? `${cutText(text, MAX_LINE_CHARS - 1)}…` : text))
    .join(LINE_JOINER);
}

export function summariseLines(texts: readonly string[]): Pick<FileChunk, 'summary' | 'terms'> {
  const lines = texts.map((text) => {
    const words = contentWords(text);
    return { text: text.trim(), words, distinct: [...new Set(words)] };
  });
  const vocabulary = vocabularyOf(lines);
  return { summary: summaryOf(lines, vocabulary), terms: termsOf(vocabulary) };
}

/** A line from each of a few chunks, spread from the first to the last. */
export function summariseFile(chunks: readonly FileChunk[]): string {
  const samples = Math.min(SAMPLED_CHUNKS, chunks.length);
  const lines = Array.from({ length: samples }, (_, sample) => {
    const position = Math.round((sample * (chunks.length - 1)) / Math.max(1, samples - 1));
    return chunks[position]?.summary.split(LINE_JOINER)[0];
  });
  return cutText([...new Set(lines.filter(Boolean))].join(' … '), MAX_FILE_SUMMARY_CHARS);
}
