// The wallet and the saved logins: secrets that the agent uses and never sees.
import { answerOr } from '../../../shared/basics/attempt.ts';
import { walletHasCard } from '../../agent/loop/links.ts';
import { secretMask } from '../../agent/runs/slots.ts';
import { registerLoginHandlers, registerVaultHandlers } from './handlers.ts';
import { maskedRequest } from './secrets/detector.ts';
import { browserInjector } from './use/broker.ts';
import { createBrowserInjector } from './use/inject.ts';
import { getCredentialMetadataById, listCredentialMetadata } from './vault/vault.ts';

export { migrateFromV1 } from './vault/import-logins.ts';

export function registerCredentials(): void {
  secretMask.fill(maskedRequest);
  // Of a wallet that cannot be read, nothing is said.
  walletHasCard.fill(() =>
    answerOr(() => listCredentialMetadata().some(({ type }) => type === 'payment'), true),
  );
  browserInjector.fill(createBrowserInjector((id) => getCredentialMetadataById(id)?.allowedOrigins ?? []));
  registerLoginHandlers();
  registerVaultHandlers();
}
