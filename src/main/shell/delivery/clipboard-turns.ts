// A paste is a write to the clipboard and, a moment later, another program's read of it. Whatever was written in
// between would be pasted in its place, so those who write take turns.
import { platform } from '../../../platform/current.ts';
import { sleep, within } from '../../../shared/basics/time.ts';

/** A delivery that hangs must not hold up the next for ever. */
const LONGEST_WAIT_MS = 5000;
/** The other program reads the clipboard after the keystroke has been reported. After 300 ms, a busy Chromium lost texts. */
const READ_AFTER_KEYSTROKE_MS = 1000;

let lastTurn: Promise<unknown> | undefined;
let lastTurnEndedAt = -Infinity;

function untilLastIsRead(): Promise<void> | undefined {
  const sinceLastMs = performance.now() - lastTurnEndedAt;
  return sinceLastMs < READ_AFTER_KEYSTROKE_MS ? sleep(READ_AFTER_KEYSTROKE_MS - sinceLastMs) : undefined;
}

export function withClipboardTurn<T>(work: () => Promise<T>): Promise<T> {
  const wait = lastTurn
    ? within(LONGEST_WAIT_MS, lastTurn, undefined).then(untilLastIsRead)
    : untilLastIsRead();
  const result = wait ? wait.then(work) : work();
  const turn = Promise.allSettled([result]).then(() => {
    lastTurnEndedAt = performance.now();
    if (lastTurn === turn) lastTurn = undefined;
  });
  lastTurn = turn;
  return result;
}

/** For a text that arrives in the background, at no moment of the user's choosing. `next` is asked once it is its turn. */
export function copyBetweenPastes(next: () => Promise<string>): Promise<void> {
  return withClipboardTurn(async () => platform().clipboard.writeText(await next()));
}
