// Asks one model for a whole, unstreamed text, and says what its answer means for the walk over the models.
import type { Logger } from '../../../core/log/logger.ts';
import type { Attempt, Outcome } from '../../../core/routes/ask-in-turn.ts';
import { type ChatRequest, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import type { TextCandidate } from '../../../core/routes/correction-routes.ts';
import {
  bodyExcerpt,
  GroqAuthError,
  isKeyRefusal,
  refusalOutcome,
} from '../../../core/routes/retry-rules.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import { unwrapReply } from './reply.ts';

export interface Question {
  request: Omit<ChatRequest, 'route' | 'model' | 'answeredBy'>;
  /** The user's text inside the request. */
  sent: string;
  log: Logger;
  /** What the log calls the answer. */
  noun: 'response' | 'rewrite' | 'reply';
  retriesEmptyAtOnce?: boolean;
  /** May throw, where the user should hear of it. Otherwise the next route is asked. */
  onKeyRefused?: (status: number) => void;
  /** Says whether to ask again, with an older prompt. Without it, the answer's status decides. */
  onPromptsMissing?: (missing: string) => boolean;
}

export interface TextAnswer {
  text: string;
  /** One provider may answer for all the models that are asked for. */
  by: string;
}

type TextOutcome = Outcome<TextAnswer>;

async function refusal(response: Response, model: string, question: Question): Promise<TextOutcome> {
  const { status } = response;
  const { log, onKeyRefused } = question;
  const excerpt = await bodyExcerpt(response);
  const outcome = refusalOutcome(response);
  if (isKeyRefusal(status)) {
    log.error(`the key was rejected (${status})`);
    onKeyRefused?.(status);
  } else if (outcome.kind !== 'failed') {
    log.error(`${model} rejected the request (${status}: ${excerpt})`);
  }
  return outcome;
}

async function judge(response: Response, model: string, question: Question): Promise<TextOutcome> {
  const { log, noun, sent, onPromptsMissing, retriesEmptyAtOnce } = question;
  const missing = promptsMissing(response.headers);
  if (missing && onPromptsMissing) {
    discard(response);
    return { kind: onPromptsMissing(missing) ? 'changed' : 'end' };
  }
  if (!response.ok) return refusal(response, model, question);

  const { content, cutOff, model: by } = await readCompletion(response);
  if (cutOff) {
    // Half an answer would replace the user's whole text, and the same model would stop at the same place again.
    log.warn(`${model} was cut off by the token cap — its ${noun} is not used`);
    return { kind: 'next model' };
  }
  const text = unwrapReply(content, sent);
  if (text) return { kind: 'answer', answer: { text, by: by || model } };
  log.warn(`empty ${noun} from ${model}`);
  return { kind: 'failed', retryAfterMs: retriesEmptyAtOnce ? 0 : null };
}

export async function askForText(
  question: Question,
  { route, model }: TextCandidate,
  { number, answers, signal }: Attempt,
): Promise<TextOutcome> {
  try {
    const request = { ...question.request, route, model, answeredBy: answers.model };
    return await judge(await postChat(request, signal), answers.model, question);
  } catch (error) {
    if (signal.aborted || error instanceof GroqAuthError) throw error;
    question.log.warn(`network error on ${answers.model} (attempt ${number}):`, error);
    return { kind: 'failed' };
  }
}
