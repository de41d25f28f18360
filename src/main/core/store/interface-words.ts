// For the sentences that the program itself puts in front of the user from here, rather than from a page.
import { amongArabic } from '../../../shared/language/interface-text.ts';
import { localForm } from '../../../shared/language/local-times.ts';
import {
  fillPlaceholders,
  type Said,
  type TextValues,
  translatedValues,
} from '../../../shared/language/said.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { getSettings } from './settings.ts';

/**
 * Puts the texts of a table into the language of the interface, with their values. What was said elsewhere may have no
 * row, and is then shown in English.
 */
export function wordedBy<Text extends string>(
  arabic: Readonly<Record<Text, string>>,
): (text: Text | Said, values?: TextValues) => string {
  const rows = new Map<string, string>(Object.entries(arabic));
  const inWords = (text: string | Said, values?: TextValues): string => {
    if (typeof text !== 'string') return inWords(text.text, text.values);
    const language = uiLanguageOf(getSettings());
    const row = localForm(text, language) ?? (language === 'ar' ? rows.get(text) : undefined);
    const shown = values && translatedValues(values, inWords);
    return row === undefined
      ? fillPlaceholders(text, shown)
      : fillPlaceholders(row, shown && amongArabic(shown));
  };
  return inWords;
}
