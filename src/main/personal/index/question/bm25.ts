// Ranks short texts against a question.
import { sum } from '../../../../shared/basics/numbers.ts';

export interface Bm25Hit {
  /** The document's place in the list. */
  index: number;
  score: number;
}

/** A document, of which only the wanted words are counted. */
export interface CountedText {
  length: number;
  counts: ReadonlyMap<string, number>;
}

/** How soon more of a word stops counting, and how much a long text counts less. */
const [K1, B] = [1.4, 0.75];

/** Shared by the many documents that hold no wanted word. */
const NONE: ReadonlyMap<string, number> = new Map();

export function countWords(tokens: readonly string[], wanted: ReadonlySet<string>): CountedText {
  const found = tokens.filter((token) => wanted.has(token));
  if (found.length === 0) return { length: tokens.length, counts: NONE };
  const counts = new Map<string, number>();
  for (const token of found) counts.set(token, (counts.get(token) ?? 0) + 1);
  return { length: tokens.length, counts };
}

/** The documents that hold any wanted word, best first. */
export function rankCounted(documents: readonly CountedText[]): Bm25Hit[] {
  const meanLength = sum(documents.map(({ length }) => length)) / documents.length || 1;
  const holding = new Map<string, number>();
  for (const { counts } of documents)
    for (const token of counts.keys()) holding.set(token, (holding.get(token) ?? 0) + 1);
  const weightOf = (token: string) => {
    const held = holding.get(token) ?? 0;
    return Math.log(1 + (documents.length - held + 0.5) / (held + 0.5));
  };
  const weights = new Map(Array.from(holding.keys(), (token) => [token, weightOf(token)]));

  return documents
    .flatMap(({ length, counts }, index) => {
      if (counts.size === 0) return [];
      const damping = K1 * (1 - B + (B * length) / meanLength);
      const parts = Array.from(
        counts,
        ([token, count]) => ((weights.get(token) ?? 0) * count * (K1 + 1)) / (count + damping),
      );
      return [{ index, score: sum(parts) }];
    })
    .toSorted((first, second) => second.score - first.score || first.index - second.index);
}
