// The one way to call the agent's models: it walks the routes, retries, and falls back.
import type { AskAgentOptions, AskAgentReply } from '../../../shared/agent/model-call.ts';
import { logger } from '../../core/log/logger.ts';
import { SIGN_IN_FIRST } from '../../core/routes/model-routes.ts';
import { ensureServerPrompts } from '../../core/routes/prompt-compat.ts';
import { retryBackOffMs } from '../../core/routes/retry-rules.ts';
import { pause } from '../tools/pause.ts';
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
const LONGEST_WAIT_MS = 10_000;

/** Expected failures come back with `ok` false. Only `DeepSeekAuthError` is thrown. */
export async function askAgent(options: AskAgentOptions): Promise<AskAgentReply> {
  const call = { thought: options.think === true, startedAt: Date.now() };
  const all = agentRoutes(options.role);
  if (!all[0]) throw new DeepSeekAuthError(SIGN_IN_FIRST);
  await ensureServerPrompts(all[0].url, all[0].key);

  const mustSee = options.vision === 'required';
  const candidates = mustSee ? all.filter((route) => route.vision) : all;
  const textOnly = mustSee ? all.filter((route) => !route.vision) : [];
  if (candidates.length === 0) {
    const reason = visionHealth().reason ?? 'no model that can see is available';
    return failedReply(reason, call, { visionUnavailable: true, retryable: false });
  }

  const reply = await walk(coolingDownLast(candidates), options, textOnly.length > 0);
  if (!reply) return failedReply('no attempt was made', call);
  if (reply.ok || reply.retryable === false || textOnly.length === 0) return reply;

  log.warn(
    `every model that can see failed (${reply.error}) — answering without the screenshot rather than giving up`,
  );
  options.onRetry?.(1);
  return (await walk(textOnly, options, false)) ?? reply;
}

/** One attempt on each route, and two on the last unless a fallback follows. Null when none was made. */
async function walk(
  routes: readonly AgentRoute[],
  options: AskAgentOptions,
  fallbackFollows: boolean,
): Promise<AskAgentReply | null> {
  const onlyRoute = routes.length === 1 && !fallbackFollows;
  const attempts: Attempt[] = routes.map((route) => ({ route, onlyRoute, isRetry: false }));
  const lastRoute = routes.at(-1);
  if (lastRoute && !fallbackFollows) attempts.push({ route: lastRoute, onlyRoute, isRetry: true });

  let reply: AskAgentReply | null = null;
  for (const [index, current] of attempts.entries()) {
    if (options.signal?.aborted) break;
    reply = await attempt(current, options);
    if (reply.ok) {
      noteAnswered(current.route);
      return withRoomToFinish(reply, { ...current, onlyRoute: routes.length === 1 }, options);
    }
    if (reply.cancelled || reply.serverOutdated) break;
    if (reply.stalled) noteStalled(current.route);

    const next = attempts[index + 1];
    if (current.isRetry || (next?.isRetry && !reply.retryable)) break;
    const { model } = current.route;
    log.warn(
      next?.isRetry
        ? `${model} did not answer (${reply.error}) — trying once more`
        : `${model} failed (${reply.error}) — falling back to ${next?.route.model ?? 'a model that works from text'}`,
    );
    options.onRetry?.(1);
    if (reply.retryAfterMs !== undefined && next)
      await pause(Math.min(reply.retryAfterMs ?? retryBackOffMs(index + 1), LONGEST_WAIT_MS), options.signal);
  }
  return reply;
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
