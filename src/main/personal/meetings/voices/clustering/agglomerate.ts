// Which vectors belong together: the most alike are joined until what is left is too different.
import { AlikePairs } from './alike-pairs.ts';
import { dot, l2normalise } from './vectors.ts';

/** The least similarity within a group. */
const GROUP_SIMILARITY = 0.85;
/** Numbers compared before a look at what the rest can still add. */
const STRIDE = 16;
/** For the rounding of single precision. */
const SLACK = 1e-6;

const NONE = new Float32Array();

/** Weighted average linkage. Answers a label for each vector, counted from 0 by the first of each cluster. */
export function agglomerate(
  vectors: readonly Float32Array[],
  threshold: number,
  weights: readonly number[] = vectors.map(() => 1),
): number[] {
  const total = [...weights];
  const clusters = vectors.map((_, at) => at);
  const units = vectors.map(l2normalise);
  const pairs = new AlikePairs(units.length, (one, other) => dot(units[one] ?? NONE, units[other] ?? NONE));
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

interface Group {
  /** The first member. */
  founder: Float32Array;
  rests: readonly number[];
  members: number[];
}

/** The similarity to a group's founder, both of length 1. 0 as soon as it cannot reach `least`. */
function similarityFrom(
  least: number,
  vector: Float32Array,
  rests: readonly number[],
  { founder, rests: founderRests }: Group,
): number {
  let similarity = 0;
  for (let block = 0; block < rests.length; block++) {
    if (similarity + (rests[block] ?? 0) * (founderRests[block] ?? 0) < least - SLACK) return 0;
    const end = Math.min(vector.length, (block + 1) * STRIDE);
    for (let at = block * STRIDE; at < end; at++) similarity += (vector[at] ?? 0) * (founder[at] ?? 0);
  }
  return similarity;
}

/** Puts each vector to the group whose founder is most like it. Answers the places of each group's members. */
export function groupAlike(vectors: readonly Float32Array[]): number[][] {
  const groups: Group[] = [];
  for (const [place, vector] of vectors.entries()) {
    const rests = restsOf(vector);
    let closest: Group | undefined;
    let best = GROUP_SIMILARITY;
    // The latest come first: windows overlap, so the same words were most likely heard just before.
    for (let at = groups.length - 1; at >= 0; at--) {
      const group = groups[at];
      const similarity = group ? similarityFrom(best, vector, rests, group) : 0;
      if (similarity > best || (!closest && similarity === best)) [closest, best] = [group, similarity];
    }
    if (closest) closest.members.push(place);
    else groups.push({ founder: vector, rests, members: [place] });
  }
  return groups.map(({ members }) => members);
}
