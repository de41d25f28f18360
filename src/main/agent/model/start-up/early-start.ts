// Starts a run on its plan's first action while the planner is still writing the rest.
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { PLAN_RULES, renderPlan } from '../../reasoning/plan/plan-text.ts';
import { cursorOf, planTodo, readPlan, type TaskPlan } from '../../reasoning/plan/plan.ts';
import { readPartialPlan, type PartialPlan } from './partial-plan.ts';

const MAX_APPS_NAMED = 80;

export const NO_PLAN_NOTE =
  'OBSERVATION: the rest of the plan could not be written. Carry on without it: finish action 1, then do the rest of the task directly.';

type ToolTest = (tool: string) => boolean;

/** Null until there is a goal, and a first action that does more than look. */
function provisionalPlan(
  { goal, environment, actions }: PartialPlan,
  catalogue: ReadonlySet<string>,
  isObservation: ToolTest,
): TaskPlan | null {
  if (!goal || actions.length === 0) return null;
  const asWhole = JSON.stringify({ goal, environment: environment ?? [], actions, criteria: [] });
  const { plan } = readPlan(asWhole, catalogue, isObservation);
  return plan?.actions[0]?.tools.some((tool) => !isObservation(tool)) ? { ...plan, partial: true } : null;
}

/** Takes the planner's whole answer so far, again and again, and calls `onReady` once. */
export function planStream(
  catalogue: ReadonlySet<string>,
  isObservation: ToolTest,
  onReady: (plan: TaskPlan) => void,
): (answer: string) => void {
  let isReady = false;
  return (answer) => {
    const plan = isReady ? null : provisionalPlan(readPartialPlan(answer), catalogue, isObservation);
    if (!plan) return;
    isReady = true;
    onReady(plan);
  };
}

export function provisionalBriefing({ goal, actions }: TaskPlan): string {
  const firstAction = actions
    .slice(0, 1)
    .flatMap(({ title, skill, tools, expect }) => [
      `### 1. ${title}`,
      ...(skill ? [`- skill: ${skill}`] : []),
      `- tools: ${tools.join(', ')}`,
      ...(expect ? [`- expect: ${expect}`] : []),
    ]);
  return [
    'A plan is being written for this job. Its first action is ready: start on it now, and the rest of the plan',
    'will be given to you after this step. Do only action 1 in this reply.',
    '',
    '## Goal',
    goal,
    '',
    ...firstAction,
    '',
    PLAN_RULES,
  ].join('\n');
}

export function fullPlanNote(plan: TaskPlan, cursor: number): string {
  return [
    'OBSERVATION: the rest of the plan is written. It is the job; carry on from the current action.',
    renderPlan(plan, cursor).trim(),
    PLAN_RULES,
  ].join('\n\n');
}

/** The full plan's todo, with what was finished under the provisional one marked done. */
export function carryDone(plan: TaskPlan, todo: readonly TodoItem[]): TodoItem[] {
  const cursor = cursorOf(plan, todo);
  return planTodo(plan).map(({ text }, index) => ({ text, done: index + 1 < cursor }));
}

export function plannerInput(input: {
  prompt: string;
  catalogue: Iterable<string>;
  apps: readonly string[];
  surfaces: string;
  focus?: string | null;
  lines?: readonly (string | null | undefined)[];
}): string {
  const apps = input.apps.slice(0, MAX_APPS_NAMED).join(', ');
  return [
    `Tool catalogue: ${[...input.catalogue].join(', ')}`,
    ...(apps ? [`Apps on this machine: ${apps}`] : []),
    `Surfaces: ${input.surfaces}`,
    ...(input.lines ?? []).filter(Boolean),
    `Focused window: ${input.focus || 'none'}`,
    '',
    input.prompt,
  ].join('\n');
}
