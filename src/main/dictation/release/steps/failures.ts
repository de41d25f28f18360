// When words do not come back: deliver what there is, keep the rest for later, and tell the user which it was.
import { joined, said, type Said } from '../../../../shared/language/said.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { finishChunkSession, type ChunkResult } from '../../../speech/cleanup/pieces/finish.ts';
import { UNNUMBERED_FINAL } from '../../../speech/cleanup/seams/stitch.ts';
import { logger } from '../../../core/log/logger.ts';
import { GroqAuthError } from '../../../core/routes/retry-rules.ts';
import { openBehind } from '../../../core/windows/main-window.ts';
import { NOWHERE } from '../../../shell/delivery/deliver-text.ts';
import type { RecoveryAddress } from '../../../shell/delivery/type-back.ts';
import {
  describeTranscribeFailure,
  speechProblem,
  waitsForUser,
} from '../../../speech/transcription/failure.ts';
import { hasNoRecogniser } from '../../../speech/transcription/transcribe.ts';
import type { BranchEnd } from '../../branches/spoken-dictation.ts';
import { noteFailedPiece } from '../../pending/drafts.ts';
import { type KeptIn, saveForLater } from '../../pending/save.ts';
import { holdFailureNotice } from '../../session/failure-notice.ts';
import { mark } from '../../timing/records.ts';
import { tailWorthWaitingFor } from '../recording.ts';
import type { Release } from '../release.ts';

const log = logger('dictation');

const QUIET_RETRY_GRACE_MS = 3000;
const KEPT_UNTIL_READY = said('Speech-to-text is not set up yet — your recording is kept until it is ready.');
const RECORDING_IS_SAFE = said('Still working on that one — your recording is safe.');
const KEEP_OPEN = said(
  'Still working on that one. It cannot be saved now, so keep Dorvane open until it is written.',
);

/** `promise` is for a recording that a quit would not lose. */
export function whileKept(kept: KeptIn, promise: Said = RECORDING_IS_SAFE): Said {
  if (kept === 'in memory') return KEEP_OPEN;
  return hasNoRecogniser() ? KEPT_UNTIL_READY : promise;
}

/** A note was never meant for the field, and a command would replace the selection that it is about. */
function mayBeTypedBack({ request }: Release): boolean {
  return !request.noteKind && !request.commandMode;
}

/** Where the words may still be typed once they are there. */
export function recoveryAddress(release: Release): RecoveryAddress | null {
  const { target, releasedAt } = release;
  if (!target?.hwnd || !mayBeTypedBack(release)) return null;
  return { hwnd: target.hwnd, process: target.process, isPassword: target.isPassword, endedAt: releasedAt };
}

/** Only a dictation of which nothing was delivered may be typed back: a part would land after the wrong words. */
function saveSession(release: Release, whole: boolean): KeptIn | undefined {
  const returnTo = whole ? recoveryAddress(release) : null;
  release.savedForLater = saveForLater(release.sessionId, {
    whole,
    language: release.pinnedLanguage,
    returnTo,
    noteKind: whole ? release.noteKind : null,
  });
  return release.savedForLater;
}

function saveWithRecording(release: Release, whole: boolean): KeptIn | undefined {
  const { recording } = release;
  const { finalIndex = UNNUMBERED_FINAL } = recording;
  const inPieces = recording.chunkSessionId !== undefined;
  noteFailedPiece(release.sessionId, {
    ...recording,
    index: inPieces ? finalIndex : 0,
    hardCut: inPieces && recording.hardCut,
  });
  return saveSession(release, whole);
}

export function keepMissingPieces(release: Release, missing: number): void {
  const whole = !release.text.trim();
  const saved = saveSession(release, whole);
  log.warn(
    `${missing} piece(s) are still missing — ${saved ? 'kept, and still being retried' : 'could not be kept'}`,
  );
  if (saved && !whole) {
    release.showNotice(
      said('Part of that did not come back yet — it will be copied to your clipboard when it does.'),
    );
  }
}

async function salvagePieces({ recording }: Release): Promise<ChunkResult | null> {
  try {
    return recording.chunkSessionId ? await finishChunkSession(recording.chunkSessionId, null) : null;
  } catch (error) {
    log.error('could not salvage the pieces that did transcribe:', error);
    return null;
  }
}

/** For the end of a sentence. What the provider itself says is a whole one, and has its full stop. */
function closingReason(error: unknown): Said {
  return joined([describeTranscribeFailure(error).reason, !speechProblem(error) && '.'], '');
}

function goOnWithoutLastPiece(release: Release, salvage: ChunkResult, error: unknown): void {
  log.warn(
    `the last piece failed — delivering the ${splitWords(salvage.text).length} words that did transcribe:`,
    error,
  );
  release.text = salvage.text;
  mark(release.id, 'stitch');
  if (tailWorthWaitingFor(release.recording.audio)) {
    release.lateNotice = saveWithRecording(release, false)
      ? said('Still catching the last few seconds — they will be added to your clipboard.')
      : said('The last few seconds did not transcribe — {reason}', {
          reason: closingReason(error),
        });
  } else if (salvage.missing.length > 0) {
    keepMissingPieces(release, salvage.missing.length);
  }
}

function goOnWithLivePreview(release: Release, error: unknown): void {
  log.error('transcription failed — delivering the live preview:', error);
  release.text = release.recording.liveText;
  release.lateNotice = release.savedForLater
    ? said(
        'Delivered from the live preview — offline. The full transcript will be copied to your clipboard once you are back online.',
      )
    : said('Delivered from the live preview — {reason}', { reason: closingReason(error) });
}

/** For a recording that is kept, and would wait in vain: its provider refuses the key, or has no credit. */
export function whatUserMustMend({ savedForLater, noteKind }: Release, error: unknown): Said | undefined {
  if (savedForLater !== 'on disk' || hasNoRecogniser() || !waitsForUser(error)) return undefined;
  return describeTranscribeFailure(error, { kept: noteKind ? 'note' : 'dictation' }).message;
}

function tellFailure(release: Release, error: unknown): void {
  log.error('transcription failed:', error);
  if (error instanceof GroqAuthError) {
    release.showNotice(error.said);
    release.send('transcript:insert-result', { ...NOWHERE, error: error.message, ms: 0 });
    openBehind('/settings');
    return;
  }
  const kept = release.noteKind ? 'note' : 'dictation';
  const { message, retryable } = describeTranscribeFailure(error, {
    kept: release.savedForLater ? kept : undefined,
  });
  const show = () => release.showNotice(message);
  const toMend = whatUserMustMend(release, error);
  if (toMend) release.showNotice(toMend);
  else if (release.savedForLater) {
    release.showNotice(whileKept(release.savedForLater));
    if (release.savedForLater === 'on disk' && !hasNoRecogniser()) holdFailureNotice(show);
  } else if (retryable) holdFailureNotice(show, QUIET_RETRY_GRACE_MS);
  else show();
}

/** For a transcription that failed. Ends the release when there is no text to go on with. */
export async function recoverFromFailure(release: Release, error: unknown): Promise<BranchEnd | undefined> {
  const salvage = await salvagePieces(release);
  release.signal.throwIfAborted();
  if (salvage?.text.trim()) {
    goOnWithoutLastPiece(release, salvage, error);
    return undefined;
  }
  const { liveText } = release.recording;
  if (!(error instanceof GroqAuthError)) saveWithRecording(release, !liveText);
  if (liveText) {
    goOnWithLivePreview(release, error);
    return undefined;
  }
  tellFailure(release, error);
  return {};
}

function saveUnderRescueId({
  rescueId,
  sessionId,
  recording,
  pinnedLanguage: language,
  noteKind,
}: Release): KeptIn | undefined {
  try {
    if (recording.audio.byteLength > 0) noteFailedPiece(rescueId, { ...recording, index: 0, hardCut: false });
    return saveForLater(rescueId, { whole: true, language, noteKind, recordedAs: sessionId });
  } catch (error) {
    log.error('could not keep the recording either:', error);
    return undefined;
  }
}

/** For a failure that no step expected. */
export function rescueRecording(release: Release, error: unknown): void {
  log.error('unexpected failure while finalizing:', error);
  if (error instanceof GroqAuthError) return release.showNotice(error.said);
  // Words that reached the history would come back a second time.
  const kept = release.entry ? undefined : saveUnderRescueId(release);
  release.showNotice(kept ? whileKept(kept) : said('Dictation could not be finished. Please try again.'));
}
