// What the agent does to the program when it changes a preference: the same as the Settings page.
import type { Settings, SettingsPatch } from '../../../shared/settings/settings.ts';
import { broadcastAll } from '../../core/bridge/push.ts';
import { applySettingsChange } from '../../core/store/settings-effects.ts';

/** No page made the change, so every page is told. */
export function applySettings(patch: SettingsPatch): Settings {
  const settings = applySettingsChange(patch);
  broadcastAll('settings:changed', settings);
  return settings;
}
