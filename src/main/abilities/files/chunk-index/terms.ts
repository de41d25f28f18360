// A chunk's weightiest words with their counts, packed into one string: "rent 3 lease 1".
//
// A large file has over a million of them. Kept as records, they hold the event loop at every garbage collection.

export type PackedTerms = string;

/** No word holds a space. */
export function packTerms(counts: readonly [word: string, count: number][]): PackedTerms {
  return counts.flat().join(' ');
}

export function unpackTerms(terms: PackedTerms): [word: string, count: number][] {
  const fields = terms ? terms.split(' ') : [];
  const counts: [string, number][] = [];
  for (let at = 0; at < fields.length; at += 2) counts.push([fields[at] ?? '', Number(fields[at + 1])]);
  return counts;
}
