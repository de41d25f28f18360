// Copies what a page logs into the main log, which is the only one that a user can send us.
import type { AppWindow } from '../../../platform/windows.ts';
import { logger } from '../log/logger.ts';

const METHODS = { info: 'info', warning: 'warn', error: 'error' } as const;

export function forwardRendererLogs(target: AppWindow, name = target.name): void {
  const log = logger(`renderer:${name}`);
  target.on('console', (level, message) => log[METHODS[level]](message));
  target.on('crashed', (reason) => log.error(`process gone: ${reason}`));
  target.on('load-failed', (reason, url = 'its page') => log.error(`failed to load ${url}: ${reason}`));
}
