// One shared poll for every feature that waits for work to arrive at the server.
import {
  nextSyncMs,
  readSyncAnswer,
  SYNC_LEGACY_RETRY_MS,
  SYNC_NEXT_HEADER,
  SYNC_SIGNED_OUT_MS,
  type SyncAnswer,
  syncPath,
} from '../../../shared/account/sync.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { Timer } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { readAnswer } from '../net/answers.ts';
import { call } from './api-call.ts';
import { credentials } from './credentials.ts';

const log = logger('sync');

const REQUEST_TIMEOUT_MS = 15_000;
const FIRST_SYNC_MS = 20_000;
const SMALLEST_DELAY_MS = 250;
const BUSY_RETRY_MS = 1000;

interface SyncParams {
  telegramEnabled: boolean | null;
  device: string | null;
}

export interface SyncClient {
  name: string;
  /** Called once per poll. Null means that the server has no sync route, and the client polls for itself. */
  onSync(answer: SyncAnswer | null): Promise<void>;
  params?(): Partial<SyncParams>;
  /** The client is working for the user right now. */
  busy?(): boolean;
  /** The client is connected and expects work. */
  watching?(): boolean;
}

const clients = new Map<string, SyncClient>();
let timer: Timer | undefined;
let started = false;
let running = false;
let lastActivityAt = 0;
let failures = 0;
let last: { etag: string | null; answer: SyncAnswer } | undefined;
/** When the server was found to have no sync route; 0 when it has one. */
let legacySince = 0;

export function registerSyncClient(client: SyncClient): void {
  clients.set(client.name, client);
  if (started) return;
  started = true;
  schedule(FIRST_SYNC_MS);
}

export function unregisterSyncClient(name: string): void {
  clients.delete(name);
  if (clients.size === 0) stopSync();
}

export function noteSyncActivity(): void {
  lastActivityAt = Date.now();
}

export function syncSoon(delay = 1000): void {
  schedule(delay);
}

export function stopSync(): void {
  clearTimeout(timer);
  started = false;
}

function schedule(delay: number): void {
  // A poll that was out when polling stopped must not start it again.
  if (!started) return;
  clearTimeout(timer);
  timer = setTimeout(() => void poll(), Math.max(SMALLEST_DELAY_MS, delay)).unref();
}

async function poll(): Promise<void> {
  if (running) return schedule(BUSY_RETRY_MS);
  if (!credentials()) {
    last = undefined;
    return schedule(SYNC_SIGNED_OUT_MS);
  }
  running = true;
  const isLegacy = legacySince > 0 && Date.now() - legacySince < SYNC_LEGACY_RETRY_MS;
  const result = isLegacy ? 'legacy' : await askAndNote();
  const answer = typeof result === 'string' ? null : result;
  if (result !== 'failed') await tellClients(answer);
  running = false;

  const busy = [...clients.values()].some((client) => client.busy?.());
  schedule(
    nextSyncMs({
      now: Date.now(),
      lastActivityAt,
      busy,
      watching: busy || isWatching(answer),
      serverNextMs: answer?.next,
      failures: result === 'legacy' ? 0 : failures,
    }),
  );
}

async function askAndNote(): Promise<SyncAnswer | 'legacy' | 'failed'> {
  const result = await askServer().catch(() => 'failed' as const);
  if (result === 'legacy') {
    legacySince = Date.now();
    log.info('this server has no /api/sync yet: each service polls for itself');
  } else if (result === 'failed') {
    failures++;
  } else {
    failures = 0;
    legacySince = 0;
  }
  return result;
}

async function askServer(): Promise<SyncAnswer | 'legacy' | 'failed'> {
  const params: SyncParams = { telegramEnabled: null, device: null };
  for (const client of clients.values()) Object.assign(params, client.params?.());
  const headers = last?.etag ? { 'if-none-match': last.etag } : undefined;
  const response = await call(
    syncPath(params.telegramEnabled, params.device),
    { headers },
    REQUEST_TIMEOUT_MS,
  );

  if (response.status === 404) return 'legacy';
  const answer = readSyncAnswer(await readAnswer(response), response.headers.get(SYNC_NEXT_HEADER));
  if (response.status === 304 && last) return { ...last.answer, next: answer.next || last.answer.next };
  if (!response.ok) return 'failed';
  last = { etag: response.headers.get('etag'), answer };
  return answer;
}

async function tellClients(answer: SyncAnswer | null): Promise<void> {
  for (const client of clients.values()) {
    try {
      await client.onSync(answer);
    } catch (error) {
      log.warn(`${client.name}: ${errorMessage(error)}`);
    }
  }
}

function isWatching(answer: SyncAnswer | null): boolean {
  if (!answer) return [...clients.values()].some((client) => client.watching?.());
  const isTelegramOff = clients.get('telegram')?.params?.().telegramEnabled === false;
  return (answer.telegram.linked && !isTelegramOff) || answer.claude.active;
}
