// Where a job stands, read from its milestones and its questions.
import { describeTrigger } from '../../../../shared/jobs/trigger.ts';
import { actionsReadyLine, hasEnded, type JobStatus } from '../../../../shared/jobs/views.ts';
import { isReady, type JobHead, type JobRecord, openApprovals, openQuestions } from '../record/model.ts';

/** It goes on by itself. */
export function isUnderWay(job: JobHead): boolean {
  return !hasEnded(job) && job.status !== 'paused';
}

/** Null leaves the status and its line as they are. */
export function liveStatus(
  record: JobRecord,
  isParked: (milestoneId: string) => boolean,
): [status: JobStatus, line: string] | null {
  const { job } = record;
  if (!isUnderWay(job)) return null;
  const open = openQuestions(record);

  const working = job.milestones.find(({ id, status }) => status === 'working' && !isParked(id));
  const onYou = open.length > 0 ? ` — ${open.length} waiting on you` : '';
  if (working) return ['working', `Working on "${working.title}"${onYou}`];

  const next = job.milestones.find((milestone) => isReady(job, milestone));
  if (next) return ['working', `Next: "${next.title}"`];

  const approvals = openApprovals(record).length;
  if (approvals > 0) return ['needs-you', actionsReadyLine(approvals)];
  if (open[0]) return ['needs-you', `Needs your answer: ${open[0].text}`];

  const waits = job.milestones
    .filter(({ status }) => status === 'waiting')
    .map(({ waitFor }) => (waitFor ? describeTrigger(waitFor) : 'a trigger'));
  if (waits.length > 0) return ['waiting', `Waiting on ${waits.join(', ')}`];

  const failed = job.milestones.some(({ status }) => status === 'failed');
  return failed ? ['failed', 'A milestone failed and nothing else can run.'] : null;
}
