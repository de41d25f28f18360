// One request to one route, under its own timers.
import type { AskAgentOptions, AskAgentReply } from '../../../../shared/agent/model-call.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { providerProblem, providerWords } from '../../../core/account/local-api/provider-address.ts';
import { logger } from '../../../core/log/logger.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { networkReason } from '../../../core/net/network-reason.ts';
import {
  compatibleText,
  learnMissing,
  outdatedLine,
  SERVER_NEEDS_UPDATE,
  type CompatibleText,
} from '../../../core/routes/prompt-compat.ts';
import { BrokenOff } from '../../../core/routes/event-stream.ts';
import { postCall } from '../../../core/routes/post-call.ts';
import { retryAfterMs } from '../../../core/routes/retry-rules.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import { DeepSeekAuthError, failedReply, type FailureFlags } from '../failures.ts';
import type { AgentRoute } from '../routes.ts';
import {
  readStreamedAnswer,
  readWholeAnswer,
  servedSkills,
  withoutThinking,
  type ModelAnswer,
} from './answer.ts';
import { isStreaming, requestBody, skillHeaders } from './request.ts';
import { STREAM_STALL_MS, timeLimits } from './time-limits.ts';

const log = logger('agent');

const QUOTED_BODY_CHARS = 200;
const TOO_MANY_CALLS = 429;
const AT_ITS_LIMIT = said(
  "The language model's provider takes no more calls for now: a limit of your plan is reached. Try again in a moment.",
);

export interface Attempt {
  route: AgentRoute;
  /** Nothing else can answer, so it is given longer and a refusal is final. */
  onlyRoute: boolean;
  /** The second attempt on the last route. */
  isRetry: boolean;
}

type Fail = (error: string, flags: FailureFlags) => AskAgentReply;

/** Named timers, any of which aborts the attempt. */
class Deadlines {
  readonly #controller = new AbortController();
  readonly #timers = new Map<string, Timer>();
  readonly signal = this.#controller.signal;

  arm(name: 'overall' | 'next byte', ms: number): void {
    this.clear(name);
    this.#timers.set(
      name,
      setTimeout(() => this.#controller.abort(), ms),
    );
  }

  clear(name: string): void {
    clearTimeout(this.#timers.get(name));
  }

  clearAll(): void {
    for (const timer of this.#timers.values()) clearTimeout(timer);
  }
}

/** When the server turns out to lack a prompt, the request is made once more with what it has. */
export async function attempt(
  which: Attempt,
  options: AskAgentOptions,
  isSecondPass = false,
): Promise<AskAgentReply> {
  const { route } = which;
  const call = { thought: options.think === true, startedAt: Date.now() };
  const fail: Fail = (error, flags) => failedReply(error, call, flags);

  const body = compatibleText(requestBody(route, options));
  if (body.unresolved.length > 0) return serverOutdated(body.unresolved, fail);
  logAdaptations(body);

  const deadlines = new Deadlines();
  const limits = timeLimits(options, which);
  deadlines.arm('overall', limits.overallMs);
  if (isStreaming(options) && !which.onlyRoute) deadlines.arm('next byte', limits.firstByteMs);
  try {
    const response = await postCall({
      route,
      headers: skillHeaders(options),
      body: body.text,
      signal: options.signal ? AbortSignal.any([options.signal, deadlines.signal]) : deadlines.signal,
    });
    const headersMs = Date.now() - call.startedAt;
    deadlines.clear('next byte');

    const missing = promptsMissing(response.headers);
    if (missing) {
      await response.body?.cancel();
      deadlines.clearAll();
      learnMissing(missing);
      log.warn(`the server has no text for ${missing} — the server needs an update`);
      return isSecondPass ? serverOutdated(missing.split(','), fail) : await attempt(which, options, true);
    }
    if (!response.ok) return await statusFailure(response, which, fail);

    // A long answer takes any model its time, and another would have to begin anew: it may, while words keep coming.
    if (isStreaming(options)) deadlines.clear('overall');
    const answer = await readAnswer(response, options, deadlines);
    const reply = successReply(answer, { ...call, headersMs, skills: servedSkills(response.headers) });
    logUsage(options.label ?? 'unlabelled', reply);
    return reply;
  } catch (error) {
    if (error instanceof DeepSeekAuthError) throw error;
    if (options.signal?.aborted)
      return fail('cancelled', { retryable: false, stalled: false, cancelled: true });
    return noAnswer(error, deadlines.signal.aborted, fail);
  } finally {
    deadlines.clearAll();
  }
}

function readAnswer(
  response: Response,
  options: AskAgentOptions,
  deadlines: Deadlines,
): Promise<ModelAnswer> {
  if (!isStreaming(options)) return readWholeAnswer(response);
  const awaitNextPiece = () => deadlines.arm('next byte', STREAM_STALL_MS);
  awaitNextPiece();
  return readStreamedAnswer(response, options, awaitNextPiece);
}

function noAnswer(error: unknown, isLate: boolean, fail: Fail): AskAgentReply {
  if (error instanceof BrokenOff) {
    const providerProblem = said("The language model's provider broke off its answer: “{words}”", {
      words: error.message,
    });
    return fail(fillPlaceholders(providerProblem), {
      retryable: true,
      stalled: true,
      outage: true,
      providerProblem,
    });
  }
  const why = isLate
    ? 'The language model did not answer in time'
    : `The language model could not be reached — ${fillPlaceholders(networkReason(error))}`;
  return fail(why, { retryable: true, stalled: isLate, cancelled: false, outage: true });
}

function serverOutdated(references: readonly string[], fail: Fail): AskAgentReply {
  console.warn(outdatedLine('agent', references));
  const names = references.map((reference) => reference.trim()).join(', ');
  return fail(`${SERVER_NEEDS_UPDATE} (no text for ${names})`, { retryable: false, serverOutdated: true });
}

async function statusFailure(response: Response, { onlyRoute }: Attempt, fail: Fail): Promise<AskAgentReply> {
  const { status } = response;
  const body = await response.text().catch(() => '');
  if (status === 401 || status === 403) {
    const refusal = said(
      "Dorvane's server refused this ({status}). Close and reopen Dorvane, and sign in again if it asks.",
      { status },
    );
    if (onlyRoute) throw new DeepSeekAuthError(refusal);
    return fail(fillPlaceholders(refusal), { retryable: false });
  }
  const stalled = status >= 500;
  const isAway = stalled || status === TOO_MANY_CALLS;
  return fail(`The language model returned ${status}: ${body.slice(0, QUOTED_BODY_CHARS)}`, {
    status,
    retryable: isAway,
    stalled,
    outage: isAway,
    ...(isAway && { retryAfterMs: retryAfterMs(response) }),
    ...(usesLocalApi() && whatIsWrong(status, body)),
  });
}

function whatIsWrong(status: number, body: string): FailureFlags {
  const problem = providerProblem(status, body);
  if (problem) return { providerProblem: problem };
  if (status === TOO_MANY_CALLS) return { providerProblem: AT_ITS_LIMIT };
  if (status >= 500)
    return {
      providerProblem: said("The language model's provider failed ({status}). Try again in a moment.", {
        status,
      }),
    };
  const words = providerWords(body);
  return words
    ? {
        providerProblem: said(
          "The language model's provider refused the call ({status}): “{words}” Check it in Settings, then Agent.",
          { status, words },
        ),
      }
    : {};
}

function successReply(
  { text, reasoning, model, usage, truncated, firstTokenAt }: ModelAnswer,
  call: { thought: boolean; startedAt: number; headersMs: number; skills?: string },
): AskAgentReply {
  return {
    ok: true,
    text: withoutThinking(text).trim(),
    raw: text,
    ...(truncated && { truncated }),
    ...(reasoning && { reasoning }),
    ...(call.skills && { skills: call.skills }),
    model,
    thought: call.thought,
    usage,
    ...(firstTokenAt !== undefined && { firstTokenMs: firstTokenAt - call.startedAt }),
    headersMs: call.headersMs,
    ms: Date.now() - call.startedAt,
  };
}

function logAdaptations({ downgraded, dropped }: CompatibleText): void {
  const changes = [
    downgraded.length > 0 && `asking with ${downgraded.join(', ')}`,
    dropped.length > 0 && `without the descriptions of ${dropped.join(', ')}`,
  ].filter(Boolean);
  if (changes.length > 0) log.warn(`the server is older than this build — ${changes.join('; ')}`);
}

function logUsage(
  label: string,
  { usage, model, thought, ms, headersMs, firstTokenMs }: AskAgentReply,
): void {
  if (!usage) return;
  const who = `${label} · ${model ?? 'model?'}${thought ? ' +thinking' : ''}`;
  const cache = `${Math.round(usage.hitRate * 100)}% cached, ${usage.cacheMissTokens} missed`;
  const firstToken = firstTokenMs === undefined ? 'no token timing' : `first token ${firstTokenMs}ms`;
  log.info(
    `${who} — ${usage.promptTokens} in (${cache}), ${usage.completionTokens} out, ${ms}ms (headers ${headersMs}ms, ${firstToken})`,
  );
}
