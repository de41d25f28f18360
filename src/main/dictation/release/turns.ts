// Dictations are written in the order in which they were spoken, however long one of them takes.
import { MINUTE_MS, unlessAborted, within } from '../../../shared/basics/time.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { dictationState } from '../session/state.ts';
import type { Release } from './release.ts';

const log = logger('dictation');

/** A dictation that hangs must not hold up the next for ever. */
const LONGEST_WAIT_MS = 5 * MINUTE_MS;

/** Each with the end of its turn. */
const beingWritten = new Map<Release, Promise<void>>();

/** The result ends its turn. */
export function joinWriting(release: Release): () => void {
  const { promise: written, resolve } = Promise.withResolvers<void>();
  const earlier = [...beingWritten.values()];
  beingWritten.set(release, written);
  if (earlier.length > 0) {
    release.turn = Promise.all(earlier).then(() => {
      // The bar has just said how the last one ended, and would rest.
      if (beingWritten.has(release) && !release.signal.aborted) release.send('transcript:finalizing');
    });
  }
  return () => {
    beingWritten.delete(release);
    resolve();
  };
}

/** The bar is about a later dictation by now, or will be in a moment. */
export function isFollowed(release: Release): boolean {
  const isLast = [...beingWritten.keys()].at(-1) === release;
  return !isLast || isDictating() || dictationState.stoppedRequests.length > 0;
}

/** What the words ask for, and where they go, may depend on those before them. */
export async function waitForTurn({ turn, signal }: Release): Promise<void> {
  if (!turn) return;
  const written = turn.then(() => true);
  while (!(await unlessAborted(within(LONGEST_WAIT_MS, written, false), signal, true))) {
    // The earlier words may only be waiting for a key that is held.
    if (isDictating()) continue;
    log.warn('the dictation before this one is still not written — going on without it');
    return;
  }
}

/** For quitting. */
export function forgetTurns(): void {
  beingWritten.clear();
}
