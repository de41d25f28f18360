// A failure that a quiet retry may yet put right is told only after a while.
import type { Timer } from '../../../shared/basics/time.ts';

const RECOVERY_GRACE_MS = 25_000;

let held: Timer | undefined;

/** Replaces a notice that is already held. */
export function holdFailureNotice(show: () => void, delayMs = RECOVERY_GRACE_MS): void {
  clearTimeout(held);
  held = setTimeout(show, delayMs);
}

/** Words have arrived, so the held notice is no longer true. */
export function recoveryLanded(): void {
  clearTimeout(held);
}
