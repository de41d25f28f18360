// Where a job stands, read from its milestones and its questions.
import { saidTrigger } from '../../../../shared/jobs/trigger.ts';
import { actionsReadyLine, hasEnded, type JobStatus } from '../../../../shared/jobs/views.ts';
import { joined, type Said, said } from '../../../../shared/language/said.ts';
import { inShort } from '../record/text.ts';
import { isReady, type JobHead, type JobRecord, openApprovals, openQuestions } from '../record/model.ts';

/** It goes on by itself. */
export function isUnderWay(job: JobHead): boolean {
  return !hasEnded(job) && job.status !== 'paused';
}

/** Null leaves the status and its line as they are. */
export function liveStatus(
  record: JobRecord,
  isParked: (milestoneId: string) => boolean,
): [status: JobStatus, line: Said] | null {
  const { job } = record;
  if (!isUnderWay(job)) return null;
  const open = openQuestions(record);

  const working = job.milestones.find(({ id, status }) => status === 'working' && !isParked(id));
  if (working) {
    const title = inShort(working.title);
    const line =
      open.length > 0
        ? said('Working on "{title}" — {count} waiting on you', { title, count: open.length })
        : said('Working on "{title}"', { title });
    return ['working', line];
  }

  const next = job.milestones.find((milestone) => isReady(job, milestone));
  if (next) return ['working', said('Next: "{title}"', { title: inShort(next.title) })];

  const approvals = openApprovals(record).length;
  if (approvals > 0) return ['needs-you', actionsReadyLine(approvals)];
  if (open[0]) return ['needs-you', said('Needs your answer: {question}', { question: open[0].text })];

  const waits = job.milestones
    .filter(({ status }) => status === 'waiting')
    .map(({ waitFor }) => (waitFor ? saidTrigger(waitFor) : said('something to happen')));
  if (waits.length > 0) return ['waiting', said('Waiting on {triggers}', { triggers: joined(waits, ', ') })];

  const failed = job.milestones.some(({ status }) => status === 'failed');
  return failed ? ['failed', said('A milestone failed and nothing else can run.')] : null;
}
