// Guesses a text's language.
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import { countMatches } from '../../../../shared/text/strings.ts';

const CHARACTERS_READ = 4000;
const MIN_ARABIC_SHARE = 0.3;

/** "ar" or "en"; the fallback for a text without letters of either. */
export function detectLang(text: string, fallback = 'en'): string {
  const start = text.slice(0, CHARACTERS_READ);
  const arabic = countMatches(start, new RegExp(ARABIC_CHARACTER, 'g'));
  const latin = countMatches(start, /[a-z]/gi);
  if (arabic + latin === 0) return fallback;
  return arabic / (arabic + latin) > MIN_ARABIC_SHARE ? 'ar' : 'en';
}
