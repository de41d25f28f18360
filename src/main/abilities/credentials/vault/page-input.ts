// The boundary between what a page sends and what the vault stores.
import { asList, asRecord, asStrings, isOneOf, toText } from '../../../../shared/basics/records.ts';
import {
  CREDENTIAL_ACTIONS,
  CREDENTIAL_TYPES,
  type CredentialInput,
  type FieldPermission,
} from '../../../../shared/credentials/records.ts';
import { normalizeOrigin } from '../origins.ts';
import { getCredentialById, permissionsAt } from './vault.ts';

function filledFields(fields: unknown): Record<string, string> {
  const filled = Object.entries(asRecord(fields)).flatMap(([name, value]) =>
    typeof value === 'string' && value ? [[name, value] as const] : [],
  );
  return Object.fromEntries(filled);
}

function usablePermissions(
  listed: unknown,
  fields: Record<string, string>,
  origin: string,
): FieldPermission[] {
  const kept: FieldPermission[] = [];
  for (const given of asList(listed).map(asRecord)) {
    const field = toText(given.field);
    const originPattern = normalizeOrigin(toText(given.originPattern)) || origin;
    const allowedActions = asStrings(given.allowedActions).filter((action) =>
      isOneOf(action, CREDENTIAL_ACTIONS),
    );
    const isRepeat = kept.some((other) => other.field === field && other.originPattern === originPattern);
    if (Object.hasOwn(fields, field) && allowedActions.length > 0 && !isRepeat) {
      kept.push({ field, originPattern, allowedActions });
    }
  }
  return kept;
}

/** Null unless it has a known type, a real host, and a value that may be used for something there. */
export function normalizeCredentialInput(input: unknown): CredentialInput | null {
  const given = asRecord(input);
  const origin = normalizeOrigin(toText(given.origin));
  const fields = filledFields(given.fields);
  const fieldPermissions = usablePermissions(given.fieldPermissions, fields, origin);
  if (!isOneOf(given.type, CREDENTIAL_TYPES) || !origin || fieldPermissions.length === 0) return null;
  return {
    type: given.type,
    label: toText(given.label).trim() || origin,
    origin,
    fields,
    fieldPermissions,
    requiresUserAuth: given.requiresUserAuth === true,
    isDefault: given.isDefault === true,
  };
}

/** The whole entry as it would be after the change, validated afresh. */
export function mergeCredentialPatch(id: string, patch: unknown): CredentialInput | null {
  const stored = getCredentialById(id);
  if (!stored) return null;
  const given = Object.fromEntries(
    Object.entries(asRecord(patch)).filter(([, value]) => value !== undefined),
  );
  const origin = normalizeOrigin(toText(given.origin)) || stored.origin;
  return normalizeCredentialInput({
    ...stored,
    fieldPermissions: permissionsAt(origin, stored),
    ...given,
    fields: { ...stored.fields, ...asRecord(given.fields) },
  });
}
