// Asks one model for a whole, unstreamed text, and asks again when that may help.
import { abortError } from '../../../../shared/basics/errors.ts';
import type { Logger } from '../../../core/log/logger.ts';
import {
  bodyExcerpt,
  RETRYABLE_STATUS,
  retryAfterMs,
  retryBackOffMs,
  waitToRetry,
} from '../../../core/routes/retry-rules.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import {
  type ChatRequest,
  discard,
  isKeyRefusal,
  postChat,
  readCompletion,
} from '../../../core/routes/chat.ts';
import { unwrapReply } from './reply.ts';

export const MAX_ATTEMPTS_PER_MODEL = 2;

export interface Question {
  request: ChatRequest;
  /** The user's text inside the request. */
  sent: string;
  /** No attempt starts after this time. */
  deadline: number;
  signal?: AbortSignal;
  log: Logger;
  /** What the log calls the answer. */
  noun: 'response' | 'rewrite' | 'reply';
  retriesEmptyAtOnce?: boolean;
  /** Ends a request that is still in the air. Without it, only `signal` does. */
  cutShort?: AbortSignal;
  /** Gives the system prompt to ask again with, or null to give up. Without it, the answer's status decides. */
  onPromptsMissing?: (missing: string) => string | null;
}

export type ModelOutcome =
  /** `by` is the model that answered: one provider may answer for all that are asked for. */
  | { kind: 'text'; text: string; by: string }
  | { kind: 'key-refused'; status: number }
  | { kind: 'prompts-missing' }
  | { kind: 'cut-short'; attempt: number }
  | { kind: 'nothing' };

interface Retry {
  kind: 'retry';
  /** Absent for an attempt that follows at once. */
  waitMs?: number;
  system?: string;
}

async function judgeFailure(
  response: Response,
  { request, log }: Question,
  attempt: number,
): Promise<ModelOutcome | Retry> {
  const { status } = response;
  const excerpt = await bodyExcerpt(response);
  if (isKeyRefusal(status)) return { kind: 'key-refused', status };
  if (RETRYABLE_STATUS.has(status))
    return { kind: 'retry', waitMs: retryAfterMs(response) ?? retryBackOffMs(attempt) };
  log.error(`model "${request.model}" rejected the request (${status}: ${excerpt})`);
  return { kind: 'nothing' };
}

async function judge(response: Response, question: Question, attempt: number): Promise<ModelOutcome | Retry> {
  const { request, log, noun, onPromptsMissing } = question;
  const missing = promptsMissing(response.headers);
  if (missing && onPromptsMissing) {
    discard(response);
    const system = onPromptsMissing(missing);
    return system === null ? { kind: 'prompts-missing' } : { kind: 'retry', system };
  }
  if (!response.ok) return judgeFailure(response, question, attempt);

  const { content, cutOff, model } = await readCompletion(response);
  if (cutOff) {
    // Half an answer would replace the user's whole text, and the same model would stop at the same place again.
    log.warn(`"${request.model}" was cut off by the token cap — its ${noun} is not used`);
    return { kind: 'nothing' };
  }
  const text = unwrapReply(content, question.sent);
  if (text) return { kind: 'text', text, by: model || request.model };
  log.warn(`empty ${noun} from "${request.model}" (attempt ${attempt})`);
  return { kind: 'retry', waitMs: question.retriesEmptyAtOnce ? undefined : retryBackOffMs(attempt) };
}

async function askOnce(question: Question, system: string, attempt: number): Promise<ModelOutcome | Retry> {
  const { request, signal, cutShort, log } = question;
  try {
    const either = AbortSignal.any([signal, cutShort].filter((source) => source !== undefined));
    return await judge(await postChat({ ...request, system }, either), question, attempt);
  } catch (error) {
    if (signal?.aborted) throw abortError();
    if (cutShort?.aborted) return { kind: 'cut-short', attempt };
    log.warn(`network error on "${request.model}" (attempt ${attempt}):`, error);
    return { kind: 'retry', waitMs: retryBackOffMs(attempt) };
  }
}

/** Rejects only when the caller cancels. */
export async function askModel(question: Question): Promise<ModelOutcome> {
  let { system } = question.request;
  for (let attempt = 1; ; attempt++) {
    const outcome = await askOnce(question, system, attempt);
    if (outcome.kind !== 'retry') return outcome;
    const { waitMs = 0 } = outcome;
    if (attempt === MAX_ATTEMPTS_PER_MODEL || Date.now() + waitMs > question.deadline)
      return { kind: 'nothing' };
    system = outcome.system ?? system;
    await waitToRetry(waitMs, question.signal);
  }
}
