// Pairings by account and their rotating session tokens. Pure: the caller brings the time and stores the ledger.
import { randomBytes } from 'node:crypto';
import { asList, asRecord, isRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import type { SessionRefusal } from '../../../../shared/browser/protocol.ts';
import { sha256Hex } from '../../../core/store/digest.ts';

const MAX_PAIRINGS = 5;
/** Counted from the last use. */
export const SESSION_TTL_MS = 30 * DAY_MS;

interface Pairing {
  id: string;
  extensionId: string;
  accountId: string;
  /** The hash of the newest token. No token is stored. */
  current: string;
  /** The hash of the token presented last. It stays good, because the newest one may never have arrived. */
  previous: string | null;
  createdAt: number;
  lastUsedAt: number;
  expiresAt: number;
}

export interface Ledger {
  version: 1;
  /** Oldest first. */
  pairings: Pairing[];
}

interface Holder<Id> {
  extensionId: Id;
  accountId: Id;
  now: number;
}

export type Verification =
  | { ok: true; ledger: Ledger; next: string }
  | { ok: false; ledger: Ledger; reason: SessionRefusal };

function ledgerOf(pairings: Pairing[]): Ledger {
  return { version: 1, pairings: pairings.slice(-MAX_PAIRINGS) };
}

function isPairing(value: unknown): value is Pairing {
  return (
    isRecord(value) &&
    [value.id, value.extensionId, value.accountId, value.current].every((text) => typeof text === 'string') &&
    (value.previous === null || typeof value.previous === 'string') &&
    typeof value.expiresAt === 'number'
  );
}

export function parseLedger(value: unknown): Ledger {
  return ledgerOf(asList(asRecord(value).pairings).filter(isPairing));
}

function newSessionToken(): string {
  return `dvs_${randomBytes(32).toString('base64url')}`;
}

function prune(ledger: Ledger, now: number): Ledger {
  return ledgerOf(ledger.pairings.filter(({ expiresAt }) => expiresAt > now));
}

/** Ends every pairing. */
export function revokeAll(ledger: Ledger): Ledger {
  return { ...ledger, pairings: [] };
}

/** Replaces the pairing that the same extension and account had. */
export function issuePairing(
  ledger: Ledger,
  { extensionId, accountId, now }: Holder<string>,
): { ledger: Ledger; token: string } {
  const token = newSessionToken();
  const pairing: Pairing = {
    id: randomBytes(8).toString('hex'),
    extensionId,
    accountId,
    current: sha256Hex(token),
    previous: null,
    createdAt: now,
    lastUsedAt: now,
    expiresAt: now + SESSION_TTL_MS,
  };
  const others = prune(ledger, now).pairings.filter(
    (other) => other.extensionId !== extensionId || other.accountId !== accountId,
  );
  return { ledger: ledgerOf([...others, pairing]), token };
}

export function verifyAndRotate(
  ledger: Ledger,
  presented: string | undefined,
  { extensionId, accountId, now }: Holder<string | null>,
): Verification {
  const live = prune(ledger, now);
  const refuse = (reason: SessionRefusal): Verification => ({ ok: false, ledger: live, reason });
  const hash = sha256Hex(presented ?? '');
  const accepts = ({ current, previous }: Pairing) => hash === current || hash === previous;

  const pairing = live.pairings.find(accepts);
  if (!pairing) return refuse(ledger.pairings.some(accepts) ? 'expired' : 'unknown-token');
  if (extensionId !== pairing.extensionId) return refuse('wrong-extension');
  if (!accountId) return refuse('signed-out');
  if (accountId !== pairing.accountId) return refuse('other-account');

  const next = newSessionToken();
  const rotated = {
    ...pairing,
    current: sha256Hex(next),
    previous: hash,
    lastUsedAt: now,
    expiresAt: now + SESSION_TTL_MS,
  };
  const pairings = live.pairings.map((other) => (other === pairing ? rotated : other));
  return { ok: true, ledger: ledgerOf(pairings), next };
}
