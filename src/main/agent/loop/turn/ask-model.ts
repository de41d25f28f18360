// One call to the model: what is sent, what it cost, and whether the reply can be acted on.
import type { AgentAction, AgentTurn } from '../../../../shared/agent/action.ts';
import type { AskAgentReply } from '../../../../shared/agent/model-call.ts';
import { skillIdsOf } from '../../../../shared/agent/skills/ledger.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { modelIsOnDevice } from '../../../core/account/local-api/providers-now.ts';
import { broadcastAll } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { askAgent } from '../../model/ask-agent.ts';
import type { CallMetrics } from '../../model/cost/metrics.ts';
import {
  ASKING_AGAIN_STATUS,
  DeepSeekAuthError,
  isModelTrouble,
  RETRY_STATUS,
} from '../../model/failures.ts';
import { cacheVerdict, shouldThink } from '../../model/thinking.ts';
import { wireTurns } from '../../reasoning/history/compact.ts';
import { quietAnswer, quietSay } from '../../reasoning/outcome/narration.ts';
import { quietOffer, trimOffers } from '../../reasoning/outcome/offers.ts';
import { parseAction } from '../../reasoning/reply/parse-action.ts';
import { announce, publish, sendBack, shortId } from '../channels.ts';
import { stopped } from '../finish/stop-report.ts';
import { countTokens } from '../count-tokens.ts';
import { CANCELLED, type Flow } from '../flow.ts';
import { allowance, type RunSession } from '../session.ts';
import { recoverFromFailure } from './model-failure.ts';
import type { Turn } from './turn.ts';

const log = logger('agent');

const MAX_MALFORMED = 3;
/** A model that is still away mostly fails sooner, and the card is not to flicker between the two. */
const QUICK_FAILURE_MS = 2 * SECOND_MS;
const CACHE_ALARM_RATE = 0.8;
/** A shorter prompt says nothing about the cache. */
const CACHEABLE_TOKENS = 2000;

export function imageBytes(turns: readonly AgentTurn[]): number {
  return sum(turns.flatMap(({ images = [] }) => images.map(({ dataUrl }) => dataUrl.length)));
}

function decideThinking({ thinking }: RunSession, number: number): boolean {
  const reason = shouldThink(thinking.mode, {
    ...thinking.signals,
    spent: thinking.spent,
    previous: thinking.thought,
  });
  thinking.signals = {};
  thinking.thought = Boolean(reason);
  if (reason) {
    thinking.spent++;
    log.info(`turn ${number + 1} is thinking — ${reason}`);
  }
  return thinking.thought;
}

function spokenLine(run: RunSession, say: string): string {
  return quietOffer(quietSay(say, run.task.task, skillIdsOf(run.model.skillPin)));
}

/**
 * A model that was away may think for minutes once it is back, so the card does not go on waiting for it meanwhile. Gives
 * what to call when a try has failed, and at the end.
 */
function showNewTries(run: RunSession): { failed(): void; over(): void } {
  const { status: waiting } = run.view;
  let timer: Timer | undefined;
  const begin = () => {
    timer = setTimeout(() => {
      if (run.view.status === waiting) publish(run, { status: ASKING_AGAIN_STATUS });
    }, QUICK_FAILURE_MS);
  };
  const over = () => clearTimeout(timer);
  begin();
  return {
    over,
    failed() {
      over();
      if (run.view.status === ASKING_AGAIN_STATUS) publish(run, { status: waiting });
      begin();
    },
  };
}

async function callModel(
  run: RunSession,
  number: number,
  turns: AgentTurn[],
  onSay: (say: string) => void,
): Promise<AskAgentReply> {
  const mustSee = turns.slice(-2).some(({ role, images }) => role === 'user' && images?.length);
  const newTries = run.model.outageWaits > 0 ? showNewTries(run) : null;
  function noteFailure(): void {
    // The pages ask what is wrong with it.
    broadcastAll('models:changed');
    newTries?.failed();
  }
  try {
    const reply = await askAgent({
      label: `run ${shortId(run.task.id)} turn ${number + 1}`,
      system: run.model.systemPrompt,
      turns,
      json: true,
      think: decideThinking(run, number),
      vision: mustSee ? 'required' : 'preferred',
      skillHints: run.briefing.hints,
      skillPin: run.model.skillPin ?? undefined,
      signal: run.task.signal,
      onSay,
      onRetry(attempt) {
        log.info(`the model did not answer — attempt ${attempt + 1}`);
        noteFailure();
        if (!newTries) publish(run, { status: RETRY_STATUS });
      },
    });
    if (!reply.ok && !reply.cancelled) noteFailure();
    return reply;
  } finally {
    newTries?.over();
  }
}

function countUsage(run: RunSession, number: number, reply: AskAgentReply): void {
  const { model } = run;
  const { usage } = reply;
  if (!usage) return;
  model.lastPromptTokens = usage.promptTokens;
  model.firstPromptTokens ||= usage.promptTokens;
  countTokens(run, reply);
}

function metricsOf(reply: AskAgentReply, parsed: boolean, sent: readonly AgentTurn[]): CallMetrics {
  const { promptTokens = 0, cacheHitTokens = 0, completionTokens = 0 } = reply.usage ?? {};
  return {
    ms: reply.ms,
    promptTokens,
    cacheHitTokens,
    // Not every provider reports its misses, and a budget that counted none would never be reached.
    cacheMissTokens: promptTokens - cacheHitTokens,
    completionTokens,
    isOnDevice: modelIsOnDevice(),
    parsed,
    thought: reply.thought,
    model: reply.model,
    firstTokenMs: reply.firstTokenMs,
    sentImageBytes: imageBytes(sent),
  };
}

/** A falling hit rate means that something has changed the beginning of the prompt. */
function watchCache(run: RunSession, number: number, { usage, thought }: AskAgentReply): void {
  const compacted = run.model.justCompacted;
  run.model.justCompacted = false;
  if (number === 0 || !usage || usage.promptTokens <= CACHEABLE_TOKENS || run.used.has('cacheAlarm')) return;
  // Many providers do not tell what they had cached.
  if (usage.cacheHitTokens + usage.cacheMissTokens === 0) return;
  const verdict = cacheVerdict({ rate: usage.hitRate, thought, compacted }, CACHE_ALARM_RATE);
  const percent = Math.round(usage.hitRate * 100);
  if (verdict === 'thinking-cache')
    log.info(`${percent}% cached on a thinking turn, which has a cache of its own`);
  if (verdict !== 'alarm' || !allowance(run, 'cacheAlarm')) return;
  const fell = `cache hit rate fell to ${percent}% at turn ${number + 1}`;
  log.warn(`${fell} (${usage.promptTokens} tokens in, ${run.turns.length} turns)`);
}

/** The reply without talk of the machinery, and without offers that the conversation has already made. */
function inPlainWords(run: RunSession, action: AgentAction): AgentAction {
  const { task, follows } = run.task;
  const skillIds = skillIdsOf(run.model.skillPin);
  const earlier = follows ? [follows.result, ...(follows.earlier ?? []).map(({ answer }) => answer)] : [];
  return {
    ...action,
    say: spokenLine(run, action.say),
    done: action.done && trimOffers(quietAnswer(action.done, task, skillIds), earlier),
    ask: action.ask && quietAnswer(action.ask, task, skillIds),
  };
}

export async function askModel(run: RunSession, number: number): Promise<Turn | NonNullable<Flow>> {
  const startedAt = Date.now();
  publish(run, {
    phase: 'thinking',
    status: (number > 0 && run.view.status) || said('Thinking'),
    waitUntil: null,
  });
  const sent = wireTurns(run.turns);
  let streamedSay = '';
  let reply: AskAgentReply;
  try {
    reply = await callModel(run, number, sent, (say) => {
      const line = spokenLine(run, say);
      if (line && line !== streamedSay) announce(run, line);
      streamedSay = line;
    });
  } catch (error) {
    if (error instanceof DeepSeekAuthError) {
      run.model.away = error.said;
      return stopped(run, error.said, { invitesAdvice: false });
    }
    return stopped(run, said('The model call failed: {reason}', { reason: errorMessage(error) }));
  }
  countUsage(run, number, reply);
  if (run.task.signal.aborted) return CANCELLED;
  if (!reply.ok) return recoverFromFailure(run, reply);

  run.model.outageWaits = 0;
  if (isModelTrouble(run.view.status)) publish(run, { status: said('Thinking') });
  if (reply.skills && !run.model.skillPin) {
    run.model.skillPin = reply.skills;
    log.info(`skills for this run: ${reply.skills}`);
  }
  const { action, error } = parseAction(reply.text);
  const metrics = metricsOf(reply, action !== null, sent);
  run.metrics.push(metrics);
  watchCache(run, number, reply);

  // Exactly as it came: the next prompt must begin with what the model's cache holds.
  run.turns.push({ role: 'assistant', text: reply.raw });
  run.model.malformed = action ? 0 : run.model.malformed + 1;
  if (run.model.malformed >= MAX_MALFORMED)
    return stopped(run, said('The model kept replying with something I could not run.'));
  if (!action) return sendBack(run, `INVALID REPLY: ${error}`);
  return {
    number,
    startedAt,
    action: inPlainWords(run, action),
    streamedSay,
    metrics,
    cursorBefore: 1,
    todoChanged: false,
    notes: {},
  };
}
