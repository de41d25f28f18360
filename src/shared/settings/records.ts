// The settings that are made of one record each: their type, default, check, row and the agent's entry follow from it.
import type { UnknownRecord } from '../basics/records.ts';
import type { SettingsPane } from './panes.ts';
import { AGENT_RECORDS } from './records/agent.ts';
import { APPEARANCE_RECORDS } from './records/appearance.ts';
import { DELIVERY_RECORDS } from './records/delivery.ts';
import { KEY_RECORDS } from './records/keys.ts';
import { PROGRAM_RECORDS } from './records/program.ts';
import { SOUND_RECORDS } from './records/sounds.ts';
import { TEXT_RECORDS } from './records/text.ts';
import { VOICE_RECORDS } from './records/voice.ts';
import type { Setting, SettingValue, ValuesOf } from './setting.ts';
import type { SettingsPatch } from './settings.ts';

export const SETTING_RECORDS = {
  ...KEY_RECORDS,
  ...VOICE_RECORDS,
  ...TEXT_RECORDS,
  ...DELIVERY_RECORDS,
  ...AGENT_RECORDS,
  ...APPEARANCE_RECORDS,
  ...SOUND_RECORDS,
  ...PROGRAM_RECORDS,
};

export type RecordedSettings = ValuesOf<typeof SETTING_RECORDS>;
export type RecordedKey = keyof RecordedSettings;

export function isRecordedKey(key: string): key is RecordedKey {
  return Object.hasOwn(SETTING_RECORDS, key);
}

export function recordOf(key: RecordedKey): Setting {
  return SETTING_RECORDS[key];
}

/** The settings to which a pane gives a row of this kind, in the order of their records. */
export function rowsOf(pane: SettingsPane['key'], row: NonNullable<Setting['row']>): RecordedKey[] {
  return Object.keys(SETTING_RECORDS)
    .filter(isRecordedKey)
    .filter((key) => recordOf(key).pane === pane && recordOf(key).row === row);
}

/** A change of one setting, which is checked where it is stored. */
export function patchOf(key: string, value: SettingValue): SettingsPatch {
  const patch: UnknownRecord = { [key]: value };
  return patch;
}
