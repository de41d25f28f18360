// Whether everything can be read aloud that the user speaks: the usual voice is not the one of every language.
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { joined, type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import type { SpareVoice, VoiceStatus } from '../../../../shared/speech/voice-status.ts';
import { LANGUAGE_VOICES, voicesFor } from '../../../../shared/speech/voices.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { voiceStatus, warmVoice } from './kokoro-model.ts';
import { piperFilesFor, piperReady } from './piper-files.ts';
import { megabytes } from './voice-cache.ts';

/** The user's languages whose own voice is not on disk. */
export function languagesWithoutVoice(): string[] {
  const { languages } = resolveChoice(getSettings().language);
  return languages.filter((code) => voicesFor(code)?.piper && !piperReady(code));
}

/** Those of the user's own languages would only be fetched again. */
export function spareVoices(): SpareVoice[] {
  const own: readonly string[] = resolveChoice(getSettings().language).languages;
  return LANGUAGE_VOICES.flatMap(({ code, label, piper }) =>
    piper && !own.includes(code) && piperReady(code)
      ? { code, label, megabytes: megabytes(piper.approxBytes) }
      : [],
  );
}

function missingVoice(code: string): Said {
  const { label = code, piper } = voicesFor(code) ?? {};
  const language = said(label);
  return joined([
    said('The voice for {language} is not downloaded yet — about {size} MB, once.', {
      language,
      size: megabytes(piper?.approxBytes ?? 0),
    }),
    isWindows()
      ? said('Until then the Windows voice is used.')
      : said('Until then {language} is not read aloud.', { language }),
  ]);
}

/** "ready" once each of the user's languages has its voice. */
export function ownVoiceStatus(): VoiceStatus {
  const status = voiceStatus();
  const missing = status.state === 'ready' ? languagesWithoutVoice() : [];
  return missing.length > 0
    ? { ...status, state: 'missing', message: joined(missing.map(missingVoice)) }
    : status;
}

export async function fetchOwnVoices(): Promise<OkResult<Sayable>> {
  const usual = await warmVoice();
  try {
    for (const code of languagesWithoutVoice()) await piperFilesFor(code);
    return usual;
  } catch (error) {
    return usual.ok ? { ok: false, message: sentenceOf(error) } : usual;
  }
}
