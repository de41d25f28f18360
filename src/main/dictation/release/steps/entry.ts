// The finished dictation goes into the history, is counted, and is shown on the bar.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { WPM_MIN_WORDS } from '../../../../shared/data/transcript.ts';
import { needsClipboardNotice } from '../../../../shared/focus/delivery.ts';
import { said } from '../../../../shared/language/said.ts';
import { wordDiff } from '../../../../shared/telemetry/improvement/word-diff.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { holdClipForCorrection } from '../../../core/telemetry/correction-pairs.ts';
import { emit } from '../../../core/telemetry/events.ts';
import { noteImprovedDictation } from '../../../core/telemetry/improvement/hooks.ts';
import { queueAudio } from '../../../core/telemetry/outbox/audio-queue.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { noteDictationForFeedback } from '../../../shell/feedback/card/asking.ts';
import { recoveryLanded } from '../../session/failure-notice.ts';
import { rememberLastTranscript } from '../../session/last-transcript.ts';
import { noteLearnNarration } from '../../slots.ts';
import type { Release } from '../release.ts';
import { isFollowed } from '../turns.ts';

const log = logger('dictation');

const WPM_MIN_DURATION_MS = 4000;

/** 0 when the recording is too short to tell. */
function wordsPerMinute(words: number, durationMs: number): number {
  if (durationMs < WPM_MIN_DURATION_MS || words < WPM_MIN_WORDS) return 0;
  return Math.round(words / (durationMs / MINUTE_MS));
}

export function storeTranscript(release: Release): void {
  const { text, finalText, intent, fixes, recording } = release;
  noteLearnNarration.current?.(finalText);
  release.storeEntry(
    {
      rawText: text,
      correctedText: finalText,
      wpm: wordsPerMinute(splitWords(finalText).length, recording.durationMs),
      intent: intent.kind,
      intentReason: intent.reason,
      fixes: fixes.length > 0 ? fixes : undefined,
    },
    'save transcript',
  );
}

/** Tells a word that was heard wrong from one that a pass put there; each pass has a line of its own above. */
function logChanges({ recognised, finalText }: Release): void {
  const typed = splitWords(finalText);
  const places = wordDiff(splitWords(recognised), typed).length;
  log.info(`${typed.length} words, changed in ${places} place(s) after they were heard`);
}

/** Each of these but the log asks for the user's consent by itself. */
export function reportDictation(release: Release): void {
  const { entry, recording, language, route, focus } = release;
  if (!entry) return;
  logChanges(release);
  const { id, rawText, correctedText, formatMode: mode, surface, wordCount } = entry;
  const { audio, mimeType, durationMs, chunkSessionId } = recording;
  emit('dictation.completed', {
    transcript: rawText,
    cleaned: correctedText,
    mode,
    language,
    intentKind: entry.intent,
    surfaceKind: surface,
    appContext: entry.appContext,
    durationMs,
    wordCount,
  });
  noteImprovedDictation(id, {
    language,
    text: correctedText,
    mode,
    surface,
    process: focus?.process,
    path: route ?? 'unknown',
    words: wordCount,
    durationMs,
  });
  if (route === 'local') noteUse('offline', 'dictation');
  queueAudio(audio, mimeType, durationMs, chunkSessionId);
  holdClipForCorrection(id, audio, mimeType, durationMs, language);
  if (correctedText.trim()) noteDictationForFeedback();
}

export function rememberFinalText({ finalText }: Release): void {
  if (finalText.trim()) recoveryLanded();
  rememberLastTranscript(finalText);
}

/** The next dictation will take its place on the clipboard, and behind the bar's Paste button. */
const NOT_TYPED = said('Earlier words were not typed. See Home.');
const NOT_TYPED_NOR_KEPT = said('Earlier words were not typed, nor kept.');

/** Only once the words are where they went, since the bar then shows its tick. */
export function announceFinalText(release: Release): void {
  const { finalText, lateNotice, delivery } = release;
  release.showFinal(finalText);
  if (lateNotice) release.showNotice(lateNotice);
  if (!delivery) return;
  if (needsClipboardNotice(delivery) && isFollowed(release))
    release.showNotice(isIncognito() ? NOT_TYPED_NOR_KEPT : NOT_TYPED);
  else release.send('transcript:insert-result', delivery);
}
