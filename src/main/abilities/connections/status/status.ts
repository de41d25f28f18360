// Which services the product API offers, and which of them the user has connected. The last answer is kept.
import { asList, asNumber, asRecord, asString, asStrings } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import {
  CONNECTOR_SERVICES,
  GOOGLE_PRODUCTS,
  isGoogleProduct,
  type ServiceId,
} from '../../../../shared/connections/catalogue.ts';
import type { GoogleAccountEntry } from '../../../../shared/connections/view.ts';
import { call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { setConnected } from '../connected-set.ts';

const READ_TIMEOUT_MS = 10 * SECOND_MS;

interface ServiceStatus {
  available: boolean;
  connected: boolean;
  /** The account or site that it is connected under. */
  account: string | null;
  /** Google ended the grant. */
  reconnect?: boolean;
  /** Variables that the local API lacks to offer it. */
  toSet?: readonly string[];
}

export interface IntegrationStatus {
  /** Google's products can be connected. */
  available: boolean;
  githubClientId: string | null;
  services: Partial<Record<ServiceId, ServiceStatus>>;
  googleAccounts?: GoogleAccountEntry[];
  maxGoogleAccounts?: number;
}

const OFFLINE: IntegrationStatus = { available: false, githubClientId: null, services: {} };

let last: IntegrationStatus | null = null;
/** Of the last successful read; 0 when there was none, or when it counts as too old. */
let readAt = 0;
/** Reads can overlap after a change. An older one must not undo a newer. */
let readsBegun = 0;
let newestRead = 0;

function readServiceStatus(value: unknown): ServiceStatus {
  const { available, connected, account, toSet } = asRecord(value);
  const missing = asStrings(toSet);
  return {
    available: available === true,
    connected: connected === true,
    account: asString(account) || null,
    ...(missing.length > 0 && { toSet: missing }),
  };
}

function readAccountEntry(value: unknown): GoogleAccountEntry[] {
  const { id, account, primary, products, reconnect } = asRecord(value);
  if (typeof id !== 'string') return [];
  return [
    {
      id,
      account: asString(account) || null,
      primary: primary === true,
      products: asList(products).map(String),
      reconnect: reconnect === true,
    },
  ];
}

function readStatus(answer: unknown): IntegrationStatus {
  const { google: googleAnswer, connectors, github } = asRecord(answer);
  const google = asRecord(googleAnswer);
  const { available, toSet } = readServiceStatus(google);
  const products = GOOGLE_PRODUCTS.map((id): [ServiceId, ServiceStatus] => {
    const reconnect = asRecord(google[id]).state === 'reconnect';
    return [id, { ...readServiceStatus(google[id]), available, reconnect, ...(toSet && { toSet }) }];
  });
  const others = CONNECTOR_SERVICES.map((id): [ServiceId, ServiceStatus] => [
    id,
    readServiceStatus(asRecord(connectors)[id]),
  ]);
  return {
    available,
    githubClientId: asString(asRecord(github).clientId) || null,
    services: Object.fromEntries([...products, ...others]),
    googleAccounts: asList(google.accounts).flatMap(readAccountEntry),
    maxGoogleAccounts: Math.max(1, asNumber(Number(google.maxAccounts), 1)),
  };
}

/** Reads it now, whatever other reads are under way: for what was changed a moment ago. Never fails. */
export async function readIntegrationStatus(): Promise<IntegrationStatus> {
  const token = credentials()?.token;
  if (!token) {
    last = null;
    for (const id of [...GOOGLE_PRODUCTS, ...CONNECTOR_SERVICES]) setConnected(id, false);
    return OFFLINE;
  }
  const turn = ++readsBegun;
  try {
    const response = await call('/api/integrations', {}, READ_TIMEOUT_MS);
    const answer: unknown = response.ok ? await response.json() : undefined;
    // One account's status must never land under another's.
    const now = credentials()?.token;
    if (now !== token) return (now && last) || OFFLINE;
    if (response.ok && turn > newestRead) {
      newestRead = turn;
      keepStatus(readStatus(answer));
    }
  } catch {
    // The last status stands.
  }
  return last ?? OFFLINE;
}

function keepStatus(status: IntegrationStatus): void {
  last = status;
  readAt = Date.now();
  for (const [id, { connected }] of Object.entries(status.services)) setConnected(id, connected);
}

const shared = cachedCall(readIntegrationStatus, 0, { scope: () => credentials()?.token ?? '' });

/** Reads it now. Callers at the same time share one read. */
export function integrationStatus(): Promise<IntegrationStatus> {
  return shared.get(true);
}

export function lastIntegrationStatus(): IntegrationStatus | null {
  return last;
}

export function googleAccounts(): readonly GoogleAccountEntry[] {
  return last?.googleAccounts ?? [];
}

/** Behind the local API an edit of `server.env` shows at once, so no age is young enough there. */
function isFresh(maxAgeMs: number): boolean {
  return !usesLocalApi() && last !== null && Date.now() - readAt < maxAgeMs;
}

/** Sees to it that a status of at most this age is at hand. What takes longer than the wait arrives later. */
export async function freshIntegrationStatus(
  maxAgeMs = 15 * MINUTE_MS,
  longestWaitMs = 2.5 * SECOND_MS,
): Promise<void> {
  if (credentials() && !isFresh(maxAgeMs)) await within(longestWaitMs, integrationStatus(), null);
}

export async function recentIntegrationStatus(maxAgeMs: number): Promise<IntegrationStatus> {
  return last && isFresh(maxAgeMs) ? last : integrationStatus();
}

export function noteServiceDisconnected(id: ServiceId): void {
  if (last?.services[id]) last.services[id] = { ...last.services[id], connected: false, account: null };
}

export function noteGoogleDisconnected(): void {
  for (const id of GOOGLE_PRODUCTS) {
    setConnected(id, false);
    noteServiceDisconnected(id);
  }
  if (last) last = { ...last, googleAccounts: [] };
}

export function isProductConnected(status: IntegrationStatus, id: string): boolean {
  return isGoogleProduct(id) && status.services[id]?.connected === true;
}

export function forgetStatus(): void {
  last = null;
  readAt = 0;
}
