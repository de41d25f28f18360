// Turns a failed bridge call into a line that a page can show.
import { SaidError } from '../basics/failures.ts';
import { plainTrouble } from '../basics/plain-trouble.ts';
import { asRecord, asString } from '../basics/records.ts';
import { type Sayable } from '../language/said.ts';

const REMOTE_WRAPPER = /^Error invoking remote method '[^']*':\s*/;
/** "Error:", "TypeError:" and the like. Each boundary that an error crosses may add one. */
const CLASS_LABELS = /^(?:(?:[A-Z]\w*)?Error:(?:\s+|$)){1,4}/;

/** The same, of a call or of what the page did itself: a `SaidError` has its sentence with its values. */
export function failureText(error: unknown, fallback: string): Sayable {
  return error instanceof SaidError ? error.said : ipcErrorText(error, fallback);
}

export function ipcErrorText(error: unknown, fallback: string): string {
  const message = asString(error, asString(asRecord(error).message));
  const bare = message.trim().replace(REMOTE_WRAPPER, '').replace(CLASS_LABELS, '');
  return plainTrouble(bare.split('\n')[0]?.trim() || fallback);
}
