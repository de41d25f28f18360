// The one language in which everything about a meeting is written: the one that was chosen for it or heard most in it. Of a
// meeting where neither is known, Arabic from three words in ten on, and else English.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { languageInfo } from '../../../../shared/language/languages.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';

const IN_ARABIC = serverPrompt('meet-summary-lang-ar', 1);
const IN_ENGLISH = serverPrompt('meet-summary-lang-en', 1);

const ARABIC_SHARE = 0.3;

export function isInArabic(texts: readonly string[]): boolean {
  const words = texts.flatMap(splitWords);
  return words.length > 0 && words.filter(hasArabic).length >= ARABIC_SHARE * words.length;
}

/** Two letters. */
export function meetingLanguage({ language = '', segments }: Pick<Wrap, 'language' | 'segments'>): string {
  const code = language.trim().toLowerCase().slice(0, 2);
  if (/^[a-z]{2}$/.test(code)) return code;
  return isInArabic(segments.map(({ text }) => text)) ? 'ar' : 'en';
}

export function languageName(language: string): string {
  return languageInfo(language)?.label ?? language;
}

/** Tells a model which language to write in. */
export function writeIn(language: string): string {
  if (language === 'ar') return IN_ARABIC;
  return language === 'en' ? IN_ENGLISH : `Write in ${languageName(language)}.`;
}
