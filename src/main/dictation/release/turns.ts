// Dictations are written in the order in which they were spoken, however long one of them takes.
import { unlessAborted } from '../../../shared/basics/time.ts';
import type { Release } from './release.ts';

const beingWritten = new Set<Promise<void>>();

/** The result ends its turn. */
export function joinWriting(release: Release): () => void {
  const { promise: written, resolve } = Promise.withResolvers<void>();
  const earlier = [...beingWritten];
  beingWritten.add(written);
  if (earlier.length > 0) {
    release.turn = Promise.all(earlier).then(() => {
      // The bar has just said how the last one ended, and would rest.
      if (beingWritten.has(written) && !release.signal.aborted) release.send('transcript:finalizing');
    });
  }
  return () => {
    beingWritten.delete(written);
    resolve();
  };
}

/** What the words ask for, and where they go, may depend on those before them. */
export async function waitForTurn({ turn, signal }: Release): Promise<void> {
  if (turn) await unlessAborted(turn, signal, undefined);
}

/** For quitting. */
export function forgetTurns(): void {
  beingWritten.clear();
}
