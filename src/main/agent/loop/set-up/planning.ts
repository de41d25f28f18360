// Asks the planner. The first plan is streamed, so that work can begin on its first action while the rest is written.
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askAgent } from '../../model/ask-agent.ts';
import { plannerInput, planStream } from '../../model/start-up/early-start.ts';
import { planRoute } from '../../model/start-up/plan-route.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { phaseFor, proofFor } from '../../reasoning/goal/criteria.ts';
import { addCriterion } from '../../reasoning/goal/goal.ts';
import { PLANNER_PROMPT, planTodo, readPlan, type TaskPlan } from '../../reasoning/plan/plan.ts';
import { ordersToAct } from '../../reasoning/triage/rules.ts';
import { triageSlots } from '../../reasoning/triage/slots.ts';
import { mcpToolNames } from '../../tools/mcp-source.ts';
import { indexedNames } from '../../tools/prompt/catalogue.ts';
import { readinessSummary } from '../../tools/surfaces/readiness.ts';
import { joinNotes, publish, setTodo, shortId } from '../channels.ts';
import { connectedPlannerLine, connectedToolNames } from '../prompt/capability/services.ts';
import type { PlannerResult, RunSession } from '../session.ts';
import { focusLine } from '../standing.ts';

const log = logger('agent');

const DORVANE_PLAN_LINE = serverPrompt('agent-dorvane-plan', 1);

const STREAMED_PLAN_TOKENS = 1500;
const THOUGHT_PLAN_TOKENS = 4000;

/** The tools that the run has. Those of a connected service are offered only once it is connected. */
function plannerCatalogue(): Set<string> {
  return new Set([...indexedNames(), ...connectedToolNames(), ...mcpToolNames()]);
}

/** Null when no plan came. With `onReady`, that is given a provisional plan as soon as action 1 can be started. */
export async function writeThePlan(
  run: RunSession,
  prompt: string,
  onReady?: (provisional: TaskPlan) => void,
): Promise<TaskPlan | null> {
  const catalogue = plannerCatalogue();
  const stream = onReady && planStream(catalogue, isObservation, onReady);
  const aboutDorvane = triageSlots.dorvaneIntent.current?.(run.task.about);
  const text = plannerInput({
    prompt,
    catalogue,
    apps: run.facts.apps,
    surfaces: readinessSummary(run.readiness),
    focus: focusLine(run),
    lines: [connectedPlannerLine(), aboutDorvane ? DORVANE_PLAN_LINE : '', ...run.briefing.plannerLines],
  });
  const reply = await askAgent({
    label: `run ${shortId(run.task.id)} plan`,
    system: PLANNER_PROMPT,
    turns: [{ role: 'user', text }],
    json: true,
    think: !stream,
    maxTokens: stream ? STREAMED_PLAN_TOKENS : THOUGHT_PLAN_TOKENS,
    role: 'plan',
    signal: run.task.signal,
    skillHints: run.briefing.hints,
    onText: stream,
  });
  if (!reply.ok) {
    log.info(`no plan — the planner did not answer (${reply.error || 'no reply'})`);
    return null;
  }
  const { plan, why } = readPlan(reply.text, catalogue, isObservation);
  if (!plan) log.info(`no plan — ${why}; carrying on without one`);
  return plan;
}

/** Makes a whole plan the run's own, with its goal. What nothing here can prove of that is the model's to judge. */
export function adoptPlan(run: RunSession, plan: TaskPlan, todo: TodoItem[], logLine: string): void {
  run.plan.written = plan;
  run.goal.outcome ||= plan.goal;
  for (const text of plan.criteria) {
    const proof = proofFor(text);
    // Whether anything is to be sent, only the request can say.
    if (proof && proof.kind !== 'sent') addCriterion(run.goal, { text, proof, phase: phaseFor(proof) });
  }
  setTodo(run, todo);
  plan.log.push(logLine);
}

function wantsPlan(run: RunSession): boolean {
  const { judgement, briefing } = run;
  if (judgement?.mode !== 'plan') return false;
  const route = planRoute({
    judged: judgement.mode,
    kind: judgement.planKind,
    builtIn: briefing.importFrom?.length ? 'memory import' : undefined,
    taskTags: briefing.taskTags,
    recipes: briefing.recipes,
    orders: ordersToAct(run.task.about),
  });
  if (!route.plan) log.info(`no planner — ${route.why}`);
  return route.plan && FLAGS.planner && !run.task.signal.aborted;
}

export async function planAhead(run: RunSession): Promise<void> {
  if (!wantsPlan(run)) return;
  publish(run, { phase: 'preparing', status: said('Writing the plan') });
  const { research, coding } = run.briefing;
  const prompt = joinNotes([`Task: ${run.task.task}${research && `\n${research}`}`, coding]);

  const askedAt = Date.now();
  const firstAction = Promise.withResolvers<PlannerResult>();
  const planner = writeThePlan(run, prompt, (plan) => firstAction.resolve({ plan })).then(
    (plan): PlannerResult => ({ plan }),
    (error: unknown) => ({ plan: null, error }),
  );
  const { plan, error } = await Promise.race([firstAction.promise, planner]);
  if (error) log.info(`no plan — the planner did not answer (${errorMessage(error)})`);
  if (!plan) return;
  if (!plan.partial) return adoptPlan(run, plan, planTodo(plan), `planned: ${plan.actions.length} action(s)`);

  run.plan.written = plan;
  run.plan.pending = planner;
  setTodo(run, planTodo(plan));
  log.info(`the plan's first action was ready in ${Date.now() - askedAt} ms`);
}
