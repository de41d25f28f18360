// A run without a planner's plan is held to its own todo list: rewording is free, changing the steps is not.
import type { TodoItem } from '../../../shared/agent/run.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { MAX_REPLANS, titleKey } from '../reasoning/plan/plan.ts';

const MAX_TEXT_CHARS = 200;
const MIN_PREFIX_CHARS = 12;
const MIN_SHARED_WORD_CHARS = 4;
const STEP_NUMBER = /^\s*(?:step\s*)?(\d+)\s*[.):]/i;

export interface TodoPlan {
  goal: string;
  steps: string[];
  replans: number;
  log: string[];
}

export interface GuardedTodo {
  plan: TodoPlan | null;
  todo: TodoItem[];
  /** For the model, when its change was refused. */
  note: string;
}

const clean = (text: string) => cutText(collapseSpaces(text), MAX_TEXT_CHARS);
const quoted = (texts: readonly string[], lead = '') => texts.map((text) => `${lead}"${text}"`).join(', ');

function sameTitle(item: string, step: string): boolean {
  if (!item) return false;
  if (item === step) return true;
  return (
    Math.min(item.length, step.length) >= MIN_PREFIX_CHARS && (item.startsWith(step) || step.startsWith(item))
  );
}

function sharesWord(item: string, step: string): boolean {
  const stepWords = step.split(' ');
  return item.split(' ').some((word) => word.length >= MIN_SHARED_WORD_CHARS && stepWords.includes(word));
}

/** Each step's item, found by number, by title, then by position; and the items that are no step's. */
function matchItems(steps: readonly string[], todo: readonly TodoItem[]) {
  const keys = steps.map(titleKey);
  const itemOf: (TodoItem | undefined)[] = steps.map(() => undefined);
  const added: string[] = [];
  const isFree = (index: number) => index >= 0 && index < steps.length && !itemOf[index];
  for (const [position, item] of todo.entries()) {
    const key = titleKey(item.text);
    const step = [
      Number(STEP_NUMBER.exec(item.text)?.[1] ?? 0) - 1,
      keys.findIndex((stepKey, index) => isFree(index) && sameTitle(key, stepKey)),
      todo.length === steps.length && sharesWord(key, keys[position] ?? '') ? position : -1,
    ].find(isFree);
    if (step === undefined) added.push(clean(item.text));
    else itemOf[step] = item;
  }
  return { itemOf, added, dropped: steps.filter((_, index) => !itemOf[index]) };
}

function refusalNote(added: readonly string[], dropped: readonly string[]): string {
  return [
    `OBSERVATION: FAILED [OFF_PLAN] task_plan.md has already been rewritten ${MAX_REPLANS} times, so its steps cannot change again.`,
    added.length > 0 && `Not added: ${quoted(added)}.`,
    dropped.length > 0 && `Still in the plan: ${quoted(dropped)}.`,
    "Work through the plan's own steps. A step that cannot be done is marked skipped with the reason, never replaced.",
  ]
    .filter(Boolean)
    .join(' ');
}

export function guardTodo(plan: TodoPlan | null, task: string, todo: TodoItem[]): GuardedTodo {
  const accept = (next: TodoPlan | null) => ({ plan: next, todo, note: '' });
  const written = todo.map((item) => clean(item.text));
  if (!plan) {
    if (todo.length < 2) return accept(null);
    return accept({ goal: clean(task), steps: written, replans: 0, log: [`planned: ${todo.length} steps`] });
  }

  const { itemOf, added, dropped } = matchItems(plan.steps, todo);
  if (added.length === 0 && dropped.length === 0) {
    return accept({ ...plan, steps: plan.steps.map((step, index) => clean(itemOf[index]?.text ?? step)) });
  }
  if (plan.replans < MAX_REPLANS) {
    const replans = plan.replans + 1;
    const changes = [
      added.length > 0 && `added ${quoted(added)}`,
      dropped.length > 0 && `dropped ${quoted(dropped)}`,
    ];
    const line = `replanned (${replans} of ${MAX_REPLANS}): ${changes.filter(Boolean).join('; ')}`;
    return accept({ ...plan, steps: written, replans, log: [...plan.log, line] });
  }
  const refused = [quoted(added), quoted(dropped, '-')].filter(Boolean).join(', ');
  return {
    plan: { ...plan, log: [...plan.log, `refused a third rewrite: ${refused}`] },
    todo: plan.steps.map((text, index) => ({ done: false, ...itemOf[index], text })),
    note: refusalNote(added, dropped),
  };
}

export function renderTodoPlan({ goal, steps, log }: TodoPlan, todo: readonly TodoItem[]): string {
  const { itemOf } = matchItems(steps, todo);
  const current = itemOf.findIndex((item) => !item?.done && !item?.skipped);
  function stepLines(step: string, index: number): string[] {
    const item = itemOf[index];
    const heading = (mark: string) => `### ${index + 1}. [${mark}] ${step}`;
    if (item?.skipped) return [heading(item.done ? 'x' : '-'), `- skipped: ${clean(item.skipped)}`];
    if (item?.done) return [heading('x')];
    return [heading(index === current ? '/' : ' ')];
  }
  const logLines = log.length > 0 ? ['', '## Log', ...log.map((line) => `- ${line}`)] : [];
  return [
    '# Task plan',
    '',
    '## Goal',
    goal,
    '',
    '## Actions',
    ...steps.flatMap(stepLines),
    ...logLines,
    '',
  ].join('\n');
}
