// Takes out of a batch the steps that lie outside the run's plan, or outside a named agent's limits.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { UNREAD } from '../../../../shared/agent/safety/press.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { refusalObservation, type RefusedStep, stepsOffPlan } from '../../reasoning/plan/enforce.ts';
import { planBriefing, replanPrompt } from '../../reasoning/plan/plan-text.ts';
import { MAX_REPLANS, planTodo, REFUSALS_BEFORE_REPLAN, type TaskPlan } from '../../reasoning/plan/plan.ts';
import { actOfStep } from '../../safety/pressed-step.ts';
import { scopeRefusal } from '../../safety/scope-check.ts';
import { readsConnector, risky } from '../../tools/guards.ts';
import { isIntegrationTool } from '../../tools/registry.ts';
import { joinNotes, sendBack, showWhile, tellModel } from '../channels.ts';
import { type Ending, type Flow, NEXT_TURN } from '../flow.ts';
import { onlyBins } from '../grants.ts';
import type { RunSession } from '../session.ts';
import { adoptPlan, writeThePlan } from '../set-up/planning.ts';
import { observesOnly, planCursor } from '../standing.ts';
import type { Turn } from '../turn/turn.ts';

const log = logger('agent');

/** It may need a yes, but what it writes, moves or copies stays on the machine. */
function onlySavesFiles(tool: string, args: UnknownRecord): boolean {
  const { changes, launches } = factsOf(tool) ?? {};
  const known = changes?.(args) ?? [];
  return !launches && known.length > 0 && known.every(({ action }) => action !== 'delete');
}

function outwardForPlan(tool: string, args: UnknownRecord): boolean {
  if (onlySavesFiles(tool, args)) return false;
  // What only a reader can tell of a press or a command is read when its turn comes.
  const isUnread = args.command !== undefined || actOfStep(tool, args) === UNREAD;
  const known = isUnread ? { ...args, acts: null } : args;
  return risky(tool, known) || (isIntegrationTool(tool) && !readsConnector(tool, args));
}

function offPlanSteps(run: RunSession, plan: TaskPlan, turn: Turn): RefusedStep[] {
  const held = turn.action.steps.filter((step) => !onlyBins(run, step));
  const tests = { isRead: observesOnly, actsOutward: outwardForPlan };
  const refusedAt = (cursor: number) => stepsOffPlan(plan, cursor, held, tests);
  const cursor = planCursor(run);
  if (cursor <= turn.cursorBefore) return refusedAt(cursor);
  // A reply may tick an action off and carry it out in the same breath.
  const refusedBefore = new Set(refusedAt(turn.cursorBefore).map(({ step }) => step));
  return refusedAt(cursor).filter(({ step }) => refusedBefore.has(step));
}

/** False when the planner gave no new plan, which leaves the old one standing. */
async function rewritePlan(run: RunSession, old: TaskPlan, why: string): Promise<boolean> {
  const cursor = planCursor(run);
  const rewriting = { phase: 'preparing', status: said('Rewriting the plan') } as const;
  const plan = await showWhile(run, rewriting, () =>
    writeThePlan(run, replanPrompt(old, cursor, why)).catch(() => null),
  );
  if (!plan) return false;
  plan.replans = old.replans + 1;
  plan.log = [...old.log];
  adoptPlan(run, plan, planTodo(plan), `replanned at action ${cursor}`);
  run.plan.refusedTurns = 0;
  tellModel(
    run,
    `OBSERVATION: the plan was rewritten because steps kept falling outside it.\n\n${planBriefing(plan)}`,
  );
  return true;
}

function askHowToGoOn(run: RunSession, plan: TaskPlan): Ending {
  const cursor = planCursor(run);
  const action = plan.actions.find(({ n }) => n === cursor);
  const logLine = `action ${cursor}: asked the user — the plan was rewritten ${MAX_REPLANS} times and steps still fall outside it`;
  plan.log.push(logLine);
  log.info(logLine);
  const where = action ? ` (step ${action.n}: ${action.title})` : '';
  return {
    kind: 'ask',
    text: `I planned this twice and the next step still does not fit the plan${where}. How would you like me to go on?`,
  };
}

export async function holdToPlan(run: RunSession, turn: Turn): Promise<Flow> {
  const plan = run.plan.written;
  if (!plan) return null;
  const refused = offPlanSteps(run, plan, turn);
  run.plan.refusedTurns = refused.length > 0 ? run.plan.refusedTurns + 1 : 0;
  if (refused.length === 0) return null;

  const cursor = planCursor(run);
  const note = refusalObservation(plan, cursor, refused);
  const logLine = `action ${cursor}: refused ${refused.map(({ step }) => step.tool).join(', ')}`;
  plan.log.push(logLine);
  log.info(logLine);
  if (run.plan.refusedTurns >= REFUSALS_BEFORE_REPLAN) {
    if (plan.replans >= MAX_REPLANS) return askHowToGoOn(run, plan);
    if (await rewritePlan(run, plan, note)) return NEXT_TURN;
  }
  turn.action.steps = turn.action.steps.filter((call) => !refused.some(({ step }) => step === call));
  turn.notes.offPlan = note;
  return turn.action.steps.length > 0 ? null : sendBack(run, note);
}

/** The steps that a named agent may take, and what the model is told about the others. */
export function withinScopes(
  { task }: RunSession,
  steps: readonly ToolCall[],
): { allowed: ToolCall[]; note: string } {
  const limits = task.scopes;
  const reasons = steps.map(
    ({ tool, args }) => limits && scopeRefusal(limits.scopes, limits.folderPaths, tool, args),
  );
  const allowed = steps.filter((_step, index) => !reasons[index]);
  if (allowed.length === steps.length) return { allowed, note: '' };
  const note = [
    "OBSERVATION: Not run — outside this agent's limits:",
    ...reasons.flatMap((reason) => (reason ? `• ${reason}` : [])),
    'Keep to what it may use, or report that the task needs more than that.',
  ].join('\n');
  return { allowed, note };
}

export function holdToScopes(run: RunSession, turn: Turn): Flow {
  const { allowed, note } = withinScopes(run, turn.action.steps);
  turn.action.steps = allowed;
  turn.notes.outOfScope = note;
  return allowed.length > 0 || !note ? null : sendBack(run, joinNotes([turn.notes.offPlan, note]));
}
