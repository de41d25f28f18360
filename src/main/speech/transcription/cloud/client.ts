// Sends one clip to the speech-to-text route: the chain of models, their attempts, and the deadline over them all.
import { abortError, errorMessage } from '../../../../shared/basics/errors.ts';
import {
  SHORT_CLIP_MS,
  shortClipPrompt,
  trimPromptForClip,
} from '../../../../shared/transcription/short-clips.ts';
import { logger } from '../../../core/log/logger.ts';
import { noteTransfer, waitBudgetMs } from '../../../core/net/transfer-budget.ts';
import { groqTranscription, SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import {
  GroqAuthError,
  refusedCredentials,
  RETRYABLE_STATUS,
  retryAfterMs,
  retryBackOffMs,
  waitToRetry,
} from '../../../core/routes/retry-rules.ts';
import type { DictationClip, TranscribeOptions } from '../clip.ts';
import { ClipRefused, describeTranscribeFailure } from '../failure.ts';
import { LanguageArbiter } from '../language/arbiter.ts';
import {
  arabicInPlay,
  dictationModel,
  shortClipModel,
  type SpeechSettings,
} from '../language/request-language.ts';
import { asrPromptFor } from '../prompt/context.ts';
import { somebodySpeaks } from '../voice/somebody-speaks.ts';
import { attemptWindow, FIRST_ATTEMPT_STALL_MS } from './attempt-window.ts';
import { filterReading } from './filter-reading.ts';
import { noteCloudStatus } from './health.ts';
import { readingOf, sendClip, type SpeechRequest } from './request.ts';
import { speechWarmer } from './warm-up.ts';

const log = logger('transcribe');

const TRANSCRIBE_FALLBACK_MODELS = ['whisper-large-v3-turbo', 'whisper-large-v3'];
const WORDS_MISSED = 'no words came back';
const MAX_ATTEMPTS_PER_MODEL = 2;
const TRANSCRIBE_DEADLINE_MS = 15_000;
const TRANSCRIBE_LIVE_DEADLINE_MS = 4000;
/** A timer can fire a moment early, and an attempt that starts on the deadline would get no time limit at all. */
const DEADLINE_SLACK_MS = 20;

/** What the attempts of one call share. */
interface Call {
  settings: SpeechSettings;
  clip: DictationClip;
  signal: AbortSignal | undefined;
  live: boolean;
  models: string[];
  deadline: number;
  arbiter: LanguageArbiter;
}

interface Failure {
  error: unknown;
  /** Null when this model is not worth another attempt. */
  waitMs: number | null;
}

type Outcome = { text: string } | Failure;

function outOfTime({ deadline }: Call, afterWaitingMs = 0): boolean {
  return Date.now() + afterWaitingMs + DEADLINE_SLACK_MS >= deadline;
}

function modelChain(settings: SpeechSettings, clip: DictationClip, live: boolean): string[] {
  if (live) return [shortClipModel(settings)];
  return [...new Set([dictationModel(settings, clip), ...TRANSCRIBE_FALLBACK_MODELS])];
}

function nextRequest(
  { settings, clip, live, arbiter }: Call,
  model: string,
): SpeechRequest & { primed: boolean } {
  const language = arbiter.languageToSend();
  const short = clip.durationMs < SHORT_CLIP_MS;
  const primed = !short && (language === 'ar' || (!live && arabicInPlay(settings, clip)));
  const prompt = asrPromptFor(clip, primed) || (short ? shortClipPrompt(clip.keyterms ?? []) : '');
  return { model, language, prompt: trimPromptForClip(prompt, clip.durationMs), primed };
}

async function refusal(response: Response, model: string, attempt: number): Promise<Failure> {
  const { status } = response;
  const body = await response.text().catch(() => '');
  if (status === 401 || status === 403) throw refusedCredentials(status);
  const error = new ClipRefused(status, body);
  if (!RETRYABLE_STATUS.has(status)) {
    log.error(`model "${model}" rejected the request (${status}) — trying next model`);
    return { error, waitMs: null };
  }
  log.warn(`HTTP ${status} on "${model}" (attempt ${attempt}) — retrying`);
  return { error, waitMs: retryAfterMs(response) ?? retryBackOffMs(attempt) };
}

function noAnswer(error: unknown, stalled: boolean, model: string, attempt: number): Failure {
  const where = `on "${model}" (attempt ${attempt})`;
  log.warn(
    stalled ? `no response ${where} — retrying` : `network error ${where} — retrying: ${errorMessage(error)}`,
  );
  return {
    error: stalled ? new Error(`The transcription stalled ${where}`) : error,
    waitMs: retryBackOffMs(attempt),
  };
}

function noteRecovery({ settings, models }: Call, model: string, attempt: number): void {
  const onFallback = model !== models[0] && model !== settings.whisperModel;
  if (onFallback || attempt > 1) log.info(`recovered on model "${model}" (attempt ${attempt})`);
}

async function tryOnce(call: Call, model: string, attempt: number): Promise<Outcome> {
  const { clip, signal, arbiter } = call;
  if (signal?.aborted) throw abortError();
  const bytes = clip.audioBuffer.byteLength;
  const request = nextRequest(call, model);
  const stallMs =
    attempt === 1 ? Math.max(FIRST_ATTEMPT_STALL_MS, waitBudgetMs('attempt', bytes)) : undefined;
  const window = attemptWindow(signal, call.deadline, stallMs);
  const sentAt = Date.now();
  try {
    const response = await sendClip(clip, request, window?.signal ?? signal);
    noteTransfer(bytes, Date.now() - sentAt, response.ok);
    noteCloudStatus(response.status);
    if (!response.ok) return await refusal(response, model, attempt);

    const heard = await readingOf(response);
    window?.close();
    if (!heard.text && !call.live && (await somebodySpeaks(clip))) {
      log.warn(`"${model}" heard no words in a recording in which somebody speaks — trying next model`);
      return { error: new Error(WORDS_MISSED), waitMs: null };
    }
    const reading = await arbiter.settle(heard, request);
    // Asking again, pinned to a language, does not use up an attempt.
    if (reading === 'ask again') return await tryOnce(call, model, attempt);
    noteRecovery(call, model, attempt);
    return { text: filterReading(reading, clip, request, request.primed || arbiter.pin === 'ar') };
  } catch (error) {
    if (signal?.aborted) throw abortError();
    if (error instanceof GroqAuthError) throw error;
    noteTransfer(bytes, 0, false);
    return noAnswer(error, window?.timedOut ?? false, model, attempt);
  } finally {
    window?.close();
  }
}

async function tryModel(call: Call, model: string): Promise<Outcome> {
  const attempts = call.live ? 1 : MAX_ATTEMPTS_PER_MODEL;
  for (let attempt = 1; ; attempt++) {
    const outcome = await tryOnce(call, model, attempt);
    if ('text' in outcome || outcome.waitMs === null) return outcome;
    if (attempt === attempts || outOfTime(call, outcome.waitMs)) return outcome;
    await waitToRetry(outcome.waitMs, call.signal);
    if (outOfTime(call)) return outcome;
  }
}

/** A provider that does not know the next model refuses it, which says nothing about the recording. */
function moreHopeful(before: unknown, latest: unknown): unknown {
  const isWorse = before !== undefined && !describeTranscribeFailure(latest).retryable;
  return isWorse && describeTranscribeFailure(before).retryable ? before : latest;
}

/**
 * The transcript; empty for silence and for a reading that the filters threw away.
 * Throws a `GroqAuthError`, an abort error, or the error of the last attempt.
 */
export async function transcribeWithGroq(
  settings: SpeechSettings,
  clip: DictationClip,
  signal?: AbortSignal,
  { live = false }: TranscribeOptions = {},
): Promise<string> {
  if (!groqTranscription().key) throw new GroqAuthError(SIGN_IN_FIRST);
  if (signal?.aborted) throw abortError();
  const bytes = clip.audioBuffer.byteLength;
  if (bytes === 0) return '';

  const allowedMs = live
    ? TRANSCRIBE_LIVE_DEADLINE_MS
    : Math.max(TRANSCRIBE_DEADLINE_MS, waitBudgetMs('whole', bytes));
  const models = modelChain(settings, clip, live);
  const arbiter = new LanguageArbiter(settings, clip, signal, live);
  const call: Call = { settings, clip, signal, live, models, deadline: Date.now() + allowedMs, arbiter };
  speechWarmer().noteActivity();
  arbiter.anticipateArabic();

  let failure: unknown;
  for (const model of models) {
    const outcome = await tryModel(call, model);
    if ('text' in outcome) return outcome.text;
    failure = moreHopeful(failure, outcome.error);
    if (outOfTime(call)) break;
  }
  throw failure;
}
