// The time that one attempt may wait for its answer, to the last byte: a body can stall as well.
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { FLAGS } from '../../../core/machine/flags.ts';

export const FIRST_ATTEMPT_STALL_MS = 6000;

export interface AttemptWindow {
  /** Aborts when the time is up, or when the caller cancels. */
  readonly signal: AbortSignal;
  /** Stops the clock. */
  close(): void;
}

/** Null when attempts are not timed. */
export function attemptWindow(signal: AbortSignal | undefined, ms: number): AttemptWindow | null {
  if (!FLAGS.segmenting) return null;
  const clock = new AbortController();
  const timer = Number.isFinite(ms) ? setTimeout(() => clock.abort(), ms) : undefined;
  return {
    signal: eitherSignal(clock.signal, signal),
    close: () => clearTimeout(timer),
  };
}
