// The one way to call the agent's models, which falls back on one that cannot see.
import type { AskAgentOptions, AskAgentReply } from '../../../shared/agent/model-call.ts';
import { said } from '../../../shared/language/said.ts';
import { logger } from '../../core/log/logger.ts';
import {
  askInTurn,
  type Attempt as AskAttempt,
  differing,
  type Outcome,
} from '../../core/routes/ask-in-turn.ts';
import { ASK } from '../../core/routes/ask-policies.ts';
import { SIGN_IN_FIRST } from '../../core/routes/model-routes.ts';
import { ensureServerPrompts } from '../../core/routes/prompt-compat.ts';
import { DeepSeekAuthError, failedReply } from './failures.ts';
import {
  agentRoutes,
  coolingDownLast,
  noteAnswered,
  noteStalled,
  visionHealth,
  type AgentRoute,
} from './routes.ts';
import { attempt, type Attempt } from './wire/attempt.ts';

const log = logger('agent');

const LONG_ANSWER_MAX_TOKENS = 8000;

/** Expected failures come back with `ok` false. Only `DeepSeekAuthError` is thrown. */
export async function askAgent(options: AskAgentOptions): Promise<AskAgentReply> {
  const call = { thought: options.think === true, startedAt: Date.now() };
  const all = agentRoutes(options.role);
  if (!all[0]) throw new DeepSeekAuthError(said(SIGN_IN_FIRST));
  await ensureServerPrompts(all[0].url, all[0].key);

  const mustSee = options.vision === 'required';
  const candidates = distinct(mustSee ? all.filter((route) => route.vision) : all);
  if (candidates.length === 0) {
    const reason = visionHealth().reason ?? 'no model that can see is available';
    return failedReply(reason, call, { visionUnavailable: true, retryable: false });
  }

  const textOnly = distinct([...candidates, ...all]).slice(candidates.length);
  const reply = await walk(coolingDownLast(candidates), options, textOnly.length > 0);
  if (!reply) return failedReply('cancelled', call, { retryable: false, stalled: false, cancelled: true });
  if (reply.ok || reply.retryable === false || textOnly.length === 0) return reply;

  log.warn(
    `every model that can see failed (${reply.error}) — answering without the screenshot rather than giving up`,
  );
  options.onRetry?.(1);
  return (await walk(textOnly, options, false)) ?? reply;
}

/** The user may have set one model for both, which then counts as the first of them. */
function distinct(routes: readonly AgentRoute[]): AgentRoute[] {
  return differing(routes).map(({ candidate }) => candidate);
}

/** The answer, or the last failure. Null when it was cancelled before the first. */
async function walk(
  routes: readonly AgentRoute[],
  options: AskAgentOptions,
  fallbackFollows: boolean,
): Promise<AskAgentReply | null> {
  const isAlone = routes.length === 1;
  const onlyRoute = isAlone && !fallbackFollows;
  const failures: AskAgentReply[] = [];

  async function ask(
    route: AgentRoute,
    { number, isLast, answers }: AskAttempt,
  ): Promise<Outcome<AskAgentReply>> {
    if (failures.length > 0) options.onRetry?.(1);
    const isRetry = isLast && number > 1 && !fallbackFollows;
    const reply = await attempt({ route, onlyRoute, isRetry }, options);
    if (reply.ok) {
      noteAnswered(route, answers.model);
      const again = { route, onlyRoute: isAlone, isRetry };
      return { kind: 'answer', answer: await withRoomToFinish(reply, again, options) };
    }
    failures.push(reply);
    if (reply.cancelled || reply.serverOutdated) return { kind: 'end' };
    if (reply.stalled) noteStalled(route, answers.model);
    log.warn(`${answers.model} failed (${reply.error})`);
    // A passing fault should not send a turn to the model that cannot see, so the other is always asked again.
    const mayRecover = route.vision || (isLast && reply.retryable === true);
    return mayRecover ? retryOf(reply) : { kind: 'next model' };
  }

  try {
    return (await askInTurn(routes, ASK.agent, options.signal, ask)) ?? failures.at(-1) ?? null;
  } catch (error) {
    if (!options.signal?.aborted) throw error;
    const last = failures.at(-1);
    return last ? { ...last, retryable: false, cancelled: true } : null;
  }
}

/** A call that got no answer has waited already, so the next one follows at once. */
function retryOf({ status, retryAfterMs = 0 }: AskAgentReply): Outcome<never> {
  return { kind: 'failed', status, retryAfterMs };
}

async function withRoomToFinish(
  reply: AskAgentReply,
  again: Attempt,
  options: AskAgentOptions,
): Promise<AskAgentReply> {
  if (!reply.truncated || options.maxTokens !== undefined || options.signal?.aborted) return reply;
  log.warn(`the reply was cut off at the token cap — asking again with room for ${LONG_ANSWER_MAX_TOKENS}`);
  const longer = await attempt(again, { ...options, maxTokens: LONG_ANSWER_MAX_TOKENS });
  return longer.ok ? longer : reply;
}
