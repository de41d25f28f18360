// The main process's end of the speakers worker.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { IdleWorker } from '../../../core/workers/idle-worker.ts';
import type { AnalysedWindow, ChannelVoices } from '../voices/records.ts';
import { nameSpeakers, type NamedTranscript, type TranscriptToName } from './name-speakers.ts';
import type { SpeakersApi } from './speakers.worker.ts';

const worker = new IdleWorker<SpeakersApi>('speakers', {
  startMs: 20 * SECOND_MS,
  answerMs: MINUTE_MS,
  idleMs: MINUTE_MS,
});

/** Fewer lines than this are named here within a few milliseconds. */
const FEW_LINES = 300;
const WINDOWS_AT_ONCE = 50;

const inTurn = oneAtATime();

/** Null for a channel without a voice. */
export function clusterChannel(windows: readonly AnalysedWindow[]): Promise<ChannelVoices | null> {
  return inTurn(async () => {
    if (!windows.some(({ runs }) => runs.length > 0)) return null;
    for (let at = 0; at < windows.length; at += WINDOWS_AT_ONCE)
      await worker.ask('add', windows.slice(at, at + WINDOWS_AT_ONCE));
    const found = await worker.ask('cluster', undefined);
    return found.voices.length > 0 ? found : null;
  });
}

export async function nameTranscript(transcript: TranscriptToName): Promise<NamedTranscript> {
  const { segments, captions } = transcript;
  if (segments.length + captions.length > FEW_LINES) {
    try {
      return await worker.ask('name', transcript);
    } catch (error) {
      logger('meet').warn(`the speakers worker failed, so they are named here: ${errorMessage(error)}`);
    }
  }
  return nameSpeakers(transcript);
}

export const stopSpeakersWorker = worker.stop;
