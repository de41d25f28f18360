// Decides what a job does next: wait, pause on its budget, or start a milestone.
import { randomUUID } from 'node:crypto';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { type BudgetKind, budgetSentence } from '../../../../shared/jobs/budget.ts';
import { describeTrigger } from '../../../../shared/jobs/trigger.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { phaseFor } from '../../../agent/reasoning/goal/criteria.ts';
import { briefingFor } from '../folder/briefing.ts';
import { depsProved, isReady, type Milestone, openQuestions } from '../record/model.ts';
import { inShort, oneLine } from '../record/text.ts';
import { WAITING_EVENT } from '../triggers/eta.ts';
import { finish } from './finish.ts';
import { gateFor } from './gate.ts';
import type { LiveJob } from './live-job.ts';
import { type MilestoneRequest, notStarted } from './ports.ts';
import { isUnderWay } from './status.ts';

const log = logger('jobs');

const WORKING_AT_ONCE = 1;
const LABEL_SENTENCE_CHARS = 60;
const LABEL_CUT_CHARS = 57;

function armWaits(job: LiveJob): void {
  for (const milestone of job.head.milestones) {
    const { id, status, waitFor } = milestone;
    if (status !== 'todo' || !waitFor || !depsProved(job.head, milestone)) continue;
    milestone.status = 'waiting';
    job.watch(id, waitFor);
    job.event(`${WAITING_EVENT}${describeTrigger(waitFor)}`, id);
    job.ports.emit?.('job.waiting', { jobId: job.head.id, milestone: id, trigger: waitFor.kind });
  }
}

function spentBudget({ pausing, head: { spent, budget } }: LiveJob): BudgetKind | null {
  if (pausing) return 'external';
  if (spent.workingMs >= budget.workingHours * HOUR_MS) return 'hours';
  return spent.costUsd >= budget.costUsd ? 'cost' : null;
}

function pause(job: LiveJob, reason: BudgetKind): void {
  const { id, budget, allowance, spent } = job.head;
  const text = budgetSentence(reason, budget, allowance);
  job.pausing = false;
  job.head.pausedFor = reason;
  job.setStatus('paused', text);
  job.event(`paused: ${reason} budget reached`);
  if (!openQuestions(job.record).some(({ kind }) => kind === 'keep-going'))
    job.ask({ milestoneId: null, kind: 'keep-going', text: fillPlaceholders(text) });
  job.ports.emit?.('job.paused', { jobId: id, reason, spent: { ...spent }, budget: { ...budget } });
  job.notify(text);
}

function labelFor(sentence: string, { title }: Milestone): string {
  const line = oneLine(sentence);
  return `${line.length > LABEL_SENTENCE_CHARS ? cutWithEllipsis(line, LABEL_CUT_CHARS) : line} — ${inShort(title)}`;
}

async function runToItsEnd(job: LiveJob, milestone: Milestone, request: MilestoneRequest): Promise<void> {
  const run = await job
    .onceSaved(() => job.ports.runMilestone(request))
    .catch((error: unknown) => notStarted(errorMessage(error)));
  const result = run ?? notStarted('the job ended first');
  try {
    await finish(job, milestone, request.runId, result);
  } catch (error) {
    log.warn('finishing a milestone threw:', error);
  }
  job.active.delete(milestone.id);
  schedule(job);
}

function start(job: LiveJob, milestone: Milestone): void {
  const { id, criteria } = milestone;
  const runId = job.ports.newId?.() ?? randomUUID();
  milestone.status = 'working';
  milestone.attempts++;
  const briefing = briefingFor(job.record, milestone, job.woke.get(id));
  job.woke.delete(id);
  job.active.set(id, { runId, parked: false });

  const completion = runToItsEnd(job, milestone, {
    jobId: job.head.id,
    milestoneId: id,
    runId,
    briefing,
    label: labelFor(job.head.sentence, milestone),
    about: milestone.title,
    criteria: criteria.map(({ text, proof, origin }) => ({ text, proof, phase: phaseFor(proof), origin })),
    gate: gateFor(job, id, () => schedule(job)),
  }).finally(() => job.inflight.delete(completion));
  job.inflight.add(completion);
}

function startReady(job: LiveJob): void {
  for (const milestone of job.head.milestones) {
    const working = [...job.active.values()].filter(({ parked }) => !parked);
    if (working.length >= WORKING_AT_ONCE) return;
    if (isReady(job.head, milestone) && !job.active.has(milestone.id)) start(job, milestone);
  }
}

/** A run in progress is never cut short: a spent budget pauses the job once none is left. */
export function schedule(job: LiveJob): void {
  if (job.removed || !isUnderWay(job.head)) return;
  armWaits(job);
  const spent = spentBudget(job);
  if (!spent) startReady(job);
  else if (job.active.size === 0) pause(job, spent);
  job.refreshAndSave();
}
