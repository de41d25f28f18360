// Lets a long computation share the event loop with the hotkeys and the windows.
import { setImmediate } from 'node:timers/promises';

const TURN_MS = 6;

/** Await the result between small pieces of work. It gives way only once the work has had its turn. */
export function pacer(): () => Promise<void> | undefined {
  let turnEnds = performance.now() + TURN_MS;
  async function giveWay(): Promise<void> {
    await setImmediate();
    turnEnds = performance.now() + TURN_MS;
  }
  return () => (performance.now() < turnEnds ? undefined : giveWay());
}
