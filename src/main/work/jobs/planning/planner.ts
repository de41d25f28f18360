// The two model calls of a job: planning its sentence, and rethinking a milestone that keeps failing.
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askAgent } from '../../../agent/model/ask-agent.ts';
import type { JobRecord, Milestone } from '../record/model.ts';
import {
  type JobPlan,
  readJobPlan,
  readReplan,
  type Replan,
  replanRequest,
  singleMilestonePlan,
} from './plan.ts';

const log = logger('jobs');

const JOB_PLANNER_PROMPT = serverPrompt('job-planner', 1);
const JOB_REPLANNER_PROMPT = serverPrompt('job-replanner', 1);

const PLAN_CALL = { label: 'job-plan', system: JOB_PLANNER_PROMPT, maxTokens: 4000 };
const REPLAN_CALL = { label: 'job-replan', system: JOB_REPLANNER_PROMPT, maxTokens: 1500 };

/** The empty text when the call failed. */
async function replyTo(call: typeof PLAN_CALL, text: string): Promise<string> {
  const reply = await askAgent({ ...call, turns: [{ role: 'user', text }], json: true, think: true });
  return reply.ok ? reply.text : '';
}

/** Never fails: without a plan the sentence becomes one milestone. */
export async function planJob(sentence: string): Promise<JobPlan> {
  try {
    const plan = readJobPlan(
      await replyTo(PLAN_CALL, `Today is ${new Date().toString()}.\n\nThe job:\n${sentence}`),
    );
    if (plan) return plan;
    log.warn("the planner's reply was not a plan; the sentence becomes one milestone");
  } catch (error) {
    log.warn('planning failed; the sentence becomes one milestone:', error);
  }
  return singleMilestonePlan(sentence);
}

export async function replan({ job }: JobRecord, milestone: Milestone, why: string): Promise<Replan | null> {
  const criteria = milestone.criteria.map(({ text }) => text);
  try {
    return readReplan(
      await replyTo(REPLAN_CALL, replanRequest(job.sentence, milestone.title, criteria, why)),
    );
  } catch (error) {
    log.warn('replan call failed:', error);
    return null;
  }
}
