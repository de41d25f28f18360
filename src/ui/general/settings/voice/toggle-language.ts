// Turning one dictation language on or off, in Settings and in the welcome.
import { MAX_ENABLED_LANGUAGES, type LanguageCode } from '../../../../shared/language/languages.ts';

/** The same list comes back when the change would leave no language, or one too many. */
export function toggleLanguage(chosen: LanguageCode[], code: LanguageCode): LanguageCode[] {
  if (chosen.includes(code)) return chosen.length > 1 ? chosen.filter((other) => other !== code) : chosen;
  return chosen.length < MAX_ENABLED_LANGUAGES ? [...chosen, code] : chosen;
}
