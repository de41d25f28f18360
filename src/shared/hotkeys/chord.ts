// The grammar of a chord text such as "ctrl+alt+n": reading it, refusing it, and writing it for people.
import { said, type Sayable } from '../language/said.ts';
import { upperFirst } from '../text/strings.ts';
import { chordKeys, chordWords, metaKeyName, MODIFIER_ORDER } from './platform-keys.ts';

export type Modifier = (typeof MODIFIER_ORDER)[number];
export type Modifiers = Record<Modifier, boolean>;

export interface HotkeyParts extends Modifiers {
  key: string;
  /** A second key, which no binding may have. */
  extraKey: string;
}

const MODIFIER_WORDS: Record<Modifier, string[]> = {
  ctrl: ['ctrl', 'control', 'ctrlleft', 'ctrlright'],
  alt: ['alt', 'option', 'altleft', 'altright'],
  shift: ['shift', 'shiftleft', 'shiftright'],
  meta: ['meta', 'cmd', 'command', 'metaleft', 'metaright', 'win', 'windows', 'winleft', 'winright'],
};

const MODIFIER_ALIASES: ReadonlyMap<string, Modifier> = new Map(
  MODIFIER_ORDER.flatMap((modifier) => MODIFIER_WORDS[modifier].map((word) => [word, modifier] as const)),
);

/** The hook's names for the modifier keys themselves. */
export const MODIFIER_NAMES: ReadonlySet<string> = new Set([
  'ctrl',
  'ctrlright',
  'alt',
  'altright',
  'shift',
  'shiftright',
  'meta',
  'metaright',
]);

/** Keys that type nothing, and so may be bound with no modifier. */
export const STANDALONE_KEYS: ReadonlySet<string> = new Set([
  ...Array.from({ length: 20 }, (_, index) => `f${index + 1}`),
  'pause',
  'scrolllock',
  'insert',
  'home',
  'end',
  'pageup',
  'pagedown',
  'printscreen',
  'capslock',
]);

export const CTRL_LETTER_DOES: ReadonlyMap<string, string> = new Map(
  Object.entries({
    a: 'Select All',
    c: 'Copy',
    f: 'Find',
    n: 'New',
    o: 'Open',
    p: 'Print',
    r: 'Reload',
    s: 'Save',
    t: 'New Tab',
    v: 'Paste',
    w: 'Close',
    x: 'Cut',
    y: 'Redo',
    z: 'Undo',
  }),
);

const READABLE_KEYS = new Map(
  Object.entries({
    escape: 'Esc',
    delete: 'Del',
    capslock: 'Caps Lock',
    numlock: 'Num Lock',
    printscreen: 'Print Screen',
    pageup: 'Page Up',
    pagedown: 'Page Down',
    scrolllock: 'Scroll Lock',
    grave: '`',
    comma: ',',
    period: '.',
    slash: '/',
    semicolon: ';',
    equals: '=',
    minus: '-',
    backslash: '\\',
    bracketleft: '[',
    bracketright: ']',
    quote: "'",
  }),
);

/** Chords are stored in the order of their letters, and read in this one. */
const READING_ORDER = ['ctrl', 'alt', 'shift', 'meta'];

/** Null when the text has no parts at all. */
export function splitHotkey(text: unknown): HotkeyParts | null {
  const words = chordWords(text);
  if (words.length === 0) return null;
  const parts: HotkeyParts = { ctrl: false, alt: false, shift: false, meta: false, key: '', extraKey: '' };
  for (const word of words) {
    const modifier = MODIFIER_ALIASES.get(word);
    if (modifier) parts[modifier] = true;
    else if (parts.key) parts.extraKey = word;
    else parts.key = word;
  }
  return parts;
}

export function hasModifier(modifiers: Modifiers): boolean {
  return MODIFIER_ORDER.some((modifier) => modifiers[modifier]);
}

/** The form in which chords are compared; empty when there is no key. */
export function normaliseHotkey(text: unknown): string {
  const parts = splitHotkey(text);
  if (!parts?.key) return '';
  return [...MODIFIER_ORDER.filter((modifier) => parts[modifier]), parts.key].join('+');
}

/** What Ctrl and a letter does in other apps; empty for any other chord. */
export function editingShortcutOf({ ctrl, alt, shift, meta, key }: HotkeyParts): string {
  return ctrl && !alt && !shift && !meta ? (CTRL_LETTER_DOES.get(key) ?? '') : '';
}

/** Why the chord cannot be bound; empty when it can, and for an unassigned one. */
export function hotkeyProblem(text: unknown): Sayable {
  const parts = splitHotkey(text);
  if (!parts) return '';
  if (!parts.key) return said('That is only modifier keys. Hold them and press a letter or a key as well.');
  if (parts.extraKey) return said('A shortcut can only have one key besides its modifiers.');
  const key = parts.key.toUpperCase();
  if (!hasModifier(parts) && !STANDALONE_KEYS.has(parts.key)) {
    return said(
      '“{key}” on its own is not a shortcut — it is that key. Bound here it would fire every time you type it. Hold Ctrl+Alt and press it instead.',
      { key },
    );
  }
  const does = editingShortcutOf(parts);
  if (!does) return '';
  return said(
    'Ctrl+{key} is {owner} in almost every app. Dorvane can see that key but cannot take it away from the app you are typing in, so binding it here would do both every time. Press Alt or Shift with it.',
    { key, owner: said(does) },
  );
}

export function isBindableHotkey(text: unknown): boolean {
  return normaliseHotkey(text) !== '' && !hotkeyProblem(text);
}

/** "Pageup" reads "Page Up". */
function readableKey(key: string): string {
  return READABLE_KEYS.get(key) ?? upperFirst(key);
}

/** The keys of a chord, as they are written wherever somebody reads them: "alt+ctrl+delete" is "Ctrl", "Alt" and "Del". */
export function keyCaps(chord: unknown, platform?: string): string[] {
  const keys = chordKeys(chord);
  const modifiers = READING_ORDER.filter((modifier) => keys.includes(modifier));
  return [...modifiers, ...keys.filter((key) => !modifiers.includes(key))].map((key) =>
    key === 'meta' ? metaKeyName(platform) : readableKey(key),
  );
}

/** The same in a sentence: "Ctrl+Alt+Del". */
export function readableChord(chord: unknown, platform?: string): string {
  return keyCaps(chord, platform).join('+');
}
