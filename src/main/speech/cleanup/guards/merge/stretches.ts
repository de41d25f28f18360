// Both texts as one row of stretches: those that are alike, and those where the answer differs from what was said.
import type { Pair } from './align.ts';

export interface Stretch {
  /** The indices of the first unit, and of the one after the last. */
  said: readonly [from: number, to: number];
  answer: readonly [from: number, to: number];
  /** "Respelled" is one word written in another way, and "changed" is words left out, added or replaced. */
  kind: 'same' | 'respelled' | 'changed';
}

export function stretchesOf(pairs: readonly Pair[], saidCount: number, answerCount: number): Stretch[] {
  const stretches: Stretch[] = [];
  let [from, at] = [0, 0];
  const changedUpTo = (to: number, end: number) => {
    if (to > from || end > at) stretches.push({ said: [from, to], answer: [at, end], kind: 'changed' });
  };
  for (const { said, answer, isSame } of pairs) {
    changedUpTo(said[0], answer[0]);
    stretches.push({ said, answer, kind: isSame ? 'same' : 'respelled' });
    [from, at] = [said[1], answer[1]];
  }
  changedUpTo(saidCount, answerCount);
  return stretches;
}
