// What else a chord already means: to the system, to most apps, or to another of Dorvane's shortcuts.
import { joined, said, type Said, type Sayable } from '../language/said.ts';
import { flag } from '../settings/flag.ts';
import {
  CTRL_LETTER_DOES,
  editingShortcutOf,
  hotkeyProblem,
  normaliseHotkey,
  readableChord,
  splitHotkey,
  type HotkeyParts,
} from './chord.ts';
import {
  ALL_HOTKEY_FIELDS,
  HOTKEY_LABELS,
  KEPT_HOTKEYS,
  type HotkeyField,
  type HotkeyValues,
  type StoredHotkeys,
} from './fields.ts';
import { keyOs, LINUX_DESKTOP_CHORDS, linuxDesktopOwner } from './platform-keys.ts';

export interface HotkeyConflict {
  kind: 'system' | 'dorvane';
  field: HotkeyField | null;
  label: string;
  blocking: boolean;
  message: Said;
}

export interface ConflictOptions {
  /** The binding being edited, which cannot clash with itself. */
  field?: HotkeyField;
  /** Overrides `DORVANE_FF_HOTKEY_CONFLICTS`. */
  enabled?: boolean;
  os?: string;
}

export interface HotkeyCaptureReport {
  hotkey: string;
  problem: Sayable;
  conflicts: HotkeyConflict[];
  /** The conflicts' messages, joined. */
  conflict: Sayable;
  blocking: boolean;
}

const UNREACHABLE_CHORDS: ReadonlyMap<string, string> = new Map([
  ['alt+ctrl+delete', 'the Windows security screen'],
  ['alt+ctrl+del', 'the Windows security screen'],
]);

const WELL_KNOWN_CHORDS: ReadonlyMap<string, string> = new Map([
  ['alt+tab', 'Switch windows'],
  ['alt+f4', 'Close the window'],
  ['alt+escape', 'Send the window to the back'],
  ['alt+esc', 'Send the window to the back'],
  ['ctrl+escape', 'Open the Start menu'],
  ['ctrl+esc', 'Open the Start menu'],
  ['ctrl+shift+escape', 'Task Manager'],
  ['ctrl+shift+esc', 'Task Manager'],
  ['f1', 'Help'],
  ['f2', 'Rename'],
  ['f3', 'Search'],
  ['f5', 'Refresh'],
  ['f11', 'Full screen'],
  ['f12', 'Developer tools'],
  ['printscreen', 'Take a screenshot'],
]);

const WINDOWS_KEY_DOES: ReadonlyMap<string, string> = new Map([
  ['d', 'Show the desktop'],
  ['e', 'File Explorer'],
  ['i', 'Settings'],
  ['l', 'Lock the screen'],
  ['r', 'Run'],
  ['s', 'Search'],
  ['tab', 'Task view'],
  ['v', 'Clipboard history'],
]);

const ANY_SUPER_CHORD = 'a Super key shortcut';
const ANY_WINDOWS_CHORD = 'a Windows key shortcut';

/** Every name that a message can give to what a chord does elsewhere. */
export const CHORD_OWNERS: readonly string[] = [
  ...[
    UNREACHABLE_CHORDS,
    WELL_KNOWN_CHORDS,
    WINDOWS_KEY_DOES,
    CTRL_LETTER_DOES,
    LINUX_DESKTOP_CHORDS,
  ].flatMap((owners) => [...owners.values()]),
  ANY_SUPER_CHORD,
  ANY_WINDOWS_CHORD,
];

/** What the system or most apps do with the chord, or the empty text. */
function systemOwnerOf(parts: HotkeyParts, normalised: string, platform = 'win32'): string {
  if (keyOs(platform) === 'linux') {
    return linuxDesktopOwner(normalised) || (parts.meta ? ANY_SUPER_CHORD : editingShortcutOf(parts));
  }
  if (parts.meta) return WINDOWS_KEY_DOES.get(parts.key) ?? ANY_WINDOWS_CHORD;
  return WELL_KNOWN_CHORDS.get(normalised) ?? editingShortcutOf(parts);
}

/** The other shortcuts on the chord. */
export function holdersOf(chord: unknown, values: StoredHotkeys, field?: HotkeyField): HotkeyField[] {
  const wanted = normaliseHotkey(chord);
  return wanted
    ? ALL_HOTKEY_FIELDS.filter((other) => other !== field && normaliseHotkey(values[other]) === wanted)
    : [];
}

/** A chord belongs to the shortcut that it was given to last: those that lose theirs by the change, unassigned. */
export function chordsGivenUp(before: StoredHotkeys, after: StoredHotkeys): Partial<HotkeyValues> {
  const isNew = (field: HotkeyField) => normaliseHotkey(before[field]) !== normaliseHotkey(after[field]);
  const losers = ALL_HOTKEY_FIELDS.filter(isNew)
    .flatMap((field) => holdersOf(after[field], after, field))
    .filter((field) => !isNew(field) && !KEPT_HOTKEYS.includes(field));
  return Object.fromEntries(losers.map((field) => [field, '']));
}

export function hotkeyConflicts(
  text: string,
  values: StoredHotkeys = {},
  options: ConflictOptions = {},
): HotkeyConflict[] {
  const { os = 'win32', enabled = flag('DORVANE_FF_HOTKEY_CONFLICTS') } = options;
  const parts = splitHotkey(text);
  if (!enabled || !parts?.key) return [];
  const normalised = normaliseHotkey(text);
  const chord = readableChord(normalised, os);

  const own = holdersOf(normalised, values, options.field).map((field): HotkeyConflict => {
    const label = HOTKEY_LABELS[field];
    const blocking = KEPT_HOTKEYS.includes(field);
    const message = said(
      blocking
        ? '{chord} is already {label}, which always needs its keys. Choose others.'
        : '{chord} is already {label}. Dorvane can only do one of them on one chord, so the other would stop working.',
      { chord, label: said(label) },
    );
    return { kind: 'dorvane', field, label, blocking, message };
  });

  const unreachable = keyOs(os) === 'linux' ? undefined : UNREACHABLE_CHORDS.get(normalised);
  if (unreachable) {
    const message = said(
      '{chord} is {owner}. Windows takes that one before any program sees it, so Dorvane would never receive it — it is the one shortcut that cannot be bound at all.',
      { chord, owner: said(unreachable) },
    );
    return [{ kind: 'system', field: null, label: unreachable, blocking: true, message }, ...own];
  }

  const owner = systemOwnerOf(parts, normalised, os);
  if (!owner) return own;
  const message = said(
    '{chord} is {owner} in most apps — Dorvane watches the keyboard but cannot swallow a key, so it would fire too, every time.',
    { chord, owner: said(owner) },
  );
  return [...own, { kind: 'system', field: null, label: owner, blocking: false, message }];
}

/** All that the shortcut editor has to say about a chord that the user just pressed. */
export function describeHotkeyCapture(
  text: string,
  values: StoredHotkeys = {},
  options: ConflictOptions = {},
): HotkeyCaptureReport {
  const conflicts = hotkeyConflicts(text, values, options);
  return {
    hotkey: normaliseHotkey(text),
    problem: hotkeyProblem(text),
    conflicts,
    conflict: conflicts.length > 0 ? joined(conflicts.map(({ message }) => message)) : '',
    blocking: conflicts.some((conflict) => conflict.blocking),
  };
}
