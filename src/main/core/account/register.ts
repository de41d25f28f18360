// The account, and the product API behind it.
import { broadcastAll } from '../bridge/push.ts';
import { applyRoutesFromEnvironment } from '../routes/route-table.ts';
import { hasAgreed } from './credentials.ts';
import { emitLaunched, registerAccountHandlers } from './handlers/account.ts';
import { installOnboardingIpc } from './handlers/onboarding.ts';
import { registerPrivacyIpc } from './handlers/privacy.ts';
import { startLocalApi, stopLocalApi } from './local-api/process.ts';
import { refreshAccount } from './operations.ts';
import { stopWatchingSignIn } from './sign-in/watch.ts';
import { stopSync } from './sync-poll.ts';

export function registerAccount(): void {
  registerAccountHandlers();
  registerPrivacyIpc();
  installOnboardingIpc();
}

/** Once this resolves, `apiOrigin()` answers. The account is refreshed in the background. */
export async function startAccount(): Promise<void> {
  applyRoutesFromEnvironment();
  await startLocalApi();
  void refreshAtLaunch();
}

async function refreshAtLaunch(): Promise<void> {
  broadcastAll('account:changed', await refreshAccount());
  if (hasAgreed()) emitLaunched();
}

/** Comes after every step of quitting that still uploads. */
export function stopAccount(): void {
  stopWatchingSignIn();
  stopSync();
  stopLocalApi();
}
