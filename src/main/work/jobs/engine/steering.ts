// What is done to a job from outside its own cycle: keep going, answers, wake-ups, a restart, a stop.
import { putsOff, yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { BudgetKind } from '../../../../shared/jobs/budget.ts';
import { said } from '../../../../shared/language/said.ts';
import { describeTrigger, type Trigger } from '../../../../shared/jobs/trigger.ts';
import { ALL_APPROVALS, hasEnded, hasWorkLeft } from '../../../../shared/jobs/views.ts';
import {
  findMilestone,
  type JobHead,
  type JobQuestion,
  openApprovals,
  openQuestions,
} from '../record/model.ts';
import { oneLine } from '../record/text.ts';
import { waitingSince, waitKey } from '../triggers/eta.ts';
import type { LiveJob } from './live-job.ts';
import { proveJob } from './proofs.ts';
import { schedule } from './schedule.ts';

const CHARS = { event: 200, wakeDetail: 800, answer: 1000, fact: 1200 };

const STOPPED = '(stopped)';

function carryOn(job: LiveJob): true {
  job.refreshAndSave();
  schedule(job);
  return true;
}

function extendBudget({ budget, allowance }: JobHead, kind: BudgetKind): void {
  if (kind === 'hours') budget.workingHours = roundTo(budget.workingHours + allowance.workingHours, 4);
  else if (kind === 'cost') budget.costUsd = roundTo(budget.costUsd + allowance.costUsd, 4);
  else budget.externalActions += Math.max(1, allowance.externalActions);
}

export function resume(job: LiveJob): boolean {
  const { head } = job;
  if (!hasWorkLeft(head)) return false;
  // First, because it throws while the log of a job that had ended cannot be read.
  job.event(head.pausedFor ? `keep going: the ${head.pausedFor} budget was extended` : 'keep going');
  if (head.pausedFor) extendBudget(head, head.pausedFor);
  head.pausedFor = null;
  for (const question of openQuestions(job.record))
    if (question.kind === 'keep-going') job.close(question, 'keep going');
  for (const milestone of head.milestones) if (milestone.status === 'failed') milestone.status = 'todo';
  if (hasEnded(head)) job.watchAllWaits();
  // With every milestone proved there is nothing to schedule, and the job would show as working for ever.
  if (head.milestones.every(({ status }) => status === 'proved')) proveJob(job);
  else head.status = 'working';
  return carryOn(job);
}

function answerInWords(job: LiveJob, question: JobQuestion, text: string): void {
  job.close(question, oneLine(text, CHARS.answer));
  const milestone = findMilestone(job.head, question.milestoneId);
  if (milestone?.status === 'needs-you' || milestone?.status === 'waiting') {
    if (milestone.status === 'waiting') job.unwatch(milestone.id);
    milestone.status = 'todo';
    milestone.waitFor = null;
    milestone.sinceAsked = 0;
  }
  job.event(`answered: ${oneLine(text, CHARS.event)}`, question.milestoneId);
}

export function answer(job: LiveJob, questionId: string, text: string): boolean {
  const targets =
    questionId === ALL_APPROVALS
      ? openApprovals(job.record)
      : openQuestions(job.record).filter(({ id }) => id === questionId);
  if (targets.length === 0) return false;
  for (const question of targets) {
    if (question.kind === 'keep-going') resume(job);
    else if (question.kind === 'question') answerInWords(job, question, text);
    else {
      const approved = putsOff(text) ? null : yesOrNo(text, question.text);
      if (approved === null) return false;
      const decision = approved ? 'yes' : 'no';
      job.close(question, decision, decision);
    }
  }
  return carryOn(job);
}

const approvalOf = (job: LiveJob, milestoneId: string) =>
  openApprovals(job.record).find((question) => question.milestoneId === milestoneId);

export function answerApproval(job: LiveJob, milestoneId: string, approved: boolean): boolean {
  const question = approvalOf(job, milestoneId);
  return question !== undefined && answer(job, question.id, approved ? 'yes' : 'no');
}

/** The run's card was taken down by a Stop. That is no "no", which can mean "it already happened". */
export function withdrawApproval(job: LiveJob, milestoneId: string): boolean {
  const question = approvalOf(job, milestoneId);
  if (question) job.close(question, STOPPED);
  return question !== undefined;
}

export function wake(job: LiveJob, milestoneId: string, detail: string): boolean {
  const milestone = findMilestone(job.head, milestoneId);
  if (milestone?.status !== 'waiting') return false;
  const since = waitingSince(job.record, milestoneId);
  const { waitFor: trigger } = milestone;
  const isOutage = trigger?.kind === 'time' && trigger.forModel !== undefined;
  if (since !== null && !isOutage)
    job.ports.learnWait?.(waitKey(job.record, milestoneId), job.ports.now() - since);

  const awaited = milestone.waitFor ? describeTrigger(milestone.waitFor) : 'its trigger';
  milestone.status = 'todo';
  milestone.waitFor = null;
  job.woke.set(milestoneId, detail);
  const text = `Woke after waiting on ${awaited}: ${oneLine(detail, CHARS.wakeDetail)}`;
  if (!isOutage) job.record.facts.push({ milestoneId, text });
  job.event(`woke: ${oneLine(detail, CHARS.event)}`, milestoneId);
  job.unwatch(milestoneId);
  return carryOn(job);
}

export function waitFor(job: LiveJob, milestoneId: string, trigger: Trigger): boolean {
  const milestone = findMilestone(job.head, milestoneId);
  if (!milestone || milestone.status === 'proved') return false;
  milestone.waitFor = trigger;
  if (milestone.status === 'failed') milestone.status = 'todo';
  return carryOn(job);
}

export function note(job: LiveJob, text: string, milestoneId: string | null): boolean {
  const fact = oneLine(text, CHARS.fact);
  if (!fact) return false;
  job.record.facts.push({ milestoneId, text: fact });
  job.save();
  return true;
}

/** Puts right a job that was just read from disk: its runs and its gates went with the last process. */
export function pickUp(job: LiveJob): void {
  // Also in a stopped job, whose cancelled run may never have come back: it can still be resumed.
  const interrupted = job.head.milestones.filter(({ status }) => status === 'working');
  for (const milestone of interrupted) milestone.status = 'todo';
  if (hasEnded(job.head)) return;
  for (const question of openApprovals(job.record))
    job.close(question, '(not answered before Dorvane closed)');
  if (interrupted.length > 0) {
    job.head.resumes++;
    job.event('picked up again from the last checkpoint after Dorvane closed');
  }
  job.watchAllWaits();
  job.refreshAndSave();
}

export function stop(job: LiveJob): true {
  job.setStatus('stopped', said('Stopped. Nothing more will run for this job.'));
  for (const question of openQuestions(job.record)) job.close(question, STOPPED);
  for (const { runId } of job.active.values()) job.ports.cancelRun?.(runId);
  for (const { id, status } of job.head.milestones) if (status === 'waiting') job.unwatch(id);
  job.event('stopped by the user');
  job.refreshAndSave();
  job.finished('stopped');
  return true;
}
