// A pin forces one dictation language, for the next dictation or until changed. It never alters the stored choice.
import { asRecord } from '../basics/records.ts';
import { isDictationLanguage, type LanguageCode, type LanguageSetting } from './languages.ts';

export type PinScope = 'once' | 'sticky';

export interface LanguagePin {
  code: LanguageCode;
  scope: PinScope;
}

/** Null for "auto", and for anything else that is not a language. */
export function pinFor(value: unknown, scope: PinScope): LanguagePin | null {
  return isDictationLanguage(value) ? { code: value, scope } : null;
}

export function cleanPin(value: unknown): LanguagePin | null {
  const { code, scope } = asRecord(value);
  return pinFor(code, scope === 'once' ? 'once' : 'sticky');
}

function pinnedLanguageSetting(setting: LanguageSetting, pin: LanguagePin | null): LanguageSetting {
  if (!pin) return setting;
  const { code } = pin;
  return {
    ...setting,
    mode: 'pinned',
    languages: [code],
    primary: code,
    secondary: code,
    autoDetectCodeSwitch: false,
  };
}

/** The settings as a dictation must read them. */
export function withPin<T extends { language: LanguageSetting; languagePin: unknown }>(settings: T): T {
  const pin = cleanPin(settings.languagePin);
  return pin ? { ...settings, language: pinnedLanguageSetting(settings.language, pin) } : settings;
}

/** The pin that remains once a dictation is done. */
export function afterDictation(pin: LanguagePin | null): LanguagePin | null {
  return pin?.scope === 'sticky' ? pin : null;
}

export function languagesForGuard(
  languages: readonly LanguageCode[],
  pin: LanguagePin | null,
): LanguageCode[] {
  return pin ? [pin.code] : [...languages];
}
