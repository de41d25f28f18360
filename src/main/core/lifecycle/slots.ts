// What features hand to the program's life cycle: a say in the quit, and their part in a second launch.
import { Slot } from '../../../shared/basics/slot.ts';

/** Uploads that are worth holding a quit for, briefly. */
export const uploadsAtQuit = new Slot<{
  pending(): boolean;
  drain(graceMs: number): Promise<unknown>;
}>('uploadsAtQuit');

/** A user who finds the hotkeys dead starts the program again, and thereby repairs them. */
export const keyboardHook = new Slot<{
  /** Wanted, but not running. */
  isDown(): boolean;
  /** Restarts it now, whatever the back-off says. */
  restartNow(): void;
  /** There is nothing here that it could follow. */
  isImpossible(): boolean;
}>('keyboardHook');

export interface ReminderActivation {
  id: string;
  action: 'done' | 'snooze' | 'open';
}

/** A button of a reminder's toast launches the program with an address. */
export const reminderToasts = new Slot<{
  parseActivation(url: string): ReminderActivation | null;
  markDone(id: string): void;
  snoozeReminder(id: string, minutes: number): void;
}>('reminderToasts');
