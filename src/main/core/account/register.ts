// The account, and the product API behind it.
import { broadcastAll } from '../bridge/push.ts';
import { applyRoutesFromEnvironment } from '../routes/route-table.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { onKeyOpened } from '../store/install-key.ts';
import { account, hasAgreed } from './credentials.ts';
import { emitLaunched, registerAccountHandlers } from './handlers/account.ts';
import { registerModelSettings } from './handlers/model-settings.ts';
import { installOnboardingIpc } from './handlers/onboarding.ts';
import { registerPrivacyIpc } from './handlers/privacy.ts';
import { refreshAccount } from './operations.ts';
import { stopWatchingSignIn } from './sign-in/watch.ts';
import { stopSync } from './sync-poll.ts';

let stopWaiting: Unsubscribe | undefined;

export function registerAccount(): void {
  registerAccountHandlers();
  registerPrivacyIpc();
  installOnboardingIpc();
  registerModelSettings();
}

/** The local API has been started before this. */
export async function startAccount(): Promise<void> {
  stopWaiting ??= onKeyOpened(() => broadcastAll('account:changed', account()));
  applyRoutesFromEnvironment();
  broadcastAll('account:changed', await refreshAccount());
  if (hasAgreed()) emitLaunched();
}

/** Leaves the local API running: other steps of quitting may still upload, and it ends with the program. */
export function stopAccount(): void {
  stopWaiting?.();
  stopWaiting = undefined;
  stopWatchingSignIn();
  stopSync();
}
