// Bringing a window back to a user who was sent elsewhere, and may have gone on writing there: it comes without the keyboard.
import type { AppWindow } from '../../../platform/windows.ts';
import { logger } from '../log/logger.ts';

const log = logger('integrations');

const ON_TOP_MS = 300;

/** Brings a window to the front, past the browser that the user was sent to. False when there is none. */
export function comeBack(target: AppWindow | undefined): boolean {
  if (!target || target.isClosed()) return false;
  try {
    target.show();
    // A browser that was just used may keep the front for itself.
    target.setOnTop(true);
    setTimeout(() => target.setOnTop(false), ON_TOP_MS).unref();
    return true;
  } catch (error) {
    log.warn('could not bring the window back:', error);
    return false;
  }
}
