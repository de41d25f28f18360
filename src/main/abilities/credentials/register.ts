// The wallet and the saved logins: secrets that the agent uses and never sees.
import { secretMask } from '../../agent/runs/slots.ts';
import { registerLoginHandlers, registerVaultHandlers } from './handlers.ts';
import { maskedRequest } from './secrets/detector.ts';
import { browserInjector } from './use/broker.ts';
import { createBrowserInjector } from './use/inject.ts';
import { getCredentialMetadataById } from './vault/vault.ts';

export { migrateFromV1 } from './vault/import-logins.ts';

export function registerCredentials(): void {
  secretMask.fill(maskedRequest);
  browserInjector.fill(createBrowserInjector((id) => getCredentialMetadataById(id)?.allowedOrigins ?? []));
  registerLoginHandlers();
  registerVaultHandlers();
}
