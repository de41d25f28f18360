// The full Whisper model reads Arabic dialects far better than the fast one, so Arabic is read again by it.
import { lettersOf } from '../../../../shared/language/scripts.ts';

export const ARABIC_MODEL = 'whisper-large-v3';

const MIN_ARABIC_SHARE = 0.6;
const ARABIC_LETTER = /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF]/;
const MAX_UNKNOWN_NAME_CHARS = 8;

const NAMES = new Map(
  Object.entries({
    arabic: 'ar',
    english: 'en',
    persian: 'fa',
    farsi: 'fa',
    urdu: 'ur',
    pashto: 'ps',
    hebrew: 'he',
    maltese: 'mt',
    kurdish: 'ku',
    sindhi: 'sd',
    french: 'fr',
    spanish: 'es',
    german: 'de',
    turkish: 'tr',
    hindi: 'hi',
    italian: 'it',
    portuguese: 'pt',
    russian: 'ru',
    chinese: 'zh',
    japanese: 'ja',
  }),
);

/** The code for a language's English name. A code stays as it is. */
export function isoLanguage(nameOrCode: string | null | undefined): string {
  const name = nameOrCode?.trim().toLowerCase() ?? '';
  return NAMES.get(name) ?? name.slice(0, MAX_UNKNOWN_NAME_CHARS);
}

/** A second reading replaces the first only when it is Arabic and has not lost half the speech. */
export function acceptSecondPass(firstText: string, secondText: string): boolean {
  const letters = lettersOf(secondText);
  const arabic = letters.filter((letter) => ARABIC_LETTER.test(letter));
  return (
    arabic.length / letters.length >= MIN_ARABIC_SHARE &&
    secondText.trim().length >= firstText.trim().length / 2
  );
}
