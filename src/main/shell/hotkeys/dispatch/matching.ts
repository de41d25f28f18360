// Whether a key event is a binding's.
import { logger } from '../../../core/log/logger.ts';
import type { HotkeyBinding } from '../bindings.ts';
import { blockedByAltGr, createAltGrTracker } from '../detectors/alt-gr.ts';
import type { KeyEvent } from '../events.ts';

export const altGr = createAltGrTracker();

/** For a key-up, where the modifiers have often come up first. */
export function hotkeyKeyMatches(event: KeyEvent, binding: HotkeyBinding | undefined): boolean {
  return event.keycode === binding?.keycode;
}

/** For a key-down: the modifiers must agree exactly. */
export function hotkeyMatches(event: KeyEvent, binding: HotkeyBinding | undefined): boolean {
  if (event.keycode !== binding?.keycode) return false;
  const { ctrl, alt, shift, meta, label } = binding;
  if (event.ctrlKey !== ctrl || event.altKey !== alt || event.shiftKey !== shift || event.metaKey !== meta)
    return false;
  if (!blockedByAltGr(binding, altGr.active())) return true;
  logger('hotkey').info(`${label} not fired: that was AltGr typing a character, not Ctrl+Alt`);
  return false;
}
