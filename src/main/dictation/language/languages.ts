// What the passes over a dictation's text need to know of its language.
import { resolveChoice } from '../../../shared/language/languages.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { habitLanguage } from '../../../shared/transcription/habit-language.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { singlePinnedLanguage } from '../../language/text/language/language-pin.ts';
import { isOtherLatinLanguage } from '../../language/text/language/other-latin.ts';

type LanguageSettings = Pick<Settings, 'language'>;

function enabledLanguages({ language }: LanguageSettings): string[] {
  return resolveChoice(language).languages;
}

/** Null unless the user dictates in exactly one language. */
export function pinnedLanguage(settings: LanguageSettings): string | null {
  return singlePinnedLanguage(enabledLanguages(settings)) ?? null;
}

/**
 * The user's only language wins over the one that the recogniser reports. Otherwise text that may be Spanish, French or
 * German is taken to be: the English passes would cut it as noise.
 */
export function languageForPasses(settings: LanguageSettings, known?: string | null): string | undefined {
  return pinnedLanguage(settings) ?? (known || enabledLanguages(settings).find(isOtherLatinLanguage));
}

/** The language of the user's recent dictations; empty when there is no such habit. */
export function usualLanguage(settings: LanguageSettings): string {
  const texts = readData().transcripts.map(({ correctedText, rawText }) => correctedText || rawText);
  return habitLanguage(texts, enabledLanguages(settings));
}
