// The language in which a meeting was held.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

/** From this share of Arabic words on, a meeting was held in Arabic. */
const ARABIC_SHARE = 0.3;

/** Two letters. */
export function meetingLanguage({ language = '', segments }: Pick<Wrap, 'language' | 'segments'>): string {
  const code = language.trim().toLowerCase().slice(0, 2);
  if (/^[a-z]{2}$/.test(code)) return code;
  const words = segments.flatMap(({ text }) => splitWords(text));
  return words.length > 0 && words.filter(hasArabic).length >= ARABIC_SHARE * words.length ? 'ar' : 'en';
}
