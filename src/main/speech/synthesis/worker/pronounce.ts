// The phonemes of a mixed text, each stretch of it in its own language.
import { DEFAULT_LANGUAGE, espeakFor } from '../../../../shared/speech/voices.ts';
import { languageRuns } from '../text/language-runs.ts';
import { phonemise, type Stretch } from './phonemes.ts';

export interface SpokenStretch extends Stretch {
  language: string;
}

/** A British voice needs British phonemes. */
function espeakVoice(language: string, voice: string): string | undefined {
  return language === DEFAULT_LANGUAGE && voice.startsWith('b') ? 'en' : espeakFor(language);
}

export async function pronounce(text: string, language: string, voice = ''): Promise<SpokenStretch[]> {
  const stretches: SpokenStretch[] = [];
  for (const run of languageRuns(text, language)) {
    const espeak = espeakVoice(run.language, voice);
    if (!espeak) continue;
    for (const stretch of await phonemise(run.text, espeak))
      stretches.push({ ...stretch, language: run.language });
  }
  if (stretches.length === 0) throw new Error(`nothing to say: "${text.slice(0, 40)}"`);
  return stretches;
}
