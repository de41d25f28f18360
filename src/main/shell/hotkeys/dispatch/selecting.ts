// Whether text is likely to be selected, going by what the keys and the mouse did last. To ask the program in front
// before every letter would be too slow, and afterwards the letter has replaced the selection.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { MOUSE_LEFT, type KeyEvent, type PointerEvent } from '../events.ts';
import { isModifier, keycodeToName } from '../key-codes.ts';

const CARET_KEYS = /^(?:up|down|left|right|home|end|pageup|pagedown)$/;
/** A hand that clicks moves the mouse a little. */
const DRAG_PIXELS = 4;

/** When that was done which probably selected text. */
let since: number | undefined;
/** The key that is down, and `since` when it went down. */
let pressed: { keycode: number; since: number | undefined } | undefined;
let buttonDown: (Point & { at: number }) | undefined;

function selects({ ctrlKey, shiftKey, altKey, metaKey }: KeyEvent, name: string): boolean {
  if (altKey || metaKey) return false;
  if (ctrlKey) return name === 'a' || name === 'z' || (shiftKey && CARET_KEYS.test(name));
  // Tab selects what the next field holds.
  return name === 'tab' || (shiftKey && CARET_KEYS.test(name));
}

export function noteKeydown(event: KeyEvent): void {
  if (isModifier(event.keycode) || pressed?.keycode === event.keycode) return;
  const name = keycodeToName(event.keycode) ?? '';
  pressed = { keycode: event.keycode, since };
  const copies = event.ctrlKey && name === 'c';
  if (!copies) since = selects(event, name) ? Date.now() : undefined;
}

export function noteKeyup({ keycode }: KeyEvent): void {
  if (pressed?.keycode === keycode) pressed = undefined;
}

export function noteMouseDown({ x, y, button, clicks = 1, shiftKey = false }: PointerEvent): void {
  if (button !== MOUSE_LEFT) return;
  buttonDown = { x, y, at: Date.now() };
  since = clicks > 1 || shiftKey ? buttonDown.at : undefined;
}

export function noteMouseUp({ x, y, button }: PointerEvent): void {
  if (button !== MOUSE_LEFT || !buttonDown) return;
  if (Math.hypot(x - buttonDown.x, y - buttonDown.y) > DRAG_PIXELS) since ??= buttonDown.at;
}

export const isProbablySelected = () => since !== undefined;

/** When the text was selected that this key, which is still down, has probably replaced. Undefined when there was none. */
export function replacedSince(keycode: number): number | undefined {
  return pressed?.keycode === keycode ? pressed.since : undefined;
}
