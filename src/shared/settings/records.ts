// The settings that are made of one record each: their type, default, check, row and the agent's entry follow from it.
import type { UnknownRecord } from '../basics/records.ts';
import type { SettingsPane } from './panes.ts';
import { TEXT_SETTINGS } from './records/text.ts';
import type { Setting, SettingValue, ValuesOf } from './setting.ts';
import type { SettingsPatch } from './settings.ts';

export const SETTING_RECORDS = { ...TEXT_SETTINGS };

export type RecordedSettings = ValuesOf<typeof SETTING_RECORDS>;

/** The records that a pane gives a row, in order. */
export function rowsOf(pane: SettingsPane['key'], place: NonNullable<Setting['row']>): [string, Setting][] {
  return Object.entries<Setting>(SETTING_RECORDS).filter(
    ([, record]) => record.pane === pane && record.row === place,
  );
}

/** A change of one setting, which is checked where it is stored. */
export function patchOf(key: string, value: SettingValue): SettingsPatch {
  const patch: UnknownRecord = { [key]: value };
  return patch;
}
