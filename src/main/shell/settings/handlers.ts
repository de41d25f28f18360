// Bridge handlers of the settings and of what the platform offers.
import { platform } from '../../../platform/current.ts';
import { asNumber, toText } from '../../../shared/basics/records.ts';
import type { PlatformReport } from '../../../shared/bridge/channels/settings.ts';
import { isDictationLanguage } from '../../../shared/language/languages.ts';
import { readSettingsPatch } from '../../../shared/settings/read-patch.ts';
import { handle } from '../../core/bridge/handle.ts';
import { logger } from '../../core/log/logger.ts';
import { capabilityReport } from '../../core/machine/capabilities.ts';
import { dataLocations } from '../../core/machine/locations.ts';
import { currentMachine, detectLinuxTools } from '../../core/machine/machine.ts';
import { isLinux, isWindows } from '../../core/machine/os.ts';
import { isStorePackage } from '../../core/machine/store-package.ts';
import { contactEmail, siteOrigin } from '../../core/net/addresses.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { defaultSettings, getSettings, setSettings } from '../../core/store/settings.ts';
import { applySettingsChange } from '../../core/store/settings-effects.ts';
import { launchAtLoginStatus } from './launch-at-login/login-item.ts';

function noteLanguageCorrection(given: unknown): void {
  const code = toText(given).trim().toLowerCase();
  if (!isDictationLanguage(code)) return;
  const { language } = getSettings();
  const count = asNumber(language.corrections?.[code]) + 1;
  setSettings({ language: { ...language, corrections: { ...language.corrections, [code]: count } } });
  logger('language').info(`the user says that one was ${code} (corrected ${count}x)`);
}

async function reportPlatform(): Promise<PlatformReport> {
  await detectLinuxTools().catch(() => {});
  const { os, paths } = platform().app;
  return {
    os,
    store: isStorePackage(),
    capabilities: capabilityReport(),
    machine: currentMachine(),
    data: dataLocations(paths.userData, os, process.env, paths.home),
    site: siteOrigin(),
    contactEmail: contactEmail(),
  };
}

async function openMicrophoneSettings(): Promise<boolean> {
  if (!isWindows()) return false;
  await platform().shell.openExternal('ms-settings:privacy-microphone');
  return true;
}

async function openDataFolder(): Promise<boolean> {
  try {
    await platform().shell.openPath(dataPath());
    return true;
  } catch {
    return false;
  }
}

export function registerSettingsHandlers(): void {
  handle('settings:get', getSettings);
  handle('settings:set', (patch) =>
    applySettingsChange(readSettingsPatch(patch, defaultSettings(), getSettings())),
  );
  handle('settings:language-correction', noteLanguageCorrection);
  handle('platform:mic-access', () => (isLinux() ? 'granted' : platform().app.microphoneAccess()));
  handle('platform:launch-at-login', launchAtLoginStatus);
  handle('platform:open-mic-settings', openMicrophoneSettings);
  handle('platform:capabilities', reportPlatform);
  handle('platform:open-data', openDataFolder);
}
