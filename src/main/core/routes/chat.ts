// The one form of request that every text call sends to a model route, and the reading of its answer.
import { clamp } from '../../../shared/basics/numbers.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { type Completion, completionOf } from './chat-answer.ts';
import { type CorrectionRoute, correctionTuning, type ReasoningEffort } from './correction-routes.ts';
import { type CallPurpose, purposeHeader } from './meter-headers.ts';
import { postCall } from './post-call.ts';

const ANSWER_TOKENS = { least: 256, most: 4096 };

export interface ChatRequest {
  route: Omit<CorrectionRoute, 'models'>;
  model: string;
  /** The model that really answers, where the user has set one. The request is tuned for it. */
  answeredBy?: string;
  system: string;
  user: string;
  answerTokens: number;
  effort?: ReasoningEffort;
  purpose?: CallPurpose;
  /** Further fields of the body. */
  extra?: UnknownRecord;
}

export function answerCap(wantedTokens: number): number {
  return clamp(Math.ceil(wantedTokens), ANSWER_TOKENS.least, ANSWER_TOKENS.most);
}

export function postChat(request: ChatRequest, signal?: AbortSignal): Promise<Response> {
  const { route, model, purpose } = request;
  const body = {
    model,
    messages: [
      { role: 'system', content: request.system },
      { role: 'user', content: request.user },
    ],
    temperature: 0,
    ...correctionTuning(route.provider, request.answeredBy ?? model, request.answerTokens, request.effort),
    ...request.extra,
  };
  return postCall({
    route,
    body: JSON.stringify(body),
    headers: purpose && purposeHeader(purpose),
    signal,
  });
}

/** Rejects when the body breaks off or is not JSON. */
export async function readCompletion(response: Response): Promise<Completion> {
  return completionOf(await response.json());
}

/** An unread body would keep its connection out of the pool. */
export function discard(response: Response): void {
  response.body?.cancel().catch(() => {});
}
