// Holds a routine's steps to the approval that it was saved with.
import {
  APPROVAL_SCOPES,
  type ApprovalScope,
  type RoutineApproval,
} from '../../../shared/agent/safety/routine-approval.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import { counted } from '../../../shared/text/strings.ts';
import { classifyAction } from './action-class.ts';
import { isApprovedRecipient, recipientsOf, type Step } from './recipients.ts';

/** The reason begins "allowed: " or "refused: ". */
export interface ScopeVerdict {
  allowed: boolean;
  reason: string;
}

const SCOPE_NAMES: Record<ApprovalScope, string> = {
  read: 'read only',
  'own-tools': 'your own tools',
  external: 'external',
};

const allowed = (why: string): ScopeVerdict => ({ allowed: true, reason: `allowed: ${why}` });
const refused = (why: string): ScopeVerdict => ({ allowed: false, reason: `refused: ${why}` });

export function mayRun(approval: RoutineApproval | null | undefined, step: Step): ScopeVerdict {
  if (!approval || !isOneOf(approval.scope, APPROVAL_SCOPES)) {
    return refused('this routine has no approval saved, so it may not do anything on its own');
  }
  if (approval.scope === 'external' && approval.recipients.length === 0) {
    return refused(
      'this routine is marked as sending outward but names nobody to send to, which is not an approval',
    );
  }
  const name = `"${step.tool.trim() || '(no tool)'}"`;
  switch (classifyAction(step)) {
    case 'unknown':
      return refused(
        `${name} is not an action this routine was approved for, and an unrecognised action is never assumed to be safe`,
      );
    case 'read':
      return allowed(`${name} only looks, which every scope covers`);
    case 'write':
      return approval.scope === 'read'
        ? refused(`${name} changes something, and this routine was approved for read only`)
        : allowed(`${name} writes to your own things, which ${SCOPE_NAMES[approval.scope]} covers`);
    case 'outward':
      return maySend(approval, name, recipientsOf(step));
  }
}

function maySend(approval: RoutineApproval, name: string, recipients: string[]): ScopeVerdict {
  const to = recipients.join(', ');
  if (approval.scope !== 'external') {
    return refused(
      `${name} would send something out${to && ` to ${to}`}, and this routine was approved for ${SCOPE_NAMES[approval.scope]} — it cannot widen that while it is running`,
    );
  }
  const strangers = recipients.filter((recipient) => !isApprovedRecipient(recipient, approval.recipients));
  if (strangers.length > 0) {
    const who = strangers.length === 1 ? 'that recipient was' : 'those recipients were';
    return refused(
      `this routine may only send to ${approval.recipients.join(', ')}, and ${name} would send to ${strangers.join(', ')} — ${who} not named when you saved it`,
    );
  }
  return to
    ? allowed(`${name} sends to ${to}, who you named when you saved this`)
    : allowed(`${name} is an outward action with no recipient written into it`);
}

/**
 * The first refusal among the steps, if there is one.
 * @public Nothing calls it yet
 */
export function mayRunAll(
  approval: RoutineApproval | null | undefined,
  steps: readonly Step[],
): ScopeVerdict {
  const refusal = steps.map((step) => mayRun(approval, step)).find((verdict) => !verdict.allowed);
  return refusal ?? allowed(`all ${counted(steps.length, 'step')} are within scope`);
}

/**
 * The narrowest scope that covers every step.
 * @public Nothing calls it yet
 */
export function scopeNeededFor(steps: readonly Step[]): ApprovalScope | 'unknown' {
  const classes = steps.map(classifyAction);
  const deciding = classes.find((actionClass) => actionClass === 'unknown' || actionClass === 'outward');
  if (deciding) return deciding === 'outward' ? 'external' : 'unknown';
  return classes.includes('write') ? 'own-tools' : 'read';
}
