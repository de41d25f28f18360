// Starts and stops the one system-wide keyboard and mouse hook.
import { platform } from '../../../../platform/current.ts';
import { logger } from '../../../core/log/logger.ts';
import { showMessageBox } from '../../../core/windows/system-dialogs.ts';
import { parentOfNotice } from '../../../core/windows/main-window.ts';
import { isLinux, isWindows, runningOs } from '../../../core/machine/os.ts';
import { onHotkeyKeydown, onHotkeyKeyup } from '../dispatch/keyboard.ts';
import { onGlobalMouseDown, onGlobalMouseMove, onGlobalMouseUp, onGlobalWheel } from '../dispatch/pointer.ts';
import { HookProcess } from './hook-process.ts';
import { hookLibrary, type GlobalHook } from './library.ts';
import { HookWatchdog } from './watchdog.ts';

const log = logger('hotkey');

let started: { hook: GlobalHook; watchdog: HookWatchdog } | undefined;

/** What a feature throws must not travel back into the hook's native code. */
function guarded<Event>(handler: (event: Event) => void): (event: Event) => void {
  return (event) => {
    try {
      handler(event);
    } catch (error) {
      log.error(`${handler.name} failed:`, error);
    }
  };
}

function attachHandlers(hook: GlobalHook): void {
  hook.on('keydown', guarded(onHotkeyKeydown));
  hook.on('keyup', guarded(onHotkeyKeyup));
  hook.on('mousedown', guarded(onGlobalMouseDown));
  hook.on('mouseup', guarded(onGlobalMouseUp));
  hook.on('mousemove', guarded(onGlobalMouseMove));
  hook.on('wheel', guarded(onGlobalWheel));
}

function askForAccessibility(): void {
  const { app } = platform();
  if (runningOs() !== 'darwin' || app.isTrustedAccessibilityClient?.(true) !== false) return;
  log.info('macOS accessibility permission requested — grant it for the keyboard hook to work');
}

/** What helps differs by system. */
function wayOut() {
  if (isWindows())
    return 'The global keyboard hook failed to start. A security program may be blocking it. Allow Dorvane there, then restart Dorvane.';
  if (isLinux())
    return 'The global keyboard hook failed to start. It needs an X11 session: choose one when you sign in, then start Dorvane.';
  return 'The global keyboard hook failed to start. Grant Dorvane Input Monitoring / Accessibility permission, then restart Dorvane.';
}

async function tellOfFailedStart(): Promise<void> {
  await showMessageBox({
    type: 'error',
    title: 'Dorvane could not detect hotkeys',
    message: wayOut(),
    buttons: ['OK'],
    parent: await parentOfNotice(),
  });
}

function reportFailedStart(error: unknown): void {
  log.error('FAILED to start system-wide keyboard hook:', error);
  askForAccessibility();
  tellOfFailedStart().catch((failure: unknown) => log.warn('could not show the error box:', failure));
}

function systemHook(): GlobalHook {
  return isLinux() ? new HookProcess() : hookLibrary().uIOhook;
}

/** A first start that fails is reported and never tried again. */
export function startGlobalHooks(given?: GlobalHook): void {
  try {
    askForAccessibility();
    const hook = given ?? systemHook();
    attachHandlers(hook);
    const starting = Promise.resolve(hook.start());
    const watchdog = new HookWatchdog(hook);
    started = { hook, watchdog };
    watchdog.watchForADeadHook();
    starting.then(
      () => log.info('OK — system-wide keyboard hook started'),
      (error: unknown) => {
        stopGlobalHooks();
        reportFailedStart(error);
      },
    );
  } catch (error) {
    reportFailedStart(error);
  }
}

export function stopGlobalHooks(): void {
  if (!started) return;
  const { hook, watchdog } = started;
  started = undefined;
  watchdog.stop();
  hook.removeAllListeners();
  try {
    hook.stop();
    log.info('hook stopped');
  } catch {
    // The process is ending, and the hook with it.
  }
}

/** Wanted, but not running. */
export function hookIsDown(): boolean {
  return started?.watchdog.hookRunning === false;
}

export function restartHookNow(): void {
  started?.watchdog.restartNow();
}

export function hookStatus(): { hookRepairs: number; hookRunning: boolean } {
  return {
    hookRepairs: started?.watchdog.hookRepairs ?? 0,
    hookRunning: started?.watchdog.hookRunning ?? false,
  };
}
