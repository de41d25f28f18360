// A job's record, reduced to what the pages show.
import { budgetSentence } from '../../../../shared/jobs/budget.ts';
import { saidTrigger } from '../../../../shared/jobs/trigger.ts';
import type { CriterionView, JobView, MilestoneView } from '../../../../shared/jobs/views.ts';
import { inShort } from './text.ts';
import { type JobCriterion, type JobRecord, type Milestone, openQuestions } from './model.ts';

function criterionView({ id, text, proof, status }: JobCriterion): CriterionView {
  return { id, text, proof: proof?.kind ?? null, status };
}

function milestoneView(milestone: Milestone): MilestoneView {
  const { id, title, status, attempts, failures, waitFor } = milestone;
  return {
    id,
    title: inShort(title),
    status,
    criteria: milestone.criteria.map(criterionView),
    dependsOn: [...milestone.dependsOn],
    attempts,
    failures,
    waitingOn: status === 'waiting' && waitFor ? saidTrigger(waitFor) : null,
  };
}

/** The host adds `wait`, because it keeps the estimates. */
export function jobView(record: JobRecord, folder: string): JobView {
  const { job } = record;
  return {
    id: job.id,
    sentence: job.sentence,
    status: job.status,
    statusLine: job.statusLine,
    createdAt: job.createdAt,
    updatedAt: job.updatedAt,
    criteria: job.criteria.map(criterionView),
    milestones: job.milestones.map(milestoneView),
    budget: { ...job.budget },
    spent: { ...job.spent },
    questions: openQuestions(record).map(({ id, milestoneId, kind, text, detail, askedAt }) => ({
      id,
      milestoneId,
      kind,
      text,
      ...(kind === 'keep-going' &&
        job.pausedFor && { said: budgetSentence(job.pausedFor, job.budget, job.allowance) }),
      detail,
      askedAt,
    })),
    resumes: job.resumes,
    folder,
    wait: null,
  };
}
