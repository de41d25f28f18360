// How long to wait for an upload, given its size and how the link has behaved lately.
import { clamp } from '../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';

const WINDOW_SIZE = 24;
const WINDOW_MS = 10 * MINUTE_MS;
const KIB = 1024;
/** Below this size a transfer's time is all latency and says nothing of the rate. */
const RATE_MIN_BYTES = 2048;
const RATE_MIN_SAMPLES = 3;
const MS_PER_KB = { lowest: 5, usual: 31, highest: 2000 };

const BUDGETS = {
  /** The pieces still in flight at the end of a dictation. */
  drain: { floor: 4000, ceiling: 20_000 },
  /** Failed pieces, retried together. */
  retry: { floor: 3000, ceiling: 15_000 },
  /** A whole clip's first attempt, before it counts as stalled. */
  attempt: { floor: 6000, ceiling: 20_000 },
  /** A clip's transcription, all attempts included. */
  whole: { floor: 15_000, ceiling: 60_000 },
};

export type WaitKind = keyof typeof BUDGETS;

export interface LinkEstimate {
  samples: number;
  slowMs: number;
  msPerKb: number;
  /** The share of recent transfers that failed. */
  failing: number;
}

let transfers: { bytes: number; ms: number; ok: boolean; at: number }[] = [];

export function noteTransfer(bytes: number | undefined, ms: number, ok: boolean, at = Date.now()): void {
  if (!isFiniteNumber(ms) || ms < 0) return;
  transfers = [...transfers, { bytes: Math.max(0, bytes || 0), ms, ok, at }].slice(-WINDOW_SIZE);
}

/** @public Tests begin anew with it */
export function resetTransfers(): void {
  transfers = [];
}

function upperQuartile(values: number[]): number {
  return values.toSorted((first, second) => first - second)[Math.round((values.length - 1) * 0.75)] ?? 0;
}

export function linkEstimate(now = Date.now()): LinkEstimate {
  const recent = transfers.filter(({ at }) => now - at <= WINDOW_MS);
  const good = recent.filter(({ ok }) => ok);
  const times = good.map(({ ms }) => ms);
  const latency = Math.min(...times);
  const rates = good
    .filter(({ bytes }) => bytes >= RATE_MIN_BYTES)
    .map(({ bytes, ms }) => (ms - latency) / (bytes / KIB));
  return {
    samples: good.length,
    slowMs: upperQuartile(times),
    msPerKb: Math.min(MS_PER_KB.highest, upperQuartile(rates)),
    failing: recent.length > 0 ? (recent.length - good.length) / recent.length : 0,
  };
}

export function waitBudgetMs(kind: WaitKind, bytes: number, estimate = linkEstimate()): number {
  const { floor, ceiling } = BUDGETS[kind];
  if (estimate.failing >= 0.5) return ceiling;
  const rate =
    estimate.samples >= RATE_MIN_SAMPLES ? Math.max(MS_PER_KB.lowest, estimate.msPerKb) : MS_PER_KB.usual;
  const latency = estimate.samples > 0 ? 2 * estimate.slowMs : 0;
  return Math.round(clamp(latency + (Math.max(0, bytes) / KIB) * rate, floor, ceiling));
}
