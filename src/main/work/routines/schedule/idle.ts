// Nothing calls it yet: whether a routine needs the screen, and waiting until the person has left it alone.
import type { RoutineStep } from '../../../../shared/agent/routines/routine.ts';
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { pause } from '../../../agent/tools/pause.ts';
import { describeGap } from './missed.ts';

const FOREGROUND_IDLE_SECONDS = 20;
const FOREGROUND_MAX_WAIT_MS = 10 * MINUTE_MS;

const POLL_MS = 2 * SECOND_MS;

interface WithSteps {
  steps?: readonly { lane?: string }[];
}

interface IdleOptions {
  idleSecondsNeeded?: number;
  maxWaitMs?: number;
  pollMs?: number;
  signal?: AbortSignal;
  now?: () => number;
  sleep?: (ms: number, signal: AbortSignal) => Promise<unknown>;
}

let idleProbe: (() => number) | null = null;

/** @public Nothing calls it yet */
export function setIdleProbe(probe: (() => number) | null): void {
  idleProbe = probe;
}

function idleSeconds(): number {
  return Math.max(0, asNumber(answerOr(() => idleProbe?.(), 0)));
}

/** @public Nothing calls it yet */
export async function waitForIdle({
  idleSecondsNeeded = FOREGROUND_IDLE_SECONDS,
  maxWaitMs = FOREGROUND_MAX_WAIT_MS,
  pollMs = POLL_MS,
  signal = new AbortController().signal,
  now = Date.now,
  sleep = pause,
}: IdleOptions = {}): Promise<{ idle: boolean; waitedMs: number; reason: string }> {
  const startedAt = now();
  for (;;) {
    const waitedMs = now() - startedAt;
    if (signal.aborted)
      return { idle: false, waitedMs, reason: 'the run was stopped while waiting for the machine' };
    if (idleSeconds() >= idleSecondsNeeded) return { idle: true, waitedMs, reason: 'the machine went quiet' };
    if (waitedMs >= maxWaitMs) {
      const reason = `waited ${describeGap(waitedMs)} for the machine to go quiet and went ahead anyway`;
      return { idle: false, waitedMs, reason };
    }
    await sleep(pollMs, signal);
  }
}

function laneFor({ lane }: { lane?: string }): RoutineStep['lane'] {
  return lane === 'foreground' ? 'foreground' : 'background';
}

/** @public Nothing calls it yet */
export function needsForeground({
  steps,
  schedule,
}: WithSteps & { schedule?: WithSteps & { kind: string } }): boolean {
  return (steps ?? schedule?.steps ?? []).some((step) => laneFor(step) === 'foreground');
}
