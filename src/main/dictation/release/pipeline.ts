// From a finished recording to the words in the user's field, step by step.
import type { AppWindow } from '../../../platform/windows.ts';
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import { abortChunkSession } from '../../speech/cleanup/pieces/sessions.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { forgetDraft } from '../pending/drafts.ts';
import { holdInFlight } from '../pending/hold.ts';
import { dropCopies, takeCopy } from '../pending/running-copy.ts';
import { notePiecesHandedIn } from '../pending/unfinished.ts';
import { takeRequest } from '../session/request.ts';
import { dictationState, type DictationRequest } from '../session/state.ts';
import { maybeHideBar, releaseMedia } from '../session/surroundings.ts';
import { abandonTiming } from '../timing/records.ts';
import type { Recording } from './recording.ts';
import { Release, type Step } from './release.ts';
import { joinWriting, waitForTurn } from './turns.ts';
import {
  askBranch,
  askUnlessVerbatim,
  commandModeBranch,
  meetingBranch,
  noteBranch,
} from './steps/branches.ts';
import {
  readCasingCue,
  readFormatCue,
  decidePolish,
  expandSpokenSnippets,
  useDictionary,
} from './steps/cues.ts';
import { deliverWords, runDeferredAction } from './steps/delivery.ts';
import { announceFinalText, rememberFinalText, reportDictation, storeTranscript } from './steps/entry.ts';
import { rescueRecording } from './steps/failures.ts';
import { makeFinalText } from './steps/final-text.ts';
import { finishText } from './steps/finishing.ts';
import { openRelease, prepareClip } from './steps/head.ts';
import { endIfNothingHeard, tidyHeardText } from './steps/heard-text.ts';
import { transcribeRecording } from './steps/transcription.ts';

const log = logger('dictation');

/** A cancel during any of these ends the dictation with nothing stored or typed. */
const UNTIL_THE_TEXT_IS_MADE: readonly Step[] = [
  openRelease,
  prepareClip,
  transcribeRecording,
  waitForTurn,
  tidyHeardText,
  endIfNothingHeard,

  noteBranch,
  meetingBranch,
  commandModeBranch,
  useDictionary,
  readCasingCue,
  askBranch('voiceCoding'),
  readFormatCue,
  decidePolish,
  askUnlessVerbatim('feedback'),
  askUnlessVerbatim('song'),
  askUnlessVerbatim('readerControl'),
  askUnlessVerbatim('readAloud'),
  askUnlessVerbatim('voiceAction'),
  expandSpokenSnippets,

  makeFinalText,
];

/** From here the dictation runs to its end. */
const ONCE_THE_TEXT_IS_MADE: readonly Step[] = [
  finishText,
  storeTranscript,
  rememberFinalText,
  deliverWords,
  announceFinalText,
  // Counting writes files and refreshes pages, which the user should not wait for.
  reportDictation,
  runDeferredAction,
];

async function runSteps(release: Release): Promise<TranscriptEntry | undefined> {
  for (const step of UNTIL_THE_TEXT_IS_MADE) {
    const end = await step(release);
    if (end) return end.entry;
    await release.pace();
    release.signal.throwIfAborted();
  }
  for (const step of ONCE_THE_TEXT_IS_MADE) {
    await step(release);
    await release.pace();
  }
  return release.entry;
}

let lastRequest: DictationRequest | undefined;

function requestOf({ forceLanguage }: Recording): DictationRequest {
  // The last recording again, which is still the note or the command that it was.
  if (!forceLanguage || !lastRequest) lastRequest = takeRequest();
  return lastRequest;
}

function closeRelease({ id, recording, sessionId, rescueId }: Release): void {
  if (recording.chunkSessionId) abortChunkSession(recording.chunkSessionId);
  forgetDraft(sessionId);
  forgetDraft(rescueId);
  abandonTiming(id);
  void releaseMedia();
  maybeHideBar();
}

/** Of a dictation in pieces only the last one is handed in, but all of it was copied while the user spoke. */
function holdOnDisk({ recording, pinnedLanguage, sessionId, noteKind }: Release): () => Promise<void> {
  const copied = recording.finalIndex ? takeCopy(recording.chunkSessionId) : undefined;
  if (copied) return copied;
  const release = holdInFlight(recording, pinnedLanguage, sessionId, noteKind);
  dropCopies();
  return release;
}

/** Answers the history entry, or nothing when the dictation ended without one. */
export async function releaseRecording(
  bar: AppWindow | undefined,
  recording: Recording,
): Promise<TranscriptEntry | undefined> {
  notePiecesHandedIn(recording.chunkSessionId);
  const cancel = new AbortController();
  const release = new Release(bar, recording, requestOf(recording), cancel.signal);
  // Else the next dictation has begun, and a cancel is for that.
  const isLatest = !isDictating() && dictationState.stoppedRequests.length === 0;
  if (isLatest) dictationState.activeTranscription = cancel;
  const endTurn = joinWriting(release);
  const releaseHold = holdOnDisk(release);
  try {
    return await runSteps(release);
  } catch (error) {
    if (cancel.signal.aborted) log.info('cancelled — nothing is delivered');
    else rescueRecording(release, error);
    return undefined;
  } finally {
    if (dictationState.activeTranscription === cancel) dictationState.activeTranscription = null;
    closeRelease(release);
    endTurn();
    await releaseHold();
  }
}
