// Brings each saved site login into the wallet, once: one that the user then deletes there does not come back.
import { asStrings } from '../../../../shared/basics/records.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { forgetCredential, readLogins, type SavedLogin } from '../logins/saved-logins.ts';
import { type CredentialEntry, newEntry } from './entry.ts';
import { readVault, writeVault } from './vault-file.ts';

const log = logger('credentials:vault');

const importedFile = () => dataPath('credentials-imported.json');

/** Names a login without naming its site. Saving the site again makes a new login, with a new mark. */
function markOf({ host, addedAt }: SavedLogin): string {
  return sha256Hex(`${host} ${addedAt}`);
}

function entryFor({ host, label, username, secret, addedAt, usedAt }: SavedLogin): CredentialEntry {
  const fields = { username, password: secret };
  const fieldPermissions = Object.keys(fields).map((field) => ({
    field,
    originPattern: host.toLowerCase(),
    allowedActions: ['login', 'form_fill'],
  }));
  const entry = newEntry({
    type: 'account',
    label,
    origin: host,
    fields,
    fieldPermissions,
    requiresUserAuth: false,
  });
  return { ...entry, createdAt: addedAt || entry.createdAt, lastUsedAt: usedAt };
}

function importNewLogins(): void {
  const imported = asStrings(readStoredJson(importedFile(), Array.isArray));
  const logins = readLogins({ encryptedOnly: true }) ?? [];
  const fresh = logins.filter((login) => login.host && login.secret && !imported.includes(markOf(login)));
  if (fresh.length === 0) return;

  const entries = readVault(true);
  const heldBefore = entries.length;
  for (const entry of fresh.map(entryFor)) {
    if (!entries.some(({ origin }) => origin === entry.origin)) entries.push(entry);
  }
  if (entries.length > heldBefore) {
    writeVault(entries);
    log.info(`Imported ${counted(entries.length - heldBefore, 'saved login')}`);
  }
  writeStoredJson(importedFile(), [...imported, ...fresh.map(markOf)]);
}

/** The agent signs in with the saved login, so an item that is erased has to take its original along. */
export function forgetLoginBehind({ origin, createdAt, fields }: CredentialEntry): void {
  const login = readLogins()?.find(({ host }) => host === origin);
  // An import keeps the login's time, also when its password is edited afterwards.
  if (login && (login.addedAt === createdAt || login.secret === fields.password))
    forgetCredential(login.host);
}

export function migrateFromV1(): void {
  try {
    importNewLogins();
  } catch {
    // The logins stay where they are for the next start, and the Wallet page says what is wrong with the vault.
  }
}
