// Whether the user may dictate at all.
import { hasAgreed } from '../../core/account/credentials.ts';
import { openBehind } from '../../core/windows/main-window.ts';
import { appLocked } from '../../core/lifecycle/app-lock.ts';
import { said } from '../../../shared/language/said.ts';
import { barStatus } from './surroundings.ts';

/** Signed in, the data policy agreed to, and no required update waiting. */
export function gateOpen(): boolean {
  return hasAgreed() && !appLocked();
}

/** A shut gate leads to the page that says what is in the way. The bar, which a required update hides, says it too. */
export function passesGate(): boolean {
  if (gateOpen()) return true;
  if (!appLocked()) barStatus(said('Sign in to Dorvane first'), 'failed');
  openBehind('/');
  return false;
}
