// Hotkeys are stored as lower-case parts joined by "+". These are their names on screen.
import { upperFirst } from '../../../shared/text/strings.ts';

/** The parts whose name is not simply the part with a capital letter. */
const KEY_NAMES = new Map([
  ['meta', 'Win'],
  ['pageup', 'Page Up'],
  ['pagedown', 'Page Down'],
  ['numlock', 'Num Lock'],
  ['capslock', 'Caps Lock'],
]);

export function hotkeyParts(hotkey: string | null | undefined): string[] {
  return (hotkey ?? '').split('+').filter(Boolean);
}

export function hotkeyPartLabel(part: string): string {
  return KEY_NAMES.get(part) ?? upperFirst(part);
}

function chordLabel(hotkey: string, namedParts: readonly string[]): string {
  return hotkeyParts(hotkey)
    .map((part) => (namedParts.includes(part) ? hotkeyPartLabel(part) : upperFirst(part)))
    .join('+');
}

/** A whole hotkey, as the feedback card's hint shows it. */
export function hotkeyLabel(hotkey: string | null | undefined): string {
  return chordLabel(hotkey || 'ctrl', ['meta', 'capslock']);
}

/** The dictation hotkey, as the tour's texts show it. */
export function pushKeyLabel(hotkey: string | null | undefined): string {
  return chordLabel(hotkey || 'ctrl+space', ['capslock']);
}
