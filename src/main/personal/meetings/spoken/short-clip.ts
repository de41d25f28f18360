// What the user says to a meeting's pages: a name, or the answer to a question.
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { enqueueTranscribe } from '../../../dictation/transcribe-queue.ts';
import { transcribe } from '../../../speech/transcription/transcribe.ts';

/** Empty for silence and after a failure. `what` names it in the log. */
export async function wordsOfClip(audio: Uint8Array, mimeType: string, what: string): Promise<string> {
  if (!(audio instanceof Uint8Array)) throw new TypeError('A recording must be bytes.');
  const clip = { audioBuffer: audio, mimeType, durationMs: 0, formatMode: 'prose' } as const;
  try {
    const { text } = await enqueueTranscribe(() => transcribe(getSettings(), clip));
    return text.trim();
  } catch (error) {
    logger('meet').error(`could not transcribe ${what}:`, error);
    return '';
  }
}
