// Work beside a run, or one that nobody waits for. However it fails, the failure goes no further than the log.
import { logger } from '../../core/log/logger.ts';

export function contained(what: string, work: () => unknown): void {
  void Promise.try(work).catch((error: unknown) => logger('agent').warn(`${what} threw:`, error));
}
