// The text behind the bar's Paste button: a dictation that may have found no field to land in.
import { MINUTE_MS } from '../../../shared/basics/time.ts';

const HOLD_MS = 2 * MINUTE_MS;

let held: { text: string; at: number } | undefined;

export function holdText(text: string, now = Date.now()): void {
  held = text.trim() ? { text: text.trim(), at: now } : undefined;
}

export function heldText(now = Date.now()): string | null {
  if (held && now - held.at > HOLD_MS) clearHeld();
  return held?.text ?? null;
}

export function clearHeld(): void {
  held = undefined;
}
