// A question that was said into a field.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asString } from '../../../shared/basics/records.ts';
import { said, type Sayable } from '../../../shared/language/said.ts';
import { logger } from '../../core/log/logger.ts';
import { GroqAuthError } from '../../core/routes/retry-rules.ts';
import { getSettings } from '../../core/store/settings.ts';
import { enqueueTranscribe } from '../../dictation/transcribe-queue.ts';
import { describeTranscribeFailure } from '../../speech/transcription/failure.ts';
import { hasNoRecogniser, transcribe } from '../../speech/transcription/transcribe.ts';

const log = logger('ask');

export interface SpokenQuestion {
  ok: boolean;
  /** Empty for silence. */
  text: string;
  /** Why it could not be turned into text, as a clause. */
  reason?: Sayable;
}

function reasonOf(error: unknown): Sayable {
  if (hasNoRecogniser()) return said('speech-to-text is not set up');
  return error instanceof GroqAuthError ? error.said : describeTranscribeFailure(error).reason;
}

export async function readSpokenQuestion(audio: unknown, mimeType: unknown): Promise<SpokenQuestion> {
  if (!(audio instanceof Uint8Array)) return { ok: false, text: '' };
  if (audio.length === 0) return { ok: true, text: '' };
  const clip = {
    audioBuffer: audio,
    mimeType: asString(mimeType) || 'audio/webm',
    durationMs: 0,
    formatMode: 'prose',
  } as const;
  try {
    const { text } = await enqueueTranscribe(() => transcribe(getSettings(), clip));
    return { ok: true, text: text.trim() };
  } catch (error) {
    log.error('the spoken question could not be transcribed:', errorMessage(error));
    return { ok: false, text: '', reason: reasonOf(error) };
  }
}
