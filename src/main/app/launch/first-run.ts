// Only a missing settings file marks a first run, and the first read of the settings creates it.
import { writeBlankProviderSettings } from '../../core/account/local-api/blank-settings.ts';
import { platform } from '../../../platform/current.ts';
import { hasSettings } from '../../core/store/settings-file.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { withSpokenLanguages } from '../../../shared/onboarding/choices.ts';
import { chooseFirstRecogniser } from '../../speech/transcription/register.ts';
import { noteLaunch } from '../../shell/updates/register.ts';
import { runSteps } from '../steps.ts';

/** Whoever reads Arabic need not find their way through English first, and is taken to speak it. */
function speakTheirLanguage(): void {
  if (!platform().app.locale().startsWith('ar')) return;
  setSettings({ uiLanguage: 'ar', language: withSpokenLanguages(getSettings().language, ['ar'], 'auto') });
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
