// Reading and changing the wallet's entries. Each change is one synchronous read, change and write.
import type {
  CredentialMetadata,
  DisplayInfo,
  FieldPermission,
} from '../../../../shared/credentials/records.ts';
import { cardProblem } from '../cards.ts';
import { hostOfOrigin, matchesOrigin, matchOriginPattern } from '../origins.ts';
import { buildDisplayInfo, type CredentialEntry, type NewEntry, newEntry, toMetadata } from './entry.ts';
import { readVault, writeVault } from './vault-file.ts';

type EntryPatch = Partial<NewEntry> & { displayInfo?: DisplayInfo };

/** Newest first. */
export function listCredentialMetadata(): CredentialMetadata[] {
  return readVault()
    .map(toMetadata)
    .toSorted((one, other) => other.createdAt - one.createdAt);
}

/** With its secrets: for the policy and for validating a change, never for a page or a model. */
export function getCredentialById(id: string): CredentialEntry | null {
  return readVault().find((entry) => entry.id === id) ?? null;
}

export function getCredentialMetadataById(id: string): CredentialMetadata | null {
  const entry = getCredentialById(id);
  return entry && toMetadata(entry);
}

export function getDefaultCredential(type: string): CredentialMetadata | null {
  return listCredentialMetadata().find((entry) => entry.type === type && entry.isDefault) ?? null;
}

export function credentialForOrigin(url: string): CredentialMetadata[] {
  return listCredentialMetadata().filter(({ allowedOrigins }) =>
    allowedOrigins.some((pattern) => matchesOrigin(url, pattern)),
  );
}

export function hasPermission(id: string, field: string, origin: string, action: string): boolean {
  const host = hostOfOrigin(origin);
  return (getCredentialById(id)?.fieldPermissions ?? []).some(
    (permission) =>
      permission.field === field &&
      permission.allowedActions.includes(action) &&
      matchOriginPattern(host, permission.originPattern),
  );
}

export function getSecretForInjection(id: string, field: string): string | null {
  const secret = getCredentialById(id)?.fields[field];
  return typeof secret === 'string' && secret ? secret : null;
}

function checkCard({ type, fields }: NewEntry): void {
  const problem = type === 'payment' ? cardProblem(fields) : null;
  if (problem) throw new Error(problem);
}

/** Writes the list with `saved` in it, as the only default of its type when it is one. */
function saveAmong(entries: CredentialEntry[], saved: CredentialEntry): CredentialMetadata {
  const losesDefault = (entry: CredentialEntry) =>
    saved.isDefault && entry.isDefault && entry.type === saved.type;
  writeVault(
    entries.map((entry) => {
      if (entry.id === saved.id) return saved;
      return losesDefault(entry) ? { ...entry, isDefault: false, updatedAt: Date.now() } : entry;
    }),
  );
  return toMetadata(saved);
}

function changeEntry(
  id: string,
  change: (entry: CredentialEntry) => CredentialEntry,
): CredentialMetadata | null {
  const entries = readVault(true);
  const stored = entries.find((entry) => entry.id === id);
  return stored ? saveAmong(entries, change(stored)) : null;
}

export function createCredential(input: NewEntry): CredentialMetadata {
  checkCard(input);
  const entry = newEntry(input);
  return saveAmong([...readVault(true), entry], entry);
}

/** An entry that moves to another site takes its permissions along. */
export function permissionsAt(origin: string, stored: CredentialEntry): FieldPermission[] {
  if (origin === stored.origin) return stored.fieldPermissions;
  return stored.fieldPermissions.map((permission) => ({ ...permission, originPattern: origin }));
}

function patched(stored: CredentialEntry, patch: EntryPatch): CredentialEntry {
  const origin = patch.origin?.toLowerCase() || stored.origin;
  const entry: CredentialEntry = {
    ...stored,
    label: patch.label?.trim() || stored.label,
    origin,
    fields: { ...stored.fields, ...patch.fields },
    fieldPermissions: patch.fieldPermissions ?? permissionsAt(origin, stored),
    context: patch.context ? { ...stored.context, ...patch.context } : stored.context,
    requiresUserAuth: patch.requiresUserAuth ?? stored.requiresUserAuth,
    isDefault: patch.isDefault ?? stored.isDefault,
    displayInfo: patch.displayInfo ?? stored.displayInfo,
    updatedAt: Date.now(),
  };
  if (patch.fields) checkCard(entry);
  return patch.fields || patch.context ? { ...entry, displayInfo: buildDisplayInfo(entry) } : entry;
}

export function updateCredential(id: string, patch: EntryPatch): CredentialMetadata | null {
  return changeEntry(id, (stored) => patched(stored, patch));
}

export function setDefaultCredentialId(id: string): boolean {
  const asDefault = (entry: CredentialEntry) =>
    entry.isDefault ? entry : { ...entry, isDefault: true, updatedAt: Date.now() };
  return changeEntry(id, asDefault) !== null;
}

export function recordCredentialUse(id: string): void {
  changeEntry(id, (entry) => ({ ...entry, lastUsedAt: Date.now(), useCount: entry.useCount + 1 }));
}

export function deleteCredential(id: string): boolean {
  const entries = readVault(true);
  const kept = entries.filter((entry) => entry.id !== id);
  if (kept.length === entries.length) return false;
  writeVault(kept);
  return true;
}
