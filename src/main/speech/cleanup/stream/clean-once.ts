// Gets one streamed answer for one text, walking the routes, their models and the attempts within their deadlines.
import { abortError, isAbortError } from '../../../../shared/basics/errors.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  type CorrectionProvider,
  type CorrectionRoute,
  isReasoningModel,
  polishModels,
} from '../../../core/routes/correction-routes.ts';
import {
  parseRetryAfter,
  RETRYABLE_STATUS,
  retryBackOffMs,
  waitToRetry,
} from '../../../core/routes/retry-rules.ts';
import { MAX_ATTEMPTS_PER_MODEL } from '../calls/attempts.ts';
import { answerCap, isKeyRefusal, postChat } from '../../../core/routes/chat.ts';
import { stripThinking } from '../calls/reply.ts';
import { Brief } from './brief.ts';
import { hedgedStream, type StreamedText, type StreamFailure, type StreamRequest } from './hedged-stream.ts';

const log = logger('correction');

const CORRECTION_DEADLINE_MS = 5000;
const POLISH_DEADLINE_MS = 12_000;
/** The shares of the time left that a polish gives a route, and a model, when another waits behind it. */
const POLISH_ROUTE_SHARE = 0.75;
const POLISH_MODEL_SHARE = 0.65;
const GROQ_HEDGE_MS = 450;
const DEEPSEEK_HEDGE_MS = 1000;
const TOKENS_PER_CHAR = 0.8;
const TOO_LARGE = 413;

export interface CleanupTiming {
  model: string;
  provider: CorrectionProvider;
  /** From the start of the attempt. */
  firstTokenMs: number;
  /** From the start of the call. */
  totalMs: number;
  hedged: boolean;
  backupWon: boolean;
}

export interface CleanupAnswer {
  /** Empty unless the answer is complete: half an answer is never used. */
  text: string;
  complete: boolean;
  /** At least one piece went to `onToken`. */
  emitted: boolean;
}

export interface CleanupRequest {
  routes: readonly CorrectionRoute[];
  /** The system prompt. */
  prompt: string;
  text: string;
  /** The text is edited, not only cleaned. */
  polish: boolean;
  signal: AbortSignal;
  onToken: (piece: string) => void;
  onDone?: (timing: CleanupTiming) => void;
}

interface Call extends CleanupRequest {
  brief: Brief;
  startedAt: number;
  answer: CleanupAnswer;
}

interface Target {
  route: CorrectionRoute;
  model: string;
}

type Onward = 'next-model' | 'next-route' | 'end';
/** "repeat" does not count as an attempt: the brief has changed. */
type Step = Onward | 'repeat' | { retryInMs: number };

/** A reasoning model is silent while it thinks, so its silence says nothing, and it is too slow to be the hedge. */
function hedgeFor(
  { route, model }: Target,
  routes: readonly CorrectionRoute[],
): (Target & { afterMs: number }) | null {
  if (route.provider === 'groq')
    return isReasoningModel(model) ? null : { route, model, afterMs: GROQ_HEDGE_MS };
  const fast = routes.find(({ provider }) => provider === 'groq');
  const fastModel = fast?.models.find((id) => !isReasoningModel(id));
  return fast && fastModel ? { route: fast, model: fastModel, afterMs: DEEPSEEK_HEDGE_MS } : null;
}

function requestFor({ brief, text }: Call, { route, model }: Target): StreamRequest {
  const request = {
    route,
    model,
    system: brief.text,
    user: `<<<${text}>>>`,
    answerTokens: answerCap(text.length * TOKENS_PER_CHAR),
    purpose: 'dictation-cleanup',
    extra: { stream: true },
  } as const;
  return { label: model, open: (signal) => postChat(request, signal) };
}

function takeAnswer(call: Call, streamed: StreamedText, provider: CorrectionProvider): void {
  const { label: model, text, firstTokenMs, hedged, backupWon } = streamed;
  if (!streamed.complete) {
    log.warn(
      `"${model}" stopped mid-answer (${text.length} of ~${call.text.length} chars) — delivering the words as spoken rather than half of them`,
    );
    return;
  }
  const totalMs = Date.now() - call.startedAt;
  const hedgeNote = `${hedged ? ', hedged' : ''}${backupWon ? ' — the second request won' : ''}`;
  log.info(`cleaned by "${model}" in ${totalMs}ms (first word ${firstTokenMs}ms${hedgeNote})`);
  call.onDone?.({ model, provider, firstTokenMs, totalMs, hedged, backupWon });
  call.answer.text = stripThinking(text);
  call.answer.complete = true;
}

function afterFailure(failure: StreamFailure, { brief }: Call, { model }: Target, attempt: number): Step {
  if (failure.kind === 'prompts-missing') return brief.doWithout(failure.missing) ? 'repeat' : 'end';
  const retrying = `"${model}" (attempt ${attempt}) — retrying`;
  if (failure.kind !== 'http') {
    if (failure.kind === 'network') log.warn(`network error on ${retrying}:`, failure.error);
    else log.warn(`empty response from ${retrying}`);
    return { retryInMs: retryBackOffMs(attempt) };
  }

  const { status } = failure;
  if (isKeyRefusal(status)) {
    log.error(`the key was rejected (${status}) — trying the next route`);
    return 'next-route';
  }
  if (status === TOO_LARGE && brief.shrink(model)) return 'repeat';
  if (!RETRYABLE_STATUS.has(status)) {
    log.error(`model "${model}" rejected the request (${status}: ${failure.body}) — trying next model`);
    return 'next-model';
  }
  log.warn(`HTTP ${status} on ${retrying}`);
  return { retryInMs: parseRetryAfter(failure.retryAfter) ?? retryBackOffMs(attempt) };
}

async function runAttempt(call: Call, target: Target, attempt: number, timeMs: number): Promise<Step> {
  const hedge = attempt === 1 && !call.polish ? hedgeFor(target, call.routes) : null;
  const onToken = (piece: string) => {
    call.answer.emitted = true;
    call.onToken(piece);
  };
  const timeUp = new AbortController();
  const timer = setTimeout(() => timeUp.abort(), timeMs);
  try {
    const signal = eitherSignal(timeUp.signal, call.signal);
    const backup = hedge && requestFor(call, hedge);
    const outcome = await hedgedStream(
      requestFor(call, target),
      backup,
      hedge?.afterMs ?? 0,
      signal,
      onToken,
    );
    if (outcome.kind !== 'text') return afterFailure(outcome, call, target, attempt);
    takeAnswer(call, outcome, (hedge && outcome.backupWon ? hedge : target).route.provider);
    return 'end';
  } catch (error) {
    if (call.signal.aborted || !isAbortError(error)) throw error;
    log.warn(`"${target.model}" ran out of its ${timeMs}ms`);
    if (call.polish) return 'next-model';
    // The bar already shows the start of this answer, and a second one would run on after it.
    return call.answer.emitted ? 'end' : 'next-route';
  } finally {
    clearTimeout(timer);
  }
}

async function tryModel(
  call: Call,
  target: Target,
  routeDeadline: number,
  timeShare: number,
): Promise<Onward> {
  let attempt = 1;
  for (;;) {
    if (call.signal.aborted) throw abortError();
    const leftMs = routeDeadline - Date.now();
    if (leftMs <= 0) return 'next-route';
    const step = await runAttempt(call, target, attempt, Math.ceil(leftMs * timeShare));
    if (step === 'repeat') continue;
    if (typeof step === 'string') return step;
    if (attempt === MAX_ATTEMPTS_PER_MODEL || Date.now() + step.retryInMs > routeDeadline)
      return 'next-model';
    await waitToRetry(step.retryInMs, call.signal);
    attempt++;
  }
}

async function tryRoute(call: Call, route: CorrectionRoute, routeDeadline: number): Promise<Onward> {
  const models = call.polish ? polishModels(route) : route.models;
  for (const model of models) {
    const timeShare = call.polish && model !== models.at(-1) ? POLISH_MODEL_SHARE : 1;
    const onward = await tryModel(call, { route, model }, routeDeadline, timeShare);
    if (onward !== 'next-model') return onward;
  }
  return 'next-route';
}

function routeTimeMs({ routes, polish }: Call): number {
  if (!polish) return Math.ceil(CORRECTION_DEADLINE_MS / routes.length);
  return routes.length > 1 ? POLISH_DEADLINE_MS * POLISH_ROUTE_SHARE : POLISH_DEADLINE_MS;
}

/** Rejects only when the caller cancels. */
export async function cleanOnce(request: CleanupRequest): Promise<CleanupAnswer> {
  const { routes, prompt, polish } = request;
  const startedAt = Date.now();
  const answer = { text: '', complete: false, emitted: false };
  const call: Call = { ...request, brief: new Brief(prompt), startedAt, answer };
  const deadline = startedAt + (polish ? POLISH_DEADLINE_MS : CORRECTION_DEADLINE_MS);
  for (const route of routes) {
    const onward = await tryRoute(call, route, Math.min(deadline, Date.now() + routeTimeMs(call)));
    if (onward === 'end') break;
  }
  return answer;
}
