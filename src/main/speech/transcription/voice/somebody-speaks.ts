// Whether somebody speaks in a recording. Asked where the provider heard no words, which may be its failure.
import { join } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { WorkerError } from '../../../core/workers/client.ts';
import { IdleWorker } from '../../../core/workers/idle-worker.ts';
import type { DictationClip } from '../clip.ts';
import { decodeRecording } from '../slots.ts';
import type { VoiceCheckApi } from './voice-check.worker.ts';

/** Half a second at 16 kHz. */
const ENOUGH_SAMPLES = 8000;
const TOO_BUSY: readonly WorkerError['reason'][] = ['timeout', 'not-started'];

const worker = new IdleWorker<VoiceCheckApi>('voice-check', {
  startMs: 5 * SECOND_MS,
  answerMs: 10 * SECOND_MS,
  idleMs: 20 * SECOND_MS,
});

export const stopVoiceCheck = worker.stop;

export function voiceModelPath(): string {
  return join(platform().app.paths.root, 'resources/wake/silero_vad.onnx');
}

/** False where that cannot be found out, but true where the computer was only too busy: words that were said must not go. */
export async function somebodySpeaks({
  pcm,
  audioBuffer,
  heardSpeech,
}: Pick<DictationClip, 'pcm' | 'audioBuffer' | 'heardSpeech'>): Promise<boolean> {
  if (heardSpeech === false) return false;
  try {
    const samples = pcm?.length ? pcm : await decodeRecording.current?.(audioBuffer);
    if (!samples || samples.length < ENOUGH_SAMPLES) return false;
    return (await worker.ask('voiced', { model: voiceModelPath(), samples })) >= ENOUGH_SAMPLES;
  } catch (error) {
    logger('transcribe').warn(`no check for a voice: ${errorMessage(error)}`);
    return error instanceof WorkerError && TOO_BUSY.includes(error.reason);
  }
}
