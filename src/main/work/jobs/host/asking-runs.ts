// A milestone's run that ended with a question goes on asking, on its card and under "Running now". The job can get
// its answer elsewhere, or be stopped, and the run must then stop asking too.
import { dismissAgent } from '../../../agent/runs/desk/desk.ts';
import type { JobEngine } from '../engine/engine.ts';
import type { MilestoneRequest } from '../engine/ports.ts';
import { findMilestone, openQuestions } from '../record/model.ts';

function stillAsks(engine: JobEngine, { jobId, milestoneId }: MilestoneRequest): boolean {
  const record = engine.get(jobId);
  if (!record) return false;
  // While it is working, the engine has not put the question yet.
  if (findMilestone(record.job, milestoneId)?.status === 'working') return true;
  return openQuestions(record).some((question) => question.milestoneId === milestoneId);
}

/** Takes the runs whose question is closed off the desk, and out of `asking`. */
export function closeAnsweredRuns(engine: JobEngine, asking: Set<MilestoneRequest>): void {
  for (const request of asking) {
    if (stillAsks(engine, request)) continue;
    asking.delete(request);
    dismissAgent(request.runId);
  }
}
