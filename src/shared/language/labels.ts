// How languages and the current language mode are named in menus, in English and in Arabic.
import { languageInfo, resolveChoice, type LanguageCode, type LanguageSetting } from './languages.ts';
import type { LanguagePin } from './pin.ts';

const MENU_WORDS = {
  en: {
    title: 'Dictation language',
    auto: 'Auto',
    autoChoice: 'Auto (your languages)',
    only: '{language} only',
    next: 'next dictation',
    others: 'Other languages',
    once: 'Only for the next dictation',
    picker: 'Choose with the keyboard…',
  },
  ar: {
    title: 'لغة الإملاء',
    auto: 'تلقائي',
    autoChoice: 'تلقائي (لغاتك)',
    only: '{language} بس',
    next: 'الإملاء الجاي بس',
    others: 'لغات تانية',
    once: 'للإملاء الجاي بس',
    picker: 'اختار بالكيبورد…',
  },
} as const;

export type MenuWord = keyof typeof MENU_WORDS.en;

const BADGES = new Map([
  ['ar', 'ع'],
  ['zh', '中'],
  ['ja', '日'],
  ['hi', 'हि'],
]);
const NAMES_IN_ARABIC: Partial<Record<LanguageCode, string>> = { ar: 'العربي', en: 'الإنجليزي' };

/** The short mark that the dictation bar shows for a pin. */
export function pinBadge(code: string): string {
  return BADGES.get(code) ?? code.toUpperCase();
}

export function menuWord(uiLanguage: string | undefined, key: MenuWord): string {
  return MENU_WORDS[uiLanguage === 'ar' ? 'ar' : 'en'][key];
}

export function languageName(code: string, uiLanguage?: string): string {
  const language = languageInfo(code);
  if (!language) return code;
  return uiLanguage === 'ar' ? (NAMES_IN_ARABIC[language.code] ?? language.native) : language.label;
}

/** "Auto: English + Arabic", or "Arabic only (next dictation)". */
export function modeLabel(
  setting: LanguageSetting | undefined,
  pin: LanguagePin | null,
  uiLanguage = 'en',
): string {
  if (!pin) {
    const names = resolveChoice(setting).languages.map((code) => languageName(code, uiLanguage));
    return `${menuWord(uiLanguage, 'auto')}: ${names.join(' + ')}`;
  }
  const only = menuWord(uiLanguage, 'only').replace('{language}', languageName(pin.code, uiLanguage));
  return pin.scope === 'once' ? `${only} (${menuWord(uiLanguage, 'next')})` : only;
}
