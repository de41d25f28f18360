// Turns the answers given during onboarding into settings.
import { oneOf } from '../basics/records.ts';
import { MAX_ENABLED_LANGUAGES, type LanguageMode, type LanguageSetting } from '../language/languages.ts';
import type { CorrectionMode } from '../settings/settings.ts';

export const DICTATION_MODES: readonly CorrectionMode[] = ['instant', 'fast', 'deep'];

export function initialDictationMode(value: unknown): CorrectionMode {
  return oneOf(value, DICTATION_MODES, 'instant');
}

/** The language block for someone who speaks these languages. `singleMode` applies when there is only one. */
export function withSpokenLanguages(
  block: LanguageSetting | undefined,
  spoken: readonly string[],
  singleMode: LanguageMode = 'pinned',
): LanguageSetting {
  const [primary = 'en', ...others] = [...new Set(spoken)].slice(0, MAX_ENABLED_LANGUAGES);
  const several = others.length > 0;
  return {
    ...block,
    languages: [primary, ...others],
    mode: several ? 'auto' : singleMode,
    primary,
    secondary: others[0] ?? primary,
    autoDetectCodeSwitch: several,
  };
}
