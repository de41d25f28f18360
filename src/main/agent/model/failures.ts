// How a model call fails, and the words that the user is given for it.
import type { AskAgentReply } from '../../../shared/agent/model-call.ts';
import { NO_MODEL } from '../../../shared/agent/tasks/run-answer.ts';
import { asSaid, fillPlaceholders, said, type Said, type Sayable } from '../../../shared/language/said.ts';
import { SERVER_NEEDS_UPDATE } from '../../core/routes/prompt-compat.ts';

export const RETRY_STATUS = said('Taking a moment longer — still on it');
export const OFFLINE_STATUS = said('Your internet connection dropped — waiting for it to come back');
export const WITHOUT_EYES = said('Working without eyes — no model that can see is available');
export const OUTAGE_STATUS = said('The language model does not answer — waiting for it to come back');
export const ASKING_AGAIN_STATUS = said('Asking the language model again');

const MODEL_TROUBLES: readonly Sayable[] = [RETRY_STATUS, OFFLINE_STATUS, OUTAGE_STATUS, ASKING_AGAIN_STATUS];

/** What the card says only until the model answers. */
export const isModelTrouble = (status: Sayable) => MODEL_TROUBLES.includes(status);

/** Nobody is signed in, or the service refused the credentials. The one failure that is thrown. */
export class DeepSeekAuthError extends Error {
  override readonly name = 'DeepSeekAuthError';
  /** The message, for the user. */
  readonly said: Said;

  constructor(given: Said) {
    super(fillPlaceholders(given));
    this.said = given;
  }
}

export type FailureFlags = Pick<
  AskAgentReply,
  | 'retryable'
  | 'stalled'
  | 'outage'
  | 'cancelled'
  | 'visionUnavailable'
  | 'serverOutdated'
  | 'providerProblem'
  | 'retryAfterMs'
  | 'status'
>;

export function failedReply(
  error: string,
  call: { thought: boolean; startedAt: number },
  flags: FailureFlags = {},
): AskAgentReply {
  const ms = Date.now() - call.startedAt;
  return {
    ok: false,
    text: '',
    raw: '',
    model: null,
    usage: null,
    thought: call.thought,
    ms,
    error,
    ...flags,
  };
}

export function isOffline(errorText: string | undefined): boolean {
  return /the internet connection/i.test(errorText ?? '');
}

/** Why the provider is away, or undefined when the failure has another cause. */
export function whyAway({
  providerProblem,
  outage,
}: Pick<AskAgentReply, 'providerProblem' | 'outage'>): Sayable | undefined {
  return providerProblem ?? (outage ? NO_MODEL : undefined);
}

export function plainModelFailure({
  error = '',
  stalled,
  serverOutdated,
  providerProblem,
}: Pick<AskAgentReply, 'error' | 'stalled' | 'serverOutdated' | 'providerProblem'>): Said {
  if (isOffline(error)) return said('Your internet connection dropped, so I stopped here.');
  if (providerProblem) return asSaid(providerProblem);
  if (serverOutdated) return said(SERVER_NEEDS_UPDATE);
  if (stalled || /did not answer in time/i.test(error))
    return said('That took too long, so I stopped. Try again?');
  if (/could not be reached/i.test(error))
    return said("I couldn't reach Dorvane. Check the connection and try again.");
  if (/refused this|sign out and back in/i.test(error))
    return said('Dorvane needs you to sign in again — Settings, then Account.');
  return said("I couldn't finish that. Try again?");
}
