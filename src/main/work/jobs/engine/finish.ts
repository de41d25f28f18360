// What a milestone's run comes to: a proof, a question, another try, a replan or a pause.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import type { Milestone } from '../record/model.ts';
import { linksIn, oneLine } from '../record/text.ts';
import { applyReplan } from './create.ts';
import type { LiveJob } from './live-job.ts';
import type { MilestoneResult } from './ports.ts';
import { ownQuestion } from './own-questions.ts';
import { type MilestoneProof, proveJob, proveMilestone } from './proofs.ts';

const log = logger('jobs');

/** Counted from the person's last answer about the milestone. */
const FAILURES_BEFORE_REPLAN = 2;
const FAILURES_BEFORE_ASKING = 3;

/** Until a run is tried again whose language model was away. The last holds from then on. */
const OUTAGE_WAITS_MS = [MINUTE_MS, 5 * MINUTE_MS, 15 * MINUTE_MS] as const;

const REFS_KEPT = 8;
const CHARS = { reason: 160, event: 200, note: 300, lastError: 400, fact: 900 };

const withoutFullStop = (sentence: string) => sentence.replace(/\.$/, '');

function pauseWithoutBudget(job: LiveJob, milestone: Milestone, line: Said): void {
  milestone.status = 'todo';
  job.head.pausedFor = null;
  job.setStatus('paused', line);
}

function couldNotStart(job: LiveJob, milestone: Milestone, error: string): void {
  const reason = oneLine(error, CHARS.reason) || 'no reason given';
  milestone.attempts = Math.max(0, milestone.attempts - 1);
  pauseWithoutBudget(
    job,
    milestone,
    said('Paused: a run could not start ({reason}). Say "keep going" to try again.', { reason }),
  );
  job.event(`could not start a run: ${oneLine(error, CHARS.event)}`, milestone.id);
  job.notify(job.head.statusLine);
}

/** Counts the run against the budget, proves it, and writes both into the log. */
function account(job: LiveJob, milestone: Milestone, runId: string, run: MilestoneResult): MilestoneProof {
  const { outcome, costUsd, ms } = run;
  const { spent } = job.head;
  spent.costUsd = roundTo(spent.costUsd + Math.max(0, costUsd), 6);
  spent.workingMs += Math.max(0, Math.round(ms));
  for (const { proves, needle, source, claim } of run.evidence) {
    if (source === 'model') continue;
    const said = oneLine(claim, CHARS.note);
    job.log(milestone.id, { kind: 'evidence', proves, ...(needle && { needle }), source, claim: said });
  }

  const proof = proveMilestone(milestone, run);
  const { proved, status, met, total } = proof;
  const note = oneLine(proved ? run.result : proof.why, CHARS.note);
  const refs = [...run.artifacts, ...new Set(linksIn(run.result))].slice(0, REFS_KEPT);
  job.log(milestone.id, { kind: 'run', runId, outcome, proved, costUsd, ms, note, refs });
  job.ports.emit?.('job.milestone', {
    jobId: job.head.id,
    milestone: milestone.id,
    runId,
    outcome,
    proved,
    proof: { status, met, total },
    attempt: milestone.attempts,
    ms,
    costUsd,
  });
  return proof;
}

function markProved(job: LiveJob, milestone: Milestone, { result, artifacts }: MilestoneResult): void {
  milestone.status = 'proved';
  milestone.lastError = '';
  const found = oneLine(result, CHARS.fact);
  const facts = [
    found && `${milestone.title}: ${found}`,
    ...artifacts.map((path) => `File produced: ${path}`),
  ];
  for (const text of facts) if (text) job.record.facts.push({ milestoneId: milestone.id, text });
  job.head.checkpointAt = job.ports.now();
  if (job.head.milestones.every(({ status }) => status === 'proved')) proveJob(job);
}

function askAbout(job: LiveJob, milestone: Milestone, text: string, detail = ''): void {
  milestone.status = 'needs-you';
  job.ask({ milestoneId: milestone.id, kind: 'question', text, detail });
}

async function replan(job: LiveJob, milestone: Milestone, missing: string): Promise<void> {
  const why = `Two attempts failed. Last ending: ${withoutFullStop(milestone.lastError)}.${missing && ` Not proved: ${missing}.`}`;
  const answer = await Promise.try(() => job.ports.replan(job.record, milestone, why)).catch(
    (error: unknown) => {
      log.warn('replan threw:', error);
      return null;
    },
  );
  milestone.replans++;
  if (!answer?.title.trim()) return job.event('replan kept the milestone as it was', milestone.id);
  applyReplan(milestone, answer, job.ports);
  job.event(`replanned as: ${milestone.title}`, milestone.id);
}

/** That is no failure of the milestone. What was done so far is in the log, and in its next briefing. */
function waitForModel(job: LiveJob, milestone: Milestone, why: Sayable, { result }: MilestoneResult): void {
  const { id } = milestone;
  const outages = job.outages.get(id) ?? 0;
  job.outages.set(id, outages + 1);
  milestone.attempts = Math.max(0, milestone.attempts - 1);
  milestone.status = 'todo';
  const waitMs = OUTAGE_WAITS_MS[outages] ?? OUTAGE_WAITS_MS[2];
  milestone.waitFor = { kind: 'time', at: job.ports.now() + waitMs, forModel: why };
  job.event(`the language model was away: ${oneLine(fillPlaceholders(why), CHARS.event)}`, id);
  const soFar = result && `An earlier run of this milestone got so far: ${oneLine(result, CHARS.fact)}`;
  const { facts } = job.record;
  if (soFar && !facts.some(({ text }) => text === soFar)) facts.push({ milestoneId: id, text: soFar });
}

async function countFailure(job: LiveJob, milestone: Milestone, run: MilestoneResult, proof: MilestoneProof) {
  milestone.failures++;
  milestone.sinceAsked++;
  milestone.lastError = oneLine(run.error || proof.why || run.result, CHARS.lastError);
  const missing = proof.missing.join('; ');
  if (milestone.sinceAsked >= FAILURES_BEFORE_ASKING) {
    const text = ownQuestion(
      '"{title}" has failed three times. The last attempt ended with: {reason}. What should I do differently?',
      { title: milestone.title, reason: withoutFullStop(milestone.lastError) },
    );
    return askAbout(job, milestone, text, missing && ownQuestion('Not proved: {missing}', { missing }));
  }
  if (milestone.sinceAsked === FAILURES_BEFORE_REPLAN) await replan(job, milestone, missing);
  milestone.status = 'todo';
}

async function conclude(job: LiveJob, milestone: Milestone, run: MilestoneResult, proof: MilestoneProof) {
  const { title } = milestone;
  if (run.outcome === 'stopped') {
    pauseWithoutBudget(
      job,
      milestone,
      said('Paused: you stopped the run for "{title}". Say "keep going" to carry on.', { title }),
    );
  } else if (proof.proved) {
    markProved(job, milestone, run);
  } else if (run.outcome === 'asked') {
    askAbout(
      job,
      milestone,
      oneLine(run.result) || ownQuestion('What should I do next for "{title}"?', { title }),
    );
  } else if (run.modelAway) {
    return waitForModel(job, milestone, run.modelAway, run);
  } else {
    await countFailure(job, milestone, run, proof);
  }
  job.outages.delete(milestone.id);
}

export async function finish(job: LiveJob, milestone: Milestone, runId: string, run: MilestoneResult) {
  if (job.removed) return;
  // An approval whose step was never seen stays "approved" in the log: it may have gone through.
  job.unsettled.delete(milestone.id);
  if (job.head.status === 'stopped') {
    if (milestone.status === 'working') milestone.status = 'todo';
  } else if (run.started) {
    await conclude(job, milestone, run, account(job, milestone, runId, run));
  } else {
    couldNotStart(job, milestone, run.error);
  }
  job.refreshAndSave();
}
