// What the agent knows of one preference that it may change.
import type { StepText } from '../../../../shared/agent/step-texts.ts';
import type { SettingsPane } from '../../../../shared/settings/panes.ts';
import type { Settings, SettingsPatch } from '../../../../shared/settings/settings.ts';
import type { NameTest } from './names.ts';

export type SettingValue = string | number | boolean | string[];

/** The error is a sentence for the user. */
export type Parsed<Value = SettingValue> = { ok: true; value: Value } | { ok: false; error: string };

/** A change that makes the agent ask less, or lets it see more. It is made only after a card that says so. */
export interface SettingGuard {
  loosens(after: SettingValue, before: SettingValue): boolean;
  /** What the change allows, as the card says it. */
  allows: StepText;
}

export interface SettingEntry {
  /** Such as "dictation.cleanup". */
  id: string;
  label: string;
  pane: SettingsPane['key'];
  /** Whether a normalised text names it. */
  words: NameTest;
  /** The values it can have, for the model. */
  accepts: string;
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
