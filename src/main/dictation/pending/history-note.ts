// A kept dictation's place in the history. The recovered words later take that same place.
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { logger } from '../../core/log/logger.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { updateTranscript, upsertTranscript } from '../../core/store/data/history.ts';
import { hasNoRecogniser } from '../../speech/transcription/transcribe.ts';

const log = logger('offline');
const historyLog = logger('history');

const MAX_ID_CHARS = 64;

interface KeptDictation {
  jobId: string;
  savedAt: number;
  text: string;
  status: 'kept' | 'recovered';
}

function keptTranscriptId(jobId: string): string {
  return `transcript-kept-${jobId.replace(/[^A-Za-z0-9-]/g, '').slice(0, MAX_ID_CHARS)}`;
}

function keptTranscript({ jobId, savedAt, text, status }: KeptDictation): TranscriptEntry {
  return {
    id: keptTranscriptId(jobId),
    timestamp: new Date(savedAt).toISOString(),
    rawText: text.trim(),
    correctedText: text.trim(),
    wordCount: splitWords(text).length,
    wpm: 0,
    appContext: '',
    styleUsed: '',
    formatMode: 'prose',
    intent: 'prose',
    tag: status,
    ...(status === 'kept' && hasNoRecogniser() && { needsRecogniser: true }),
    // Until they are typed after all.
    untyped: true,
  };
}

/** Never throws. */
function change(jobId: string, from: TranscriptEntry['tag'], patch: Partial<TranscriptEntry>): void {
  try {
    const id = keptTranscriptId(jobId);
    if (readData().transcripts.some((entry) => entry.id === id && entry.tag === from))
      updateTranscript(id, patch);
  } catch (error) {
    log.error('could not write the kept dictation to history:', error);
  }
}

/** Its row must not go on promising that the words will come. */
export function noteGivenUp(jobId: string): void {
  change(jobId, 'kept', { tag: 'given-up' });
}

/** Its words were a note, and are among the notes now. */
export function noteAmongNotes(jobId: string): void {
  change(jobId, 'recovered', { tag: 'noted' });
}

/** Its words were typed where they had been spoken. */
export function noteTypedBack(jobId: string): void {
  change(jobId, 'recovered', { untyped: false });
}

/** Never throws. */
export function noteInHistory(note: KeptDictation): void {
  try {
    const entry = keptTranscript(note);
    upsertTranscript(entry);
    historyLog.info(`${note.status} dictation ${note.jobId} — ${entry.wordCount} words`);
  } catch (error) {
    log.error('could not write the kept dictation to history:', error);
  }
}
