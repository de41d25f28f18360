// A job never takes a run's word: milestones and whole jobs are proved from the evidence alone.
import { type Said, said } from '../../../../shared/language/said.ts';
import { phaseFor } from '../../../agent/reasoning/goal/criteria.ts';
import { addCriterion, addEvidence, newGoal } from '../../../agent/reasoning/goal/goal.ts';
import { settle, verifyGoal } from '../../../agent/reasoning/goal/verdict.ts';
import type { Evidence, JobCriterion, Milestone } from '../record/model.ts';
import type { LiveJob } from './live-job.ts';
import type { MilestoneResult } from './ports.ts';

export interface MilestoneProof {
  proved: boolean;
  /** The goal's verdict, or the outcome of a run that did not get that far. */
  status: string;
  met: number;
  total: number;
  missing: string[];
  why: string;
}

/** Marks the conditions that this evidence settles. One that was met before stays met, but is not counted. */
function weigh(task: string, criteria: JobCriterion[], evidence: readonly Evidence[]) {
  const goal = newGoal(task);
  const pairs = criteria.map((own) => {
    const { text, proof, origin } = own;
    return { own, inGoal: addCriterion(goal, { text, proof, origin, phase: phaseFor(proof) }) };
  });
  for (const [index, item] of evidence.entries()) addEvidence(goal, { ...item, at: index + 1 });
  settle(goal);
  for (const { own, inGoal } of pairs) if (inGoal && inGoal.status !== 'open') own.status = inGoal.status;
  const { status, missing } = verifyGoal(goal);
  return { status, missing, met: pairs.filter(({ inGoal }) => inGoal?.status === 'met').length };
}

export function proveMilestone({ title, criteria }: Milestone, run: MilestoneResult): MilestoneProof {
  const total = criteria.length;
  // One mail that went out meets the condition "it was sent", also where the run got no further than 3 of 10.
  if (!run.ok || run.outcome !== 'done') {
    const said = run.error || run.result;
    const why = `the run ended ${run.outcome}${said && `: ${said}`}`;
    return {
      proved: false,
      status: run.outcome,
      met: 0,
      total,
      missing: criteria.map(({ text }) => text),
      why,
    };
  }
  const { status, missing, met } = weigh(title, criteria, run.evidence);
  const proved = status === 'COMPLETE';
  return { proved, status, met, total, missing, why: proved ? '' : `not proved: ${missing.join('; ')}` };
}

/** Says no more than was checked: that a file is there, or a message went out, and not whether it is right. */
function provedLine({ head }: LiveJob): Said {
  const conditions = [...head.criteria, ...head.milestones.flatMap(({ criteria }) => criteria)];
  const total = conditions.length;
  const seen = conditions.filter(({ status }) => status === 'met').length;
  if (seen === 0) return said('Finished.');
  return seen === total
    ? said('Finished. Dorvane itself saw that every result is there, but did not check what is in it.')
    : said(
        'Finished. Dorvane itself saw that {seen} of {total} results are there, but did not check what is in them.',
        { seen, total },
      );
}

/** Once every milestone is proved: the job's own conditions against the evidence of all its runs. */
export function proveJob(job: LiveJob): void {
  const evidence = job.record.log.filter((entry) => entry.kind === 'evidence');
  const { status, missing } = weigh(job.head.sentence, job.head.criteria, evidence);
  if (status === 'COMPLETE') {
    job.setStatus('proved', provedLine(job));
  } else {
    job.setStatus(
      'failed',
      said('Every milestone was proved, but not all of the job: {missing}.', { missing: missing.join('; ') }),
    );
  }
  job.finished(status === 'COMPLETE' ? 'proved' : 'unproved');
  job.notify(job.head.statusLine);
}
