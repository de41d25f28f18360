// Heals a lost page process by reloading, and asks the user once that has stopped helping.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { showMessageBox } from './system-dialogs.ts';

const log = logger('window');

const MAX_RESTARTS = 2;
const RESTART_DELAY_MS = SECOND_MS;
/** A page that has lived this long is sound, and earlier losses no longer count against it. */
const STABLE_AFTER_MS = 30 * SECOND_MS;

async function userWantsRestart(parent: AppWindow): Promise<boolean> {
  const button = await showMessageBox({
    type: 'error',
    title: 'Dorvane needs to restart',
    message: "Dorvane's screen stopped responding repeatedly.",
    detail: 'Your account and saved work are still on this computer. Restart the screen to try again.',
    buttons: ['Restart screen', 'Close Dorvane'],
    defaultId: 0,
    cancelId: 1,
    parent,
  });
  return button === 0;
}

export function recoverFromCrashes(target: AppWindow, route: string): void {
  let crashes = 0;
  let stability: Timer | undefined;
  let pendingRestart: Timer | undefined;

  async function askUser(): Promise<void> {
    const restart = await userWantsRestart(target);
    if (target.isClosed()) return;
    if (!restart) return platform().app.quit();
    crashes = 0;
    target.load({ route });
  }

  target.on('loaded', () => {
    clearTimeout(stability);
    stability = setTimeout(() => (crashes = 0), STABLE_AFTER_MS);
  });
  target.on('crashed', (reason) => {
    if (target.isClosed() || pendingRestart) return;
    crashes += 1;
    clearTimeout(stability);
    if (crashes > MAX_RESTARTS) {
      askUser().catch((error: unknown) => log.error('renderer recovery prompt failed:', error));
      return;
    }
    log.warn(`restarting the renderer after ${reason} (attempt ${crashes}/${MAX_RESTARTS})`);
    pendingRestart = setTimeout(() => {
      pendingRestart = undefined;
      target.load({ route });
    }, RESTART_DELAY_MS);
  });
  target.on('closed', () => {
    clearTimeout(stability);
    clearTimeout(pendingRestart);
  });
}
