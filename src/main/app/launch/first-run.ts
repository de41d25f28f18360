// Only a missing settings file marks a first run, and the first read of the settings creates it.
import { writeBlankProviderSettings } from '../../core/account/local-api/blank-settings.ts';
import { hasSettings } from '../../core/store/settings-file.ts';
import { chooseFirstRecogniser } from '../../speech/transcription/register.ts';
import { noteLaunch } from '../../shell/updates/register.ts';
import { runSteps } from '../steps.ts';

/** `noteLaunch` looks for that file too, and then reads the settings: so the answer is taken before it runs. */
export function noteLaunchAndFirstRun(): Promise<void> {
  const isFirstRun = !hasSettings();
  return runSteps(
    isFirstRun ? [noteLaunch, chooseFirstRecogniser, writeBlankProviderSettings] : [noteLaunch],
  );
}
