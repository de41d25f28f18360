// The time that one attempt may wait for its answer, to the last byte: a body can stall as well.
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { FLAGS } from '../../../core/machine/flags.ts';

export const FIRST_ATTEMPT_STALL_MS = 6000;

export interface AttemptWindow {
  /** Aborts when the time is up, or when the caller cancels. */
  readonly signal: AbortSignal;
  readonly timedOut: boolean;
  /** Stops the clock. */
  close(): void;
}

/** Null when attempts are not timed, or no time is left to give. */
export function attemptWindow(
  signal: AbortSignal | undefined,
  deadline: number,
  capMs = Infinity,
): AttemptWindow | null {
  const leftMs = Math.min(deadline - Date.now(), capMs);
  if (!FLAGS.segmenting || leftMs <= 0) return null;
  const clock = new AbortController();
  const timer = setTimeout(() => clock.abort(), leftMs);
  return {
    signal: eitherSignal(clock.signal, signal),
    get timedOut() {
      return clock.signal.aborted;
    },
    close: () => clearTimeout(timer),
  };
}
