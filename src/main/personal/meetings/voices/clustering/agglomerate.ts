// Which vectors belong together: the most alike are joined until what is left is too different.
import { AlikePairs } from './alike-pairs.ts';
import { cosine } from './vectors.ts';

/** The least similarity within a group. */
const GROUP_SIMILARITY = 0.85;
/** Numbers compared before a look at what the rest can still add. */
const STRIDE = 32;
/** For the rounding of single precision. */
const SLACK = 1e-6;

/** Weighted average linkage. Answers a label for each vector, counted from 0 by the first of each cluster. */
export function agglomerate(
  vectors: readonly Float32Array[],
  threshold: number,
  weights: readonly number[] = vectors.map(() => 1),
): number[] {
  const total = [...weights];
  const clusters = vectors.map((_, at) => at);
  const empty = new Float32Array();
  const pairs = new AlikePairs(vectors.length, (one, other) =>
    cosine(vectors[one] ?? empty, vectors[other] ?? empty),
  );
  for (let pair = pairs.mostAlike(); pair && pair.similarity >= threshold; pair = pairs.mostAlike()) {
    const { one, other } = pair;
    const [weight, added] = [total[one] ?? 1, total[other] ?? 1];
    pairs.join(
      pair,
      (row) => (pairs.between(one, row) * weight + pairs.between(other, row) * added) / (weight + added),
    );
    total[one] = weight + added;
    clusters[other] = one;
  }
  // A cluster points at the one that it joined, which always lies before it.
  const labels: number[] = [];
  let count = 0;
  for (const [at, cluster] of clusters.entries())
    labels.push(cluster === at ? count++ : (labels[cluster] ?? 0));
  return labels;
}

/** How long a vector is from each stride on. */
function restsOf(vector: Float32Array): number[] {
  const rests: number[] = [];
  let total = 0;
  for (let from = Math.floor((vector.length - 1) / STRIDE) * STRIDE; from >= 0; from -= STRIDE) {
    for (const value of vector.subarray(from, from + STRIDE)) total += value * value;
    rests.unshift(Math.sqrt(total));
  }
  return rests;
}

interface Measured {
  vector: Float32Array;
  rests: readonly number[];
}

/** The similarity of two vectors of length 1, or 0 as soon as it cannot reach `least`. */
function similarityFrom(least: number, one: Measured, other: Measured): number {
  let similarity = 0;
  for (let block = 0; block < one.rests.length; block++) {
    if (similarity + (one.rests[block] ?? 0) * (other.rests[block] ?? 0) < least - SLACK) return 0;
    const end = Math.min(one.vector.length, (block + 1) * STRIDE);
    for (let at = block * STRIDE; at < end; at++)
      similarity += (one.vector[at] ?? 0) * (other.vector[at] ?? 0);
  }
  return similarity;
}

/** Puts each vector to the group whose founder is most like it. Answers the places of each group's members. */
export function groupAlike(vectors: readonly Float32Array[]): number[][] {
  const groups: { founder: Measured; members: number[] }[] = [];
  for (const [place, vector] of vectors.entries()) {
    const measured = { vector, rests: restsOf(vector) };
    let [closest, best]: [number[] | undefined, number] = [undefined, GROUP_SIMILARITY];
    for (const { founder, members } of groups) {
      const similarity = similarityFrom(best, measured, founder);
      if (similarity >= best) [closest, best] = [members, similarity];
    }
    if (closest) closest.push(place);
    else groups.push({ founder: measured, members: [place] });
  }
  return groups.map(({ members }) => members);
}
