// Retries the kept dictations in the background, until each transcribes or is given up.
import { backOff, DAY_MS, MINUTE_MS, type Timer } from '../../../shared/basics/time.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { logger } from '../../core/log/logger.ts';
import { flushDataNow } from '../../core/store/data/data-file.ts';
import { incognitoOn, outsidePrivacyScope } from '../../core/store/incognito.ts';
import { isOlderThan } from '../../core/store/sure-date.ts';
import { cloudRestMs } from '../../speech/transcription/cloud/health.ts';
import { attemptJob } from './attempt.ts';
import { bringBack, returnAddresses, type RecoveredDictation } from './bring-back.ts';
import { makeSessionsPrivate } from './drafts.ts';
import { noteGivenUp, noteInHistory } from './history-note.ts';
import { releaseAllHolds } from './hold.ts';
import { dropCopies } from './running-copy.ts';
import { listJobs, pendingDictations, removeJob, updateJob, type PendingDictationJob } from './jobs.ts';

const log = logger('offline');

const MAX_AGE_MS = 3 * DAY_MS;
const FIRST_SWEEP_MS = 8000;
/** The user has nothing yet, and is waiting. */
export const WHOLE_RETRY_MS = 2500;
export const FIRST_RETRY_MS = 20_000;
const MAX_RETRY_MS = 15 * MINUTE_MS;
/** Three days of them. They alone end what waits while the date is in doubt. */
const MAX_ATTEMPTS = MAX_AGE_MS / MAX_RETRY_MS;

let timer: Timer | undefined;
let sweeping = false;

function adoptInterrupted(job: PendingDictationJob): void {
  delete job.inflight;
  updateJob(job);
  log.info(`a recording from before the app closed was never finished — recovering it (job ${job.id})`);
  noteInHistory({ jobId: job.id, savedAt: job.savedAt, text: '', status: 'kept' });
}

function reasonToGiveUp({ savedAt, attempts }: PendingDictationJob): string | null {
  if (isOlderThan(MAX_AGE_MS, savedAt)) return '— it is older than three days';
  return attempts >= MAX_ATTEMPTS ? `after ${attempts} attempts` : null;
}

function drop(id: string): null {
  returnAddresses.delete(id);
  noteGivenUp(id);
  removeJob(id);
  return null;
}

async function recover(job: PendingDictationJob): Promise<RecoveredDictation | null> {
  const { id, savedAt, noteKind } = job;
  if (job.inflight) adoptInterrupted(job);
  const reason = reasonToGiveUp(job);
  if (reason) {
    log.warn(`giving up on job ${id} ${reason}`);
    return drop(id);
  }
  const attempted = await attemptJob(job);
  // The history takes nothing in incognito, so the audio has to stay.
  if (!attempted || incognitoOn()) return null;
  const { text, route } = attempted;
  if (!text) return drop(id);

  // The words reach the disk before their audio leaves it.
  noteInHistory({ jobId: id, savedAt, text, status: 'recovered' });
  flushDataNow();
  removeJob(id);
  const words = splitWords(text).length;
  log.info(`recovered job ${id}${route === 'local' ? ' on this computer' : ''} — ${words} words`);
  return { id, text, words, savedAt, noteKind };
}

function armForWhatRemains(): void {
  const { jobs, unreadable } = listJobs();
  if (jobs.length + unreadable === 0) return;
  const mostAttempts = Math.max(1, ...jobs.map(({ attempts }) => attempts));
  armSweep(backOff(mostAttempts - 1, FIRST_RETRY_MS, MAX_RETRY_MS));
}

/** Never rejects. A sweep that would overlap another is dropped: the running one arms the next. */
export async function sweep(): Promise<void> {
  if (sweeping) return;
  sweeping = true;
  const recovered: RecoveredDictation[] = [];
  try {
    for (const job of incognitoOn() ? [] : listJobs().jobs) {
      const dictation = await recover(job);
      if (dictation) recovered.push(dictation);
    }
    await bringBack(recovered);
  } catch (error) {
    log.error('the sweep of kept dictations failed:', error);
  }
  sweeping = false;
  armForWhatRemains();
  // The provider came back in the middle of this sweep, after others had failed again.
  if (recovered.length > 0) retryKeptSoon();
}

/** Replaces a sweep that is waiting. A provider that says when to come back is not asked before. */
export function armSweep(afterMs: number): void {
  clearTimeout(timer);
  const waitMs = Math.max(afterMs, Math.min(cloudRestMs(), MAX_RETRY_MS));
  timer = outsidePrivacyScope(() => setTimeout(() => void sweep(), waitMs));
}

/** What waits need not sit out its back-off once a recording has gone through again. */
export function retryKeptSoon(): void {
  if (pendingDictations() > 0) armSweep(WHOLE_RETRY_MS);
}

export function startOfflineRecovery(): void {
  const waiting = pendingDictations();
  if (waiting > 0) log.info(`${waiting} dictation(s) waiting to be transcribed`);
  armSweep(FIRST_SWEEP_MS);
}

export function stopOfflineRecovery(): void {
  clearTimeout(timer);
}

/** Nothing is kept of a dictation that was under way when incognito was switched. */
export function forgetUnfinishedDictations(): void {
  makeSessionsPrivate();
  returnAddresses.clear();
  releaseAllHolds();
  dropCopies({ all: true });
}
