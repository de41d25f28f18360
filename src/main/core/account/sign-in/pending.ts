// The sign-in that is open in the browser. Its verifier lives in memory only.
import { createHmac, randomBytes } from 'node:crypto';
import { pkceChallenge } from '../../store/digest.ts';
import { canReuseSignIn, type PendingSignIn, signInExpired } from './rules.ts';

let pending: PendingSignIn | null = null;

/** Known to this process and to the local API alone, and handed over when that starts. */
export const signInKey = randomBytes(32).toString('base64url');

/**
 * Shows that this process made a challenge. Other users of the computer can read a start address among the browser's
 * arguments, and would otherwise sign in with a challenge of their own.
 */
export function proofOf(challenge: string, key = signInKey): string {
  return createHmac('sha256', key).update(challenge).digest('base64url');
}

export function pendingSignIn(): PendingSignIn | null {
  return pending;
}

/** A young sign-in is reused, so that whichever of its browser tabs the user finishes in works. */
export function ensurePendingSignIn(): PendingSignIn {
  if (pending && canReuseSignIn(pending, Date.now())) return pending;
  const verifier = randomBytes(64).toString('base64url');
  pending = { verifier, challenge: pkceChallenge(verifier), startedAt: Date.now() };
  return pending;
}

export function signInPending(): boolean {
  if (signInExpired(pending, Date.now())) pending = null;
  return pending !== null;
}

export function cancelSignIn(): void {
  pending = null;
}
