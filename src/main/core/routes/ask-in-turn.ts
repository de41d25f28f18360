// The one walk over the models that may answer a call. It decides who is asked, when, and for how long; its caller
// sends the request and judges the answer.
import { abortError, isAbortError } from '../../../shared/basics/errors.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { answeringModel, type AnsweringModel } from '../account/local-api/providers.ts';
import { providersNow } from '../account/local-api/providers-now.ts';
import { logger } from '../log/logger.ts';
import type { AskPolicy } from './ask-policies.ts';
import type { RouteName } from './model-routes.ts';
import { retryBackOffMs, waitToRetry } from './retry-rules.ts';

const log = logger('routing');

/** Whoever has to wait for longer does better with the next model, or with a failure. */
const LONGEST_WAIT_MS = 10 * SECOND_MS;

/** The share of the time left that a wait of our own choosing may take, so that tries fit in behind it. */
const WAIT_SHARE = 0.25;

/** A timer can fire a moment early, and no model answers in what is left then. */
const TOO_LATE_MS = 20;

export interface Candidate {
  via: RouteName;
  model: string;
}

export type Outcome<Answer> =
  | { kind: 'answer'; answer: Answer }
  /** Another try may help. */
  | { kind: 'failed'; status?: number; retryAfterMs?: number | null }
  /** The next request will be another one, such as with an older prompt. It uses up no try. */
  | { kind: 'changed' }
  | { kind: 'next model' | 'next route' | 'end' };

export interface Attempt {
  /** Counted from 1 for each model. */
  number: number;
  /** No other model waits behind this one. */
  isLast: boolean;
  answers: AnsweringModel;
  /** Aborts when the time is up, unless late answers count, and when the caller cancels. */
  signal: AbortSignal;
  /** For an answer that has begun: it may take longer than there is time. */
  goesOn: () => void;
}

type Ask<C, Answer> = (candidate: C, attempt: Attempt) => Promise<Outcome<Answer>>;

/** A candidate, and what really answers for it. */
export interface Turn<C> {
  candidate: C;
  answers: AnsweringModel;
}

interface Limits {
  policy: AskPolicy;
  /** When the time of the route is up. */
  end: number;
  /** When nobody waits for an answer any more. */
  callerLeaves: number;
  /** The share of the time left that one try gets. */
  share: number;
  isLast: boolean;
  signal: AbortSignal | undefined;
}

/** One for each model that really answers: the user may have set one for several of the ids. */
export function differing<C extends Candidate>(candidates: readonly C[]): Turn<C>[] {
  const providers = providersNow();
  const turns = new Map<string, Turn<C>>();
  for (const candidate of candidates) {
    const answers = answeringModel(providers, candidate.via, candidate.model);
    const key = answers.isSet ? answers.model : `${candidate.via} ${answers.model}`;
    if (!turns.has(key)) turns.set(key, { candidate, answers });
  }
  return [...turns.values()];
}

/** A try that runs out of time makes way for the next model. */
async function askWithin<C, Answer>(
  ms: number,
  { candidate, answers }: Turn<C>,
  number: number,
  { isLast, signal }: Limits,
  ask: Ask<C, Answer>,
): Promise<Outcome<Answer>> {
  const time = new AbortController();
  const timer: Timer | undefined = Number.isFinite(ms) ? setTimeout(() => time.abort(), ms) : undefined;
  const either = signal ? AbortSignal.any([time.signal, signal]) : time.signal;
  try {
    const goesOn = () => clearTimeout(timer);
    return await ask(candidate, { number, isLast, answers, signal: either, goesOn });
  } catch (error) {
    if (signal?.aborted) throw abortError();
    if (!time.signal.aborted || !isAbortError(error)) throw error;
    log.warn(`${answers.model} did not answer within its ${ms}ms`);
    return { kind: 'next model' };
  } finally {
    clearTimeout(timer);
  }
}

/** How long to wait before the next try, or null where a wait would take longer than anybody has time for. */
function waitBeforeNext(
  retryAfterMs: number | null | undefined,
  number: number,
  { policy, end, callerLeaves }: Limits,
): number | null {
  const leftMs = Math.min(end, callerLeaves) - Date.now();
  const waitMs = retryAfterMs ?? Math.min(retryBackOffMs(number, policy.backOff), leftMs * WAIT_SHARE);
  return waitMs < leftMs && waitMs <= LONGEST_WAIT_MS ? waitMs : null;
}

/** Asks one model until it answers, its tries are used up, or it asks for more patience than there is time. */
async function askOne<C, Answer>(
  turn: Turn<C>,
  limits: Limits,
  ask: Ask<C, Answer>,
): Promise<Exclude<Outcome<Answer>, { kind: 'failed' | 'changed' }>> {
  const { policy, end, share, signal } = limits;
  let number = 1;
  for (;;) {
    if (signal?.aborted) throw abortError();
    const leftMs = end - Date.now();
    if (leftMs <= TOO_LATE_MS) return { kind: 'next route' };
    const tryMs = policy.takesLateAnswers ? Infinity : Math.ceil(leftMs * share);
    const outcome = await askWithin(tryMs, turn, number, limits, ask);
    if (outcome.kind === 'changed') continue;
    if (outcome.kind !== 'failed') return outcome;
    const tries = (outcome.status && policy.tries[outcome.status]) || policy.tries.usual;
    const waitMs = number < tries ? waitBeforeNext(outcome.retryAfterMs, number, limits) : null;
    if (waitMs === null) return { kind: 'next model' };
    if (waitMs > 0) await waitToRetry(waitMs, signal);
    number++;
  }
}

/** Null when nothing answered. Rejects when the caller cancels, and with what `ask` throws. */
export async function askInTurn<C extends Candidate, Answer>(
  candidates: readonly C[],
  policy: AskPolicy,
  signal: AbortSignal | undefined,
  ask: Ask<C, Answer>,
): Promise<Answer | null> {
  const deadline = Date.now() + (policy.deadlineMs ?? Infinity);
  const callerLeaves = Date.now() + (policy.patienceMs ?? Infinity);
  const waiting = differing(candidates);
  let route: RouteName | undefined;
  let end = deadline;
  for (let turn = waiting.shift(); turn; turn = waiting.shift()) {
    const { via } = turn.candidate;
    const isBehind = (sameRoute: boolean) =>
      waiting.some(({ candidate }) => (candidate.via === via) === sameRoute);
    if (via !== route) {
      route = via;
      end = Math.min(deadline, Date.now() + ((isBehind(false) && policy.routeMs) || Infinity));
    }
    const share = (isBehind(true) && policy.modelShare) || 1;
    const isLast = waiting.length === 0;
    const outcome = await askOne(turn, { policy, end, callerLeaves, share, isLast, signal }, ask);
    if (outcome.kind === 'answer') return outcome.answer;
    if (signal?.aborted) throw abortError();
    if (outcome.kind === 'end') return null;
    if (outcome.kind === 'next route') while (waiting[0]?.candidate.via === via) waiting.shift();
  }
  return null;
}
