// Shortcuts as a sentence names them.
import { readableChord } from '../../../shared/hotkeys/chord.ts';
import { knownOs } from '../data/use-platform-capabilities.ts';

/** Empty when there is none. */
export function keyComboLabel(hotkey: string | null | undefined): string {
  return readableChord(hotkey, knownOs());
}

/** A whole hotkey, as the feedback card's hint shows it. */
export function hotkeyLabel(hotkey: string | null | undefined): string {
  return keyComboLabel(hotkey || 'ctrl');
}

/** The dictation hotkey, as the tour's texts show it. */
export function pushKeyLabel(hotkey: string | null | undefined): string {
  return keyComboLabel(hotkey || 'ctrl+space');
}
