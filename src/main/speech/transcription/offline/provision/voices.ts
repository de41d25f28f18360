// Fetches the read-aloud voices of the user's dictation languages, as far as space allows.
import { errorMessage, type OkResult } from '../../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../../shared/basics/failures.ts';
import { Slot } from '../../../../../shared/basics/slot.ts';
import { said, type Sayable } from '../../../../../shared/language/said.ts';
import { logger } from '../../../../core/log/logger.ts';
import { chooseVoices, MIB, type VoiceNeed } from '../fit.ts';
import { localDiskFacts } from '../model-folder.ts';
import { publishVoiceDownload } from './status.ts';

const log = logger('offline');

const NO_VOICE = said('The voice did not download. It will try again by itself.');

const PIPER_BYTES = 64 * MIB;
/** The model that puts the vowel marks into Arabic text. */
const TASHKEEL_BYTES = 5 * MIB;
const KOKORO_BYTES = 330 * MIB;

export interface ReadAloudVoices {
  engineFor(code: string): 'piper' | 'kokoro' | 'windows';
  /** The voice's files, or null while it is not on disk. */
  piperReady(code: string): object | null;
  /** Downloads the voice when it is not on disk. */
  piperFilesFor(code: string): Promise<unknown>;
  voiceStatus(): { state: 'missing' | 'damaged' | 'ready' };
  /** Downloads and loads the Kokoro voice. */
  warmVoice(): Promise<OkResult<Sayable>>;
}

/** Filled by speech output. While it is empty, no voice is needed. */
export const readAloudVoices = new Slot<ReadAloudVoices>('readAloudVoices');

interface MissingVoice extends VoiceNeed {
  fetch(): Promise<unknown>;
}

function missingVoices(voices: ReadAloudVoices, languages: readonly string[]): MissingVoice[] {
  const missing: MissingVoice[] = languages
    .filter((code) => voices.engineFor(code) === 'piper' && !voices.piperReady(code))
    .map((code) => ({
      id: `piper:${code}`,
      approxBytes: PIPER_BYTES + (code === 'ar' ? TASHKEEL_BYTES : 0),
      fetch: () => voices.piperFilesFor(code),
    }));
  if (
    languages.some((code) => voices.engineFor(code) === 'kokoro') &&
    voices.voiceStatus().state !== 'ready'
  ) {
    const fetch = async () => {
      const { ok, message } = await voices.warmVoice();
      if (!ok) throw new SaidError(message ?? '');
    };
    missing.push({ id: 'kokoro', approxBytes: KOKORO_BYTES, fetch });
  }
  return missing;
}

/** `reservedBytes` are still to come for the speech model. A voice that fails does not stop the next. */
export async function provisionVoices(
  languages: readonly string[],
  reservedBytes: number,
): Promise<{ failure: Sayable | null; skipped: boolean }> {
  const missing = readAloudVoices.current ? missingVoices(readAloudVoices.current, languages) : [];
  const chosen = chooseVoices(missing, localDiskFacts().freeBytes, reservedBytes);
  const skipped = missing.filter((voice) => !chosen.includes(voice));
  for (const { id } of skipped) log.info(`skipping the ${id} voice — not enough free space`);
  if (chosen.length > 0) publishVoiceDownload();

  let failure: Sayable | null = null;
  for (const voice of chosen) {
    try {
      await voice.fetch();
    } catch (error) {
      failure = error instanceof SaidError ? error.said : NO_VOICE;
      log.warn(`the ${voice.id} voice did not download: ${errorMessage(error)}`);
    }
  }
  return { failure, skipped: skipped.length > 0 };
}
