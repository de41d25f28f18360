// How a video comes out of the dark at its beginning, and goes back into it at its end, with its sound.
import { clamp } from '../../basics/numbers.ts';

export interface Fades {
  inMs?: number;
  outMs?: number;
}

/** Where nobody says how long. */
export const FADE_MS = 1000;

/** Of a planned video. */
export function fadesOf({ fade }: { fade?: 'in' | 'out' | 'both' }): Fades | undefined {
  if (!fade) return undefined;
  return { ...(fade !== 'out' && { inMs: FADE_MS }), ...(fade !== 'in' && { outMs: FADE_MS }) };
}

/** How much is seen and heard at a moment: 0 is dark and silent. */
export function lightAt({ inMs = 0, outMs = 0 }: Fades, ms: number, totalMs: number): number {
  const coming = inMs > 0 ? ms / inMs : 1;
  const going = outMs > 0 ? (totalMs - ms) / outMs : 1;
  return clamp(Math.min(coming, going), 0, 1);
}
