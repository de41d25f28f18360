// The settings as the pages see them, and the launch at login that follows them.
import { getSettings, onSettingsSaved } from '../../core/store/settings.ts';
import { noteSettingsChanged } from '../../core/telemetry/signals/signals.ts';
import { applyLanguageScripts } from '../../speech/transcription/language/language-scripts.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { registerSettingsHandlers } from './handlers.ts';
import { applyLoginItem } from './launch-at-login/login-item.ts';
import { startupTask } from './launch-at-login/startup-task.ts';

export function registerSettings(): void {
  registerSettingsHandlers();
  settingsEffects.fill('improvementSignals', (_settings, patch) => noteSettingsChanged(Object.keys(patch)));
  settingsEffects.fill('languageScripts', applyLanguageScripts);
}

export function startLaunchAtLogin(): void {
  applyLoginItem(getSettings().backgroundWorker === true);
  onSettingsSaved((settings, patch) => {
    if ('launchAtLogin' in patch) startupTask.forgetFailure();
    applyLoginItem(settings.backgroundWorker === true);
  });
}
