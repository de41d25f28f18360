// One question to the agent route, answered as JSON. A failed call is an absent answer, never an exception.
import { NO_MODEL } from '../../../shared/agent/tasks/run-answer.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { clamp } from '../../../shared/basics/numbers.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { providerProblem } from '../account/local-api/provider-address.ts';
import { logger, type Logger } from '../log/logger.ts';
import { readAnswer } from '../net/answers.ts';
import { askInTurn, type Attempt, type Outcome } from './ask-in-turn.ts';
import { ASK, type AskPolicy } from './ask-policies.ts';
import { completionOf } from './chat-answer.ts';
import { discard } from './chat.ts';
import { candidatesOf, correctionRoutes, type TextCandidate } from './correction-routes.ts';
import { readStreamedText } from './event-stream.ts';
import { compatibleText, ensureServerPrompts, learnMissing, outdatedLine } from './prompt-compat.ts';
import { postCall } from './post-call.ts';
import { refusalOutcome } from './retry-rules.ts';
import { promptsMissing } from './server-prompts.ts';
import { getSettings } from '../store/settings.ts';
import { extractJson, providerErrorDetail } from './json-reply.ts';

/** A stream that is silent for so long has stalled. */
const STALL_MS = 20 * SECOND_MS;
/** Many models think before they answer, and that counts too. */
const ANSWER_TOKENS = { fewest: 2000, most: 8000 };

export interface AskJsonOptions {
  /** Names the pass in the log. */
  label?: string;
  maxTokens?: number;
  /** For the whole call, retries included. */
  deadlineMs?: number;
  policy?: AskPolicy;
  signal?: AbortSignal;
  /** Has the reply streamed, which may then take as long as words keep coming. Gets all of its text, whenever more has come. */
  onText?(text: string): void;
  /** Makes an answer of a reply that the token cap cut off, so that its JSON never ends. Otherwise it is none. */
  salvage?(reply: string): unknown;
  /** Told the names of prompts that the server lacks, which is why an answer may be absent. */
  onPromptsMissing?(names: string): void;
  /** Told that a model has replied, whether its reply is of use or not. */
  onReply?(): void;
  /** Told why the provider does not answer, in a sentence for the user. The next try may still get an answer. */
  onProblem?(sentence: Sayable): void;
}

interface Question extends Omit<AskJsonOptions, 'label' | 'maxTokens' | 'deadlineMs' | 'policy'> {
  system: string;
  user: string;
  answerTokens: number;
  tag: string;
  log: Logger;
}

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

/** Asks again with the versions that the server has, as long as that makes another request of it. */
function afterMissing(question: Question, keys: string): Outcome<never> {
  const isNews = learnMissing(keys).length > 0;
  question.onPromptsMissing?.(keys);
  const { unresolved } = compatibleText(`${question.system}\n${question.user}`);
  if (unresolved.length > 0) console.error(outdatedLine(question.tag, unresolved));
  else question.log.warn(`the server has no text for ${keys} — it needs an update`);
  return { kind: isNews && unresolved.length === 0 ? 'changed' : 'end' };
}

async function refusal(
  response: Response,
  model: string,
  { log, onProblem }: Question,
): Promise<Outcome<never>> {
  const { status } = response;
  const body = await response.text();
  const problem = providerProblem(status, body);
  if (problem) onProblem?.(problem);
  const outcome = refusalOutcome(response);
  if (outcome.kind === 'next route') log.error(`the key was rejected (${status})`);
  if (outcome.kind === 'next model')
    log.error(`${model} rejected the request (${status}: ${providerErrorDetail(body)})`);
  return outcome;
}

async function tryOnce(
  question: Question,
  { route, model }: TextCandidate,
  { number, isLast, answers, signal, goesOn }: Attempt,
): Promise<Outcome<unknown>> {
  const { log, onText } = question;
  const { text, downgraded, unresolved } = compatibleText(JSON.stringify(askRequestBody(model, question)));
  if (unresolved.length > 0) return afterMissing(question, unresolved.join(','));
  if (downgraded.length > 0 && number === 1)
    log.warn(`the server is older than this build — asking with ${downgraded.join(', ')}`);

  const startedAt = Date.now();
  const stall = new AbortController();
  let stallTimer: Timer | undefined;
  function awaitNextPiece(): void {
    clearTimeout(stallTimer);
    stallTimer = setTimeout(() => stall.abort(), STALL_MS);
  }
  // A model on the user's own computer reads a long question for a while before it begins.
  if (onText && !isLast) awaitNextPiece();
  try {
    const response = await postCall({ route, body: text, signal: AbortSignal.any([signal, stall.signal]) });
    const missing = promptsMissing(response.headers);
    if (missing) {
      discard(response);
      return afterMissing(question, missing);
    }
    if (!response.ok) return await refusal(response, answers.model, question);
    const { content, cutOff } = onText
      ? await readStreamedText(response, onText, () => {
          goesOn();
          awaitNextPiece();
        })
      : completionOf(await readAnswer(response));
    question.onReply?.();
    const value = extractJson(content) ?? (cutOff && question.salvage?.(content));
    if (value) return { kind: 'answer', answer: value };
    log.warn(`${answers.model} answered with something that was not JSON (attempt ${number})`);
  } catch (error) {
    const ms = Date.now() - startedAt;
    const what = `network error or stall on ${answers.model} after ${ms} ms (attempt ${number})`;
    if (!question.signal?.aborted) {
      log.warn(`${what}:`, errorMessage(error));
      question.onProblem?.(NO_MODEL);
    }
  } finally {
    clearTimeout(stallTimer);
  }
  return { kind: 'failed' };
}

export async function askJson(system: string, user: string, options: AskJsonOptions = {}): Promise<unknown> {
  const { label = 'meet', maxTokens = ANSWER_TOKENS.fewest, policy = ASK.json } = options;
  const tag = `meet:${label}`;
  const log = logger(tag);
  const routes = correctionRoutes(getSettings());
  if (!routes[0]) {
    log.warn('no language model is available — skipping this pass');
    return null;
  }
  await ensureServerPrompts(routes[0].url, routes[0].key);

  const answerTokens = clamp(maxTokens, ANSWER_TOKENS.fewest, ANSWER_TOKENS.most);
  const question: Question = { ...options, system, user, answerTokens, tag, log };
  const limits = { ...policy, deadlineMs: options.deadlineMs ?? policy.deadlineMs };
  const value = await askInTurn(candidatesOf(routes), limits, options.signal, (candidate, attempt) =>
    tryOnce(question, candidate, attempt),
  ).catch(() => null);
  if (value === null && !options.signal?.aborted)
    log.error('no model answered — continuing without this pass');
  return value;
}
