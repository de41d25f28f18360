// Asks the product's service for a way out of a problem, and tells it whether its hint helped.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, asTrimmed } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { PatchRequest } from '../../../agent/loop/links.ts';
import { call } from '../../../core/account/api-call.ts';
import { hasAgreed } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { jsonRequest } from '../../../core/net/answers.ts';
import { redactForHeal } from './shareable.ts';

const log = logger('heal');

const HEAL_TIMEOUT_MS = 20_000;
const OUTCOME_TIMEOUT_MS = 10_000;
const HINT_CHARS = 600;
const OBSERVATIONS = 4;
const LIMITS = { signature: 400, observation: 700, research: 2500, app: 120 };

function redacted(request: PatchRequest): PatchRequest {
  const { research, app } = request;
  return {
    ...request,
    task: redactForHeal(request.task),
    error: redactForHeal(request.error),
    environment: redactForHeal(request.environment),
    // It quotes the last step.
    signature: redactForHeal(request.signature, LIMITS.signature),
    observations: request.observations
      .slice(0, OBSERVATIONS)
      .map((text) => redactForHeal(text, LIMITS.observation)),
    ...(research && { research: redactForHeal(research, LIMITS.research) }),
    ...(app && { app: redactForHeal(app, LIMITS.app) }),
  };
}

/** Never rejects. */
export async function requestPatch(
  request: PatchRequest,
  signal?: AbortSignal,
): Promise<{ id: string; hint: string } | null> {
  if (!hasAgreed()) return null;
  try {
    const timeout = AbortSignal.timeout(HEAL_TIMEOUT_MS);
    const response = await call('/api/heal', {
      ...jsonRequest(redacted(request)),
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
    });
    if (!response.ok) {
      log.info(`no research this time (${response.status})`);
      return null;
    }
    const answer = asRecord(await response.json());
    const id = asString(answer.patchId);
    const hint = asTrimmed(answer.hint);
    return id && hint ? { id, hint: cutText(hint, HINT_CHARS) } : null;
  } catch (error) {
    log.info(`research did not come back: ${errorMessage(error)}`);
    return null;
  }
}

/** Not waited for. */
export function reportPatch(patchId: string, proved: boolean): void {
  if (!hasAgreed() || !patchId) return;
  call('/api/heal/outcome', jsonRequest({ patchId, proved }), OUTCOME_TIMEOUT_MS).catch((error: unknown) =>
    log.warn(`could not report the outcome: ${errorMessage(error)}`),
  );
}
