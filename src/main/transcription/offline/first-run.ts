// Someone who has set up no speech provider must still be able to dictate.
import fs from 'node:fs';
import { BASE_MODEL } from '../../../shared/transcription/local-models.ts';
import { hasSpeechProvider } from '../../core/account/local-api/process.ts';
import { logger } from '../../core/log/logger.ts';
import { settingsPath } from '../../core/store/settings-file.ts';
import { setSettings } from '../../core/store/settings.ts';

/** Must come before the first read of the settings, which creates the file that marks an earlier run. */
export function chooseFirstRecogniser(): void {
  if (fs.existsSync(settingsPath()) || hasSpeechProvider()) return;
  setSettings({ transcription: 'local', localModel: BASE_MODEL });
  logger('offline').info('no speech provider is set up — dictation will be transcribed on this computer');
}
