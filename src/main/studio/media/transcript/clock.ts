// Places in a recording, as they are written.
import { SECOND_MS } from '../../../../shared/basics/time.ts';

const HOUR_SECONDS = 3600;

function clockOf(wholeSeconds: number): string {
  const seconds = Math.max(0, wholeSeconds);
  const hours = Math.floor(seconds / HOUR_SECONDS);
  const minutes = Math.floor(seconds / 60) % 60;
  const last = String(seconds % 60).padStart(2, '0');
  return hours > 0 ? `${hours}:${String(minutes).padStart(2, '0')}:${last}` : `${minutes}:${last}`;
}

/** The second that a moment lies in: "0:59", "1:02:03". */
export function clock(ms: number): string {
  return clockOf(Math.floor(ms / SECOND_MS));
}

/** The nearest second, for lengths and for the lines of a recording. */
export function stamp(ms: number): string {
  return clockOf(Math.round(ms / SECOND_MS));
}
