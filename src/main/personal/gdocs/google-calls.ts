// The calls to Google behind saving and opening documents. One that fails throws `Refused`, with what to tell the user.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { type GoogleDocFailure, GDOCS_TEXT } from '../../../shared/gdocs/outcome.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { cutText } from '../../../shared/text/cut.ts';
import {
  type ConnectorRequest,
  serviceCall,
  type ServiceCallResult,
} from '../../abilities/connections/calls/service-call.ts';
import { connectGoogle } from '../../abilities/connections/google/connecting.ts';
import { announceConnections } from '../../abilities/connections/handlers.ts';
import { credentials } from '../../core/account/credentials.ts';

const CONNECT_AGAIN_AFTER_MS = 180 * SECOND_MS;
/** Google ends its sentence with the address at which an API is switched on. */
const MAX_DETAIL = 500;

export class Refused extends Error {
  readonly outcome: GoogleDocFailure;

  constructor(outcome: Omit<GoogleDocFailure, 'ok'>) {
    super('refused');
    this.outcome = { ok: false, ...outcome };
  }
}

let consentOpenedAt = -Infinity;

/** Opens Google's consent page, unless that was done a moment ago. */
async function notConnected(): Promise<Refused> {
  const reason = 'not-connected';
  if (Date.now() - consentOpenedAt < CONNECT_AGAIN_AFTER_MS)
    return new Refused({ reason, message: GDOCS_TEXT.connectPending });
  const { ok, message } = await connectGoogle(() => void announceConnections(), 'docs,drive').catch(() => ({
    ok: false,
    message: '',
  }));
  if (!ok)
    return new Refused({
      reason,
      message: GDOCS_TEXT.connectFailed,
      ...(message && { detail: message }),
    });
  consentOpenedAt = Date.now();
  return new Refused({ reason, message: GDOCS_TEXT.connectOpened, connectOpened: true });
}

/** For a new session, in which nothing was opened yet. */
export function forgetConsent(): void {
  consentOpenedAt = -Infinity;
}

/** Throws only when Google is not connected, or the caller cancelled. */
export async function callGoogle(
  request: ConnectorRequest,
  signal?: AbortSignal,
): Promise<ServiceCallResult> {
  const answer = await serviceCall('google', request, signal);
  if (answer.notConnected) throw await notConnected();
  return answer;
}

/** With Google's own words, which often say what to do. */
function refusal({ message, said }: ServiceCallResult): Pick<GoogleDocFailure, 'message' | 'detail'> {
  return message
    ? { message: GDOCS_TEXT.refused, detail: said ?? cutText(message, MAX_DETAIL) }
    : { message: GDOCS_TEXT.failed };
}

/** The answer of a call that must succeed. `missing` is said of a 404. */
export async function askGoogle(
  request: ConnectorRequest,
  missing: string,
  signal?: AbortSignal,
  url?: string,
): Promise<ServiceCallResult> {
  const answer = await callGoogle(request, signal);
  if (answer.status === 404) throw new Refused({ reason: 'not-found', message: missing });
  if (!answer.ok || answer.truncated)
    throw new Refused({
      reason: 'failed',
      ...refusal(answer),
      ...(url && { url }),
    });
  return answer;
}

/** Turns whatever goes wrong into an outcome. Only the caller's own cancellation is thrown. */
export async function guarded<Outcome>(
  work: () => Promise<Outcome>,
  signal?: AbortSignal,
): Promise<Outcome | GoogleDocFailure> {
  if (!credentials()) return { ok: false, reason: 'not-signed-in', message: GDOCS_TEXT.signIn };
  try {
    return await work();
  } catch (error) {
    if (error instanceof Refused) return error.outcome;
    if (signal?.aborted) throw error;
    return {
      ok: false,
      reason: 'failed',
      message: GDOCS_TEXT.failed,
      detail: cutText(errorMessage(error), MAX_DETAIL),
    };
  }
}
