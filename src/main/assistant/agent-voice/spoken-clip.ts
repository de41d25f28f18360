// Turns the card's recording into words, and hands them to whoever should take them first.
import { randomUUID } from 'node:crypto';
import { readSpokenCue } from '../../../shared/agent/spoken/route.ts';
import { said } from '../../../shared/language/said.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { isSilenceArtifact } from '../../../shared/transcription/short-clips.ts';
import { handleRealtime, realtimeOn, realtimePartial, rearmRealtime } from './live/live-mode.ts';
import { inQuotes, logger } from '../../core/log/logger.ts';
import { GroqAuthError } from '../../core/routes/retry-rules.ts';
import { getSettings } from '../../core/store/settings.ts';
import { noteFailedPiece } from '../../dictation/pending/drafts.ts';
import { saveForLater, settleKept } from '../../dictation/pending/save.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { learnPeople } from '../../language/lexicon/learn/people.ts';
import { lexicon, saveLexicon } from '../../language/lexicon/loaded.ts';
import { mediaHeldPaused } from '../../speech/quiet/quiet.ts';
import { showNotch } from '../../shell/panels/card/card-window.ts';
import { describeRepairs, repairText } from '../../language/text/repair/repair-text.ts';
import { isAllHallucination } from '../../speech/transcription/artefacts/hallucinations.ts';
import type { DictationClip, TranscribeResult } from '../../speech/transcription/clip.ts';
import { describeTranscribeFailure } from '../../speech/transcription/failure.ts';
import { transcribe } from '../../speech/transcription/transcribe.ts';
import { WakeGate } from '../../speech/wake/gate.ts';
import { noteVoice } from '../../agent/runs/voice-notes.ts';
import { restCardIfIdle, showHearing } from './card-presence.ts';
import { agentMicTrigger, setAgentListening } from './listening.ts';
import { routeWords } from './route-words.ts';
import { pointsAtSomething } from './pointing-words.ts';
import { takePendingScreen } from './screen-context.ts';
import { studyTeacher } from './slots.ts';

const log = logger('agent');

const NOT_CAUGHT_MS = 2500;
const FAILURE_MS = 5000;
/** Long enough to read why, and to press "Try again". */
const OFFER_MS = 30_000;
const QUOTED_CHARS = 40;
const NOT_TAKEN = said("That didn't work. Try again.");

/** With music held paused, a wake that could not be checked is more likely the music's than the person's. */
export const wakeGate = new WakeGate({ admitUnknown: () => !mediaHeldPaused() });

export type RecordedClip = Pick<DictationClip, 'audioBuffer' | 'mimeType' | 'durationMs' | 'heardSpeech'>;

type Heard = Pick<TranscribeResult, 'text' | 'language'>;

function transcribeRequest(clip: RecordedClip): Promise<Heard> {
  return transcribe(dictationSettings(), { ...clip, appContext: 'agent', formatMode: 'prose' });
}

function repaired(heard: string, language?: string): string {
  const { text, changes } = repairText(heard, {
    lexicon: getSettings().personalDictionary ? lexicon() : null,
    language,
  });
  if (changes.length > 0) logger('repair').info(`agent: ${describeRepairs(changes)}`);
  return text.trim() || heard;
}

function learnNames(words: string): void {
  const { personalDictionary, learnFromDictation } = getSettings();
  if (!personalDictionary || !learnFromDictation) return;
  learnPeople(words);
  saveLexicon();
}

interface SpokenClip {
  clip: RecordedClip;
  replyTo: string | null;
  /** Its name among the kept recordings, once it could not be transcribed. */
  keptAs?: string;
}

/** The last one that could not be transcribed, for "Try again". */
let unread: SpokenClip | undefined;

async function takeWords({ clip, replyTo }: SpokenClip, { text: heard, language }: Heard): Promise<void> {
  const trigger = agentMicTrigger();
  const seen = takePendingScreen();
  const spokenLanguage = language?.trim() || undefined;
  if (!heard.trim()) {
    log.info('the clip transcribed to nothing — nothing was routed');
    showHearing(said('I did not catch that'), NOT_CAUGHT_MS);
    return rearmRealtime();
  }
  showHearing('');

  const { followUp, text: words } = readSpokenCue(repaired(heard, language));
  noteVoice(words, clip.audioBuffer, clip.mimeType);
  if (studyTeacher.current?.(words, true)) return;
  if (followUp) log.info('the sentence opened with "follow up" — aiming it at the conversation in front');
  if (clip.heardSpeech === false && (isSilenceArtifact(words) || isAllHallucination(words))) {
    log.info(
      `no speech in the clip and ${inQuotes(cutText(words, QUOTED_CHARS))} is what silence transcribes as — not starting a run`,
    );
    return rearmRealtime();
  }
  if (!replyTo && (await handleRealtime(words, spokenLanguage))) return;
  rearmRealtime();
  learnNames(words);
  const screen = pointsAtSomething(words) ? seen : null;
  await routeWords({ words, followUp, replyTo, request: { trigger, screen, spokenLanguage } });
}

/** It waits with the kept dictations: its words come to the clipboard and the history, and start nothing by themselves. */
function keep({ audioBuffer, mimeType, durationMs }: RecordedClip): string | undefined {
  const name = `agent-${randomUUID()}`;
  const piece = { index: 0, audio: audioBuffer, mimeType, durationMs, hardCut: false, samples: undefined };
  noteFailedPiece(name, piece);
  return saveForLater(name, { whole: true }) ? name : undefined;
}

function notTranscribed(spoken: SpokenClip, error: unknown): void {
  log.error('could not transcribe the spoken instruction:', error);
  const { retryable } = describeTranscribeFailure(error);
  const keptAs = spoken.keptAs ?? (retryable ? keep(spoken.clip) : undefined);
  const message =
    error instanceof GroqAuthError
      ? error.said
      : describeTranscribeFailure(error, { kept: keptAs === undefined ? undefined : 'dictation' }).message;
  if (!retryable) return showHearing(message, FAILURE_MS);
  unread = { ...spoken, keptAs };
  showHearing(message, OFFER_MS, { canTryAgain: true });
}

async function transcribeAndTake(spoken: SpokenClip): Promise<void> {
  unread = undefined;
  showNotch();
  showHearing(said('Working out what you said'));
  const heard = await transcribeRequest(spoken.clip).catch((error: unknown) => notTranscribed(spoken, error));
  if (!heard) return;
  if (spoken.keptAs) settleKept(spoken.keptAs, heard.text);
  await takeWords(spoken, heard).catch((error: unknown) => {
    log.error('the spoken request could not be taken:', error);
    showHearing(NOT_TAKEN, FAILURE_MS);
  });
}

async function isAdmitted(replyTo: string | null): Promise<boolean> {
  if (agentMicTrigger() !== 'wake' || replyTo || (await wakeGate.admit()).admit) return true;
  logger('wake').info('the recording after a wake that was not the wake word was thrown away');
  return false;
}

/** Resolves when the words have been dealt with, which for a new request is when its run has ended. */
export async function receiveSpeech(clip: RecordedClip, replyTo: string | null): Promise<void> {
  setAgentListening(false);
  if (clip.audioBuffer.length === 0) return;
  if (await isAdmitted(replyTo)) await transcribeAndTake({ clip, replyTo });
  restCardIfIdle();
}

/** The last recording once more, after its provider had failed. */
export async function tryAgain(): Promise<void> {
  if (unread) await transcribeAndTake(unread);
  restCardIfIdle();
}

let partials: Promise<void> = Promise.resolve();

async function readPartial(audioBuffer: Uint8Array, mimeType: string): Promise<void> {
  if (!realtimeOn()) return;
  const { text } = await transcribeRequest({ audioBuffer, mimeType, durationMs: 0, heardSpeech: true });
  if (text.trim()) realtimePartial(text);
}

/** Live mode's clips so far are read one at a time, in the order in which they came. */
export function receivePartial(audio: Uint8Array, mimeType: string): Promise<void> {
  partials = partials
    .then(() => readPartial(audio, mimeType))
    .catch((error: unknown) => logger('realtime').warn('a partial could not be read:', error));
  return partials;
}
