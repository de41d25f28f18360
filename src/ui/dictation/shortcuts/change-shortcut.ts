// Changing one shortcut: catch the next chord, check it, and save it unless it could never work.
import { describeHotkeyCapture } from '../../../shared/hotkeys/conflicts.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import type { HotkeyField, StoredHotkeys } from '../../../shared/hotkeys/fields.ts';

export interface ShortcutChange {
  field: HotkeyField;
  /** Every shortcut's chord as it is now. */
  others: StoredHotkeys;
  /** Empty until known, which counts as Windows. */
  os: string;
  onSave: (chord: string) => unknown;
}

/** Resolves with what to tell the user: why nothing was saved, a warning about what was, or the empty text. */
export async function changeShortcut(
  capture: () => Promise<string | null>,
  { field, others, os, onSave }: ShortcutChange,
): Promise<Sayable> {
  const chord = await capture();
  if (!chord) return '';
  const { hotkey, problem, conflict, blocking } = describeHotkeyCapture(chord, others, {
    field,
    enabled: true,
    os: os || undefined,
  });
  if (problem) return problem;
  if (!blocking) await onSave(hotkey);
  return conflict;
}
