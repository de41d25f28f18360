// Guesses a text's language, and tells which languages run from right to left.
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import { countMatches } from '../../../../shared/text/strings.ts';

const RTL_LANGUAGE = /^(?:ar|fa|ur|he|iw|ps|sd|ug|yi|ckb|dv)(?![\p{L}\p{N}_])/iu;
const CHARACTERS_READ = 4000;
const MIN_ARABIC_SHARE = 0.3;

export function isRtlLang(code: string | undefined): boolean {
  return RTL_LANGUAGE.test(code ?? '');
}

/** "ar" or "en"; the fallback for a text without letters of either. */
export function detectLang(text: string, fallback = 'en'): string {
  const start = text.slice(0, CHARACTERS_READ);
  const arabic = countMatches(start, new RegExp(ARABIC_CHARACTER, 'g'));
  const latin = countMatches(start, /[a-z]/gi);
  if (arabic + latin === 0) return fallback;
  return arabic / (arabic + latin) > MIN_ARABIC_SHARE ? 'ar' : 'en';
}
