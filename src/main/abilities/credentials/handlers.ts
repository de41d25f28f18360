// Bridge handlers of the wallet and the saved logins. Secrets come in through them; only masked views go out.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asRecord, asString, isOneOf, toText } from '../../../shared/basics/records.ts';
import {
  CREDENTIAL_FIELDS,
  type CredentialRefusal,
  type CredentialUseResult,
  type SecretScan,
} from '../../../shared/credentials/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { canEncrypt } from '../../core/store/install-key.ts';
import {
  forgetAllCredentials,
  forgetCredential,
  listCredentials,
  saveCredential,
} from './logins/saved-logins.ts';
import { confirmDetectedSecret, detectAndSanitizeSecrets } from './secrets/detector.ts';
import { credentialActivity, requestCredentialUse } from './use/broker.ts';
import { forgetLoginBehind } from './vault/import-logins.ts';
import { mergeCredentialPatch, normalizeCredentialInput } from './vault/page-input.ts';
import { resetVault, vaultDiagnostics } from './vault/vault-file.ts';
import * as vault from './vault/vault.ts';

const refusal = (error: string): CredentialRefusal => ({ ok: false, error });

function credentialError(error: unknown): string {
  return error instanceof Error ? error.message : 'that credential could not be saved';
}

function orRefusal<T>(save: () => T): T | CredentialRefusal {
  try {
    return save();
  } catch (error) {
    return refusal(credentialError(error));
  }
}

function create(input: unknown) {
  const credential = normalizeCredentialInput(input);
  if (!credential) return refusal('that credential is missing a name, an origin, or its secret');
  return vault.createCredential(credential);
}

function update(id: string, patch: unknown) {
  const credential = mergeCredentialPatch(id, patch);
  return credential
    ? vault.updateCredential(id, credential)
    : refusal('that credential could not be updated');
}

function remove(id: string): boolean {
  const entry = vault.getCredentialById(id);
  if (entry) forgetLoginBehind(entry);
  return vault.deleteCredential(id);
}

function keepDetected(request: unknown) {
  const { field, value, credentialType, origin, label } = asRecord(request);
  if (!isOneOf(field, CREDENTIAL_FIELDS)) return refusal('that value has no field to be stored under');
  const { id } = confirmDetectedSecret({
    field,
    value: toText(value),
    credentialType: toText(credentialType),
    origin: toText(origin),
    label: toText(label),
  });
  return vault.getCredentialMetadataById(id) ?? refusal('that value could not be stored');
}

async function useOnPage(request: unknown): Promise<CredentialUseResult> {
  const given = asRecord(request);
  const credentialRef = toText(given.credentialRef);
  const targetField = toText(given.targetField);
  if (!credentialRef || !targetField)
    return { success: false, error: 'a credential and a field are required' };
  return requestCredentialUse({
    credentialRef,
    targetField,
    component: asString(given.component) || undefined,
    targetOrigin: toText(given.targetOrigin),
    targetPage: typeof given.targetPage === 'number' ? given.targetPage : undefined,
    targetDescription: toText(given.targetDescription),
    action: asString(given.action) || undefined,
    userAuthorized: given.userAuthorized === true,
  });
}

function scan(text: unknown): SecretScan {
  try {
    return detectAndSanitizeSecrets(toText(text));
  } catch {
    return { text: '', detectedSecrets: [], secretRefs: [] };
  }
}

export function registerVaultHandlers(): void {
  handle('credentials:list', vault.listCredentialMetadata);
  handle('credentials:sealed', canEncrypt);
  handle('credentials:diagnostics', vaultDiagnostics);
  handle('credentials:reset', () => {
    forgetAllCredentials();
    resetVault();
    return true;
  });
  handle('credentials:get', (id) => vault.getCredentialMetadataById(toText(id)));
  handle('credentials:audit', (id) => credentialActivity(toText(id)));
  handle('credentials:for-origin', (origin) => vault.credentialForOrigin(toText(origin)));
  handle('credentials:create', (input) => orRefusal(() => create(input)));
  handle('credentials:update', (id, patch) => orRefusal(() => update(toText(id), patch)));
  handle('credentials:delete', (id) => remove(toText(id)));
  handle('credentials:can-use', (id, field, origin, action) =>
    vault.hasPermission(toText(id), field, toText(origin), action),
  );
  handle('credentials:get-default', vault.getDefaultCredential);
  handle('credentials:set-default', (id, type) => {
    const entry = vault.getCredentialMetadataById(toText(id));
    return entry !== null && entry.type === type && vault.setDefaultCredentialId(entry.id);
  });
  handle('credentials:use', useOnPage);
  handle('credentials:scan', scan);
  handle('credentials:keep-detected', (request) => orRefusal(() => keepDetected(request)));
}

function saveLogin(login: unknown) {
  const { host, label, username, secret } = asRecord(login);
  try {
    saveCredential({
      host: toText(host),
      label: toText(label),
      username: toText(username),
      secret: toText(secret),
    });
    return { ok: true, logins: listCredentials() };
  } catch (error) {
    return { ok: false, error: errorMessage(error), logins: listCredentials() };
  }
}

export function registerLoginHandlers(): void {
  handle('agent:logins', listCredentials);
  handle('agent:logins-sealed', canEncrypt);
  handle('agent:login-save', saveLogin);
  handle('agent:login-forget', (host) => {
    forgetCredential(toText(host));
    return listCredentials();
  });
}
