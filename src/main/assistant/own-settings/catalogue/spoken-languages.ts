// The entry for the languages that the user dictates in.
import { asList, toText } from '../../../../shared/basics/records.ts';
import {
  DICTATION_LANGUAGES,
  languageInfo,
  type LanguageCode,
  MAX_ENABLED_LANGUAGES,
  resolveChoice,
} from '../../../../shared/language/languages.ts';
import { withSpokenLanguages } from '../../../../shared/onboarding/choices.ts';
import { placed } from './builders.ts';
import { refuse, type Parsed, type SettingEntry } from './entry.ts';
import { sameName, words } from './names.ts';

const BETWEEN = /\s*(?:[,;/&+]|\b(?:and|plus)\b)\s*/i;
const LABELS = DICTATION_LANGUAGES.map(({ label }) => label).join(', ');

export function readLanguages(input: unknown): Parsed<LanguageCode[]> {
  const parts = Array.isArray(input) ? input.map(toText) : toText(input).split(BETWEEN);
  const chosen = new Set<LanguageCode>();
  for (const part of parts.map((text) => text.trim()).filter((text) => words(text))) {
    const language = DICTATION_LANGUAGES.find(({ code, label, native }) =>
      [code, label, native].some((name) => sameName(name, part)),
    );
    if (!language) return refuse(`Dorvane cannot dictate in "${part}". It can do ${LABELS}.`);
    chosen.add(language.code);
  }
  if (chosen.size === 0) return refuse('Say which languages.');
  return chosen.size > MAX_ENABLED_LANGUAGES
    ? refuse(`At most ${MAX_ENABLED_LANGUAGES} languages can be on at once.`)
    : { ok: true, value: [...chosen] };
}

export const languagesSetting: SettingEntry = {
  ...placed({
    id: 'dictation.languages',
    label: 'Dictation languages',
    pane: 'voice-and-languages',
    names:
      '(?:dictation|dictate|speak|speaking|spoken|talk) (?:in )?languages?|languages? (?:i|you) (?:dictate|speak)|dictate in',
  }),
  accepts: `up to ${MAX_ENABLED_LANGUAGES} of ${LABELS}`,
  read: ({ language }) => resolveChoice(language).languages,
  show: (value) =>
    asList(value)
      .map((code) => languageInfo(code)?.label ?? toText(code))
      .join(', '),
  parse: readLanguages,
  patch(value, { language }) {
    const chosen = asList(value).map(toText);
    return {
      language: withSpokenLanguages(
        language,
        chosen,
        chosen.length > 1 ? 'auto' : resolveChoice(language).mode,
      ),
    };
  },
};
