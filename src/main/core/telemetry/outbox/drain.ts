// The upload pass over every queue. One runs at a time.
import { within } from '../../../../shared/basics/time.ts';
import { logger } from '../../log/logger.ts';
import { drainCorrections } from '../correction-pairs.ts';
import { drainAudio } from './audio-queue.ts';
import { flush } from './batches.ts';
import { beginPass, mayUpload, PassEnded, send, type Verdict } from './connection.ts';
import { drainFeedback } from './feedback-queue.ts';
import { drainRuns } from './run-queue.ts';
import { drainBatches } from './send-batches.ts';

let running: Promise<void> | undefined;
let rerun = false;

const STEPS: readonly (() => Promise<Verdict>)[] = [
  drainFeedback,
  () => drainBatches(() => (rerun = true)),
  drainRuns,
  drainAudio,
  () => drainCorrections(send),
];

async function takeSteps(): Promise<void> {
  beginPass();
  do {
    rerun = false;
    for (const step of STEPS) if ((await step()) === 'stop') return;
  } while (rerun);
}

async function runPass(): Promise<void> {
  try {
    await takeSteps().catch((error: unknown) => {
      // The next user may have asked for a pass while this one, which was the last user's, came to its end.
      if (error instanceof PassEnded && rerun) return takeSteps();
      throw error;
    });
  } catch (error) {
    if (!(error instanceof PassEnded)) logger('events').warn('the drain failed:', error);
  } finally {
    running = undefined;
  }
}

/** Never rejects. It does not ask about incognito: it only sends what was queued before. */
export function drain(): Promise<void> {
  if (!mayUpload()) return Promise.resolve();
  if (running) rerun = true;
  running ??= runPass();
  return running;
}

export function drainSoon(): void {
  setImmediate(() => void drain());
}

/** Sends everything now, the open batch included. */
export function flushAndDrain(): Promise<void> {
  flush();
  return drain();
}

export function drainBeforeQuit(ms = 3000): Promise<void> {
  return within(ms, flushAndDrain(), undefined);
}
