// Changing one shortcut: catch the next chord, check it, and save it unless it could never work.
import { describeHotkeyCapture } from '../../../shared/hotkeys/conflicts.ts';
import { joined, said, type Sayable } from '../../../shared/language/said.ts';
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
  const { hotkey, problem, conflicts, conflict, blocking } = describeHotkeyCapture(chord, others, {
    field,
    enabled: true,
    os: os || undefined,
  });
  if (problem) return problem;
  if (blocking) return conflict;
  await onSave(hotkey);
  const news = conflicts.map(({ kind, label, message }) =>
    kind === 'dorvane'
      ? said('The shortcut “{label}” was switched off, as it had the same keys.', { label: said(label) })
      : message,
  );
  return news.length > 0 ? joined(news) : '';
}
