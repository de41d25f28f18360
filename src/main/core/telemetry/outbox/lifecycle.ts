// Starting, stopping and emptying the outbox.
import { hash } from 'node:crypto';
import { platform } from '../../../../platform/current.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../log/logger.ts';
import { beginEventSession } from '../event-line.ts';
import { closeBatchIfDue, flush, forgetBatches, sealOpenBatch } from './batches.ts';
import { noteOwnerGone } from './connection.ts';
import { drain, flushAndDrain } from './drain.ts';
import { outboxPath, readQueued, remove, writeQueued } from './files.ts';
import { forgetRunsInMemory } from './run-queue.ts';

const log = logger('events');

const DRAIN_INTERVAL_MS = MINUTE_MS;
const FIRST_DRAIN_MS = 3000;
/** After any of these the program may not run again for a long time. */
const LAST_CHANCES = ['suspend', 'lock-screen', 'shutdown'] as const;

let undoStart: Unsubscribe[] = [];

function tick(): void {
  closeBatchIfDue();
  void drain();
}

function sendBeforeSleep(): void {
  try {
    void flushAndDrain();
  } catch (error) {
    log.warn('could not send before sleep:', error);
  }
}

export function startEvents(): void {
  if (undoStart.length > 0) return;
  beginEventSession();
  // The last run of the program may have left one.
  sealOpenBatch();
  const ticks = setInterval(tick, DRAIN_INTERVAL_MS).unref();
  const firstDrain = setTimeout(() => void drain(), FIRST_DRAIN_MS).unref();
  undoStart = [
    () => clearInterval(ticks),
    () => clearTimeout(firstDrain),
    ...LAST_CHANCES.map((event) => platform().power.on(event, sendBeforeSleep)),
  ];
}

export function stopEvents(): void {
  for (const undo of undoStart.splice(0)) undo();
  flush();
}

/** When the server ends a session, what waits is kept for the user's return. Another user who signs in discards it. */
export function claimOutbox(accountId: string): void {
  const mark = hash('sha256', accountId);
  const file = outboxPath('owner');
  try {
    const owner = readQueued(file)?.toString('utf8');
    if (owner && owner !== mark) discardQueue();
    if (owner !== mark) writeQueued(file, mark);
  } catch (error) {
    log.warn('could not note whose the outbox is:', error);
  }
}

/** At sign-out: nothing of this user's, on disk, in memory or on its way, may go out under the next one's name. */
export function discardQueue(): void {
  noteOwnerGone();
  forgetBatches();
  forgetRunsInMemory();
  try {
    remove(outboxPath());
  } catch (error) {
    log.warn('could not empty the outbox:', error);
  }
}
