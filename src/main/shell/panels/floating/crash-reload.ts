// A floating window is made once and lives on, so a page that crashed would stay blank until the next launch.
import type { AppWindow, PageSource } from '../../../../platform/windows.ts';
import { backOff, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';

const log = logger('window');

const FIRST_RELOAD_MS = 300;
/** A page that has lived this long is sound. One that keeps crashing waits longer each time. */
const STABLE_AFTER_MS = MINUTE_MS / 2;

export function reloadAfterCrashes(target: AppWindow, page: PageSource): void {
  let crashesInARow = 0;
  let reloadedAt = 0;

  function reload(): void {
    if (target.isClosed() || !target.isCrashed()) return;
    log.warn(`the page of the ${target.name} window crashed — loading it again`);
    reloadedAt = Date.now();
    target.load(page);
  }

  target.on('crashed', () => {
    if (Date.now() - reloadedAt > STABLE_AFTER_MS) crashesInARow = 0;
    setTimeout(reload, backOff(crashesInARow++, FIRST_RELOAD_MS, MINUTE_MS)).unref();
  });
}
