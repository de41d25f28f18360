// The languages a user can dictate in, and reading the user's choice among them.
import { asTrimmed } from '../basics/records.ts';

export type LanguageCode = 'en' | 'ar' | 'es' | 'fr' | 'de' | 'zh' | 'ja' | 'hi';
export type ScriptName = 'Latin' | 'Arabic' | 'Han' | 'Hiragana' | 'Katakana' | 'Devanagari';
export type LanguageMode = 'auto' | 'pinned';

export interface DictationLanguage {
  code: LanguageCode;
  label: string;
  native: string;
  /** The main script first. */
  scripts: readonly [ScriptName, ...ScriptName[]];
  rtl?: true;
  caveat?: string;
}

/** The `language` block of the settings, as stored. Read it through `resolveChoice`. */
export interface LanguageSetting {
  mode?: LanguageMode;
  languages?: string[];
  /** With `secondary`, the older form of `languages`. */
  primary?: string;
  secondary?: string;
  autoDetectCodeSwitch?: boolean;
  translateMode?: boolean;
  target?: string;
  /** By code, how often the user corrected a detected language. */
  corrections?: Record<string, number>;
}

export interface LanguageChoice {
  /** "pinned": the recogniser is told the language. */
  mode: LanguageMode;
  languages: LanguageCode[];
}

export const MAX_ENABLED_LANGUAGES = 3;

/** In the order of every list and menu. */
export const DICTATION_LANGUAGES: readonly DictationLanguage[] = [
  { code: 'en', label: 'English', native: 'English', scripts: ['Latin'] },
  {
    code: 'ar',
    label: 'Arabic',
    native: 'العربية',
    scripts: ['Arabic', 'Latin'],
    rtl: true,
    caveat:
      'Modern Standard Arabic is transcribed well. Dialects — Egyptian, Levantine, Gulf, and Darija especially — are much weaker, and Darija mixes French and Spanish in ways no single language setting covers. Arabic has no capital letters, so none are corrected.',
  },
  { code: 'es', label: 'Spanish', native: 'Español', scripts: ['Latin'] },
  { code: 'fr', label: 'French', native: 'Français', scripts: ['Latin'] },
  {
    code: 'de',
    label: 'German',
    native: 'Deutsch',
    scripts: ['Latin'],
    caveat: 'Compound words are written down, but their spelling is not checked yet.',
  },
  {
    code: 'zh',
    label: 'Chinese',
    native: '中文',
    scripts: ['Han', 'Latin'],
    caveat:
      'Written without spaces, so single words are not corrected. Punctuation marks are as wide as the characters.',
  },
  {
    code: 'ja',
    label: 'Japanese',
    native: '日本語',
    scripts: ['Han', 'Hiragana', 'Katakana', 'Latin'],
    caveat:
      'Written without spaces, so single words are not corrected. Punctuation marks are as wide as the characters.',
  },
  {
    code: 'hi',
    label: 'Hindi',
    native: 'हिन्दी',
    scripts: ['Devanagari', 'Latin'],
    caveat: 'Real Hindi speech mixes a lot of English. Enable English alongside it rather than on its own.',
  },
];

export function languageInfo(code: unknown): DictationLanguage | null {
  return DICTATION_LANGUAGES.find((language) => language.code === code) ?? null;
}

export function isDictationLanguage(value: unknown): value is LanguageCode {
  return languageInfo(value) !== null;
}

/** Reads what it can of a stored setting, and falls back to English. */
export function resolveChoice(setting?: LanguageSetting | null): LanguageChoice {
  const stored = Array.isArray(setting?.languages)
    ? setting.languages
    : [setting?.primary, setting?.secondary];
  const known = [...new Set(stored)].filter(isDictationLanguage).slice(0, MAX_ENABLED_LANGUAGES);
  const languages: LanguageCode[] = known.length > 0 ? known : ['en'];
  return { mode: languages.length === 1 && setting?.mode === 'pinned' ? 'pinned' : 'auto', languages };
}

/** The language that the recogniser is told; empty lets it detect one. */
export function transcribeLanguage(choice: LanguageChoice): LanguageCode | '' {
  return choice.mode === 'auto' ? '' : (choice.languages[0] ?? 'en');
}

/** Recognisers report a language by its code or by its English name. */
export function normaliseDetectedLanguage(value: unknown): string {
  const reported = asTrimmed(value).toLowerCase();
  return DICTATION_LANGUAGES.find((language) => language.label.toLowerCase() === reported)?.code ?? reported;
}

export function detectionIsAllowed(detected: unknown, choice: LanguageChoice): boolean {
  const code = normaliseDetectedLanguage(detected);
  return code === '' || choice.mode === 'pinned' || choice.languages.some((language) => language === code);
}
