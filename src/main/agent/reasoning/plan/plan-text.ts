// A plan as the Markdown of task_plan.md, and the texts that hand it to the model.
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { paragraphs, section } from '../text-blocks.ts';
import { itemFor, type PlanAction, type TaskPlan } from './plan.ts';

const SKIP_REASON_CHARS = 200;
const TOOLS_LEAD = '- tools: ';

export const PLAN_RULES = [
  'How it runs: your todo list IS these actions (keep the numbers). The first one not done is the current action.',
  'Leave "goal" out of your replies: the plan has it.',
  'Reading, looking, clicking, typing, scrolling, switching tabs and pressing keys always run. A step that sends, posts,',
  'pays, deletes or otherwise acts outside must belong to the current action, the next one or one already done; any',
  'other such step is refused before it runs. Mark an action done in the todo when its `expect` is visibly true, then move on.',
  'Put steps that need nothing seen in between in one reply.',
].join('\n');

function markOf(n: number, cursor: number): string {
  if (n < cursor) return 'x';
  return n === cursor ? '/' : ' ';
}

function actionLines(
  { n, title, skill, tools, expect }: PlanAction,
  cursor: number,
  skipped?: string,
): string[] {
  return [
    `### ${n}. [${skipped ? '-' : markOf(n, cursor)}] ${title}`,
    ...(skipped ? [`- skipped: ${cutText(collapseSpaces(skipped), SKIP_REASON_CHARS)}`] : []),
    ...(skill ? [`- skill: ${skill}`] : []),
    TOOLS_LEAD + tools.join(', '),
    ...(expect ? [`- expect: ${expect}`] : []),
  ];
}

function planMarkdown(
  plan: TaskPlan,
  cursor: number,
  todo: readonly TodoItem[] = [],
  isMet: (criterion: string) => boolean = () => false,
): string {
  return paragraphs([
    ['# Task plan'],
    ['## Goal', plan.goal],
    ['## Environment', ...plan.environment.map((item) => `- ${item}`)],
    [
      '## Actions',
      ...plan.actions.flatMap((action) => actionLines(action, cursor, itemFor(plan, action, todo)?.skipped)),
    ],
    ['## Success criteria', ...plan.criteria.map((text) => `- [${isMet(text) ? 'x' : ' '}] ${text}`)],
    section(
      '## Log',
      plan.log.map((entry) => `- ${entry}`),
    ),
  ]);
}

export function renderPlan(
  plan: TaskPlan,
  cursor: number,
  todo?: readonly TodoItem[],
  isMet?: (criterion: string) => boolean,
): string {
  return `${planMarkdown(plan, cursor, todo, isMet)}\n`;
}

export function planBriefing(plan: TaskPlan): string {
  return [
    'A plan was written for this job. It is the job; work through it in order.',
    planMarkdown(plan, 1),
    PLAN_RULES,
  ].join('\n\n');
}

export function replanPrompt(plan: TaskPlan, cursor: number, why: string): string {
  return [
    'The plan below is not working. Rewrite it from the current point. Keep actions that are done, done.',
    planMarkdown(plan, cursor),
    `Why it is being replanned: ${why}`,
  ].join('\n\n');
}
