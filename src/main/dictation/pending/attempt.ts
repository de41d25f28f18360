// One try at transcribing a kept dictation, on this computer or in the cloud.
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { healSeams } from '../../speech/cleanup/seams/heal-seams.ts';
import { stitch } from '../../speech/cleanup/seams/stitch.ts';
import { speechReachable } from '../../core/account/local-api/process.ts';
import { logger } from '../../core/log/logger.ts';
import { groqTranscription } from '../../core/routes/model-routes.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { incognitoOn } from '../../core/store/incognito.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { enforceLanguagePin } from '../../language/text/language/language-pin.ts';
import { isOtherLatinLanguage } from '../../language/text/language/other-latin.ts';
import { describeRepairs, repairText } from '../../language/text/repair/repair-text.ts';
import { tidyText } from '../../language/text/tidy/tidy-text.ts';
import { transcribeWithGroq } from '../../speech/transcription/cloud/client.ts';
import { isUnmarked, writeAllMarks } from '../../speech/transcription/unmarked/write-marks.ts';
import { describeTranscribeFailure } from '../../speech/transcription/failure.ts';
import { localReady, transcribeLocally } from '../../speech/transcription/offline/recogniser.ts';
import { localCanStart } from '../../speech/transcription/offline/service.ts';
import { prepareLocal } from '../../speech/transcription/transcribe.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { decodeRecording } from '../../speech/transcription/slots.ts';
import { writeSpokenFormatting } from '../cleanup/local-passes.ts';
import { languageForPasses, pinnedLanguage } from '../language/languages.ts';
import type { KnownPiece } from '../../speech/cleanup/pieces/slots.ts';
import { readJobFile, removeJob, updateJob, type PendingDictationJob, type StoredPiece } from './jobs.ts';

const log = logger('offline');

export interface Attempted {
  /** Empty when the audio held no words. */
  text: string;
  route: 'cloud' | 'local';
}

function repaired(text: string, language: string | undefined): string {
  try {
    const result = repairText(text, { lexicon: lexicon(), language });
    if (result.changes.length === 0) return text;
    log.info(`repaired the recovered text — ${describeRepairs(result.changes)}`);
    return result.text.trim() ? result.text : text;
  } catch (error) {
    log.warn('could not repair the recovered text:', error);
    return text;
  }
}

function finished(stitched: string, settings: Settings): string {
  const language = languageForPasses(settings);
  const text = repaired(tidyText(stitched, { language }).text, language).trim();
  try {
    const asSaid = writeSpokenFormatting(text, settings, { dictionary: readData().dictionary });
    const lacksMarks = isUnmarked(stitched) && !isOtherLatinLanguage(language);
    const formatted = lacksMarks ? writeAllMarks(asSaid) : asSaid;
    return enforceLanguagePin(formatted, pinnedLanguage(settings)).text.trim();
  } catch (error) {
    log.warn('could not finish the recovered text:', error);
    return text;
  }
}

function partsOf({ index, hardCut, overlapMs }: StoredPiece, text: string): KnownPiece[] {
  return text.trim() ? [{ index, text, hardCut, overlapMs }] : [];
}

/** Null for a piece without samples that no page can decode just now. */
async function readSamples(id: string, { file, pcm }: StoredPiece): Promise<Float32Array | null> {
  if (!pcm) return (await decodeRecording.current?.(await readJobFile(id, file))) ?? null;
  // Copied, because a Buffer need not begin on a multiple of four bytes.
  return new Float32Array(new Uint8Array(await readJobFile(id, pcm)).buffer);
}

/** Null leaves the job untouched. */
async function onThisComputer(job: PendingDictationJob, settings: Settings): Promise<Attempted | null> {
  const parts = [...job.known];
  for (const piece of job.pieces) {
    try {
      const samples = await readSamples(job.id, piece);
      if (!samples) return null;
      parts.push(...partsOf(piece, await transcribeLocally(samples, job.language)));
    } catch (error) {
      log.warn(
        `job ${job.id} piece ${piece.index} did not transcribe on this computer: ${errorMessage(error)}`,
      );
      return null;
    }
  }
  return { text: finished(stitch(parts, { language: job.language }).text, settings), route: 'local' };
}

/** Asked before every upload: the user may change their mind while a long job goes up. */
function mayUpload(job: PendingDictationJob): boolean {
  if (dictationSettings().transcription === 'local') {
    log.info(
      `job ${job.id} is not being retried — transcription is set to this computer only, and recovering it would mean uploading audio the user was told stays here`,
    );
    return false;
  }
  return groqTranscription().key !== '' && speechReachable() && !incognitoOn();
}

/** Empty for a piece that is gone or will never transcribe. Null for one that is worth another try. */
async function transcribePiece(job: PendingDictationJob, piece: StoredPiece): Promise<string | null> {
  const name = `job ${job.id} piece ${piece.index}`;
  let audioBuffer: Uint8Array;
  try {
    audioBuffer = await readJobFile(job.id, piece.file);
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return '';
    log.warn(`could not read ${name} just now — keeping it:`, error);
    return null;
  }
  try {
    const { mimeType, durationMs } = piece;
    const clip = { audioBuffer, mimeType, durationMs, appContext: 'general', formatMode: 'prose' } as const;
    return await transcribeWithGroq(dictationSettings(job.language), clip);
  } catch (error) {
    job.lastError = errorMessage(error);
    const { retryable } = describeTranscribeFailure(error);
    log.warn(
      `${name} ${retryable ? 'still will not transcribe' : 'will never transcribe — dropping it'}:`,
      error,
    );
    return retryable ? null : '';
  }
}

/** The manifest goes first: audio is deleted only once its text is on disk. */
function keepProgress(job: PendingDictationJob, known: KnownPiece[], doneCount: number): void {
  if (!updateJob({ ...job, known, pieces: job.pieces.slice(doneCount) })) return;
  for (const { file, pcm } of job.pieces.slice(0, doneCount)) {
    removeJob(job.id, file);
    if (pcm) removeJob(job.id, pcm);
  }
}

async function inTheCloud(job: PendingDictationJob, settings: Settings): Promise<Attempted | null> {
  job.attempts++;
  updateJob(job);
  const parts = [...job.known];
  for (const [doneCount, piece] of job.pieces.entries()) {
    const text = mayUpload(job) ? await transcribePiece(job, piece) : null;
    if (text === null) {
      keepProgress(job, parts, doneCount);
      return null;
    }
    parts.push(...partsOf(piece, text));
  }
  const { text, needsHealing } = stitch(parts, { language: job.language });
  const healed = needsHealing ? await healSeams(settings, text) : '';
  return { text: finished(healed || text, settings), route: 'cloud' };
}

/** Null when the job has to wait. All settings but the language are those of this moment. */
export async function attemptJob(job: PendingDictationJob): Promise<Attempted | null> {
  const settings = dictationSettings(job.language);
  // With no audio to transcribe, it needs neither the cloud nor a model.
  if (job.pieces.length === 0) return onThisComputer(job, settings);
  const staysHere = !speechReachable() || settings.transcription === 'local';
  // Its arrival brings the next try.
  if (staysHere && !localReady() && localCanStart()) prepareLocal(settings);
  const local = staysHere && localReady() ? await onThisComputer(job, settings) : null;
  return local ?? (mayUpload(job) ? inTheCloud(job, settings) : null);
}
