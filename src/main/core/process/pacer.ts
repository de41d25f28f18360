// Lets long computations share the event loop with the hotkeys and the windows.
import { performance } from 'node:perf_hooks';
import { setImmediate } from 'node:timers/promises';

const TURN_MS = 6;
/** So that work goes on, though slowly, while something else keeps the loop busy. */
const MOST_PASSED = 4;

/** Ends when the last of those who wait has got its turn. */
let line = Promise.resolve();

/** Passes over a turn in which something else took long: with more work on top, it would hold the loop for longer. */
async function freeTurn(): Promise<void> {
  for (let passed = 0; passed <= MOST_PASSED; passed++) {
    const before = performance.eventLoopUtilization();
    await setImmediate();
    if (performance.eventLoopUtilization(before).active < TURN_MS) return;
  }
}

/** One after another, however many there are: turns that followed at once would be one long hold. */
export function nextTurn(): Promise<void> {
  line = line.then(freeTurn);
  return line;
}

/**
 * Await the result between small pieces of work. It gives way only once the work has had its turn. Work that somebody
 * waits for passes `setImmediate` for `giveWay`: it lets the others through once, and does not stand in line.
 */
export function pacer(giveWay: () => Promise<void> = nextTurn): () => Promise<void> | undefined {
  let turnEnds = performance.now() + TURN_MS;
  async function endTurn(): Promise<void> {
    await giveWay();
    turnEnds = performance.now() + TURN_MS;
  }
  return () => (performance.now() < turnEnds ? undefined : endTurn());
}
