// What a routine may do on its own, as the person approved it when it was saved.
import { orElse } from '../../basics/attempt.ts';
import { asNumber, asRecord, asStrings, isOneOf } from '../../basics/records.ts';

export const APPROVAL_SCOPES = ['read', 'own-tools', 'external'] as const;
export type ApprovalScope = (typeof APPROVAL_SCOPES)[number];

export interface RoutineApproval {
  readonly scope: ApprovalScope;
  /** Addresses, domains, handles or channels. An external approval always names at least one. */
  readonly recipients: readonly string[];
  readonly grantedAt: number;
}

/** Throws on a scope that does not exist, and on an external approval that names nobody. */
export function makeApproval(
  scope: unknown,
  recipients: readonly string[] = [],
  grantedAt = Date.now(),
): RoutineApproval {
  if (!isOneOf(scope, APPROVAL_SCOPES)) {
    throw new Error(`"${String(scope)}" is not an approval scope — it must be read, own-tools or external`);
  }
  const named = recipients.map((recipient) => recipient.trim()).filter(Boolean);
  if (scope === 'external' && named.length === 0) {
    throw new Error(
      'An external approval has to name who it may send to — an empty recipient list is not an approval',
    );
  }
  return Object.freeze({ scope, recipients: Object.freeze(named), grantedAt });
}

export function readApproval(value: unknown): RoutineApproval | null {
  const { scope, recipients, grantedAt } = asRecord(value);
  return orElse(() => makeApproval(scope, asStrings(recipients), asNumber(grantedAt, Date.now())), null);
}
