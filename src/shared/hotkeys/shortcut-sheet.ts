// Every key and spoken cue that the program listens for, as set right now, grouped and worded for the user.
import type { LongPressSettings } from '../settings/blocks.ts';
import type { Settings } from '../settings/settings.ts';
import { listensForWakeWord } from '../wake/wake.ts';
import { stopKeys } from './brake.ts';
import { keyCaps } from './chord.ts';
import { HOTKEY_LABELS, type HotkeyField } from './fields.ts';

export interface ShortcutSheetItem {
  id: string;
  /** Key caps; none for a spoken cue. */
  keys: string[];
  /** Held rather than pressed. */
  hold?: boolean;
  spoken?: string;
  title: string;
  line: string;
  /** Nothing listens to it before a browser is connected. */
  waits?: boolean;
  /** Fills "{key}" in the line. */
  values?: { key: string };
}

export interface ShortcutSheetGroup {
  id: 'dictate' | 'agent' | 'tools';
  title: string;
  items: ShortcutSheetItem[];
}

export const RIGHT_CLICK = 'Right-click';

/** False for an entry that is switched off. */
type Entry = ShortcutSheetItem | false;

interface Source {
  settings: Partial<Settings>;
  platform?: string;
  /** Whether the agent takes what is said to it, for which it needs a browser. */
  agentListens: boolean;
}

function chord(
  { settings, platform }: Source,
  id: HotkeyField,
  title: string,
  line: string,
  hold = false,
): Entry {
  const keys = keyCaps(settings[id], platform);
  return keys.length > 0 && { id, keys, ...(hold && { hold }), title, line };
}

function letter(
  { settings }: Source,
  id: 'longPressKey' | 'agentLongPressKey',
  title: string,
  line: string,
): Entry {
  const { enabled, key: name }: Partial<LongPressSettings> = settings[id] ?? {};
  const [key] = keyCaps(name);
  return (
    enabled === true && key !== undefined && { id, keys: [key], hold: true, title, line, values: { key } }
  );
}

function dictateEntries(source: Source): Entry[] {
  const { settings } = source;
  const hold = (settings.hotkeyMode ?? 'toggle') !== 'toggle';
  const dictateLine = hold
    ? 'Hold it, talk, let go. The words go wherever your cursor is.'
    : 'Press to start dictating, press again to finish.';
  return [
    settings.ctrlHoldToTalk?.enabled === true && {
      id: 'ctrlHoldToTalk',
      keys: ['Ctrl'],
      hold: true,
      title: 'Hold Ctrl to dictate',
      line: 'Hold Ctrl on its own, talk after a second, let go. The words land where your cursor is.',
    },
    chord(source, 'hotkey', HOTKEY_LABELS.hotkey, dictateLine, hold),
    chord(source, 'handsFreeHotkey', 'Hands-free', 'Talk for as long as you like. Press it again to finish.'),
    settings.modifierShortcuts === true && {
      id: 'modifierShortcuts',
      keys: ['Ctrl', 'Shift'],
      title: 'Ctrl+Shift',
      line: 'Tap to start or stop dictating. Tap Shift twice for hands-free.',
    },
    letter(
      source,
      'longPressKey',
      'Hold a letter',
      'Hold {key}, talk, let go. The words land where your cursor is.',
    ),
    chord(source, 'commandHotkey', 'Command', 'Select text, press it and say what to change.'),
    chord(
      source,
      'languageHotkey',
      'Dictation language',
      'Pick the language for your next dictation, or keep one until you change it.',
    ),
    settings.quillet === true && {
      id: 'quilletCue',
      keys: [],
      spoken: 'code …',
      title: 'Quillet',
      line: 'In a code file, say “code” and what you want: clean code lands at your cursor. In an AI chat, say the files you mean.',
    },
  ];
}

/** While the agent is off, a shortcut still tells why. A key that also types then only types. */
function onceItListens({ agentListens }: Source, entry: Entry): Entry {
  return entry && !agentListens ? { ...entry, waits: true } : entry;
}

function agentEntries(source: Source): Entry[] {
  const { settings } = source;
  const { agentKeyMode = 'hold', agentHotkeyAlt, wakeWord = true, onboarding = { done: true } } = settings;
  const hold = agentKeyMode === 'hold';
  const line = hold
    ? 'Hold it, say what to do, let go to send.'
    : 'Press it, say what to do, press again to send.';
  const second = chord(source, 'agentHotkeyAlt', 'Talk to the agent', line, hold);
  return [
    agentHotkeyAlt === 'capslock' ? onceItListens(source, second) : second,
    chord(source, 'agentHotkey', 'Agent', line, hold),
    onceItListens(
      source,
      letter(
        source,
        'agentLongPressKey',
        'Hold a letter for the agent',
        'Hold {key}, say what to do, let go to send.',
      ),
    ),
    chord(
      source,
      'followUpHotkey',
      HOTKEY_LABELS.followUpHotkey,
      "Say the next thing to the agent's last answer.",
    ),
    chord(
      { ...source, settings: { ...settings, abortHotkey: stopKeys(settings.abortHotkey) } },
      'abortHotkey',
      HOTKEY_LABELS.abortHotkey,
      "Stops the agent while it's working.",
    ),
    chord(
      source,
      'screenHotkey',
      'Screen aware',
      'Point at something on screen, press it, and ask what it is.',
    ),
    onceItListens(
      source,
      listensForWakeWord({ wakeWord, onboarding }) && {
        id: 'wakeWord',
        keys: [],
        spoken: 'Hey Dorvane',
        title: '“Hey Dorvane”',
        line: 'Say it to start the agent without touching a key.',
      },
    ),
  ];
}

function toolEntries(source: Source): Entry[] {
  const offersFix = source.settings.fixOnRightClick !== false && (source.platform ?? 'win32') === 'win32';
  return [
    offersFix && {
      id: 'fixOnRightClick',
      keys: [RIGHT_CLICK],
      title: 'Fix',
      line: "Right-click text you've selected and choose Fix.",
    },
    chord(source, 'fixHotkey', 'Fix selection', 'Select text anywhere and press it to clean it up in place.'),
    source.settings.transcriptClipboard !== false &&
      chord(
        source,
        'clipboardHotkey',
        'Dorvane clipboard',
        "Everything you've dictated, newest first. Pick one to put it back.",
      ),
    chord(
      source,
      'noteHotkey',
      'Quick note',
      'Press it and say a note. Say “remind me” or “wake me” with a time, and that is set too.',
    ),
    chord(
      source,
      'meetingNoteHotkey',
      'Meeting notes',
      "Press it and say a note for the meeting you're in, or the last one.",
    ),
    (source.platform ?? 'win32') === 'win32' &&
      chord(
        source,
        'learnHotkey',
        'Learn my job',
        'Press to start learning; press again to pause or resume. Stop the visible recording to finish it.',
      ),
    chord(
      source,
      'liveHotkey',
      'Live voice',
      'Press to start live voice; press again to stop. Say what to open, search or type.',
    ),
    source.settings.quillet !== false &&
      chord(
        source,
        'quilletHotkey',
        'Quillet',
        'Press it in a code file and say what to write. In an AI chat, say file names.',
      ),
    chord(
      source,
      'readHotkey',
      'Read aloud',
      'Reads a document or your selection aloud. Press again to pause.',
    ),
    chord(
      source,
      'songHotkey',
      'What song is this',
      'Press it while a song plays, and Dorvane names it. Press again to stop.',
    ),
  ];
}

const GROUPS = [
  { id: 'dictate', title: 'Dictate', entries: dictateEntries },
  { id: 'agent', title: 'Agent', entries: agentEntries },
  { id: 'tools', title: 'Tools', entries: toolEntries },
] as const;

/** The groups that hold anything. Without a platform, Windows is assumed. */
export function shortcutSheet(
  settings: Partial<Settings>,
  platform?: string,
  agentListens = !settings.agentOffWithoutHelper,
): ShortcutSheetGroup[] {
  return GROUPS.map(({ id, title, entries }) => ({
    id,
    title,
    items: entries({ settings, platform, agentListens }).filter((entry) => entry !== false),
  })).filter(({ items }) => items.length > 0);
}
