// Only a missing settings file marks a first run, and the first read of the settings creates it.
import { writeBlankProviderSettings } from '../../core/account/local-api/blank-settings.ts';
import { platform } from '../../../platform/current.ts';
import { hasSettings } from '../../core/store/settings-file.ts';
import { setSettings } from '../../core/store/settings.ts';
import { chooseFirstRecogniser } from '../../speech/transcription/register.ts';
import { noteLaunch } from '../../shell/updates/register.ts';
import { runSteps } from '../steps.ts';

/** Whoever reads Arabic need not find their way through English first. */
function speakTheirLanguage(): void {
  if (platform().app.locale().startsWith('ar')) setSettings({ uiLanguage: 'ar' });
}

/** `noteLaunch` looks for that file too, and then reads the settings: so the answer is taken before it runs. */
export function noteLaunchAndFirstRun(): Promise<void> {
  const isFirstRun = !hasSettings();
  return runSteps(
    isFirstRun
      ? [noteLaunch, speakTheirLanguage, chooseFirstRecogniser, writeBlankProviderSettings]
      : [noteLaunch],
  );
}
