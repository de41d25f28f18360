// Finds a phrase in a corpus, however it is written there.
import { setImmediate } from 'node:timers/promises';
import { phraseOf, searchForm } from '../../../../shared/language/search.ts';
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

const searchable = new WeakMap<CorpusSource, string[]>();

/** A source's pages, as phrases are looked for in them. */
export function pagesToSearch(source: CorpusSource): readonly string[] {
  const known = searchable.get(source) ?? source.pages.map(searchForm);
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

function sentenceAround(text: string, from: number, to: number): string {
  const ends = Array.from(text.matchAll(SENTENCE_END), ({ index }) => index + 1);
  const start = ends.findLast((end) => end <= from) ?? 0;
  return text.slice(start, ends.find((end) => end >= to) ?? to + RUN_ON_CHARS).trim();
}

/** At most one hit for each page. */
export function findInCorpus({ sources }: Corpus, phrase: string, limit = 8): CorpusHit[] {
  const wanted = phraseOf(phrase);
  const hits: CorpusHit[] = [];
  for (const source of sources) {
    const { id, name, pages } = source;
    for (const [index, searched] of pagesToSearch(source).entries()) {
      const page = pages[index] ?? '';
      const span = wanted.isIn(searched) ? wanted.spanIn(page) : null;
      if (!span) continue;
      const text = sentenceAround(page, span.start, span.end);
      if (hits.push({ source: id, name, page: index + 1, text }) >= limit) return hits;
    }
  }
  return hits;
}
