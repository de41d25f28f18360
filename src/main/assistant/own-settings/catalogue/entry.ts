// What the agent knows of one preference that it may change.
import type { SettingsPane } from '../../../../shared/settings/panes.ts';
import type { SettingGuard, SettingValue } from '../../../../shared/settings/setting.ts';
import type { Settings, SettingsPatch } from '../../../../shared/settings/settings.ts';
import type { NameTest } from './names.ts';

/** The error is a sentence for the user. */
export type Parsed<Value = SettingValue> = { ok: true; value: Value } | { ok: false; error: string };

export interface SettingEntry {
  /** Such as "dictation.cleanup". */
  id: string;
  label: string;
  /** Where its row is: a pane of the Settings page, or a page of its own. */
  pane: SettingsPane['key'] | 'meetings';
  /** Whether a normalised text names it. */
  words: NameTest;
  /** Whether such a text is nothing but a name of it. */
  isCalled: NameTest;
  /** The values it can have, for the model. */
  accepts: string;
  /** What each of them does, where a wrong guess would do harm. */
  meanings?: string;
  read(settings: Settings): SettingValue;
  show(value: SettingValue): string;
  parse(input: unknown, settings: Settings): Parsed;
  patch(value: SettingValue, settings: Settings): SettingsPatch;
  /** Added to the confirmation. */
  note?: string;
  guard?: SettingGuard;
}

export function refuse(error: string): { ok: false; error: string } {
  return { ok: false, error };
}
