// Whether one field of one entry may be used here and now. Every decision is audited before anything is typed.
import type { CredentialUseRequest } from '../../../../shared/credentials/records.ts';
import { hostOfUrl } from '../origins.ts';
import type { CredentialEntry } from '../vault/entry.ts';
import { getCredentialById, hasPermission } from '../vault/vault.ts';
import { recordAuditEvent } from './audit.ts';

type PolicyDecision =
  | { allowed: true; credential: CredentialEntry }
  | { allowed: false; reason: string; audited: string };

const NOT_FOUND = 'credential not found';

function decide(request: CredentialUseRequest, credential: CredentialEntry | null): PolicyDecision {
  if (!credential) return { allowed: false, reason: NOT_FOUND, audited: NOT_FOUND };
  const { component = '', targetOrigin, action = '' } = request;
  if (!hasPermission(credential.id, component, targetOrigin, action)) {
    return {
      allowed: false,
      reason: `credential "${credential.label}" not authorized for ${component} on ${targetOrigin} (${action})`,
      audited: 'origin or action not permitted for this credential',
    };
  }
  if (credential.requiresUserAuth && request.userAuthorized !== true) {
    return {
      allowed: false,
      reason: `credential "${credential.label}" requires explicit user authorization for this use`,
      audited: 'user authorization required',
    };
  }
  return { allowed: true, credential };
}

export function evaluatePolicy(request: CredentialUseRequest): PolicyDecision {
  const credential = getCredentialById(request.credentialRef);
  const decision = decide(request, credential);
  recordAuditEvent({
    at: Date.now(),
    credentialId: request.credentialRef,
    credentialLabel: credential?.label ?? 'unknown',
    credentialType: credential?.type ?? 'account',
    origin: hostOfUrl(request.targetOrigin),
    field: request.component,
    action: request.action,
    allowed: decision.allowed,
    reason: decision.allowed ? undefined : decision.audited,
  });
  return decision;
}
