// The key that stops the agent. A bare key has to be pressed twice, so that a stray tap stops nothing.
import { type Said, said } from '../language/said.ts';

export const BRAKE_CONFIRM_MS = 900;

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
