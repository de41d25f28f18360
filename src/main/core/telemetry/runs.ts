// Where the run loop hands in a finished run, to be uploaded as a summary without content.
import { randomUUID } from 'node:crypto';
import { platform } from '../../../platform/current.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import {
  mayArchiveRun,
  summariseRun,
  type FinishedRun,
  type SummaryOptions,
} from '../../../shared/telemetry/run-summary.ts';
import { logger } from '../log/logger.ts';
import { isIncognito } from '../store/incognito.ts';
import { consent } from './outbox/connection.ts';
import { drainSoon } from './outbox/drain.ts';
import { storeRun } from './outbox/run-queue.ts';

const ID_CHARS = 64;

/** Whether it was queued. Never rejects. */
export async function queueRun(
  run: FinishedRun,
  options: Omit<SummaryOptions, 'appVersion'> = {},
): Promise<boolean> {
  try {
    if (isIncognito() || !consent().events || !mayArchiveRun(run.steps.map(({ tool }) => tool))) return false;
    const id = run.id.replace(/[^\w-]/g, '').slice(0, ID_CHARS) || randomUUID();
    const isQueued = await storeRun(
      id,
      summariseRun(run, { ...options, appVersion: platform().app.version }),
    );
    if (isQueued) drainSoon();
    return isQueued;
  } catch (error) {
    logger('events').warn('could not queue a run:', errorMessage(error));
    return false;
  }
}
