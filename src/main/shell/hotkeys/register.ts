// Global hotkeys: the keyboard and mouse hook, and what its events set off.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { keyboardHook } from '../../core/lifecycle/slots.ts';
import { logger } from '../../core/log/logger.ts';
import { lacksXDisplay } from '../../core/machine/os.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { onHotkeysRefreshed, refreshHotkeys } from './bindings.ts';
import { refreshDispatch, resetDispatch } from './dispatch/keyboard.ts';
import { registerHotkeyHandlers } from './handlers.ts';
import { hookIsDown, restartHookNow, startGlobalHooks, stopGlobalHooks } from './hook/global-hook.ts';
import type { GlobalHook } from './hook/library.ts';

let stopRefreshing: Unsubscribe = () => {};

export function registerHotkeys(): void {
  registerHotkeyHandlers();
  settingsEffects.fill('hotkeys', refreshHotkeys);
  keyboardHook.fill({ isDown: hookIsDown, restartNow: restartHookNow });
}

/** `hook` stands in for the system's. */
export function startHotkeys(hook?: GlobalHook): void {
  if (!hook && lacksXDisplay())
    return logger('hotkey').warn('there is no X display, so there are no hotkeys');
  stopRefreshing = onHotkeysRefreshed(refreshDispatch);
  refreshHotkeys();
  startGlobalHooks(hook);
}

export function stopHotkeys(): void {
  stopGlobalHooks();
  stopRefreshing();
  resetDispatch();
}
