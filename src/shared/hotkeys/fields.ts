// The settings that hold a keyboard shortcut. An empty text means that the shortcut is not assigned.

/** The main bindings, which the store keeps usable and apart. On a shared chord the earlier one wins. */
export const HOTKEY_FIELDS = [
  'hotkey',
  'agentHotkey',
  'agentHotkeyAlt',
  'commandHotkey',
  'screenHotkey',
  'fixHotkey',
  'followUpHotkey',
  'clipboardHotkey',
  'liveHotkey',
  'handsFreeHotkey',
  'learnHotkey',
] as const;

export const ALL_HOTKEY_FIELDS = [
  ...HOTKEY_FIELDS,
  'abortHotkey',
  'noteHotkey',
  'meetingNoteHotkey',
  'songHotkey',
  'readHotkey',
  'languageHotkey',
  'quilletHotkey',
] as const;

export type MainHotkeyField = (typeof HOTKEY_FIELDS)[number];
export type HotkeyField = (typeof ALL_HOTKEY_FIELDS)[number];
export type HotkeyValues = Record<HotkeyField, string>;

/** Bindings as a file may hold them: some missing, some not even texts. */
export type StoredHotkeys = Readonly<Partial<Record<HotkeyField, unknown>>>;

export interface HotkeyRepair {
  field: HotkeyField;
  from: string;
  to: string;
  reason: string;
}

export const REQUIRED_HOTKEYS: readonly HotkeyField[] = ['hotkey'];

/** No other shortcut can have the keys of these. The key that stops the agent has no row to get another one in. */
export const KEPT_HOTKEYS: readonly HotkeyField[] = [...REQUIRED_HOTKEYS, 'abortHotkey'];

export const HOTKEY_LABELS: Readonly<HotkeyValues> = {
  hotkey: 'Push-to-talk',
  agentHotkey: 'Agent',
  agentHotkeyAlt: 'Talk to the agent',
  commandHotkey: 'Command',
  screenHotkey: 'Screen aware',
  fixHotkey: 'Fix selection',
  followUpHotkey: 'Ask a follow-up',
  clipboardHotkey: 'Dorvane clipboard',
  liveHotkey: 'Live voice',
  handsFreeHotkey: 'Hands-free',
  learnHotkey: 'Learn my job',
  abortHotkey: 'Stop the agent',
  noteHotkey: 'Quick note',
  meetingNoteHotkey: 'Meeting notes',
  songHotkey: 'What song is this',
  readHotkey: 'Read aloud',
  languageHotkey: 'Dictation language',
  quilletHotkey: 'Quillet',
};

/** The defaults before `platformDefaultChanges`. */
export const DEFAULT_CHORDS: Readonly<HotkeyValues> = {
  hotkey: 'ctrl+space',
  agentHotkey: 'ctrl+alt+space',
  agentHotkeyAlt: 'capslock',
  commandHotkey: 'ctrl+shift+space',
  screenHotkey: 'ctrl+alt+q',
  fixHotkey: 'ctrl+alt+z',
  followUpHotkey: 'ctrl+alt+y',
  clipboardHotkey: 'ctrl+alt+v',
  liveHotkey: '',
  handsFreeHotkey: '',
  learnHotkey: 'ctrl+alt+shift+l',
  abortHotkey: 'escape',
  noteHotkey: 'ctrl+alt+n',
  meetingNoteHotkey: 'ctrl+alt+m',
  songHotkey: 'ctrl+alt+l',
  readHotkey: 'ctrl+alt+k',
  languageHotkey: 'ctrl+alt+g',
  quilletHotkey: 'ctrl+alt+x',
};
