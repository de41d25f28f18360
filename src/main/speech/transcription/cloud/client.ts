// Has one clip transcribed by the first model of the speech-to-text route that answers.
import { abortError, errorMessage } from '../../../../shared/basics/errors.ts';
import {
  SHORT_CLIP_MS,
  shortClipPrompt,
  trimPromptForClip,
} from '../../../../shared/transcription/short-clips.ts';
import { logger } from '../../../core/log/logger.ts';
import { noteTransfer, waitBudgetMs } from '../../../core/net/transfer-budget.ts';
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { groqTranscription, SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import {
  GroqAuthError,
  isKeyRefusal,
  refusalOutcome,
  throwRefusal,
} from '../../../core/routes/retry-rules.ts';
import type { DictationClip, TranscribeOptions } from '../clip.ts';
import { ClipRefused, ClipUnanswered, describeTranscribeFailure } from '../failure.ts';
import { LanguageArbiter } from '../language/arbiter.ts';
import {
  arabicInPlay,
  dictationModel,
  shortClipModel,
  type SpeechSettings,
} from '../language/request-language.ts';
import { asrPromptFor } from '../prompt/context.ts';
import { hedged } from '../races.ts';
import { somebodySpeaks } from '../voice/somebody-speaks.ts';
import { attemptWindow, FIRST_ATTEMPT_STALL_MS } from './attempt-window.ts';
import { filterReading } from './filter-reading.ts';
import { noteRetryAfter } from './health.ts';
import { type Reading, readingOf, sendClip, type SpeechRequest } from './request.ts';
import { speechWarmer } from './warm-up.ts';

const log = logger('transcribe');

const TRANSCRIBE_FALLBACK_MODELS = ['whisper-large-v3-turbo', 'whisper-large-v3'];
const WORDS_MISSED = 'no words came back';
const HEDGE_MAX_BYTES = 96 * 1024;
const SHORT_CLIP_HEDGE_BYTES = 16 * 1024;
const SHORT_CLIP_HEDGE_MS = 900;
const HEDGE_AFTER_MS = 1500;

/** What the attempts of one call share. */
interface Call {
  settings: SpeechSettings;
  clip: DictationClip;
  signal: AbortSignal | undefined;
  live: boolean;
  /** Whether a silent request is sent again. */
  hedge: boolean;
  models: string[];
  arbiter: LanguageArbiter;
  /** The one to report when nothing answers. */
  failure?: unknown;
}

/** Null for an answer that is no reading, which `response` explains. */
interface Exchange {
  response: Response;
  reading: Reading | null;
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

/** A provider that does not know the next model refuses it, which says nothing about the recording. */
function moreHopeful(before: unknown, latest: unknown): unknown {
  const isWorse = before !== undefined && !describeTranscribeFailure(latest).retryable;
  return isWorse && describeTranscribeFailure(before).retryable ? before : latest;
}

async function refusal(
  call: Call,
  response: Response,
  { answers, number }: Attempt,
): Promise<Outcome<string>> {
  const { status } = response;
  const body = await response.text().catch(() => '');
  if (isKeyRefusal(status)) throwRefusal(status);
  call.failure = moreHopeful(call.failure, new ClipRefused(status, body));
  const outcome = refusalOutcome(response);
  if (outcome.kind === 'failed') {
    noteRetryAfter(outcome.retryAfterMs);
    log.warn(`HTTP ${status} on ${answers.model} (attempt ${number}) — retrying`);
  } else log.error(`${answers.model} rejected the request (${status}) — trying next model`);
  return outcome;
}

function noteRecovery({ settings, models }: Call, model: string, { answers, number }: Attempt): void {
  const onFallback = model !== models[0] && model !== settings.whisperModel;
  if (onFallback || number > 1) log.info(`recovered on ${answers.model} (attempt ${number})`);
}

async function exchange(clip: DictationClip, request: SpeechRequest, signal: AbortSignal): Promise<Exchange> {
  const sentAt = Date.now();
  const response = await sendClip(clip, request, signal);
  noteTransfer(clip.audioBuffer.byteLength, Date.now() - sentAt, response.ok);
  return { response, reading: response.ok ? await readingOf(response) : null };
}

/** A small clip costs little to send twice, so a request that stays silent is doubled rather than waited out. */
function hedgedExchange(call: Call, request: SpeechRequest, signal: AbortSignal): Promise<Exchange> {
  const bytes = call.clip.audioBuffer.byteLength;
  const afterMs = bytes <= SHORT_CLIP_HEDGE_BYTES ? SHORT_CLIP_HEDGE_MS : HEDGE_AFTER_MS;
  return hedged((own) => exchange(call.clip, request, own), {
    signal,
    enabled: call.hedge && bytes <= HEDGE_MAX_BYTES,
    afterMs,
    onHedge: () => log.info(`no answer in ${afterMs}ms — sending the clip again alongside the first`),
    onHedgeWon: () => log.info('the second request answered first'),
  });
}

async function tryOnce(call: Call, model: string, attempt: Attempt): Promise<Outcome<string>> {
  const { clip, signal, arbiter } = call;
  const { number, answers } = attempt;
  const bytes = clip.audioBuffer.byteLength;
  const request = nextRequest(call, model);
  const isFirst = number === 1;
  const stallMs = isFirst ? Math.max(FIRST_ATTEMPT_STALL_MS, waitBudgetMs('attempt', bytes)) : Infinity;
  const window = attemptWindow(attempt.signal, stallMs);
  try {
    const sent = window?.signal ?? attempt.signal;
    const { response, reading: heard } = isFirst
      ? await hedgedExchange(call, request, sent)
      : await exchange(clip, request, sent);
    if (!heard) return await refusal(call, response, attempt);
    window?.close();
    if (!heard.text && !call.live && (await somebodySpeaks(clip))) {
      log.warn(`${answers.model} heard no words in a recording in which somebody speaks — trying next model`);
      call.failure = moreHopeful(call.failure, new Error(WORDS_MISSED));
      return { kind: 'next model' };
    }
    const reading = await arbiter.settle(heard, request);
    // Asked again, it is pinned to a language.
    if (reading === 'ask again') return { kind: 'changed' };
    noteRecovery(call, model, attempt);
    const text = filterReading(reading, clip, request, request.primed || arbiter.pin === 'ar');
    if (reading.quiet) clip.onQuietEnds?.(reading.quiet);
    return { kind: 'answer', answer: text };
  } catch (error) {
    if (signal?.aborted || error instanceof GroqAuthError) throw error;
    noteTransfer(bytes, 0, false);
    const stalled = window?.signal.aborted ?? attempt.signal.aborted;
    const where = `on ${answers.model} (attempt ${number})`;
    log.warn(stalled ? `no response ${where}` : `network error ${where}: ${errorMessage(error)}`);
    call.failure = moreHopeful(call.failure, stalled ? new ClipUnanswered() : error);
    return { kind: 'failed' };
  } finally {
    window?.close();
  }
}

/**
 * The transcript; empty for silence and for a reading that the filters threw away.
 * Throws a `GroqAuthError`, an abort error, or the error of the last attempt.
 */
export async function transcribeWithGroq(
  settings: SpeechSettings,
  clip: DictationClip,
  signal?: AbortSignal,
  { live = false, hedge = false }: TranscribeOptions = {},
): Promise<string> {
  if (!groqTranscription().key) throw new GroqAuthError(SIGN_IN_FIRST);
  if (signal?.aborted) throw abortError();
  const bytes = clip.audioBuffer.byteLength;
  if (bytes === 0) return '';

  const models = modelChain(settings, clip, live);
  const arbiter = new LanguageArbiter(settings, clip, signal, live);
  const call: Call = { settings, clip, signal, live, hedge, models, arbiter };
  speechWarmer().noteActivity();
  arbiter.anticipateArabic();

  const policy = live ? ASK.liveSpeech : ASK.speech;
  const deadlineMs = live ? policy.deadlineMs : Math.max(policy.deadlineMs, waitBudgetMs('whole', bytes));
  const text = await askInTurn(
    models.map((model) => ({ via: 'asr', model })),
    { ...policy, deadlineMs, takesLateAnswers: !FLAGS.segmenting },
    signal,
    ({ model }, attempt) => tryOnce(call, model, attempt),
  );
  if (text === null) throw call.failure;
  return text;
}
