// A run that has set something long going hands the waiting to a job, and ends.
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import type { RunHandoff } from '../../../../shared/agent/run.ts';
import type { JobBudget } from '../../../../shared/jobs/budget.ts';
import { describeTrigger, readTrigger, type Trigger } from '../../../../shared/jobs/trigger.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';
import { logger } from '../../../core/log/logger.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { etaKeyFor } from '../triggers/eta.ts';
import type { JobHost } from './job-host.ts';

const log = logger('jobs');

const HANDOFF_BUDGET: JobBudget = { workingHours: 1, costUsd: 1, externalActions: 3 };

const UNWATCHABLE =
  'the "wait" is not one Dorvane can watch. Use {"kind":"file","path":"…","change":true} for an output file, {"kind":"notification","app":"…","match":"…"}, {"kind":"page","url":"https://…","match":"…"}, {"kind":"email-reply","thread":"its subject"} or {"kind":"time","at":"…"}';

export interface HandoffRequest {
  runId: string;
  task: string;
  /** What is being waited on. */
  what: string;
  /** What to do once it has finished. */
  followUp: string;
  trigger: Trigger;
  bounds: RunBounds;
}

export type HandoffAnswer = { ok: true; jobId: string; waitingOn: string } | { ok: false; why: string };

/** By run, until the loop takes it at the end of the turn. */
const handoffs = new Map<string, RunHandoff>();

export function readHandoffWait(raw: unknown): { trigger: Trigger | null; why: string } {
  const trigger = readTrigger(raw, Date.now());
  if (!trigger) return { trigger, why: UNWATCHABLE };
  // A run asks its own questions.
  if (trigger.kind === 'answer') return { trigger: null, why: 'a run cannot hand off on an "answer" wait' };
  return { trigger, why: '' };
}

function refusalOf(host: JobHost, { runId, task, trigger }: HandoffRequest): string | null {
  if (host.milestoneRuns.has(runId))
    return "this run is already part of a background job; wait here with files.wait or the tool's own wait";
  if (isDemoTask(task)) return 'an onboarding demo never becomes a job';
  const blocker = host.blocker(trigger);
  return blocker && fillPlaceholders(blocker);
}

export function handOffRun(host: JobHost, request: HandoffRequest): HandoffAnswer {
  const why = refusalOf(host, request);
  if (why) return { ok: false, why };

  const { engine, etas } = host;
  const { runId, task, what, followUp, trigger, bounds } = request;
  const etaKey = etaKeyFor(what);
  const milestone = { title: followUp, criteria: [], dependsOn: [], waitFor: { ...trigger } };
  const plan = { criteria: [], milestones: [milestone], budget: HANDOFF_BUDGET };
  const jobId = engine.create(task, plan, { bounds, etaKey }).job.id;
  engine.note(
    jobId,
    `Handed off from a run: ${what}. It was started there; this job waits for it to finish.`,
  );
  engine.schedule(jobId);

  const waitingOn = describeTrigger(trigger);
  log.info(`run ${shortId(runId)} handed off to job ${shortId(jobId)}: waiting on ${waitingOn}`);
  const eta = etas.estimate(etaKey);
  handoffs.set(runId, { jobId, wait: { since: Date.now(), ...(eta && { eta }) } });
  return { ok: true, jobId, waitingOn };
}

export function takeHandoff(runId: string): RunHandoff | null {
  const handoff = handoffs.get(runId) ?? null;
  handoffs.delete(runId);
  return handoff;
}
