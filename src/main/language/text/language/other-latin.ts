// The passes that know only English must keep off the other languages that share its alphabet.
import { languageInfo } from '../../../../shared/language/languages.ts';

/**
 * Its words would read as English gibberish or hesitations. So would those of a language that nobody can choose for
 * dictation but that the recogniser hears in a meeting, such as Italian.
 */
export function isOtherLatinLanguage(code: string | undefined): boolean {
  const [language = ''] = code?.toLowerCase().split(/[-_]/) ?? [];
  // "und" is a language that could not be told.
  if (['', 'en', 'und'].includes(language)) return false;
  const info = languageInfo(language);
  return !info || info.scripts[0] === 'Latin';
}
