// Comparing voices: each is a vector, and alike ones point the same way.

export function dot(one: Float32Array, other: Float32Array): number {
  let total = 0;
  for (let at = 0; at < one.length; at++) total += (one[at] ?? 0) * (other[at] ?? 0);
  return total;
}

/** Of length 1. A zero vector stays as it is. */
export function l2normalise(vector: Float32Array): Float32Array {
  const length = Math.sqrt(dot(vector, vector)) || 1;
  return vector.map((value) => value / length);
}

/** 1 for the same direction; 0 when either is a zero vector. */
export function cosine(one: Float32Array, other: Float32Array): number {
  const lengths = Math.sqrt(dot(one, one) * dot(other, other));
  return lengths === 0 ? 0 : dot(one, other) / lengths;
}

/** The direction that the vectors have in common. */
export function mean(vectors: readonly Float32Array[], weights?: readonly number[]): Float32Array {
  const total = new Float64Array(vectors[0]?.length ?? 0);
  for (const [place, vector] of vectors.entries()) {
    const scale = (weights?.[place] ?? 1) / (Math.sqrt(dot(vector, vector)) || 1);
    for (let at = 0; at < total.length; at++) total[at] = (total[at] ?? 0) + (vector[at] ?? 0) * scale;
  }
  return l2normalise(Float32Array.from(total));
}
