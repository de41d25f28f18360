// What the agent may change of the keys, and of the wake word.
import { CTRL_HOLD_FLOOR_MS } from '../../../../shared/settings/settings.ts';
import { choice, toggle } from './builders.ts';
import type { SettingEntry } from './entry.ts';
import { hotkeySetting, KEY_FIELDS, letterSetting } from './keys.ts';
import { joined } from './names.ts';

const HOLD_LETTER = 'hold (?:a |the )?letter';

export const KEY_SETTINGS: readonly SettingEntry[] = [
  ...KEY_FIELDS.map(hotkeySetting),
  toggle({
    id: 'keys.ctrlHold',
    label: 'Hold Ctrl to dictate',
    pane: 'keys',
    names: 'hold(?:ing)? ctrl|ctrl hold|hold control',
    read: ({ ctrlHoldToTalk }) => ctrlHoldToTalk.enabled === true,
    write: (enabled, { ctrlHoldToTalk: { holdMs = CTRL_HOLD_FLOOR_MS } }) => ({
      ctrlHoldToTalk: { enabled, holdMs },
    }),
  }),
  choice({
    id: 'keys.agentKeyMode',
    label: 'What the agent key does',
    pane: 'keys',
    names: 'agent key (?:mode|behaviou?r)|hold to talk|press to start',
    options: [
      { value: 'hold', label: 'Hold to talk', also: 'push to talk' },
      { value: 'toggle', label: 'Press to start', also: 'press, tap' },
    ],
    read: ({ agentKeyMode }) => agentKeyMode,
    write: (agentKeyMode) => ({ agentKeyMode }),
  }),
  toggle({
    id: 'keys.modifierShortcuts',
    label: 'Modifier shortcuts (Ctrl+Shift, Ctrl+Ctrl)',
    pane: 'keys',
    names: String.raw`modifier shortcuts|ctrl\+?ctrl`,
    read: ({ modifierShortcuts }) => modifierShortcuts,
    write: (modifierShortcuts) => ({ modifierShortcuts }),
  }),
  toggle({
    id: 'keys.holdLetter',
    label: 'Hold a letter for hands-free dictation',
    pane: 'keys',
    names: String.raw`${HOLD_LETTER}\b.*\bdictat\w*|${joined('hands', 'free', 'letter')}`,
    read: ({ longPressKey }) => longPressKey.enabled === true,
    write: (enabled, { longPressKey }) => ({ longPressKey: { ...longPressKey, enabled } }),
  }),
  letterSetting({
    id: 'keys.holdLetterKey',
    label: 'Letter held for hands-free dictation',
    names: String.raw`letter\b.*\b(?:dictation|${joined('hands', 'free')})`,
    field: 'longPressKey',
  }),
  toggle({
    id: 'keys.agentHoldLetter',
    label: 'Hold a letter to talk to the agent',
    pane: 'keys',
    names: String.raw`${HOLD_LETTER}\b.*\bagent`,
    read: ({ agentLongPressKey }) => agentLongPressKey.enabled === true,
    write: (enabled, { agentLongPressKey }) => ({ agentLongPressKey: { ...agentLongPressKey, enabled } }),
  }),
  letterSetting({
    id: 'keys.agentHoldLetterKey',
    label: 'Letter held to talk to the agent',
    names: String.raw`letter\b.*\bagent`,
    field: 'agentLongPressKey',
  }),
  toggle({
    id: 'wake.word',
    label: '“Hey Dorvane”',
    pane: 'keys',
    names: '(?:hey|ok|okay) dorvane|wake(?: )?word',
    read: ({ wakeWord }) => wakeWord,
    write: (wakeWord) => ({ wakeWord }),
  }),
  choice({
    id: 'wake.sensitivity',
    label: 'How easily “Hey Dorvane” wakes',
    pane: 'keys',
    names: 'wake (?:word )?sensitivity|how easily it wakes',
    options: [
      { value: 'strict', label: 'Strict' },
      { value: 'normal', label: 'Normal' },
      { value: 'eager', label: 'Eager', also: 'easier, sensitive, more sensitive' },
    ],
    read: ({ wakeSensitivity }) => wakeSensitivity,
    write: (wakeSensitivity) => ({ wakeSensitivity }),
  }),
];
