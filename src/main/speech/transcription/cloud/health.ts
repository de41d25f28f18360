// How the cloud has done lately, which decides whether it is tried and how long it is waited for.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { providersNow } from '../../../core/account/local-api/providers-now.ts';

export const SLOW_CLOUD_MS = 2000;
const LOCAL_STANDBY_MS = 2500;
const LOCAL_STANDBY_SLOW_MS = 900;
const TRIED_AGAIN_AFTER_MS = MINUTE_MS;
const DURATIONS_KEPT = 3;
const SLOW_ANSWERS_TO_COUNT = 2;

let failuresInARow = 0;
let lastFailureAt = 0;
let recentCloudMs: readonly number[] = [];
let comeBackAt = 0;

/** One that refuses the key is there, and its own words say what is wrong. */
export function speechProviderMissing(): boolean {
  return providersNow()?.speech === null;
}

const recoveries = new Emitter<[]>();

/** Told when the cloud answers again after a failure. */
export const onCloudBack = recoveries.on;

export function noteCloudOutcome(ok: boolean): void {
  const isBack = ok && failuresInARow > 0;
  failuresInARow = ok ? 0 : failuresInARow + 1;
  lastFailureAt = ok ? 0 : performance.now();
  if (ok) comeBackAt = 0;
  if (isBack) recoveries.emit();
}

/** Null where the answer says nothing of it. */
export function noteRetryAfter(ms: number | null): void {
  comeBackAt = performance.now() + (ms ?? 0);
}

/** For how long the provider has asked to be left alone. */
export function cloudRestMs(): number {
  return Math.max(0, comeBackAt - performance.now());
}

/** True once it has been left alone for a while after failing, and the next clip shows whether it is back. */
export function cloudIsOnTrial(): boolean {
  return failuresInARow > 0 && performance.now() - lastFailureAt >= TRIED_AGAIN_AFTER_MS;
}

/** In a row, and lately. */
export function cloudFailureCount(): number {
  return cloudIsOnTrial() ? 0 : failuresInARow;
}

export function noteCloudLatency(ms: number): void {
  if (Number.isFinite(ms) && ms >= 0) recentCloudMs = [...recentCloudMs, ms].slice(-DURATIONS_KEPT);
}

/** How long the cloud may be silent before this computer starts on the clip too. */
export function standbyAfterMs(recent = recentCloudMs): number {
  const slow = recent.filter((ms) => ms > SLOW_CLOUD_MS).length >= SLOW_ANSWERS_TO_COUNT;
  return slow ? LOCAL_STANDBY_SLOW_MS : LOCAL_STANDBY_MS;
}

export function resetCloudHealth(): void {
  failuresInARow = 0;
  recentCloudMs = [];
  comeBackAt = 0;
}
