// Searching a transcript, in English and in Arabic.
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { formatLines, type TranscriptLine } from './segments.ts';

const MAX_HITS = 20;
/** It stands in nearly every line. */
const ONE_LETTER = /(?<!\S)\S(?!\S)/g;

interface Hit {
  at: number;
  score: number;
}

function hitsIn(lines: readonly TranscriptLine[], query: string): Hit[] {
  const phrase = searchForm(query);
  const wanted = searchFor(phrase.replace(ONE_LETTER, ' '));
  const { length } = wanted.words;
  if (length === 0) return [];
  const hits = lines
    .map(({ text }, at) => {
      const folded = searchForm(text);
      return { at, score: wanted.countIn(folded) + (folded.includes(phrase) ? length + 1 : 0) };
    })
    .filter(({ score }) => score > 0);
  // Where some line has several of the words, a line with one of them is chance.
  const hasSeveral = length > 1 && hits.some(({ score }) => score > 1);
  return hasSeveral ? hits.filter(({ score }) => score >= 2) : hits;
}

/** The best hits in the order of the transcript, each with the line before and the line after it. */
export function findLines(
  lines: readonly TranscriptLine[],
  query: string,
  limit = MAX_HITS,
): TranscriptLine[][] {
  const best = hitsIn(lines, query)
    .toSorted((one, other) => other.score - one.score || one.at - other.at)
    .slice(0, limit)
    .toSorted((one, other) => one.at - other.at);
  const windows: { first: number; last: number }[] = [];
  for (const { at } of best) {
    const window = { first: Math.max(0, at - 1), last: Math.min(lines.length - 1, at + 1) };
    const previous = windows.at(-1);
    if (previous && window.first <= previous.last + 1) previous.last = window.last;
    else windows.push(window);
  }
  return windows.map(({ first, last }) => lines.slice(first, last + 1));
}

/** What a search answers: how many places there are, and the lines themselves. */
export function describeHits(
  lines: readonly TranscriptLine[],
  query: string,
): { intro: string; body: string } | { none: string } {
  const places = findLines(lines, query);
  if (places.length === 0)
    return { none: `Nothing in the transcript matches "${query}". ${lines.length} lines were searched.` };
  return {
    intro: `${places.length} place${places.length === 1 ? '' : 's'} mention "${query}":`,
    body: places.map((place) => formatLines(place)).join('\n…\n'),
  };
}
