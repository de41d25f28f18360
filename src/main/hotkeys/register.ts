// Global hotkeys: the keyboard and mouse hook, and what its events set off.
import { onHotkeysRefreshed, refreshHotkeys } from './bindings.ts';
import { refreshDispatch, resetDispatch } from './dispatch/keyboard.ts';
import { registerHotkeyHandlers } from './handlers.ts';
import { startGlobalHooks, stopGlobalHooks } from './hook/global-hook.ts';
import type { GlobalHook } from './hook/library.ts';

let stopFollowingSettings: (() => void) | undefined;

export function registerHotkeys(): void {
  registerHotkeyHandlers();
}

/** `hook` stands in for the system's. */
export function startHotkeys(hook?: GlobalHook): void {
  stopFollowingSettings = onHotkeysRefreshed(refreshDispatch);
  refreshHotkeys();
  startGlobalHooks(hook);
}

export function stopHotkeys(): void {
  stopGlobalHooks();
  stopFollowingSettings?.();
  resetDispatch();
}
