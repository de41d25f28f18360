// The passes that know only English must keep off the other languages that share its alphabet.
import { languageInfo } from '../../../../shared/language/languages.ts';

/** Spanish, French or German, whose words would read as English gibberish or hesitations. */
export function isOtherLatinLanguage(code: string | undefined): boolean {
  return code !== 'en' && languageInfo(code)?.scripts[0] === 'Latin';
}
