// The top of every turn: saves the run's place at the end of a stretch, and notices when it is getting nowhere.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { mostRepeats, mostRevisits } from '../../reasoning/limits/circle-watch.ts';
import {
  ATTENDED_BUDGET,
  checkLimits,
  checkpointStatus,
  checkpointVerdict,
  failureHit,
  type LimitCounters,
  type LimitHit,
  type LimitOptions,
  type LimitSegment,
  repeatedFailure,
  SCHEDULED_BUDGET,
} from '../../reasoning/limits/limits.ts';
import { publish } from '../channels.ts';
import { hardStop } from '../finish/stop-report.ts';
import type { Ending, Flow } from '../flow.ts';
import { goLong, saveCheckpoint } from '../keeping.ts';
import type { RunSession } from '../session.ts';
import { actingSteps, marksNow, openTodo, spentSoFar, workingMs } from '../standing.ts';
import { answerLimit, giveUp } from './answer-limit.ts';

const log = logger('agent');

/** The fixed limits that hold while the progress limits are switched off. */
const FIXED_MAX_STEPS = 25;
const FIXED_MAX_WORKING_MS = 5 * MINUTE_MS;

function countersOf(run: RunSession): LimitCounters & LimitSegment {
  const { todo, usage, stepMemory } = run;
  const position = Math.min(todo.length - openTodo(run).length + 1, todo.length);
  return {
    steps: run.steps.length,
    dollars: spentSoFar(run),
    tokens: usage.promptTokens + usage.completionTokens,
    turns: run.metrics.length,
    stalledTurns: run.progress.stalledTurns,
    maxRepeats: mostRepeats(stepMemory.circle),
    revisits: mostRevisits(stepMemory.circle),
    cursorStreak: stepMemory.circle.cursorStreak,
    ...(todo.length > 0 && { where: { step: position, total: todo.length } }),
  };
}

function limitsOf({ settings, task: { unattended }, progress, long }: RunSession): LimitOptions {
  const granted = unattended
    ? (settings.agentScheduledBudget ?? SCHEDULED_BUDGET)
    : (settings.agentRunBudget ?? ATTENDED_BUDGET);
  const budget = granted + progress.extension;
  return { unattended, budget, ...long?.limits(budget), segment: progress.segment };
}

function endStretch(run: RunSession, hit: LimitHit, counters: LimitSegment): Ending | null {
  const { progress } = run;
  const marks = marksNow(run);
  const { advanced, hit: final } = checkpointVerdict(progress.marks, marks, progress.stretchesWithoutGain);
  if (final?.stop) {
    log.info(`limit hit (${final.kind}): ${fillPlaceholders(final.detail)}`);
    return hardStop(run, final.stop);
  }
  const { tokens, turns, steps, dollars } = counters;
  progress.stretchesWithoutGain = advanced ? 0 : progress.stretchesWithoutGain + 1;
  progress.marks = marks;
  progress.segment = { tokens, turns, steps, dollars };
  run.longNote ||= goLong(run);
  run.long?.persist();
  saveCheckpoint(run);
  run.model.compactSoon = true;
  log.info(`checkpoint (${hit.kind}) — ${fillPlaceholders(hit.detail)}; carrying on`);
  publish(run, {
    phase: 'acting',
    status: checkpointStatus(run.todo, actingSteps(run).filter(({ ok }) => ok).length),
  });
  return null;
}

function fixedLimit(run: RunSession): Ending | null {
  const { length } = run.steps;
  if (length >= FIXED_MAX_STEPS)
    return giveUp(run, said('I stopped after {n} actions without finishing.', { n: length }));
  const worked = workingMs(run);
  if (worked <= FIXED_MAX_WORKING_MS) return null;
  run.progress.loopHits++;
  const minutes = Math.round(worked / MINUTE_MS);
  return giveUp(run, said('I spent {n} minutes on this without finishing.', { n: minutes }));
}

export async function watchLimits(run: RunSession): Promise<Flow> {
  if (!FLAGS.progressLimits) return fixedLimit(run);
  const counters = countersOf(run);
  const reached = checkLimits(counters, limitsOf(run));
  const ending = reached?.checkpoint ? endStretch(run, reached, counters) : null;
  if (ending) return ending;

  const failing = repeatedFailure(run.stepMemory.attempts, run.progress.corrected);
  const hit = failing ? failureHit(failing) : reached;
  return hit && !hit.checkpoint ? answerLimit(run, hit) : null;
}
