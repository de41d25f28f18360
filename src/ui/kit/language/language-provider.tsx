// Gives the screens below it the interface language, its direction and the translate function.
import { createContext, use, useLayoutEffect, useMemo, type ReactNode } from 'react';
import type { ArabicRows, Translate } from './phrase.ts';
import { amongArabic } from '../../../shared/language/interface-text.ts';
import { fillPlaceholders, isSaid, type Said, translatedValues } from '../../../shared/language/said.ts';
import { findUiLanguage, translateFor, type UiLanguage } from './ui-language.ts';

type LanguageFacts = Pick<UiLanguage, 'code' | 'dir'>;

const LanguageContext = createContext<LanguageFacts & { t: Translate }>({
  code: 'en',
  dir: 'ltr',
  t: fillPlaceholders,
});

interface LanguageProviderProps {
  language: string | null | undefined;
  /** Off in the small windows, which stay left to right in every language. */
  applyToDocument?: boolean;
  children: ReactNode;
}

export function LanguageProvider({ language, applyToDocument = true, children }: LanguageProviderProps) {
  const { code, dir } = findUiLanguage(language);
  const value = useMemo(() => {
    const t: Translate = (text, values) => translateFor(code, text, values);
    return { code, dir, t };
  }, [code, dir]);

  useLayoutEffect(() => {
    if (!applyToDocument) return;
    document.documentElement.lang = code;
    document.documentElement.dir = dir;
  }, [code, dir, applyToDocument]);

  return <LanguageContext value={value}>{children}</LanguageContext>;
}

/** Words some texts of the screens below it in another way in Arabic, such as in a dialect. */
export function ArabicWording({ rows, children }: { rows: ArabicRows; children: ReactNode }) {
  const outer = use(LanguageContext);
  const value = useMemo(() => {
    const t: Translate = (text, values) => {
      if (typeof text !== 'string') return t(text.text, text.values);
      const row = outer.code === 'ar' ? rows[text] : undefined;
      if (row === undefined) return outer.t(text, values);
      return fillPlaceholders(row, values && amongArabic(translatedValues(values, t)));
    };
    return { ...outer, t };
  }, [outer, rows]);
  return <LanguageContext value={value}>{children}</LanguageContext>;
}

export function useTranslate(): Translate {
  return use(LanguageContext).t;
}

export function useUiLanguage(): LanguageFacts {
  return use(LanguageContext);
}

/** Translates what is said and passes anything else through, for labels that may be composed elements. */
export function useTranslateMaybe(): (content: ReactNode | Said) => ReactNode {
  const t = useTranslate();
  return (content) => (typeof content === 'string' || isSaid(content) ? t(content) : content);
}
