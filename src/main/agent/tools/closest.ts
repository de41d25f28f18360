// The nearest name to a misspelt one.
import { editDistance } from '../../language/text/words/phonetics.ts';

/** The first of the nearest names, when at most a third of the input has to change. A swap counts once. */
export function closest(input: string, names: Iterable<string>): string | null {
  const wanted = input.trim().toLowerCase();
  if (!wanted) return null;
  let best: string | null = null;
  let limit = Math.max(1, Math.floor(wanted.length / 3));
  for (const name of names) {
    const distance = editDistance(wanted, name.toLowerCase());
    if (distance > limit) continue;
    best = name;
    limit = distance - 1;
  }
  return best;
}
