// Windows reports AltGr as Ctrl and, a moment later, right Alt. Typing a character with it is no Ctrl+Alt chord.

const KEY_CTRL_LEFT = 29;
const KEY_CTRL_RIGHT = 3613;
const KEY_ALT_RIGHT = 3640;
/** No finger follows another this fast. */
const WINDOW_MS = 15;

const isCtrl = (keycode: number) => keycode === KEY_CTRL_LEFT || keycode === KEY_CTRL_RIGHT;

export function createAltGrTracker() {
  let ctrlDownAt: number | undefined;
  let rightAltDown = false;
  let active = false;
  return {
    keydown(keycode: number, time: number): void {
      if (isCtrl(keycode)) ctrlDownAt ??= time;
      if (keycode !== KEY_ALT_RIGHT || rightAltDown) return;
      rightAltDown = true;
      active = ctrlDownAt !== undefined && time >= ctrlDownAt && time - ctrlDownAt <= WINDOW_MS;
    },
    keyup(keycode: number): void {
      if (isCtrl(keycode)) ctrlDownAt = undefined;
      if (keycode === KEY_ALT_RIGHT) rightAltDown = active = false;
    },
    active: () => active,
  };
}

export function blockedByAltGr(binding: { ctrl: boolean; alt: boolean }, active: boolean): boolean {
  return active && binding.ctrl && binding.alt;
}
