// What spoken commands ask of other features. While a slot is empty, its commands are ordinary dictation.
import { Slot } from '../../../shared/basics/slot.ts';

export const alarmsLink = new Slot<{
  alarmIsRinging(): boolean;
  /** `action` is "set" or "cancel", and while an alarm rings also what may be done with that one. */
  matchAlarmCommand(text: string, options: { ringing: boolean }): { action: string; label: string } | null;
  /** Null when the words are no alarm command. */
  handleSpokenAlarm(text: string): Promise<{ ok: boolean; text: string } | null>;
  /** Sets an alarm and gives its time when the words of a note ask for one. */
  alarmFromNote(text: string): Promise<Date | null>;
}>('alarmsLink');

export const notesLink = new Slot<{
  /** Saves a note from the source "voice", as a reminder or a routine when it asks for one. */
  saveSpokenNote(text: string): Promise<boolean>;
}>('notesLink');
