// Global hotkeys: the keyboard and mouse hook, and what its events set off.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { keyboardHook } from '../../core/lifecycle/slots.ts';
import { logger } from '../../core/log/logger.ts';
import { lacksXDisplay } from '../../core/machine/os.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { onContextReady } from '../../core/win32/helper.ts';
import { onHotkeysRefreshed, refreshHotkeys } from './bindings.ts';
import { refreshDispatch, resetDispatch } from './dispatch/keyboard.ts';
import { registerHotkeyHandlers } from './handlers.ts';
import { hookIsDown, restartHookNow, startGlobalHooks, stopGlobalHooks } from './hook/global-hook.ts';
import type { GlobalHook } from './hook/library.ts';
import { takeShortcuts } from './taken-chords.ts';

let stopFollowing: Unsubscribe = () => {};
let isImpossible = false;

export function registerHotkeys(): void {
  registerHotkeyHandlers();
  settingsEffects.fill('hotkeys', refreshHotkeys);
  keyboardHook.fill({ isDown: hookIsDown, restartNow: restartHookNow, isImpossible: () => isImpossible });
}

/** `hook` stands in for the system's. */
export function startHotkeys(hook?: GlobalHook): void {
  isImpossible = !hook && lacksXDisplay();
  if (isImpossible) return logger('hotkey').warn('there is no X display, so there are no hotkeys');
  const takeAgain = () => void takeShortcuts();
  stopFollowing = combinedUndo([
    onHotkeysRefreshed(refreshDispatch),
    onHotkeysRefreshed(takeAgain),
    onContextReady(takeAgain),
  ]);
  refreshHotkeys();
  startGlobalHooks(hook);
}

export function stopHotkeys(): void {
  stopGlobalHooks();
  stopFollowing();
  resetDispatch();
}
