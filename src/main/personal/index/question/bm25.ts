// Ranks short texts against a question.
import { sum } from '../../../../shared/basics/numbers.ts';

export interface Bm25Hit {
  /** The document's place in the list. */
  index: number;
  score: number;
}

function countsOf(tokens: readonly string[], wanted: ReadonlySet<string>): Map<string, number> {
  const counts = new Map<string, number>();
  for (const token of tokens) if (wanted.has(token)) counts.set(token, (counts.get(token) ?? 0) + 1);
  return counts;
}

/** The documents, as tokens, that hold any token of the query, best first. */
export function bm25(
  documents: readonly (readonly string[])[],
  query: readonly string[],
  k1 = 1.4,
  b = 0.75,
): Bm25Hit[] {
  const wanted = new Set(query);
  const counts = documents.map((tokens) => countsOf(tokens, wanted));
  const meanLength = sum(documents.map(({ length }) => length)) / documents.length || 1;

  function weight(token: string): number {
    const holding = counts.filter((found) => found.has(token)).length;
    return Math.log(1 + (documents.length - holding + 0.5) / (holding + 0.5));
  }
  const weights = new Map([...wanted].map((token) => [token, weight(token)]));

  return documents
    .map((tokens, index) => {
      const damping = k1 * (1 - b + (b * tokens.length) / meanLength);
      const found = [...(counts[index] ?? [])];
      const parts = found.map(
        ([token, count]) => ((weights.get(token) ?? 0) * count * (k1 + 1)) / (count + damping),
      );
      return { index, score: sum(parts) };
    })
    .filter(({ score }) => score > 0)
    .toSorted((first, second) => second.score - first.score || first.index - second.index);
}
