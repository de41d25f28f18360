// The one question that asks the server whether anything waits for this computer, and when to ask it again.
import { clamp } from '../basics/numbers.ts';
import { asCount, asNumber, asRecord, asString } from '../basics/records.ts';
import { backOff, HOUR_MS, MINUTE_MS, SECOND_MS } from '../basics/time.ts';

const SYNC_FAST_MS = 5 * SECOND_MS;
const SYNC_RECENT_MS = 15 * SECOND_MS;
const SYNC_IDLE_MS = 30 * SECOND_MS;
const SYNC_QUIET_MS = MINUTE_MS;
const SYNC_FAST_FOR_MS = 5 * MINUTE_MS;
const SYNC_RECENT_FOR_MS = 30 * MINUTE_MS;
const SYNC_IDLE_FOR_MS = 3 * HOUR_MS;
const SYNC_UNWATCHED_MS = 30 * MINUTE_MS;
const SYNC_BACKOFF_FIRST_MS = 30 * SECOND_MS;
const SYNC_BACKOFF_MAX_MS = 10 * MINUTE_MS;
export const SYNC_SIGNED_OUT_MS = 5 * MINUTE_MS;
export const SYNC_LEGACY_RETRY_MS = 6 * HOUR_MS;

export const SYNC_NEXT_HEADER = 'x-dorvane-next';
const DEVICE_ID = /^[\w-]{1,64}$/;

/** Somebody who opened the link that connects Telegram, and waits to be let in. */
export interface ChatGuest {
  chat: number;
  name: string;
  /** The number that their chat was sent. */
  check: string;
}

export interface SyncAnswer {
  telegram: { linked: boolean; pending: number; guest?: ChatGuest };
  claude: { active: boolean; pending: number };
  /** The server's wish for the delay until the next request; 0 when it has none. */
  next: number;
}

export interface SyncTimingFacts {
  now: number;
  /** 0 when there has been none. */
  lastActivityAt: number;
  busy: boolean;
  /** A client wants to hear promptly. */
  watching: boolean;
  signedIn?: boolean;
  /** Failed requests in a row. */
  failures?: number;
  serverNextMs?: number;
}

export function syncPath(telegramEnabled: boolean | null, device: string | null): string {
  const query = new URLSearchParams();
  if (telegramEnabled !== null) query.set('tg', telegramEnabled ? '1' : '0');
  if (device && DEVICE_ID.test(device)) query.set('device', device);
  return query.size > 0 ? `/api/sync?${query.toString()}` : '/api/sync';
}

function readGuest(value: unknown): ChatGuest | undefined {
  const { chat, name, check } = asRecord(value);
  return typeof chat === 'number' ? { chat, name: asString(name), check: asString(check) } : undefined;
}

export function readSyncAnswer(body: unknown, nextHeader: string | null): SyncAnswer {
  const answer = asRecord(body);
  const telegram = asRecord(answer.telegram);
  const claude = asRecord(answer.claude);
  const guest = readGuest(telegram.guest);
  return {
    telegram: {
      linked: telegram.linked === true,
      pending: asCount(telegram.pending),
      ...(guest && { guest }),
    },
    claude: { active: claude.active === true, pending: asCount(claude.pending) },
    next: asCount(answer.next) || asCount(Number(nextHeader)),
  };
}

/** The delay by activity alone. */
function localSyncMs(now: number, lastActivityAt: number, busy: boolean): number {
  const quietFor = lastActivityAt > 0 ? now - lastActivityAt : Infinity;
  if (busy || quietFor < SYNC_FAST_FOR_MS) return SYNC_FAST_MS;
  if (quietFor < SYNC_RECENT_FOR_MS) return SYNC_RECENT_MS;
  return quietFor < SYNC_IDLE_FOR_MS ? SYNC_IDLE_MS : SYNC_QUIET_MS;
}

export function nextSyncMs(facts: SyncTimingFacts): number {
  if (facts.signedIn === false) return SYNC_SIGNED_OUT_MS;
  const failures = asCount(facts.failures);
  if (failures > 0) return backOff(failures - 1, SYNC_BACKOFF_FIRST_MS, SYNC_BACKOFF_MAX_MS);
  if (!facts.watching) return SYNC_UNWATCHED_MS;
  const serverWish = clamp(asNumber(facts.serverNextMs), 0, SYNC_UNWATCHED_MS);
  return Math.max(localSyncMs(facts.now, facts.lastActivityAt, facts.busy), serverWish);
}
