// Two ways to stop waiting for a slow answer: ask a second time, or ask someone else. The first success wins, and the
// loser is aborted, not awaited.
import { eitherSignal } from '../../../shared/basics/signals.ts';

type Run<T> = (signal: AbortSignal) => Promise<T>;
type Reason = 'quiet' | 'failed';

interface Race {
  signal: AbortSignal | undefined;
  afterMs: number;
  /** The second also starts when the first fails, and the first's failure is the one that is reported. */
  secondRescues: boolean;
  onSecond?: (reason: Reason) => void;
  onSecondWon?: () => void;
}

function race<T>(first: Run<T>, second: Run<T>, options: Race): Promise<T> {
  const { signal, afterMs, secondRescues, onSecond, onSecondWon } = options;
  const { promise, resolve, reject } = Promise.withResolvers<T>();
  const inFlight = new Set<AbortController>();
  const failures: unknown[] = [];
  let secondStarted = false;
  let settled = false;
  const timer = setTimeout(() => startSecond('quiet'), Math.max(0, afterMs));

  function startSecond(reason: Reason): void {
    if (secondStarted || settled || signal?.aborted) return;
    secondStarted = true;
    onSecond?.(reason);
    void start(second, true);
  }

  function end(): void {
    settled = true;
    clearTimeout(timer);
    for (const loser of inFlight) loser.abort();
  }

  function countOut(error: unknown, isSecond: boolean): void {
    if (secondRescues && !isSecond) {
      failures.unshift(error);
      startSecond('failed');
    } else {
      failures.push(error);
    }
    if (inFlight.size > 0 && !signal?.aborted) return;
    end();
    reject(signal?.aborted ? error : failures[0]);
  }

  async function start(run: Run<T>, isSecond: boolean): Promise<void> {
    const own = new AbortController();
    inFlight.add(own);
    try {
      const value = await run(eitherSignal(own.signal, signal)).finally(() => inFlight.delete(own));
      if (settled) return;
      end();
      if (isSecond) onSecondWon?.();
      resolve(value);
    } catch (error) {
      if (!settled) countOut(error, isSecond);
    }
  }

  void start(first, false);
  return promise;
}

function runAlone<T>(run: Run<T>, signal: AbortSignal | undefined): Promise<T> {
  return run(signal ?? new AbortController().signal);
}

export interface HedgeOptions {
  signal?: AbortSignal;
  enabled: boolean;
  afterMs: number;
  onHedge?: () => void;
  onHedgeWon?: () => void;
}

/** The hedge answers silence, not failure: a first run that fails before the delay ends the race. */
export function hedged<T>(
  run: Run<T>,
  { signal, enabled, afterMs, onHedge, onHedgeWon }: HedgeOptions,
): Promise<T> {
  if (!enabled) return runAlone(run, signal);
  return race(run, run, {
    signal,
    afterMs,
    secondRescues: false,
    onSecond: onHedge,
    onSecondWon: onHedgeWon,
  });
}

export interface StandbyOptions {
  signal?: AbortSignal;
  afterMs: number;
  onStandby?: (reason: Reason) => void;
  onStandbyWon?: () => void;
}

/** The standby starts when the primary has been quiet for the delay, or has failed. */
export function withStandby<T>(
  primary: Run<T>,
  standby: Run<T> | undefined,
  options: StandbyOptions,
): Promise<T> {
  const { signal, afterMs, onStandby, onStandbyWon } = options;
  if (!standby) return runAlone(primary, signal);
  return race(primary, standby, {
    signal,
    afterMs,
    secondRescues: true,
    onSecond: onStandby,
    onSecondWon: onStandbyWon,
  });
}
