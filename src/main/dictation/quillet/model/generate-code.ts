// Asks the routes in order, each within its own deadline, and takes the first answer that cleans to something.
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import { isKeyRefusal } from '../../../core/routes/retry-rules.ts';
import { logger } from '../../../core/log/logger.ts';
import type { CorrectionProvider, CorrectionRoute } from '../../../core/routes/correction-routes.ts';
import { compatibleText, learnMissing } from '../../../core/routes/prompt-compat.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import type { Messages } from './messages.ts';
import type { RateGate } from './rate-gate.ts';

const log = logger('quillet');

const MODELS_PER_ROUTE = 2;
const TEMPERATURE = 0.1;
const TOO_MANY_REQUESTS = 429;

export interface Generation {
  routes: readonly CorrectionRoute[];
  messages: Messages;
  clean: (answer: string) => string;
  answerTokens: number;
  /** The models of one route share its deadline. */
  deadlinesMs: Record<CorrectionProvider, number>;
  /** An answer that the token cap cut short is no answer: it would replace text with only a part of it. */
  mustBeWhole?: boolean;
  gate: RateGate;
  signal?: AbortSignal;
}

/** `attempts` has a note for each attempt that failed or was skipped. */
export type Generated = { ms: number; attempts: string[] } & (
  | { ok: true; code: string; provider: CorrectionProvider; model: string }
  | { ok: false; code: '' }
);

interface Asking extends Generation {
  attempts: string[];
  /** The server lacks the prompt, so the built-in brief is sent from here on. */
  builtIn: boolean;
}

interface Attempt {
  route: CorrectionRoute;
  model: string;
  /** Fires at the route's deadline, and on a cancel. */
  stop: AbortSignal;
}

type Answer = { code: string } | { note: string; leaveRoute?: boolean; missing?: string };

function systemText(asking: Asking): string {
  const { text, unresolved } = compatibleText(asking.messages.system);
  asking.builtIn ||= unresolved.length > 0;
  return asking.builtIn ? asking.messages.fallbackSystem : text;
}

function refusalIn(response: Response): Answer | null {
  const { status } = response;
  const missing = promptsMissing(response.headers);
  if (missing) return { note: `server has no ${missing} — using the built-in brief`, missing };
  if (status === TOO_MANY_REQUESTS) return { note: String(status), leaveRoute: true };
  return response.ok ? null : { note: `HTTP ${status}`, leaveRoute: isKeyRefusal(status) };
}

async function post(asking: Asking, { route, model, stop }: Attempt): Promise<Answer> {
  const { messages, answerTokens, gate } = asking;
  const startedAt = Date.now();
  try {
    const request = { route, model, system: systemText(asking), user: messages.user, answerTokens };
    const response = await postChat({ ...request, extra: { temperature: TEMPERATURE } }, stop);
    if (route.provider === 'groq') {
      gate.observe(response.headers);
      if (response.status === TOO_MANY_REQUESTS) gate.limited(response.headers);
    }
    const refusal = refusalIn(response);
    if (refusal) {
      discard(response);
      return refusal;
    }
    const { content, cutOff } = await readCompletion(response);
    if (cutOff && asking.mustBeWhole) return { note: 'the answer was cut off' };
    const code = asking.clean(content);
    return code ? { code } : { note: `no code in the answer (${Date.now() - startedAt}ms)` };
  } catch {
    return { note: `${stop.aborted ? 'too slow' : 'network error'} after ${Date.now() - startedAt}ms` };
  }
}

async function askModel(asking: Asking, attempt: Attempt): Promise<Answer> {
  const answer = await post(asking, attempt);
  if ('code' in answer || asking.signal?.aborted) return answer;
  const note = (text: string) => asking.attempts.push(`${attempt.model}: ${text}`);
  note(answer.note);
  if (!answer.missing || asking.builtIn) return answer;

  learnMissing(answer.missing);
  asking.builtIn = true;
  if (!attempt.stop.aborted) return askModel(asking, attempt);
  note('out of time');
  return answer;
}

async function askRoute(
  asking: Asking,
  route: CorrectionRoute,
): Promise<{ code: string; model: string } | null> {
  if (route.provider === 'groq' && !asking.gate.open()) {
    asking.attempts.push(`the quick model was skipped: ${asking.gate.why()}`);
    return null;
  }
  const stop = eitherSignal(AbortSignal.timeout(asking.deadlinesMs[route.provider]), asking.signal);
  for (const model of route.models.slice(0, MODELS_PER_ROUTE)) {
    if (stop.aborted) break;
    const answer = await askModel(asking, { route, model, stop });
    if ('code' in answer) return { code: answer.code, model };
    if (answer.leaveRoute) break;
  }
  return null;
}

/** Never rejects. */
export async function generateCode(generation: Generation): Promise<Generated> {
  const startedAt = Date.now();
  const attempts: string[] = [];
  const asking = { ...generation, attempts, builtIn: false };
  for (const route of generation.routes.filter(({ key }) => key)) {
    if (generation.signal?.aborted) break;
    const answer = await askRoute(asking, route);
    if (answer)
      return { ok: true, ...answer, provider: route.provider, ms: Date.now() - startedAt, attempts };
  }
  for (const note of attempts) log.warn(note);
  return { ok: false, code: '', ms: Date.now() - startedAt, attempts };
}
