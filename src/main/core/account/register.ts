// The account, and the product API behind it.
import { broadcastAll } from '../bridge/push.ts';
import { applyRoutesFromEnvironment } from '../routes/route-table.ts';
import { hasAgreed } from './credentials.ts';
import { emitLaunched, registerAccountHandlers } from './handlers/account.ts';
import { registerModelSettings } from './handlers/model-settings.ts';
import { installOnboardingIpc } from './handlers/onboarding.ts';
import { registerPrivacyIpc } from './handlers/privacy.ts';
import { refreshAccount } from './operations.ts';
import { stopWatchingSignIn } from './sign-in/watch.ts';
import { stopSync } from './sync-poll.ts';

export function registerAccount(): void {
  registerAccountHandlers();
  registerPrivacyIpc();
  installOnboardingIpc();
  registerModelSettings();
}

/** The local API has been started before this. */
export async function startAccount(): Promise<void> {
  applyRoutesFromEnvironment();
  broadcastAll('account:changed', await refreshAccount());
  if (hasAgreed()) emitLaunched();
}

/** Leaves the local API running: other steps of quitting may still upload, and it ends with the program. */
export function stopAccount(): void {
  stopWatchingSignIn();
  stopSync();
}
