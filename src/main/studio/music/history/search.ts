// Finds a remembered song by a loose description: words of it, its artist, or when it played.
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { nameWords } from '../../../../shared/language/names.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { RememberedSong } from './history.ts';

/** Words that say nothing of which song is meant. */
const NOISE = wordSet(`a an and at by for from in is it its of on or that the their this to was were with
  song songs track tune music one thing played playing play what which who about like sounds sounded goes went had`);

const WHEN: readonly (readonly [underHours: number, words: ReadonlySet<string>])[] = [
  [6, wordSet('now just earlier today')],
  [24, wordSet('today earlier morning')],
  [48, wordSet('yesterday')],
  [8 * 24, wordSet('week recently')],
  [Infinity, wordSet('ago while')],
];

const FLOOR = 0.34;
const LIMIT = 5;

interface SongScore {
  song: RememberedSong;
  /** From 0 to 1. */
  score: number;
  /** The words of the query that hit. */
  matched: string[];
}

function wordsOf(text = ''): string[] {
  return nameWords(text).filter((word) => word.length > 1 && !NOISE.has(word));
}

function whenWords(ageMs: number): ReadonlySet<string> {
  const [, words] = WHEN.find(([underHours]) => ageMs / HOUR_MS < underHours) ?? [];
  return words ?? new Set();
}

export function scoreSong(song: RememberedSong, query: string, now = Date.now()): SongScore {
  const wanted = wordsOf(query);
  if (wanted.length === 0) return { song, score: 0, matched: [] };
  const fields: readonly (readonly [weight: number, words: ReadonlySet<string>])[] = [
    [1, new Set(wordsOf(song.title))],
    [0.9, new Set(wordsOf(song.artist))],
    [0.6, new Set(wordsOf(song.album))],
    [0.45, new Set(wordsOf(song.heard))],
    [0.3, new Set(wordsOf(song.app))],
    [0.25, whenWords(now - song.at)],
  ];
  let total = 0;
  const matched: string[] = [];
  for (const word of wanted) {
    const [weight] = fields.find(([, words]) => words.has(word)) ?? [];
    if (!weight) continue;
    total += weight;
    matched.push(word);
  }
  return { song, score: Math.min(1, total / wanted.length), matched };
}

export function searchSongs(
  query: string,
  songs: readonly RememberedSong[],
  { now = Date.now(), floor = FLOOR, limit = LIMIT } = {},
): SongScore[] {
  return songs
    .map((song) => scoreSong(song, query, now))
    .filter(({ score }) => score >= floor)
    .toSorted((one, other) => other.score - one.score || other.song.at - one.song.at)
    .slice(0, limit);
}

/** The first, unless the second fits about as well. */
export function clearlyBest([first, second]: readonly SongScore[], margin: number): SongScore | null {
  if (!first || (second && first.score - second.score < margin)) return null;
  return first;
}
