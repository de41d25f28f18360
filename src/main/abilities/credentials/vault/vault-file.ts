// The wallet's file. Unlike other stores it is never set aside: one that cannot be read stays, and blocks every change.
import { existsSync } from 'node:fs';
import { asString, isRecord } from '../../../../shared/basics/records.ts';
import type { VaultDiagnostics, VaultIssue } from '../../../../shared/credentials/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY, removePatiently } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { canEncrypt } from '../../../core/store/install-key.ts';
import { readJsonOrCopy, writeStoredJson } from '../../../core/store/stored-json.ts';
import { sealList, unsealBody } from '../sealing.ts';
import type { CredentialEntry } from './entry.ts';

const log = logger('credentials:vault');

const NOT_READ =
  'The wallet file could not be read, so nothing was changed. Open the Wallet page to see why.';
const NOT_UNLOCKED =
  'The wallet could not be unlocked on this computer, so nothing was changed. Open the Wallet page to see why.';

type Opened = CredentialEntry[] | VaultIssue;

const vaultPath = () => dataPath('credentials-v2.json');
const isAnyJson = (_value: unknown): _value is unknown => true;

function isEntry(value: unknown): value is CredentialEntry {
  if (!isRecord(value) || typeof value.id !== 'string' || !isRecord(value.fields)) return false;
  return Array.isArray(value.fieldPermissions) && value.fieldPermissions.every(isRecord);
}

function entriesOf(list: unknown): Opened {
  return Array.isArray(list) && list.every(isEntry) ? list : 'invalid-format';
}

function unlock(body: string): Opened {
  try {
    return entriesOf(unsealBody(body));
  } catch (error) {
    // Only the class: a message could quote what was being decrypted.
    log.error(`vault unreadable (${error instanceof Error ? error.name : 'unknown'})`);
    return canEncrypt() ? 'decryption-failed' : 'encryption-unavailable';
  }
}

function openVault(): Opened {
  const file = readJsonOrCopy(vaultPath(), isAnyJson);
  if (file.state === 'missing') return [];
  if (file.state !== 'ok') return file.state === 'damaged' ? 'invalid-json' : 'file-unreadable';
  if (!isRecord(file.value)) return 'invalid-format';
  const body = file.value.enc === 'dpapi' ? asString(file.value.body) : '';
  return body ? unlock(body) : entriesOf(file.value.plain);
}

/** A vault that cannot be opened reads as empty; for a `strict` reader, who means to write it back, it throws. */
export function readVault(strict = false): CredentialEntry[] {
  const opened = openVault();
  if (Array.isArray(opened)) return opened;
  if (!strict) return [];
  throw new Error(
    opened === 'decryption-failed' || opened === 'encryption-unavailable' ? NOT_UNLOCKED : NOT_READ,
  );
}

export function writeVault(entries: readonly CredentialEntry[]): void {
  writeStoredJson(vaultPath(), { version: 2, ...sealList(entries) }, { mode: OWNER_ONLY });
}

export function vaultDiagnostics(): VaultDiagnostics {
  const opened = openVault();
  return {
    path: vaultPath(),
    encryptionAvailable: canEncrypt(),
    fileExists: existsSync(vaultPath()),
    issue: Array.isArray(opened) ? null : opened,
  };
}

export function resetVault(): void {
  removePatiently(vaultPath());
}
