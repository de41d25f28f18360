// The queue of improvement events, and its upload a few times a day. Only the user's consent gates it, not
// incognito: nothing in it can be traced to a person or a text.
import { randomBytes, randomUUID } from 'node:crypto';
import fs from 'node:fs';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import {
  isFiniteNumber,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { MINUTE_MS, type Timer } from '../../../../shared/basics/time.ts';
import { scrubImprovementEvent } from '../../../../shared/telemetry/improvement/scrub.ts';
import { dataPath } from '../../store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../../store/stored-json.ts';
import { readLines, remove, writeLines } from '../outbox/files.ts';
import { dayToken, IMPROVE_BATCH_MAX, improveRequest, nextSendAt, SEND_EVERY_MS } from './request.ts';

const MAX_QUEUED = 2000;
const CHECK_EVERY_MS = 15 * MINUTE_MS;
const FIRST_CHECK_MS = 3 * MINUTE_MS;
const FIRST_CHECK_SPREAD_MS = 7 * MINUTE_MS;
const REQUEST_TIMEOUT_MS = 15_000;
const TOKEN_BYTES = 16;

export interface ImprovementConfig {
  apiOrigin: () => string;
  enabled: () => boolean;
}

let config: ImprovementConfig | undefined;
let timers: Timer[] = [];
let isChecking = false;

const queuePath = () => dataPath('improve', 'queue.ndjson');
const statePath = () => dataPath('improve', 'state.json');
const saveState = (state: UnknownRecord) => bestEffort(() => writeStoredJson(statePath(), state));

/** The first call also starts the checks. */
export function configureImprovement(next: ImprovementConfig): void {
  config = next;
  if (timers.length > 0) return;
  const check = () => void sendDue();
  timers = [
    setTimeout(check, FIRST_CHECK_MS + Math.round(Math.random() * FIRST_CHECK_SPREAD_MS)).unref(),
    setInterval(check, CHECK_EVERY_MS).unref(),
  ];
}

export function stopImprovement(): void {
  for (const timer of timers.splice(0)) clearTimeout(timer);
  config = undefined;
}

export function discardImprovement(): void {
  remove(queuePath());
}

/** The events are built only when they are wanted. Never throws. */
export function queueImprovement(build: () => unknown[]): void {
  bestEffort(() => {
    if (!config?.enabled()) return;
    const events = build().map(scrubImprovementEvent).filter(Boolean);
    if (events.length === 0) return;
    fs.mkdirSync(dataPath('improve'), { recursive: true });
    fs.appendFileSync(queuePath(), events.map((event) => `${JSON.stringify(event)}\n`).join(''));
  });
}

/** A refusal settles a batch too, unless it says that the route is missing or busy. */
function settlesBatch({ ok, status }: Response): boolean {
  return ok || (status >= 400 && status < 500 && status !== 404 && status !== 429);
}

async function upload(origin: string, lines: string[], state: UnknownRecord, now: number): Promise<void> {
  const token = dayToken(state.token, now, () => randomBytes(TOKEN_BYTES).toString('hex'));
  const { url, request } = improveRequest(origin, {
    id: randomUUID(),
    token: token.token,
    events: lines.map(parseJson),
  });
  const response = await fetch(url, { ...request, signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) });
  // Read again: events were appended while the upload ran.
  if (settlesBatch(response)) writeLines(queuePath(), readLines(queuePath()).slice(lines.length));
  saveState({ token, lastSentAt: now, nextAt: nextSendAt(now, Math.random()) });
}

async function checkQueue({ apiOrigin, enabled }: ImprovementConfig): Promise<void> {
  const origin = apiOrigin();
  if (!origin) return;
  if (!enabled()) return discardImprovement();
  const stored = readLines(queuePath());
  const lines = stored.slice(-MAX_QUEUED);
  if (lines.length < stored.length) writeLines(queuePath(), lines);
  if (lines.length === 0) return;

  const now = Date.now();
  const state = readStoredJson(statePath(), isRecord) ?? {};
  const nextAt = isFiniteNumber(state.nextAt) ? state.nextAt : nextSendAt(now - SEND_EVERY_MS, Math.random());
  if (now >= nextAt || lines.length >= IMPROVE_BATCH_MAX)
    await upload(origin, lines.slice(0, IMPROVE_BATCH_MAX), state, now);
  else if (nextAt !== state.nextAt) saveState({ ...state, nextAt });
}

/** Never rejects: whatever goes wrong, the next check tries again. */
export async function sendDue(): Promise<void> {
  if (isChecking || !config) return;
  isChecking = true;
  await checkQueue(config).catch(() => undefined);
  isChecking = false;
}
