// Gets one streamed answer for one text, from the first model that gives it.
import { isAbortError } from '../../../../shared/basics/errors.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  askInTurn,
  type Attempt,
  differing,
  type Outcome,
  type Turn,
} from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { answerCap, postChat } from '../../../core/routes/chat.ts';
import {
  candidatesOf,
  type CorrectionProvider,
  type CorrectionRoute,
  isReasoningModel,
  polishModels,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { stripThinking } from '../calls/reply.ts';
import { Brief } from './brief.ts';
import { hedgedStream, type StreamedText, type StreamFailure, type StreamRequest } from './hedged-stream.ts';

const log = logger('correction');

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
  neededBy?: number | undefined;
  signal: AbortSignal;
  onToken: (piece: string) => void;
  onDone?: (timing: CleanupTiming) => void;
}

interface Call extends CleanupRequest {
  brief: Brief;
  startedAt: number;
  answer: CleanupAnswer;
}

type Target = Pick<Turn<TextCandidate>, 'candidate' | 'answers'>;

/**
 * A reasoning model is silent while it thinks, so its silence says nothing, and it is too slow to be the hedge. The
 * user's own model answers no sooner for being asked twice.
 */
function hedgeFor(
  { candidate, answers }: Target,
  routes: readonly CorrectionRoute[],
): (Target & { afterMs: number }) | null {
  if (candidate.via === 'cleanup') {
    const helps = !answers.isSet && !isReasoningModel(answers.model);
    return helps ? { candidate, answers, afterMs: GROQ_HEDGE_MS } : null;
  }
  const fast = differing(candidatesOf(routes.filter(({ provider }) => provider === 'groq')));
  const backup = fast.find((target) => !isReasoningModel(target.answers.model));
  if (!backup || (answers.isSet && backup.answers.model === answers.model)) return null;
  return { ...backup, afterMs: DEEPSEEK_HEDGE_MS };
}

function requestFor({ brief, text }: Call, { candidate, answers }: Target): StreamRequest {
  const request = {
    route: candidate.route,
    model: candidate.model,
    answeredBy: answers.model,
    system: brief.text,
    user: `<<<${text}>>>`,
    answerTokens: answerCap(text.length * TOKENS_PER_CHAR),
    purpose: 'dictation-cleanup',
    extra: { stream: true },
  } as const;
  return { label: answers.model, open: (signal) => postChat(request, signal) };
}

function takeAnswer(call: Call, streamed: StreamedText, provider: CorrectionProvider): void {
  const { label: model, text, firstTokenMs, hedged, backupWon } = streamed;
  if (!streamed.complete) {
    log.warn(
      `${model} stopped mid-answer (${text.length} of ~${call.text.length} chars) — delivering the words as spoken rather than half of them`,
    );
    return;
  }
  const totalMs = Date.now() - call.startedAt;
  const hedgeNote = `${hedged ? ', hedged' : ''}${backupWon ? ' — the second request won' : ''}`;
  log.info(`cleaned by ${model} in ${totalMs}ms (first word ${firstTokenMs}ms${hedgeNote})`);
  call.onDone?.({ model, provider, firstTokenMs, totalMs, hedged, backupWon });
  call.answer.text = stripThinking(text);
  call.answer.complete = true;
}

function afterFailure(failure: StreamFailure, { brief }: Call, number: number): Outcome<never> {
  const { label: model } = failure;
  const retrying = `${model} (attempt ${number}) — retrying`;
  if (failure.kind === 'prompts-missing')
    return { kind: brief.doWithout(failure.missing) ? 'changed' : 'end' };
  if (failure.kind === 'network') {
    log.warn(`network error on ${retrying}:`, failure.error);
    return { kind: 'failed' };
  }
  if (failure.kind === 'empty') {
    log.warn(`empty response from ${retrying}`);
    return { kind: 'failed' };
  }

  const { status, outcome } = failure;
  if (status === TOO_LARGE && brief.shrink(model)) return { kind: 'changed' };
  if (outcome.kind === 'failed') log.warn(`HTTP ${status} on ${retrying}`);
  else if (outcome.kind === 'next route')
    log.error(`the key was rejected (${status}) — trying the next route`);
  else log.error(`${model} rejected the request (${status}: ${failure.body}) — trying next model`);
  return outcome;
}

async function tryOnce(call: Call, target: Target, { number, signal }: Attempt): Promise<Outcome<never>> {
  const hedge = number === 1 && !call.polish ? hedgeFor(target, call.routes) : null;
  const onToken = (piece: string) => {
    call.answer.emitted = true;
    call.onToken(piece);
  };
  const [request, backup] = [requestFor(call, target), hedge && requestFor(call, hedge)];
  try {
    const outcome = await hedgedStream(request, backup, hedge?.afterMs ?? 0, signal, onToken);
    if (outcome.kind !== 'text') return afterFailure(outcome, call, number);
    const { candidate } = hedge && outcome.backupWon ? hedge : target;
    takeAnswer(call, outcome, candidate.route.provider);
    return { kind: 'end' };
  } catch (error) {
    // The bar already shows the start of this answer, and a second one would run on after it.
    if (isAbortError(error) && call.answer.emitted && !call.polish) return { kind: 'end' };
    throw error;
  }
}

/** Rejects only when the caller cancels. */
export async function cleanOnce(request: CleanupRequest): Promise<CleanupAnswer> {
  const { routes, prompt, polish, neededBy = Infinity, signal } = request;
  const answer = { text: '', complete: false, emitted: false };
  const call: Call = { ...request, brief: new Brief(prompt), startedAt: Date.now(), answer };
  const candidates = candidatesOf(routes, polish ? polishModels : undefined);
  const policy = { ...(polish ? ASK.polish : ASK.cleanup), patienceMs: neededBy - Date.now() };
  await askInTurn(candidates, policy, signal, (candidate, attempt) =>
    tryOnce(call, { candidate, answers: attempt.answers }, attempt),
  );
  return answer;
}
