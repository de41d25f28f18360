// Hotkeys are stored as lower-case parts joined by "+". These are their names on screen.
import { readableKey } from '../../../shared/hotkeys/chord.ts';

const MODIFIERS_AS_READ = ['ctrl', 'alt', 'meta', 'shift'];

/** A caught chord is stored as "alt+ctrl+j", and reads like all others. */
export function hotkeyParts(hotkey: string | null | undefined): string[] {
  const parts = (hotkey ?? '').split('+').filter(Boolean);
  const modifiers = MODIFIERS_AS_READ.filter((modifier) => parts.includes(modifier));
  return [...modifiers, ...parts.filter((part) => !modifiers.includes(part))];
}

export function hotkeyPartLabel(part: string): string {
  return part === 'meta' ? 'Win' : readableKey(part);
}

/** A whole hotkey as a sentence names it; empty when there is none. */
export function keyComboLabel(hotkey: string | null | undefined): string {
  return hotkeyParts(hotkey).map(hotkeyPartLabel).join('+');
}

/** A whole hotkey, as the feedback card's hint shows it. */
export function hotkeyLabel(hotkey: string | null | undefined): string {
  return keyComboLabel(hotkey || 'ctrl');
}

/** The dictation hotkey, as the tour's texts show it. */
export function pushKeyLabel(hotkey: string | null | undefined): string {
  return keyComboLabel(hotkey || 'ctrl+space');
}
