// Keeps connections to the speech route open while the user dictates, so that an upload finds one ready.
import type { Timer } from '../../../shared/basics/time.ts';

const WARM_SOCKETS = 2;
const HEARTBEAT_MS = 25_000;
const ACTIVE_MS = 180_000;
const PRECONNECT_THROTTLE_MS = 2000;
const WARM_TIMEOUT_MS = 4000;
export const WARM_PATH = '/cdn-cgi/trace';

export interface Warmer {
  preconnect(): void;
  noteActivity(): void;
  active(): boolean;
  stop(): void;
}

/** `origin` is the one to warm, or the empty text when there is none. */
export function createWarmer(origin: () => string): Warmer {
  let heartbeat: Timer | undefined;
  let activityAt = 0;
  let touchedAt = -Infinity;

  function touch(): void {
    const target = origin();
    if (!target) return;
    touchedAt = Date.now();
    for (let socket = 0; socket < WARM_SOCKETS; socket++) {
      fetch(target + WARM_PATH, { signal: AbortSignal.timeout(WARM_TIMEOUT_MS) })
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
    heartbeat = setInterval(() => (Date.now() - activityAt > ACTIVE_MS ? stop() : touch()), HEARTBEAT_MS);
    heartbeat.unref();
  }

  return {
    preconnect() {
      noteActivity();
      if (Date.now() - touchedAt >= PRECONNECT_THROTTLE_MS) touch();
    },
    noteActivity,
    active: () => heartbeat !== undefined,
    stop,
  };
}
