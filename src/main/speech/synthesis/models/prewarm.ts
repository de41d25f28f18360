// Gets the voices of the user's languages ready, so that the first reply is not late.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { engineFor } from '../../../../shared/speech/voices.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { loadKokoro } from './kokoro-model.ts';
import { piperFilesFor, piperReady } from './piper-files.ts';

const log = logger('tts');

export async function prewarmVoices(): Promise<void> {
  const { agentVoice, language } = getSettings();
  if (!agentVoice) return;
  for (const code of resolveChoice(language).languages) {
    if (engineFor(code) !== 'piper' || piperReady(code)) continue;
    piperFilesFor(code).catch((error: unknown) =>
      log.warn(`the ${code} voice did not download: ${errorMessage(error)}`),
    );
  }
  if (!(await loadKokoro(false))) log.info('the voice will be tried again when it is first needed');
}
