// What the program itself reads out makes way as other programs' sound does, and also where those cannot be paused.
import { Slot } from '../../../shared/basics/slot.ts';
import type { QuietHolder } from './quiet.ts';

/** Holds the reading of a book, and lets it go on. */
export const holdReading = new Slot<(isHeld: boolean) => void>('holdReading');

const holders = new Set<QuietHolder>();

export function quietenOwnSound(holder: QuietHolder): void {
  if (holders.add(holder).size === 1) holdReading.current?.(true);
}

export function releaseOwnSound(holder: QuietHolder): void {
  if (holders.delete(holder) && holders.size === 0) holdReading.current?.(false);
}

/** The user wants to hear it now, whatever goes on. */
export function overruleQuiet(): void {
  holders.clear();
}
