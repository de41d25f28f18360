// What became of something that was to leave the program.

export interface ActionResult {
  ok: boolean;
  /** A sentence for the user. */
  message: string;
  /** A link to what was made, or its key. */
  ref: string | null;
}

export function refused(message: string): ActionResult {
  return { ok: false, message, ref: null };
}

export function done(message: string, ref: string | null = null): ActionResult {
  return { ok: true, message, ref };
}
