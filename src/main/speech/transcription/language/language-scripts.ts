// Keeps the transcription's script guard in step with the dictation languages and the pin.
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { cleanPin, languagesForGuard } from '../../../../shared/language/pin.ts';
import { allowedScripts } from '../../../../shared/language/scripts.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { setAllowedScripts } from '../allowed-scripts.ts';

const log = logger('language');

/** Call at start-up and after the languages or the pin changed. On a failure the guard keeps the scripts it had. */
export function applyLanguageScripts(): void {
  try {
    const { language, languagePin } = getSettings();
    const { mode, languages } = resolveChoice(language);
    setAllowedScripts(allowedScripts({ languages: languagesForGuard(languages, cleanPin(languagePin)) }));
    const how = mode === 'pinned' ? `pinned to ${languages[0]}` : 'auto-detected per clip';
    log.info(`dictating in ${languages.join(', ')} — ${how}`);
  } catch (error) {
    log.error('could not read the dictation languages:', error);
  }
}
