// Decides with which voice each piece of a text is spoken.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { DEFAULT_LANGUAGE, engineFor, espeakFor, voiceIdFor } from '../../../../shared/speech/voices.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { languageRuns, type LanguageRun } from '../text/language-runs.ts';
import type { PiperFiles, SpeakRequest } from '../worker/protocol.ts';

/** The user's first dictation language. */
export function primaryLanguage(): string {
  return orElse(() => resolveChoice(getSettings().language).languages[0], undefined) ?? DEFAULT_LANGUAGE;
}

export function runsOf(text: string): LanguageRun[] {
  return languageRuns(text, primaryLanguage());
}

export function needsKokoro(runs: readonly LanguageRun[]): boolean {
  return runs.some(({ language }) => engineFor(language) === 'kokoro');
}

/** Everything about a request but its words. Undefined where no local voice can speak the language. */
export function localVoice(
  language: string,
  wanted: string,
  speed: number,
  files: PiperFiles | null,
): Omit<SpeakRequest, 'text'> | undefined {
  const engine = engineFor(language);
  const voice = voiceIdFor(language, wanted);
  if (engine === 'windows' || !espeakFor(language) || !voice) return undefined;
  if (engine === 'kokoro') return { engine, voice, speed, language };
  return files ? { engine, voice, speed, language, files } : undefined;
}
