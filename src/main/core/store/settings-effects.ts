// Carries a change of the settings into every running part that keeps its own copy of one. Each feature fills in how:
// `settingsEffects.fill('hotkeys', refreshHotkeys)`.
import { OrderedSlots } from '../../../shared/basics/slot.ts';
import { SETTINGS_EFFECTS, type SettingsEffect } from '../../../shared/settings/effects.ts';
import { isRecordedKey, recordOf } from '../../../shared/settings/records.ts';
import type { Settings, SettingsPatch } from '../../../shared/settings/settings.ts';
import { logger } from '../log/logger.ts';
import { setSettings } from './settings.ts';

type Condition = (patch: SettingsPatch) => boolean;

const always: Condition = () => true;

/** A key counts by being there: setting it to the value that it has repeats its effect. */
function has(...keys: (keyof Settings)[]): Condition {
  return (patch) => keys.some((key) => key in patch);
}

/** For the effects of settings that have no record, or of more than one key. A record names its own in `tells`. */
const CONDITIONS: Partial<Record<SettingsEffect, Condition>> = {
  improvementSignals: always,
  hotkeys: always,
  languageScripts: always,
  termLibraries: has('language'),
  agentBrowser: always,
  barAtRest: ({ barPosition }) => Boolean(barPosition),
  telegram: has('telegramAgent'),
  readerVoice: has('readVoice'),
  offlineRecogniser: has('transcription', 'localModel'),
  wakeWord: has('agentOffWithoutHelper', 'onboarding'),
  calendarMeetings: ({ meet }) => meet?.calendarMeetings !== undefined,
  meetingWatcher: ({ meet = {} }) =>
    ['autoDetect', 'calendarMeetings', 'joinAuto'].some((key) => key in meet),
};

function effectsOf(patch: SettingsPatch): SettingsEffect[] {
  const told = Object.keys(patch).map((key) => isRecordedKey(key) && recordOf(key).tells);
  return SETTINGS_EFFECTS.filter((name) => told.includes(name) || CONDITIONS[name]?.(patch));
}

export const settingsEffects = new OrderedSlots<
  SettingsEffect,
  (settings: Settings, patch: SettingsPatch) => void
>('settingsEffects', SETTINGS_EFFECTS);

/** Stores the patch and makes it take effect. Throws, with nothing changed, when it cannot be stored. */
export function applySettingsChange(patch: SettingsPatch): Settings {
  const settings = setSettings(patch);
  for (const name of effectsOf(patch)) {
    try {
      settingsEffects.get(name)?.(settings, patch);
    } catch (error) {
      // The change is stored by now, so the other parts must still learn of it.
      logger('settings').error(`could not apply the change to ${name}:`, error);
    }
  }
  return settings;
}
