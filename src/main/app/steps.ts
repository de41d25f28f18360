// Running the lines of the start-up and quit tables. No step waits for another, and none can stop the others.
import { SECOND_MS, type Timer } from '../../shared/basics/time.ts';
import { logger } from '../core/log/logger.ts';
import { nextTurn } from '../core/process/pacer.ts';
import { workerMode } from '../core/lifecycle/launch-mode.ts';
import { UnreadableNow } from '../core/store/atomic-file.ts';

const log = logger('app');

export type Step = () => unknown;

/** A file that another program holds is free again soon. */
const UNREADABLE_RETRY_MS = 2 * SECOND_MS;

const deferred = new Set<Timer>();

async function runStep(step: Step): Promise<void> {
  try {
    await step();
  } catch (error) {
    log.error(`${step.name || 'a step'} failed:`, error);
  }
}

/** Starts every step, in order and in one pass. Resolves when the last of them has ended, in any way. */
export async function runSteps(steps: readonly Step[]): Promise<void> {
  await Promise.all(steps.map(runStep));
}

/** For a warm-up that would compete with the first windows. Those that are due at once do not run as one long hold. */
export function after(ms: number, step: Step): Step {
  const inTurn = () => nextTurn().then(() => runStep(step));
  return () => deferred.add(setTimeout(() => void inTurn(), ms));
}

/** For a step that begins by reading what its feature keeps: it waits while a file of that cannot be read. */
export function whenReadable(step: Step): Step {
  return async () => {
    try {
      await step();
    } catch (error) {
      if (!(error instanceof UnreadableNow)) throw error;
      log.warn(`${step.name} waits for a file that cannot be read now`);
      await after(UNREADABLE_RETRY_MS, whenReadable(step))();
    }
  };
}

export function unlessWorkerMode(step: Step): Step {
  return () => workerMode().enabled || runStep(step);
}

/** For a quit step whose failure has words of its own. */
export function orLog(words: string, step: Step): Step {
  return async () => {
    try {
      await step();
    } catch (error) {
      logger('quit').error(words, error);
    }
  };
}

export function cancelDeferredSteps(): void {
  for (const timer of deferred) clearTimeout(timer);
  deferred.clear();
}
