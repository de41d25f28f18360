// Holds a run to its plan. Looking and handling the screen always run; a step that acts outside the machine runs
// only when it belongs to the current action, the next one or one that is done.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { ACT_WORDS } from '../../../../shared/agent/safety/press.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { asStrings, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { TaskPlan } from './plan.ts';

/** Tools that never need to belong to an action. */
const MOVES_ONLY = wordSet(`
  tabs.open tabs.activate page.navigate page.back page.scroll page.hover url.open app.focus screen.focus
  note.write job.handoff`);
/** Keys, and the pointer's moves other than a click, are how the screen is handled. */
const HANDLES_SCREEN = wordSet('keys.press cursor.drag cursor.hold cursor.release');

const LABEL_ARGUMENTS = ['text', 'role', 'selector', 'name', 'label', 'target'];
const OUTWARD_LABEL = wholeWords(
  ...Object.values(ACT_WORDS).flat(),
  'post|submit|reply|share|order|book|confirm|tweet',
);

type StepTest = (tool: string, args: UnknownRecord) => boolean;

export interface StepTests {
  isRead: StepTest;
  actsOutward: StepTest;
}

export interface RefusedStep {
  step: ToolCall;
  why: string;
}

function hasOutwardLabel(args: UnknownRecord): boolean {
  return OUTWARD_LABEL.test(asStrings(LABEL_ARGUMENTS.map((key) => args[key])).join(' '));
}

/** Whether a step is held to the plan at all. */
function planGated({ tool, args }: ToolCall, { isRead, actsOutward }: StepTests): boolean {
  if (isRead(tool, args) || MOVES_ONLY.has(tool)) return false;
  const sends = factsOf(tool)?.sends;
  // Writing in a window is never held up. Only a press on what is called "Send" is.
  if (sends === 'types' || HANDLES_SCREEN.has(tool)) return false;
  return actsOutward(tool, args) || (sends === 'presses' && hasOutwardLabel(args));
}

/** The moves, and the tools of the current action and of the next. */
function allowedTools(plan: TaskPlan, cursor: number): Set<string> {
  const near = plan.actions.filter(({ n }) => n === cursor || n === cursor + 1);
  return new Set([...MOVES_ONLY, ...near.flatMap(({ tools }) => tools)]);
}

function whyOffPlan(plan: TaskPlan, cursor: number, tool: string): string | null {
  if (allowedTools(plan, cursor).has(tool)) return null;
  const owner = plan.actions.find(({ tools }) => tools.includes(tool));
  if (!owner) return `${tool} is not in task_plan.md for any action`;
  return owner.n < cursor
    ? null
    : `${tool} belongs to action ${owner.n} ("${owner.title}"); the plan is on action ${cursor}`;
}

/** The steps that lie outside the plan. One that is still being written refuses nothing. */
export function stepsOffPlan(
  plan: TaskPlan,
  cursor: number,
  steps: readonly ToolCall[],
  tests: StepTests,
): RefusedStep[] {
  if (plan.partial) return [];
  return steps.flatMap((step) => {
    const why = planGated(step, tests) ? whyOffPlan(plan, cursor, step.tool) : null;
    return why ? { step, why } : [];
  });
}

export function refusalObservation(plan: TaskPlan, cursor: number, refused: readonly RefusedStep[]): string {
  const reasons = refused.map(({ why }) => why).join('; ');
  const failure = `OBSERVATION: FAILED [OFF_PLAN] ${refused.length} step(s) did not run — ${reasons}.`;
  const current = plan.actions.find(({ n }) => n === cursor);
  if (!current) return `${failure} Every action is marked done; check the success criteria and finish.`;
  const { n, title, tools, expect } = current;
  return (
    `${failure} Current action ${n}: "${title}" with tools ${tools.join(', ')}${expect && `, done when: ${expect}`}. ` +
    'Do that, or mark it done in the todo when it already is.'
  );
}
