// Gets the voices of the user's languages ready, so that the first reply is not late.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { loadKokoro } from './kokoro-model.ts';
import { languagesWithoutVoice } from './own-voices.ts';
import { piperFilesFor } from './piper-files.ts';

const log = logger('tts');

export async function prewarmVoices(): Promise<void> {
  if (!getSettings().agentVoice) return;
  for (const code of languagesWithoutVoice()) {
    piperFilesFor(code).catch((error: unknown) =>
      log.warn(`the ${code} voice did not download: ${errorMessage(error)}`),
    );
  }
  if (!(await loadKokoro(false))) log.info('the voice will be tried again when it is first needed');
}
