// Someone who has set up no speech provider must still be able to dictate.
import { BASE_MODEL } from '../../../../shared/transcription/local-models.ts';
import { localSetUp } from '../../../core/account/local-api/process.ts';
import { logger } from '../../../core/log/logger.ts';
import { setSettings } from '../../../core/store/settings.ts';

/** For a first run only: afterwards the choice is the user's. */
export function chooseFirstRecogniser(): void {
  if (localSetUp()?.speech !== false) return;
  setSettings({ transcription: 'local', localModel: BASE_MODEL });
  logger('offline').info('no speech provider is set up — dictation will be transcribed on this computer');
}
