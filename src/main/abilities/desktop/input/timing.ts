// A person's pace at the keyboard and the wheel, and measures of how long a page takes to answer.
import { sleep } from '../../../../shared/basics/time.ts';
import { randomBetween } from '../pointer/approach.ts';

const CHECK_EVERY_MS = 50;
const RETRY_EVERY_MS = 100;

type Check = () => boolean | Promise<boolean>;

export interface Latency {
  uiRenderMs: number;
  acquisitionMs: number;
  responseMs: number;
  reasoningMs: number;
}

/** The wait after a character. */
export function keystrokeDelay(character: string, previous = ''): number {
  let delay = randomBetween(80, 120);
  if (/[.,!?;:]/.test(character)) delay += randomBetween(100, 250);
  if (character === ' ' && /\w/.test(previous)) delay += randomBetween(50, 100);
  if (/[A-Z]/.test(character) && !/[A-Z]/.test(previous)) delay += randomBetween(30, 60);
  if (character === '\b') delay += randomBetween(200, 400);
  return Math.round(delay);
}

/** @public Nothing calls it yet */
export function scrollDelay(notches: number, direction: string): number {
  const perNotch = direction === 'left' || direction === 'right' ? 80 : 50;
  return Math.round(notches * perNotch * randomBetween(0.8, 1.2));
}

/** Whether the check came true before the deadline. It is not asked at all once that has passed. */
export async function holdsBefore(
  deadline: number,
  check: Check,
  everyMs = CHECK_EVERY_MS,
): Promise<boolean> {
  while (Date.now() < deadline) {
    if (await check()) return true;
    await sleep(everyMs);
  }
  return false;
}

/** Gives a function that tells the milliseconds since this call. */
function startReasoningTimer(): () => number {
  const startedAt = Date.now();
  return () => Date.now() - startedAt;
}

/** From the end of the action until the check holds; the time-out when it never does. */
async function measureResponse(action: () => unknown, check: Check, timeoutMs = 10_000): Promise<number> {
  const deadline = Date.now() + timeoutMs;
  await action();
  const elapsed = startReasoningTimer();
  return (await holdsBefore(deadline, check)) ? elapsed() : timeoutMs;
}

/** @public Nothing calls it yet */
export function measureUiRender(check: Check, timeoutMs = 5000): Promise<number> {
  return measureResponse(() => {}, check, timeoutMs);
}

/**
 * Tries until `acquire` does not throw.
 * @public Nothing calls it yet
 */
export async function measureAcquisition<Result>(
  acquire: () => Result | Promise<Result>,
  timeoutMs = 10_000,
): Promise<{ result: Result; latencyMs: number }> {
  const elapsed = startReasoningTimer();
  while (elapsed() < timeoutMs) {
    try {
      return { result: await acquire(), latencyMs: elapsed() };
    } catch {
      await sleep(RETRY_EVERY_MS);
    }
  }
  throw new Error(`Acquisition timed out after ${timeoutMs}ms`);
}

/** @public Nothing calls it yet */
export function totalLatency({ uiRenderMs, acquisitionMs, responseMs, reasoningMs }: Latency): number {
  return uiRenderMs + acquisitionMs + responseMs + reasoningMs;
}
