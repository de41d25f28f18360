// What became of something that was to leave the program.
import { type Sayable } from '../../../../shared/language/said.ts';

export interface ActionResult {
  ok: boolean;
  message: Sayable;
  /** A link to what was made, or its key. */
  ref: string | null;
}

export function refused(message: Sayable): ActionResult {
  return { ok: false, message, ref: null };
}

export function done(message: Sayable, ref: string | null = null): ActionResult {
  return { ok: true, message, ref };
}
