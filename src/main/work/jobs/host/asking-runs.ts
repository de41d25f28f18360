// A milestone's run that ended with a question goes on asking: on its card, under "Running now" and in the list of past
// runs. The job can get its answer elsewhere, or be stopped, and the run must then stop asking too.
import { dismissAgent } from '../../../agent/runs/desk/desk.ts';
import type { JobEngine } from '../engine/engine.ts';
import type { MilestoneRequest } from '../engine/ports.ts';
import { closeQuestion } from '../../../agent/store/runs.ts';
import { findMilestone, type JobRecord, openQuestions } from '../record/model.ts';

export type AskingRun = Pick<MilestoneRequest, 'jobId' | 'milestoneId' | 'runId'>;

/** Those of a job that was just read from disk. */
export function askingRunsOf(record: JobRecord): AskingRun[] {
  return openQuestions(record).flatMap(({ kind, milestoneId }) => {
    const run = record.log.findLast((entry) => entry.kind === 'run' && entry.milestoneId === milestoneId);
    const asks = kind === 'question' && milestoneId !== null && run?.kind === 'run';
    return asks ? { jobId: record.job.id, milestoneId, runId: run.runId } : [];
  });
}

function stillAsks(engine: JobEngine, { jobId, milestoneId }: AskingRun): boolean {
  const record = engine.get(jobId);
  if (!record) return false;
  // While it is working, the engine has not put the question yet.
  if (findMilestone(record.job, milestoneId)?.status === 'working') return true;
  return openQuestions(record).some((question) => question.milestoneId === milestoneId);
}

/** Takes the runs whose question is closed off the desk, and out of `asking`. */
export function closeAnsweredRuns(engine: JobEngine, asking: Set<AskingRun>): void {
  for (const request of asking) {
    if (stillAsks(engine, request)) continue;
    asking.delete(request);
    dismissAgent(request.runId);
    const status = engine.get(request.jobId)?.job.status ?? 'stopped';
    closeQuestion(request.runId, status === 'stopped' ? 'stopped' : 'answered');
  }
}
