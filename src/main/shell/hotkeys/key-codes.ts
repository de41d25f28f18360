// Between the key names of a chord text and the key codes that the global hook reports. The hook's library has such a
// table too, but under X it cannot be loaded here (see hook/hook-process.ts).
import { MODIFIER_NAMES } from '../../../shared/hotkeys/chord.ts';
import type { KeyEvent } from './events.ts';

/** The keys with the codes from 1 on, in the order in which they lie on the oldest keyboards. */
const FROM_ONE_ON = [
  'escape 1 2 3 4 5 6 7 8 9 0 minus equal backspace',
  'tab q w e r t y u i o p bracketleft bracketright enter',
  'ctrl a s d f g h j k l semicolon quote backquote',
  'shift backslash z x c v b n m comma period slash shiftright numpadmultiply',
  'alt space capslock f1 f2 f3 f4 f5 f6 f7 f8 f9 f10 numlock scrolllock',
  'numpad7 numpad8 numpad9 numpadsubtract numpad4 numpad5 numpad6 numpadadd',
  'numpad1 numpad2 numpad3 numpad0 numpaddecimal',
];

/** Runs of later keys, by the code of the first. */
const LATER_KEYS: readonly [first: number, names: string][] = [
  [0x57, 'f11 f12'],
  [0x5b, 'f13 f14 f15'],
  [0x63, 'f16 f17 f18 f19 f20 f21 f22 f23 f24'],
  [0x0e1c, 'numpadenter ctrlright'],
  [0x0e35, 'numpaddivide'],
  [0x0e37, 'printscreen altright'],
  [0x0e45, 'pause'],
  [0x0e47, 'home'],
  [0x0e49, 'pageup'],
  [0x0e4f, 'end'],
  [0x0e51, 'pagedown insert delete'],
  [0x0e5b, 'meta metaright'],
  [0xe048, 'up'],
  [0xe04b, 'left'],
  [0xe04d, 'right'],
  [0xe050, 'down'],
  [0xee47, 'numpadhome numpadarrowup numpadpageup'],
  [0xee4b, 'numpadarrowleft'],
  [0xee4d, 'numpadarrowright'],
  [0xee4f, 'numpadend numpadarrowdown numpadpagedown numpadinsert numpaddelete'],
];

const KEYCODES: ReadonlyMap<string, number> = new Map(
  [[1, FROM_ONE_ON.join(' ')] as const, ...LATER_KEYS].flatMap(([first, names]) =>
    names.split(' ').map((name, index) => [name, first + index] as const),
  ),
);

/** 0 for an unknown name. */
export function nameToKeycode(name: string): number {
  return KEYCODES.get(name.toLowerCase()) ?? 0;
}

export function isModifier(keycode: number): boolean {
  return [...MODIFIER_NAMES].some((name) => KEYCODES.get(name) === keycode);
}

/** Null for a modifier, and for a key without a name. */
export function keycodeToName(keycode: number): string | null {
  const name = [...KEYCODES].find(([, code]) => code === keycode)?.[0];
  return name === undefined || MODIFIER_NAMES.has(name) ? null : name;
}

/** "ctrl+alt+n", with the modifiers in this order. */
export function chordOf({ keycode, ctrlKey, altKey, shiftKey, metaKey }: KeyEvent): string {
  const modifiers = [ctrlKey && 'ctrl', altKey && 'alt', shiftKey && 'shift', metaKey && 'meta'];
  return [...modifiers, keycodeToName(keycode)].filter(Boolean).join('+');
}
