// A request that the machine recognises is carried out without the model, under the same limits and approvals.
import { findTool } from '../../tools/registry.ts';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { type LocalResolution, resolveLocally } from '../../reasoning/triage/resolver.ts';
import { publish, tellModel } from '../channels.ts';
import { CANCELLED, type Ending } from '../flow.ts';
import { approve } from '../reply/approval.ts';
import { withinScopes } from '../reply/hold-steps.ts';
import type { RunSession } from '../session.ts';
import { runSteps } from '../steps/run-steps.ts';

const log = logger('agent');

const LOCAL_PLAN_FAILED =
  'OBSERVATION: Dorvane recognised this request on the machine and ran the obvious steps for it without asking you, and they failed — the result is above. ' +
  'Do not simply repeat them. Work out why, and either do it another way or finish with done and say plainly what could not be done.';

const HAS_NEWS = /\btell the user\b/i;
const LOCAL_PLAN_HAS_NEWS =
  'OBSERVATION: Dorvane recognised this request on the machine and ran the steps for it without asking you. They worked — the result is above. ' +
  'Repeat none of them: finish with done, and say what the result wants the user to be told.';

function localPlanFor({ judgement, task }: RunSession): LocalResolution | null {
  if (FLAGS.classifier) return judgement?.classification.resolved ?? null;
  return FLAGS.resolver && !task.resume ? resolveLocally(task.task) : null;
}

/** When it may not, the model has been told why. */
async function mayRun(run: RunSession, steps: ToolCall[]): Promise<boolean> {
  const { note } = withinScopes(run, steps);
  if (note) tellModel(run, note);
  return !note && (await approve(run, { confirm: null, steps })).approved;
}

/** Null when the run goes on to the model. */
export async function resolveWithoutModel(run: RunSession): Promise<Ending | null> {
  const plan = localPlanFor(run);
  // A request can be recognised although its tool is not in this program.
  if (!plan?.steps.every(({ tool }) => findTool(tool))) return null;
  if (!(await mayRun(run, plan.steps))) return null;

  log.info(`resolved on this machine (${plan.rule}) — no model call`);
  publish(run, { phase: 'acting', resolvedBy: plan.rule, status: plan.say ?? run.view.status });
  if (plan.say) run.task.speak(plan.say);
  const { steps, observation } = await runSteps(run, plan.steps);
  if (run.task.signal.aborted) return CANCELLED;
  // Counted, because a step that could not have the screen is not listed at all.
  const worked = steps.filter(({ ok }) => ok).length === plan.steps.length;
  if (worked && !HAS_NEWS.test(observation.text))
    return { kind: 'done', text: fillPlaceholders(plan.done), closing: plan.done };

  log.info(`the local plan ${worked ? 'has news' : 'did not work'} — handing it to the model`);
  publish(run, { resolvedBy: undefined });
  run.turns.push(observation);
  tellModel(run, worked ? LOCAL_PLAN_HAS_NEWS : LOCAL_PLAN_FAILED);
  return null;
}
