// The interface language in the small windows, which stay left to right in every language.
import { useCallback, type ReactNode } from 'react';
import { useLiveSettings } from '../data/use-settings.ts';
import { LanguageProvider } from './language-provider.tsx';
import type { Translate } from './phrase.ts';
import { translateFor } from './ui-language.ts';

/** English until the settings have been read. */
export function SmallWindowLanguage({ children }: { children: ReactNode }) {
  const { settings } = useLiveSettings();
  return (
    <LanguageProvider language={settings?.uiLanguage} applyToDocument={false}>
      {children}
    </LanguageProvider>
  );
}

/** For a window that keeps the language itself, whatever stands around it. */
export function useSettingsTranslate(): Translate {
  const language = useLiveSettings().settings?.uiLanguage;
  return useCallback((text, values) => translateFor(language, text, values), [language]);
}
