// The plan that a planning model writes for a long request, and which of its actions the run has reached.
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { asList, asRecord, asStrings, asTrimmed, parseJson } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';

export const PLANNER_PROMPT = serverPrompt('agent-planner', 2);
export const MAX_REPLANS = 2;
/** Turns in a row with refused steps, after which the plan is rewritten. */
export const REFUSALS_BEFORE_REPLAN = 2;

const MAX_ITEMS = { actions: 15, tools: 12, environment: 12, criteria: 10 };
const MAX_CHARS = { goal: 300, title: 160, name: 64, expect: 240, entry: 200 };
/** A shorter todo text is the beginning of too many titles. */
const MIN_PREFIX_CHARS = 12;

export interface PlanAction {
  /** Counted from 1. */
  n: number;
  title: string;
  skill: string;
  tools: string[];
  /** What shows that the action is done. */
  expect: string;
}

export interface TaskPlan {
  goal: string;
  environment: string[];
  actions: PlanAction[];
  criteria: string[];
  log: string[];
  /** How many times the plan was rewritten. */
  replans: number;
  /** The first action is known, and the rest is still being written. */
  partial?: boolean;
}

const readText = (value: unknown, chars: number) => cutText(asTrimmed(value), chars);

function readTexts(value: unknown, count: number, chars: number): string[] {
  return asStrings(value)
    .map((item) => readText(item, chars))
    .filter(Boolean)
    .slice(0, count);
}

function readAction(value: unknown, n: number, catalogue: ReadonlySet<string>): PlanAction {
  const action = asRecord(value);
  const tools = readTexts(action.tools, MAX_ITEMS.tools, MAX_CHARS.name).filter((tool) =>
    catalogue.has(tool),
  );
  return {
    n,
    title: readText(action.title, MAX_CHARS.title),
    skill: readText(action.skill, MAX_CHARS.name).replace(/[^\w.-]/g, ''),
    tools: [...new Set(tools)],
    expect: readText(action.expect, MAX_CHARS.expect),
  };
}

function outermostBraces(answer: string): string {
  const start = answer.indexOf('{');
  const end = answer.lastIndexOf('}');
  return start >= 0 && end > start ? answer.slice(start, end + 1) : answer;
}

/** The plan, or why the answer is none. `catalogue` holds the tools that the planner was offered. */
export function readPlan(
  answer: string,
  catalogue: ReadonlySet<string>,
  isObservation: (tool: string) => boolean,
): { plan: TaskPlan | null; why: string } {
  const refuse = (why: string) => ({ plan: null, why });
  const parsed = parseJson(outermostBraces(answer));
  if (parsed === undefined) return refuse('the planner did not answer with JSON');
  const written = asRecord(parsed);
  const goal = readText(written.goal, MAX_CHARS.goal);
  const actions = asList(written.actions)
    .slice(0, MAX_ITEMS.actions)
    .map((action, index) => readAction(action, index + 1, catalogue));
  const [first] = actions;
  if (!goal || !first) return refuse('the plan had no goal or no actions');
  const untitled = actions.find(({ title }) => !title);
  if (untitled) return refuse(`action ${untitled.n} has no title`);
  if (actions.every(({ tools }) => tools.every((tool) => isObservation(tool)))) {
    return refuse(`action ${first.n} ("${first.title}") names no tool that exists and acts`);
  }
  const environment = readTexts(written.environment, MAX_ITEMS.environment, MAX_CHARS.entry);
  const criteria = readTexts(written.criteria, MAX_ITEMS.criteria, MAX_CHARS.entry);
  return { plan: { goal, environment, actions, criteria, log: [], replans: 0 }, why: '' };
}

export function planTodo(plan: TaskPlan): TodoItem[] {
  return plan.actions.map(({ n, title }) => ({ text: `${n}. ${title}`, done: false }));
}

const LEADING_NUMBER = /^\s*(?:step\s*)?(\d+)\s*([.):-])/i;

/** A title's words, without its number. */
export function titleKey(text: string): string {
  return plainWords(text.toLowerCase().replace(LEADING_NUMBER, ''));
}

/** "2 - 3 copies" begins with a range, not with an item's number. */
function numberOf({ text }: TodoItem): number | null {
  const [, number, mark] = LEADING_NUMBER.exec(text) ?? [];
  return number && mark !== '-' ? Number(number) : null;
}

/** The model rewrites its todo list freely, so an action's item is looked for by number, by title, then by position. */
export function itemFor(plan: TaskPlan, action: PlanAction, todo: readonly TodoItem[]): TodoItem | undefined {
  const title = titleKey(action.title);
  const hasTitle = ({ text }: TodoItem) => {
    const key = titleKey(text);
    return (
      key === title || (key.length >= MIN_PREFIX_CHARS && (key.startsWith(title) || title.startsWith(key)))
    );
  };
  return (
    todo.find((item) => numberOf(item) === action.n) ??
    (title ? todo.find(hasTitle) : undefined) ??
    (todo.length === plan.actions.length ? todo[action.n - 1] : undefined)
  );
}

/** The number of the first action that is neither done nor skipped; past the last one when none is left. */
export function cursorOf(plan: TaskPlan, todo: readonly TodoItem[]): number {
  const current = plan.actions.find((action) => {
    const item = itemFor(plan, action, todo);
    return !item?.done && !item?.skipped;
  });
  return current?.n ?? plan.actions.length + 1;
}
