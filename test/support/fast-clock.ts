// Time that passes faster, usually about twenty times, for code that waits between questions to a real peer.
import { onTestFinished, vi } from 'vitest';

const REAL_MS = 5;
const CLOCK_MS = 100;

/** Until the test ends. */
export function speedUpClock(clockMs = CLOCK_MS): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const pump = setInterval(() => vi.advanceTimersByTime(clockMs), REAL_MS);
  onTestFinished(() => {
    clearInterval(pump);
    vi.useRealTimers();
  });
}
