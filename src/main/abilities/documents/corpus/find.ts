// Finds a phrase in a corpus, whatever its quotation marks, dashes, spacing and case.
import { setImmediate } from 'node:timers/promises';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { Corpus, CorpusSource } from './corpus.ts';

/** How far a sentence is followed that has no end. */
const RUN_ON_CHARS = 400;
const SENTENCE_END = /[.!?](?=\s|$)/g;

export interface CorpusHit {
  source: string;
  name: string;
  page: number;
  /** The sentence around the match. */
  text: string;
}

export function normalised(text: string): string {
  const plain = text
    .replace(/[\u2018-\u201B]/g, "'")
    .replace(/[\u201C-\u201F]/g, '"')
    .replace(/[\u2010-\u2015]/g, '-');
  return collapseSpaces(plain).toLowerCase();
}

const searchable = new WeakMap<CorpusSource, string[]>();

/** A source's pages, as phrases are looked for in them. */
export function pagesToSearch(source: CorpusSource): readonly string[] {
  const known = searchable.get(source) ?? source.pages.map(normalised);
  searchable.set(source, known);
  return known;
}

/** Spares the first search in a large corpus from holding up everything else. */
export async function prepareSearch({ sources }: Corpus): Promise<void> {
  for (const source of sources) {
    pagesToSearch(source);
    await setImmediate();
  }
}

/** Where an offset in the normalised text lies in the text itself. The two are walked together, word by word. */
function rawOffset(text: string, offset: number): number {
  let wordStart = 0;
  for (const { 0: word, index } of text.matchAll(/\S+/g)) {
    const length = word.toLowerCase().length;
    if (offset <= wordStart + length) return index + Math.min(word.length, offset - wordStart);
    wordStart += length + 1;
  }
  return text.length;
}

function sentenceAround(text: string, from: number, to: number): string {
  const ends = Array.from(text.matchAll(SENTENCE_END), ({ index }) => index + 1);
  const start = ends.findLast((end) => end <= from) ?? 0;
  return text.slice(start, ends.find((end) => end >= to) ?? to + RUN_ON_CHARS).trim();
}

/** At most one hit for each page. */
export function findInCorpus({ sources }: Corpus, phrase: string, limit = 8): CorpusHit[] {
  const wanted = normalised(phrase);
  const hits: CorpusHit[] = [];
  if (!wanted) return hits;
  for (const source of sources) {
    const { id, name, pages } = source;
    for (const [index, searched] of pagesToSearch(source).entries()) {
      const page = pages[index] ?? '';
      const at = searched.indexOf(wanted);
      if (at < 0) continue;
      const text = sentenceAround(page, rawOffset(page, at), rawOffset(page, at + wanted.length));
      if (hits.push({ source: id, name, page: index + 1, text }) >= limit) return hits;
    }
  }
  return hits;
}
