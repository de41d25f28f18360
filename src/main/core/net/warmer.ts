// Keeps connections to the speech route open while the user dictates, so that an upload finds one ready.
import type { Timer } from '../../../shared/basics/time.ts';

const WARM_SOCKETS = 2;
const HEARTBEAT_MS = 25_000;
const ACTIVE_MS = 180_000;
const PRECONNECT_THROTTLE_MS = 2000;
const WARM_TIMEOUT_MS = 4000;
export const WARM_PATH = '/cdn-cgi/trace';

export interface WarmerOptions {
  /** The origin to warm, or the empty text when there is none. */
  origin: () => string;
  sockets?: number;
  heartbeatMs?: number;
  activeMs?: number;
  throttleMs?: number;
  timeoutMs?: number;
}

export interface Warmer {
  /** `reason` only documents the call. */
  preconnect(reason: string): void;
  noteActivity(): void;
  active(): boolean;
  stop(): void;
}

export function createWarmer({
  origin,
  sockets = WARM_SOCKETS,
  heartbeatMs = HEARTBEAT_MS,
  activeMs = ACTIVE_MS,
  throttleMs = PRECONNECT_THROTTLE_MS,
  timeoutMs = WARM_TIMEOUT_MS,
}: WarmerOptions): Warmer {
  let heartbeat: Timer | undefined;
  let activityAt = 0;
  let touchedAt = -Infinity;

  function touch(): void {
    const target = origin();
    if (!target) return;
    touchedAt = Date.now();
    for (let socket = 0; socket < sockets; socket++) {
      fetch(target + WARM_PATH, { signal: AbortSignal.timeout(timeoutMs) })
        .then((response) => response.arrayBuffer())
        // A failed warm-up costs nothing: the real request makes its own connection.
        .catch(() => {});
    }
  }

  function stop(): void {
    clearInterval(heartbeat);
    heartbeat = undefined;
  }

  function noteActivity(): void {
    activityAt = Date.now();
    if (heartbeat || !origin()) return;
    heartbeat = setInterval(() => (Date.now() - activityAt > activeMs ? stop() : touch()), heartbeatMs);
    heartbeat.unref();
  }

  return {
    preconnect() {
      noteActivity();
      if (Date.now() - touchedAt >= throttleMs) touch();
    },
    noteActivity,
    active: () => heartbeat !== undefined,
    stop,
  };
}
