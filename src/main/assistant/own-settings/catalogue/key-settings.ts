// What has no record of the settings of the keys.
import { CTRL_HOLD_FLOOR_MS } from '../../../../shared/settings/settings.ts';
import { toggle } from './builders.ts';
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
  toggle({
    id: 'keys.holdLetter',
    label: 'Hold a letter to dictate',
    pane: 'keys',
    names: String.raw`${HOLD_LETTER}\b.*\bdictat\w*|${joined('hands', 'free', 'letter')}`,
    read: ({ longPressKey }) => longPressKey.enabled === true,
    write: (enabled, { longPressKey }) => ({ longPressKey: { ...longPressKey, enabled } }),
  }),
  letterSetting({
    id: 'keys.holdLetterKey',
    label: 'Letter held to dictate',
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
];
