// Timing around the ring: the short delay line before the recorder, which saves the onset of the word that ends a
// silence. Its present delay is the lag, 0 while it is off.
import { clamp } from '../basics/numbers.ts';

export const RING_MS = 60;
/** The period of the fast poll that watches for speech while the recorder is paused or the ring is on. */
export const ONSET_POLL_MS = 15;
/** The margin over the lag that a pause must have. */
export const GAP_LEAD_MS = 30;
/** The click of the key being released, which need not be recorded. */
export const KEY_CLICK_MS = 80;
/** The quiet that stays in the recording. */
const KEPT_GAP_MS = 150;

/** How long it must be quiet before the recorder is paused. */
export function pauseAfterMs(lagMs: number): number {
  return KEPT_GAP_MS + Math.max(0, lagMs);
}

/** Whether the ring can be switched off now without losing speech. */
export function catchUpNow(lagMs: number, quietMs: number, isQuiet: boolean): boolean {
  return lagMs > 0 && isQuiet && quietMs >= lagMs + GAP_LEAD_MS;
}

/** How long the recorder runs on after the release, for the delayed sound to reach it. */
export function releaseWaitMs(lagMs: number, quietMs: number): number {
  if (!(lagMs > 0)) return 0;
  const quiet = Number.isNaN(quietMs) ? 0 : Math.max(0, quietMs);
  return clamp(Math.ceil(lagMs - Math.max(quiet, KEY_CLICK_MS)), 0, lagMs);
}
