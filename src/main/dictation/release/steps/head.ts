// What happens between a recording's arrival and its upload.
import { chunkSessionContext, chunkSessionLanguage } from '../../../speech/cleanup/pieces/sessions.ts';
import { resolveStyle } from '../../../speech/cleanup/prompt/style.ts';
import { logger } from '../../../core/log/logger.ts';
import { dictationMeterTag } from '../../../core/routes/meter-headers.ts';
import type { DictationClip } from '../../../speech/transcription/clip.ts';
import { dictationContext } from '../../dictionary/hints.ts';
import { usualLanguage } from '../../language/languages.ts';
import { registerOfflineSession } from '../../pending/drafts.ts';
import { abortLiveSession, dictationState, type FocusCapture } from '../../session/state.ts';
import { beginTiming, mark, noteTiming, recordStage } from '../../timing/records.ts';
import { approximateMs } from '../recording.ts';
import type { Release } from '../release.ts';

const log = logger('dictation');

function openTiming({ id, recording, settings, releasedAt }: Release): void {
  const { audio, mimeType, durationMs } = recording;
  beginTiming(id);
  noteTiming(id, { bytes: audio.byteLength, mimeType, correctionMode: settings.correctionMode });
  recordStage(id, 'speech', durationMs);
  if (dictationState.stopRequestedAt) recordStage(id, 'encode', releasedAt - dictationState.stopRequestedAt);
  dictationState.stopRequestedAt = 0;
}

export function openRelease(release: Release): void {
  void release.releaseMedia();
  release.send('transcript:finalizing');
  registerOfflineSession(release.sessionId);
  registerOfflineSession(release.rescueId);
  openTiming(release);
}

async function capturedFocus({ request }: Release): Promise<FocusCapture> {
  const capture = await request.capture?.catch(() => null);
  return capture ?? { focus: dictationState.lastFocusContext, target: dictationState.lastDeliveryTarget };
}

/** What the earlier pieces tell the recogniser about the last. */
function pieceContext({ recording, sessionId }: Release): Partial<DictationClip> {
  const { audio, chunkSessionId, finalIndex } = recording;
  if (!chunkSessionId) return { meterTag: dictationMeterTag(sessionId, 0) };
  return {
    meterTag: dictationMeterTag(sessionId, finalIndex ?? 'final'),
    sessionLanguage: chunkSessionLanguage(sessionId) ?? undefined,
    sessionLanguageNow: () => chunkSessionLanguage(sessionId),
    runningTranscript: chunkSessionContext(sessionId, finalIndex, approximateMs(audio)),
  };
}

export async function prepareClip(release: Release): Promise<void> {
  const { focus, target, origin } = await capturedFocus(release);
  const style = resolveStyle(focus, release.settings);
  release.focus = focus;
  release.target = target;
  release.origin = origin;
  release.style = style;
  release.clip = {
    ...release.clip,
    ...pieceContext(release),
    ...dictationContext(release.data.transcripts, style.instruction),
    appContext: style.appContext,
    formatMode: style.formatMode,
    habitLanguage: usualLanguage(release.settings),
    onLanguage(code) {
      if (!code || code === release.language) return;
      release.language = code;
      release.send('transcript:language', code);
    },
  };
  mark(release.id, 'context');
  abortLiveSession();
  if (release.signal.aborted) log.warn('recording:stop aborted before transcription started');
}
