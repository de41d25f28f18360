// The key that stops the agent. A bare key has to be pressed twice, so that a stray tap stops nothing.
import { type Said, said } from '../language/said.ts';
import { hasModifier, splitHotkey } from './chord.ts';

export const BRAKE_CONFIRM_MS = 900;

/**
 * The keys to name to people: they stop the agent at once, whatever program is in front. A bare key counts only where the
 * agent or one of our windows is. Empty when there is no binding.
 */
export function stopKeys(binding: string | null | undefined): string {
  const parts = splitHotkey(binding);
  if (!parts?.key) return '';
  return hasModifier(parts) ? (binding ?? '') : 'shift+escape';
}

/** `armedAt` is 0 while the brake is not armed. */
export function brakeStep({
  bare,
  armedAt,
  now,
}: {
  bare: boolean;
  armedAt: number;
  now: number;
}): { action: 'stop' } | { action: 'arm'; until: number } {
  const isConfirmed = armedAt > 0 && now - armedAt <= BRAKE_CONFIRM_MS;
  return !bare || isConfirmed ? { action: 'stop' } : { action: 'arm', until: now + BRAKE_CONFIRM_MS };
}

export function brakePrompt(keys: string): Said {
  return said('Press {keys} again to stop', { keys });
}
