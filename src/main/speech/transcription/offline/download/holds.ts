// A model download would take the line from a dictation that is uploading, so the dictation puts it on hold.
import { Emitter } from '../../../../../shared/basics/emitter.ts';
import { sleep } from '../../../../../shared/basics/time.ts';

const HOLD_POLL_MS = 500;

const holds = new Set<symbol>();
const changes = new Emitter<[held: boolean]>();

export const onLocalDownloadsHeld = changes.on;

export function localDownloadsHeld(): boolean {
  return holds.size > 0;
}

/** Returns the function that ends this hold. */
export function holdLocalDownloads(): () => void {
  const hold = Symbol('hold');
  if (holds.add(hold).size === 1) changes.emit(true);
  return () => {
    if (holds.delete(hold) && holds.size === 0) changes.emit(false);
  };
}

export async function whileHeld(signal: AbortSignal): Promise<void> {
  while (localDownloadsHeld()) await sleep(HOLD_POLL_MS, signal);
}
