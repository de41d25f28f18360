// Turns the card's recording into words, and hands them to whoever should take them first.
import { onlySteers } from '../../../shared/agent/spoken/answers.ts';
import { readSpokenCue } from '../../../shared/agent/spoken/route.ts';
import { pcmToWav } from '../../../shared/audio/wav.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { said } from '../../../shared/language/said.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { isSilenceArtifact } from '../../../shared/transcription/short-clips.ts';
import { WAKE_SAMPLE_RATE } from '../../../shared/wake/wake.ts';
import { handleRealtime, realtimeOn, realtimePartial, rearmRealtime } from './live/live-mode.ts';
import { inQuotes, logger } from '../../core/log/logger.ts';
import { GroqAuthError } from '../../core/routes/retry-rules.ts';
import { getSettings } from '../../core/store/settings.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { learnPeople } from '../../language/lexicon/learn/people.ts';
import { lexicon, saveLexicon } from '../../language/lexicon/loaded.ts';
import { mediaHeldPaused } from '../../speech/quiet/quiet.ts';
import { showNotch } from '../../shell/panels/card/card-window.ts';
import { describeRepairs, repairText } from '../../language/text/repair/repair-text.ts';
import { isAllHallucination } from '../../speech/transcription/artefacts/hallucinations.ts';
import type { TranscribeResult } from '../../speech/transcription/clip.ts';
import { describeTranscribeFailure } from '../../speech/transcription/failure.ts';
import { transcribe } from '../../speech/transcription/transcribe.ts';
import { WakeGate } from '../../speech/wake/gate.ts';
import { wakePhraseIn, wordCount } from '../../speech/wake/phrase.ts';
import { takeRequest } from '../../speech/wake/service.ts';
import { nonRequestReason } from '../../agent/reasoning/triage/non-request.ts';
import { expectNoWords } from '../../agent/runs/desk/messages.ts';
import { noteVoice } from '../../agent/runs/voice-notes.ts';
import { NOT_CAUGHT_MS, restCardIfIdle, showHearing, tellKept, tellNotCalled } from './card-presence.ts';
import {
  forgetRequest,
  keepRequest,
  nameRequest,
  type RecordedClip,
  type SpokenClip,
  tryKept,
  unreadRequests,
} from './kept-requests.ts';
import { isRealtimeStop } from './live/phrases.ts';
import { agentMicTrigger, setAgentListening, wasCalledAgain, wasForLiveMode } from './listening.ts';
import { answersCard, routeWords } from './route-words.ts';
import { screenFor, takePendingScreen } from './screen-context.ts';
import { studyTeacher } from './slots.ts';
import { showMissing } from './waiting-tasks.ts';

const log = logger('agent');

const FAILURE_MS = 5000;
const QUOTED_CHARS = 40;
const NOT_TAKEN = said("That didn't work. Try again.");
/** No recogniser knows the name: "Hey Dorvane" may become "He doored in". */
const WORDS_OF_A_CALL = 3;

/** With music held paused, a wake that could not be checked is more likely the music's than the person's. */
export const wakeGate = new WakeGate({ admitUnknown: () => !mediaHeldPaused() });

type Heard = Pick<TranscribeResult, 'text' | 'language'>;

function transcribeRequest(clip: RecordedClip): Promise<Heard> {
  return transcribe(dictationSettings(), { ...clip, appContext: 'agent', formatMode: 'prose' });
}

function repaired(heard: string, language?: string): string {
  const { text, changes } = repairText(heard, {
    lexicon: getSettings().personalDictionary ? lexicon() : null,
    language,
    grammar: true,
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

/** Whoever only calls once more has not asked for anything yet. "Hey Dorvane, stop" has. */
const isOnlyACall = (heard: string) =>
  wakePhraseIn(heard) ? nonRequestReason(heard) !== null : wordCount(heard) <= WORDS_OF_A_CALL;

/** Once what they were said about is over, they ask for nothing. */
const onlySteered = (words: string, replyTo: string | null) =>
  !replyTo && (isRealtimeStop(words) || onlySteers(words));

async function takeWords(
  { clip, replyTo, saidAt, calledAgain = false, forLive = false }: SpokenClip,
  { text: heard, language }: Heard,
): Promise<void> {
  const trigger = agentMicTrigger();
  const seen = takePendingScreen();
  const spokenLanguage = language?.trim() || undefined;
  if (!heard.trim() || (calledAgain && isOnlyACall(heard))) {
    log.info('the clip held no request — nothing was routed');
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
  if (forLive && !realtimeOn() && onlySteered(words, replyTo)) return;
  if (!replyTo && !answersCard(words) && (await handleRealtime(words, spokenLanguage))) return;
  rearmRealtime();
  learnNames(words);
  const screen = seen && screenFor(words, seen);
  const request = { trigger, screen, spokenLanguage, heard: readSpokenCue(heard).text };
  await routeWords({ words, followUp, replyTo, saidAt, request });
}

/** Whether another try may go better. */
function tellFailure(error: unknown): boolean {
  log.error('could not transcribe the spoken instruction:', error);
  const { message, reason, retryable } = describeTranscribeFailure(error);
  if (error instanceof GroqAuthError) showHearing(error.said, FAILURE_MS);
  else showHearing(retryable ? said('Kept for another try — {reason}', { reason }) : message, FAILURE_MS);
  return retryable;
}

async function transcribed(spoken: SpokenClip): Promise<Heard | { retryable: boolean }> {
  showNotch();
  showHearing(said('Working out what you said'));
  return transcribeRequest(spoken.clip).catch((error: unknown) => ({ retryable: tellFailure(error) }));
}

function tellNotTaken(error: unknown): void {
  log.error('the spoken request could not be taken:', error);
  showHearing(NOT_TAKEN, FAILURE_MS);
}

const takeHeard = (spoken: SpokenClip, heard: Heard) => takeWords(spoken, heard).catch(tellNotTaken);

const startKept = (words: string, saidAt: number) =>
  routeWords({
    words,
    followUp: false,
    replyTo: null,
    saidAt,
    request: { trigger: agentMicTrigger() },
  }).catch(tellNotTaken);

/** Tried once for each, by itself. */
const reread = new Set<string>();

/** Now that speech is understood again, the card can name what it offers. */
async function nameKept(): Promise<void> {
  for (const { id, clip, replyTo } of unreadRequests()) {
    if (reread.has(id)) continue;
    reread.add(id);
    const heard = await transcribeRequest(clip).catch(() => null);
    const words = heard?.text.trim() && repaired(heard.text, heard.language);
    if (!words) continue;
    if (nonRequestReason(words) !== null || onlySteered(words, replyTo)) forgetRequest(id);
    else nameRequest(id, words);
    tellKept();
  }
}

async function transcribeAndTake(spoken: SpokenClip): Promise<void> {
  const heard = await transcribed(spoken);
  if ('text' in heard) {
    nameKept().catch((error: unknown) => log.warn('the kept requests could not be read:', error));
    return takeHeard(spoken, heard);
  }
  if (heard.retryable) {
    keepRequest(spoken);
    tellKept();
  }
  rearmRealtime();
}

async function isAdmitted(replyTo: string | null): Promise<boolean> {
  if (agentMicTrigger() !== 'wake' || replyTo || (await wakeGate.admit()).admit) return true;
  logger('wake').info('the recording after a wake that was not the wake word was thrown away');
  tellNotCalled();
  return false;
}

/**
 * The wake word's own recording of a request, unless it missed some: the card's microphone opens too late for the first
 * words of whoever goes on speaking after the name.
 */
function withFirstWords(clip: RecordedClip): RecordedClip {
  const pcm = takeRequest();
  const durationMs = Math.round(((pcm?.length ?? 0) / WAKE_SAMPLE_RATE) * SECOND_MS);
  if (!pcm || agentMicTrigger() !== 'wake' || durationMs < clip.durationMs) return clip;
  return { ...clip, audioBuffer: pcmToWav(pcm, WAKE_SAMPLE_RATE), mimeType: 'audio/wav', durationMs, pcm };
}

/**
 * `speechMs` is how long ago the first word was said. Resolves when the words have been dealt with, which for a new request
 * is when its run has ended.
 */
export async function receiveSpeech(
  recorded: RecordedClip,
  replyTo: string | null,
  speechMs = recorded.durationMs,
): Promise<void> {
  const spoken = {
    clip: withFirstWords(recorded),
    replyTo,
    saidAt: Date.now() - speechMs,
    calledAgain: wasCalledAgain(),
    forLive: wasForLiveMode(),
  };
  setAgentListening(false);
  try {
    if (recorded.audioBuffer.length === 0) return;
    if (await isAdmitted(replyTo)) await transcribeAndTake(spoken);
  } finally {
    expectNoWords();
  }
  restCardIfIdle();
}

/** A request that was kept. */
export async function tryAgain(id: string): Promise<void> {
  let taken: Promise<void> | undefined;
  const trying = tryKept(id, async ({ words, ...spoken }) => {
    if (words && showMissing()) return false;
    if (words && spoken.clip.audioBuffer.length === 0) {
      taken = startKept(words, spoken.saidAt);
      return true;
    }
    const heard = words ? { text: words } : await transcribed(spoken);
    if (!('text' in heard)) return !heard.retryable;
    if (onlySteered(heard.text, spoken.replyTo)) showHearing(said('That is over already'), NOT_CAUGHT_MS);
    else taken = takeHeard(spoken, heard);
    return true;
  });
  tellKept();
  await trying;
  tellKept();
  await taken;
  restCardIfIdle();
}

export function dismissKept(id: string): void {
  forgetRequest(id);
  tellKept();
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
