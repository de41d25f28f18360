// Where keyboard shortcuts differ between Windows and Linux.
import { asString } from '../basics/records.ts';
import { DEFAULT_CHORDS, type HotkeyRepair, type HotkeyValues, type StoredHotkeys } from './fields.ts';

/** The bindings whose Windows chord belongs to the desktop on Linux. */
const MOVED_ON_LINUX = ['songHotkey', 'readHotkey', 'clipboardHotkey'] as const;

type MovedChords = Readonly<Record<(typeof MOVED_ON_LINUX)[number], string>>;

const WINDOWS_CHORDS: MovedChords = {
  songHotkey: DEFAULT_CHORDS.songHotkey,
  readHotkey: DEFAULT_CHORDS.readHotkey,
  clipboardHotkey: DEFAULT_CHORDS.clipboardHotkey,
};

const LINUX_CHORDS: MovedChords = {
  // Adding Shift, as the others do, would land on "Learn my job".
  songHotkey: 'ctrl+alt+shift+s',
  readHotkey: 'ctrl+alt+shift+k',
  clipboardHotkey: 'ctrl+alt+shift+v',
};

const ARROWS = ['left', 'right', 'up', 'down'];
const TEXT_CONSOLES = 12;

/** By canonical chord. */
export const LINUX_DESKTOP_CHORDS: ReadonlyMap<string, string> = new Map([
  ['alt+ctrl+t', 'Open a terminal'],
  ['alt+ctrl+l', 'Lock the screen'],
  ['alt+ctrl+d', 'Show the desktop'],
  ['alt+ctrl+delete', 'Log out'],
  ['alt+ctrl+del', 'Log out'],
  ['alt+ctrl+backspace', 'Restart the display'],
  ['alt+ctrl+tab', "Move between the desktop's panels"],
  ['alt+ctrl+escape', 'Close a window by clicking it'],
  ['alt+ctrl+esc', 'Close a window by clicking it'],
  ['alt+ctrl+v', "KDE's clipboard menu"],
  ['alt+ctrl+k', 'Switch keyboard layout in KDE'],
  ['alt+ctrl+shift+r', 'Record the screen'],
  ['ctrl+escape', 'System activity in KDE'],
  ['ctrl+esc', 'System activity in KDE'],
  ['alt+f1', 'Open the app menu'],
  ['alt+f2', 'Run a command'],
  ['alt+space', 'The window menu'],
  ['alt+tab', 'Switch windows'],
  ['alt+f4', 'Close the window'],
  ['alt+f7', 'Move the window'],
  ['alt+f8', 'Resize the window'],
  ['alt+f10', 'Maximise the window'],
  ['meta+l', 'Lock the screen'],
  ['printscreen', 'Take a screenshot'],
  ...ARROWS.map((arrow) => [`alt+ctrl+${arrow}`, 'Switch workspace'] as const),
  ...ARROWS.map((arrow) => [`alt+ctrl+shift+${arrow}`, 'Move the window to another workspace'] as const),
  ...Array.from(
    { length: TEXT_CONSOLES },
    (_, index) => [`alt+ctrl+f${index + 1}`, 'Switch to a text console'] as const,
  ),
]);

/** The order of modifiers in a canonical chord. */
export const MODIFIER_ORDER = ['alt', 'ctrl', 'meta', 'shift'] as const;

const LINUX_WORDS = new Map([
  ['control', 'ctrl'],
  ['option', 'alt'],
  ['win', 'meta'],
  ['windows', 'meta'],
  ['super', 'meta'],
  ['cmd', 'meta'],
  ['command', 'meta'],
]);

/** The trimmed, lower-case words between the plus signs. */
export function chordWords(text: unknown): string[] {
  return asString(text)
    .toLowerCase()
    .split('+')
    .map((word) => word.trim())
    .filter(Boolean);
}

/** The chord's keys under one name each. Unlike `normaliseHotkey`, this knows "super" and keeps every key. */
export function chordKeys(text: unknown): string[] {
  return chordWords(text).map((word) => LINUX_WORDS.get(word) ?? word);
}

function canon(text: string): string {
  const words = chordKeys(text);
  const keys = words.filter((word) => !MODIFIER_ORDER.some((modifier) => modifier === word));
  return [...MODIFIER_ORDER.filter((modifier) => words.includes(modifier)), ...keys].join('+');
}

export function keyOs(platform?: string): 'windows' | 'linux' | 'other' {
  if (!platform || platform === 'win32') return 'windows';
  return platform === 'linux' ? 'linux' : 'other';
}

export function metaKeyName(platform?: string): string {
  if (keyOs(platform) === 'linux') return 'Super';
  return platform === 'darwin' ? 'Cmd' : 'Win';
}

/** Linux also goes without the Caps Lock agent key, because capitals cannot be switched back off there. */
export function platformDefaultChanges(platform?: string): Partial<HotkeyValues> {
  return keyOs(platform) === 'linux' ? { ...LINUX_CHORDS, agentHotkeyAlt: '' } : {};
}

/** A table of Windows chords as it reads on this platform. */
export function shortcutsFor<T extends Partial<HotkeyValues>>(platform: string | undefined, values: T): T {
  if (keyOs(platform) !== 'linux') return values;
  const present = MOVED_ON_LINUX.filter((field) => field in values);
  return { ...values, ...Object.fromEntries(present.map((field) => [field, LINUX_CHORDS[field]])) };
}

export function linuxDesktopOwner(text: string): string {
  return LINUX_DESKTOP_CHORDS.get(canon(text)) ?? '';
}

/** Moves bindings that are still on their Windows chord. */
export function linuxKeyRepairs(values: StoredHotkeys, platform?: string): HotkeyRepair[] {
  if (keyOs(platform) !== 'linux') return [];
  return MOVED_ON_LINUX.flatMap((field) => {
    const from = asString(values[field]);
    if (canon(from) !== canon(WINDOWS_CHORDS[field])) return [];
    const reason = `on Linux ${from} is ${linuxDesktopOwner(from) || 'a desktop shortcut'}`;
    return [{ field, from, to: LINUX_CHORDS[field], reason }];
  });
}
