// Whether the user may dictate at all.
import { hasAgreed } from '../../core/account/credentials.ts';
import { createMainWindow } from '../../core/windows/main-window.ts';
import { appLocked } from '../../core/lifecycle/app-lock.ts';

/** Signed in, the data policy agreed to, and no required update waiting. */
export function gateOpen(): boolean {
  return hasAgreed() && !appLocked();
}

/** A shut gate opens the main window, which says what is in the way. */
export function passesGate(): boolean {
  if (gateOpen()) return true;
  createMainWindow('/');
  return false;
}
