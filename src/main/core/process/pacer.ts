// Lets long computations share the event loop with the hotkeys and the windows.
import { setImmediate } from 'node:timers/promises';

const TURN_MS = 6;

/** Ends when the last of those who wait has got its turn. */
let line = Promise.resolve();

/** One after another, however many there are: turns that followed at once would be one long hold. */
export function nextTurn(): Promise<void> {
  line = line.then(() => setImmediate());
  return line;
}

/** Await the result between small pieces of work. It gives way only once the work has had its turn. */
export function pacer(): () => Promise<void> | undefined {
  let turnEnds = performance.now() + TURN_MS;
  async function giveWay(): Promise<void> {
    await nextTurn();
    turnEnds = performance.now() + TURN_MS;
  }
  return () => (performance.now() < turnEnds ? undefined : giveWay());
}
