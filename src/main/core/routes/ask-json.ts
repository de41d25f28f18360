// One question to the agent route, answered as JSON. A failed call is an absent answer, never an exception.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import { eitherSignal } from '../../../shared/basics/signals.ts';
import { SECOND_MS, sleep } from '../../../shared/basics/time.ts';
import { providerProblem } from '../account/local-api/provider-address.ts';
import { logger, type Logger } from '../log/logger.ts';
import { readAnswer } from '../net/answers.ts';
import { completionOf } from './chat-answer.ts';
import { correctionRoutes, type CorrectionRoute } from './correction-routes.ts';
import { readStreamedText } from './event-stream.ts';
import { compatibleText, ensureServerPrompts, learnMissing, outdatedLine } from './prompt-compat.ts';
import { postCall } from './post-call.ts';
import { RETRYABLE_STATUS } from './retry-rules.ts';
import { promptsMissing } from './server-prompts.ts';
import { getSettings } from '../store/settings.ts';
import { extractJson, providerErrorDetail } from './json-reply.ts';

const DEFAULT_DEADLINE_MS = 45 * SECOND_MS;
/** A stream that is silent for so long has stalled. */
const STALL_MS = 20 * SECOND_MS;
const ANSWER_TOKENS = { fewest: 256, usual: 1500, most: 8000 };
const ATTEMPTS = 2;
const BACK_OFF_MS = 500;

export interface AskJsonOptions {
  /** Names the pass in the log. */
  label?: string;
  maxTokens?: number;
  /** For the whole call, retries included. */
  deadlineMs?: number;
  signal?: AbortSignal;
  /** Has the reply streamed, and gets all of its text that there is, whenever more has come. */
  onText?(text: string): void;
  /** Makes an answer of a reply that the token cap cut off, so that its JSON never ends. Otherwise it is none. */
  salvage?(reply: string): unknown;
  /** Told the names of prompts that the server lacks, which is why an answer may be absent. */
  onPromptsMissing?(names: string): void;
  /** Told what the user has to set before any model can answer. */
  onSetUpFault?(message: string): void;
}

interface Question extends Pick<AskJsonOptions, 'signal' | 'onText' | 'salvage' | 'onSetUpFault'> {
  system: string;
  user: string;
  answerTokens: number;
  deadline: number;
  log: Logger;
}

/** `keys` names the prompts that the server lacks. */
type Outcome =
  | { kind: 'answer'; value: unknown }
  | { kind: 'missing'; keys: string }
  | { kind: 'retry' | 'next-model' | 'give-up' };

const isOver = ({ deadline, signal }: Question) => Date.now() >= deadline || signal?.aborted === true;

function askRequestBody(model: string, { system, user, answerTokens, onText }: Question) {
  return {
    model,
    messages: [
      { role: 'system', content: system },
      { role: 'user', content: user },
    ],
    temperature: 0,
    response_format: { type: 'json_object' },
    ...(onText && { stream: true }),
    thinking: { type: 'disabled' },
    max_tokens: answerTokens,
  };
}

async function readRefusal(
  response: Response,
  route: CorrectionRoute,
  model: string,
  { log, onSetUpFault }: Question,
): Promise<Outcome> {
  const { status } = response;
  const body = await response.text();
  const detail = providerErrorDetail(body);
  const keys = promptsMissing(response.headers);
  if (status === 401 || status === 403) {
    log.error(`the key was rejected (${status})`);
    return { kind: 'give-up' };
  }
  if (keys) {
    learnMissing(keys);
    return { kind: 'missing', keys };
  }
  if (RETRYABLE_STATUS.has(status)) return { kind: 'retry' };
  const problem = providerProblem(status, body);
  if (problem) onSetUpFault?.(problem);
  log.error(`"${model}" rejected the request (${status}: ${detail})`);
  return { kind: 'next-model' };
}

async function tryOnce(
  question: Question,
  route: CorrectionRoute,
  model: string,
  attempt: number,
): Promise<Outcome> {
  const { log } = question;
  const { text, downgraded, unresolved } = compatibleText(JSON.stringify(askRequestBody(model, question)));
  if (unresolved.length > 0) return { kind: 'missing', keys: unresolved.join(',') };
  if (downgraded.length > 0 && attempt === 1)
    log.warn(`the server is older than this build — asking with ${downgraded.join(', ')}`);

  const startedAt = Date.now();
  const timeOut = AbortSignal.timeout(Math.max(SECOND_MS, question.deadline - startedAt));
  const stall = new AbortController();
  const stallTimer = question.onText && setTimeout(() => stall.abort(), STALL_MS);
  try {
    const signal = eitherSignal(AbortSignal.any([timeOut, stall.signal]), question.signal);
    const response = await postCall({ route, body: text, signal });
    if (!response.ok || promptsMissing(response.headers))
      return await readRefusal(response, route, model, question);
    const { content, cutOff } = question.onText
      ? await readStreamedText(response, question.onText, () => stallTimer?.refresh())
      : completionOf(await readAnswer(response));
    const value = extractJson(content) ?? (cutOff && question.salvage?.(content));
    if (value) return { kind: 'answer', value };
    log.warn(`"${model}" answered with something that was not JSON (attempt ${attempt})`);
  } catch (error) {
    if (question.signal?.aborted) return { kind: 'give-up' };
    log.warn(
      `network error or stall on "${model}" after ${Date.now() - startedAt} ms (attempt ${attempt}):`,
      errorMessage(error),
    );
  } finally {
    clearTimeout(stallTimer);
  }
  return { kind: 'retry' };
}

async function askModel(question: Question, route: CorrectionRoute, model: string): Promise<Outcome> {
  for (let attempt = 1; !question.signal?.aborted; attempt++) {
    const outcome = await tryOnce(question, route, model, attempt);
    if (outcome.kind !== 'retry') return outcome;
    const waitMs = Math.round(BACK_OFF_MS * (0.75 + Math.random() / 2));
    if (attempt === ATTEMPTS || Date.now() + waitMs > question.deadline) return { kind: 'next-model' };
    await sleep(waitMs, question.signal).catch(() => {});
  }
  return { kind: 'give-up' };
}

async function runRoute(question: Question, route: CorrectionRoute): Promise<Outcome> {
  for (const model of route.models) {
    const outcome = await askModel(question, route, model);
    if (outcome.kind !== 'next-model' || isOver(question)) return outcome;
  }
  return { kind: 'give-up' };
}

export async function askJson(system: string, user: string, options: AskJsonOptions = {}): Promise<unknown> {
  const {
    label = 'meet',
    maxTokens = ANSWER_TOKENS.usual,
    deadlineMs = DEFAULT_DEADLINE_MS,
    signal,
    onText,
    salvage,
    onPromptsMissing,
    onSetUpFault,
  } = options;
  const tag = `meet:${label}`;
  const log = logger(tag);
  const routes = correctionRoutes(getSettings()).filter(({ provider }) => provider === 'deepseek');
  if (!routes[0]) {
    log.warn('no language model is available — skipping this pass');
    return null;
  }
  const answerTokens = clamp(maxTokens, ANSWER_TOKENS.fewest, ANSWER_TOKENS.most);
  const deadline = Date.now() + deadlineMs;
  const question = { system, user, answerTokens, deadline, signal, onText, salvage, onSetUpFault, log };
  await ensureServerPrompts(routes[0].url, routes[0].key);

  // Twice over, so that the second pass can ask with the prompts that the first found the server to have.
  for (const route of [...routes, ...routes]) {
    if (isOver(question)) break;
    const outcome = await runRoute(question, route);
    if (outcome.kind === 'answer') return outcome.value;
    if (outcome.kind !== 'missing') continue;
    onPromptsMissing?.(outcome.keys);
    const { unresolved } = compatibleText(`${system}\n${user}`);
    if (unresolved.length > 0) {
      console.error(outdatedLine(tag, unresolved));
      return null;
    }
    log.warn(
      `the server has no text for ${outcome.keys} — the server needs an update; asking again with the versions it has`,
    );
  }
  log.error('every attempt failed — continuing without this pass');
  return null;
}
