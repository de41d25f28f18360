// The anonymous upload: no account, no install id, only a random token that changes every day.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { HOUR_MS, utcDayKey } from '../../../../shared/basics/time.ts';
import { IMPROVE_VERSION } from '../../../../shared/telemetry/improvement/schema.ts';
import { scrubImprovementEvent } from '../../../../shared/telemetry/improvement/scrub.ts';
import { jsonRequest } from '../../net/answers.ts';

export const IMPROVE_BATCH_MAX = 200;
export const SEND_EVERY_MS = 6 * HOUR_MS;
const IMPROVE_PATH = '/api/improve';
const TOKEN = /^[0-9a-f]{32}$/;

export interface DayToken {
  day: string;
  token: string;
}

export function dayToken(previous: unknown, now: number, random: () => string): DayToken {
  const day = utcDayKey(now);
  const stored = asRecord(previous);
  const kept = asString(stored.token);
  const token = stored.day === day && TOKEN.test(kept) ? kept : random().toLowerCase();
  if (!TOKEN.test(token)) throw new Error('dayToken: random() must return 32 hex characters');
  return { day, token };
}

/** The jitter keeps the time of an upload from telling which install made it. */
export function nextSendAt(start: number, jitter: number): number {
  return start + SEND_EVERY_MS + Math.round(clamp(asNumber(jitter, 0.5), 0, 1) * HOUR_MS);
}

export function improveRequest(
  origin: string,
  batch: { id: string; token: string; events: readonly unknown[] },
) {
  const events = batch.events.map(scrubImprovementEvent).filter(Boolean).slice(0, IMPROVE_BATCH_MAX);
  return {
    url: origin.replace(/\/+$/, '') + IMPROVE_PATH,
    request: jsonRequest({ v: IMPROVE_VERSION, id: batch.id, tok: batch.token, events }),
  };
}
