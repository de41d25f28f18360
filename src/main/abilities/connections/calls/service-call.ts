// The one door to the services that the user connected. The product API holds the grants and passes each request on;
// the service's own status comes back in the answer. Only the caller's own cancellation is thrown.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  isFiniteNumber,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type ConnectorService, isConnectorService } from '../../../../shared/connections/catalogue.ts';
import {
  joined,
  said,
  type Said,
  type Sayable,
  sentence,
  sentenceIn,
} from '../../../../shared/language/said.ts';
import { call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { isWebPage, jsonRequest, readAnswer } from '../../../core/net/answers.ts';
import { isLostAnswer, mayHaveArrived, SAID_MAYBE_DONE } from '../../../core/net/network-reason.ts';
import { setConnected } from '../connected-set.ts';
import { currentGoogleAccount } from '../google/accounts.ts';

import { requestWithFile } from './streamed-file.ts';

const CALL_TIMEOUT_MS = 45 * SECOND_MS;
const MAX_MESSAGE_LENGTH = 300;

export const NOT_SIGNED_IN = 'Not signed in to Dorvane.';

type QueryValue = string | number | boolean;

/** Either a path of the service's own API, or an operation that the server knows by name. */
export interface ConnectorRequest {
  /** Which of Google's APIs. */
  api?: 'gmail' | 'gmailSend' | 'docs' | 'sheets' | 'drive' | 'meet' | 'meetCreate';
  /** Which connected Google account. Without it, the one that the running tool chose. */
  account?: string;
  /** Left out for a read. */
  method?: 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Begins with a slash. */
  path?: string;
  /** A list stands for a repeated parameter. */
  query?: Record<string, QueryValue | readonly QueryValue[] | undefined>;
  body?: unknown;
  operation?: string;
  variables?: UnknownRecord;
  /** A file on this computer, whose bytes the operation gets as its variable `data`, in Base64. */
  file?: string;
  /** The arguments of Dropbox's content calls, which travel beside the body. */
  arg?: UnknownRecord;
}

export interface ServiceCallResult {
  /** The service's own; 0 when the call failed before it answered. */
  status: number;
  ok: boolean;
  body: unknown;
  headers: UnknownRecord;
  /** There is no usable grant, or nobody is signed in. */
  notConnected: boolean;
  message?: string;
  /** The same for a page, where there is more in it than the service's own words. */
  said?: Said;
  /** The answer was too large, and was cut. */
  truncated?: boolean;
}

function failed(given: Sayable, notConnected = false): ServiceCallResult {
  return { status: 0, ok: false, body: null, headers: {}, notConnected, ...sentence(given) };
}

/** The reason that a service gave, in whichever place it gives one. */
function serviceMessage(body: unknown): string | undefined {
  const { message, error, errors, detail, title, description } = asRecord(body);
  const first = asRecord(asList(errors)[0]).message;
  const reasons = isRecord(body)
    ? [message, isRecord(error) ? error.message : error, first, detail, title, description]
    : [body];
  return reasons
    .map((reason) => asString(reason).trim())
    .find((reason) => reason && !isWebPage(reason))
    ?.slice(0, MAX_MESSAGE_LENGTH);
}

export async function serviceCall(
  service: ConnectorService | 'google',
  request: ConnectorRequest,
  signal?: AbortSignal,
  /** Also where the service is asked by POST. What was only to be read can be asked for again. */
  onlyReads = false,
): Promise<ServiceCallResult> {
  if (!credentials()) return failed(NOT_SIGNED_IN, true);
  const account = service === 'google' ? currentGoogleAccount() : undefined;
  const { file, ...asked } = request;
  const body = {
    ...asked,
    ...(account && !request.account && { account }),
    ...(onlyReads && { onlyReads }),
  };

  let response: Response;
  try {
    response = await call(`/api/connect/${service}`, {
      ...(file ? requestWithFile(body, file) : jsonRequest(body)),
      signal: eitherSignal(AbortSignal.timeout(CALL_TIMEOUT_MS), signal),
    });
  } catch (error) {
    if (signal?.aborted) throw error;
    const problem = said("Dorvane's server could not be reached: {reason}", {
      reason: errorMessage(error),
    });
    const isRead = onlyReads || (!request.method && !request.operation);
    return failed(isRead || !mayHaveArrived(error) ? problem : joined([problem, SAID_MAYBE_DONE], '. '));
  }

  const answer = await readAnswer(response);
  signal?.throwIfAborted();
  const notConnected = response.status === 409 || answer.error === 'not_connected';
  const { status, truncated } = answer;
  if (!response.ok || !isFiniteNumber(status)) {
    if (notConnected && isConnectorService(service)) setConnected(service, false);
    const usual = said("Dorvane's server answered {status}.", { status: response.status });
    return failed(sentenceIn(answer) || usual, notConnected);
  }

  if (isConnectorService(service)) setConnected(service, true);
  const ok = Boolean(answer.ok);
  const inDoubt = !onlyReads && request.method !== undefined && isLostAnswer(status);
  const reason = serviceMessage(answer.body);
  const refusal = inDoubt
    ? joined([reason ?? said('The service answered {status}.', { status }), SAID_MAYBE_DONE])
    : reason;
  return {
    status,
    ok,
    body: answer.body ?? null,
    headers: asRecord(answer.headers),
    notConnected: false,
    ...(!ok && refusal && sentence(refusal)),
    ...(typeof truncated === 'boolean' && { truncated }),
  };
}
