// The agent page's tasks: runs that are live on the desk and runs that are kept, with one face for both.
import { folderOfTask, inFolder } from '../../../shared/agent/folder-opening.ts';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import type { AgentPhase, AgentRun, ThreadExchange } from '../../../shared/agent/run.ts';
import { agentMood } from '../../../shared/mascot/moods.ts';
import { type Search, searchFor, searchForm } from '../../../shared/language/search.ts';
import { localeFor, timeOfDay } from '../../../shared/language/local-times.ts';

/** A live run that has ended is stored already, and its row says how. */
export type AgentTaskItem = (
  | { kind: 'live'; view: AgentRun; run?: RunRow }
  | { kind: 'past'; run: RunRow }
) & {
  /** In the list, an earlier task of the same conversation: the latest, or the latest that a search is for. */
  follows?: string;
};

const busyAgentPhases: readonly AgentPhase[] = [
  'listening',
  'preparing',
  'thinking',
  'acting',
  'verifying',
  'waiting',
  'confirm',
  'ask',
];

export function isBusy(view: AgentRun | undefined): boolean {
  return view !== undefined && busyAgentPhases.includes(view.phase);
}

const recordOf = (item: AgentTaskItem) => (item.kind === 'live' ? item.view : item.run);

export const liveViewOf = (item: AgentTaskItem | undefined) =>
  item?.kind === 'live' ? item.view : undefined;
export const taskItemId = (item: AgentTaskItem) => recordOf(item).id;
export const taskItemTask = (item: AgentTaskItem) => recordOf(item).task;

export function taskItemStartedAt(item: AgentTaskItem): number {
  return item.kind === 'live' ? item.view.startedAt : Date.parse(item.run.startedAt) || 0;
}

export function taskItemMood(item: AgentTaskItem, made = 0) {
  const view = liveViewOf(item);
  return agentMood({
    phase: item.run ? undefined : view?.phase,
    outcome: item.run?.outcome,
    ok: item.run?.ok,
    made: view?.made?.length ?? made,
  });
}

/** Nothing of the task was done, which its mood alone does not tell from a part of it. */
export function gotNothingDone({ run }: AgentTaskItem): boolean {
  return run !== undefined && (run.outcome ?? (run.ok ? 'done' : 'unfinished')) === 'unfinished';
}

/** Whether the task has saved something for later that is still to run for the first time. */
export function leftForLater(item: AgentTaskItem, routines: readonly Routine[]): boolean {
  const id = taskItemId(item);
  return routines
    .filter(({ enabled, nextRunAt, lastRunAt }) => enabled && nextRunAt !== undefined && !lastRunAt)
    .some((routine) => routine.id === item.run?.taskId || routine.origin?.runId === id);
}

export function listTimeLabel(time: number, language: string): string {
  const date = new Date(time);
  return date.toDateString() === new Date().toDateString()
    ? timeOfDay(date, language)
    : date.toLocaleDateString(localeFor(language), { day: 'numeric', month: 'short' });
}

export interface TaskSources {
  live: readonly AgentRun[];
  stored: readonly RunRow[];
}

function conversationKey(runId: string, { live, stored }: TaskSources): string {
  const hasId = ({ id }: { id: string }) => id === runId;
  return stored.find(hasId)?.conversation || live.find(hasId)?.conversation || runId;
}

/** What stands for a conversation: its newest run. A search finds it by any of its tasks. */
function asOneItem([newest, ...earlier]: AgentTaskItem[], wanted: Search): AgentTaskItem[] {
  if (!newest) return [];
  const matches = (task: string) => wanted.isIn(searchForm(task));
  const task = taskItemTask(newest);
  // A run that went on once its question was answered repeats the task.
  const follows = earlier.map(taskItemTask).find((other) => matches(other) && !task.startsWith(other));
  return follows !== undefined || matches(task) ? [{ ...newest, follows }] : [];
}

/** Each conversation once, newest first. */
export function listTasks(sources: TaskSources, search = '', folder?: string): AgentTaskItem[] {
  const { live, stored } = sources;
  const items: AgentTaskItem[] = [
    ...live.map((view) => ({
      kind: 'live' as const,
      view,
      run: isBusy(view) ? undefined : stored.find(({ id }) => id === view.id),
    })),
    ...stored
      .filter((run) => !live.some(({ id }) => id === run.id))
      .map((run) => ({ kind: 'past' as const, run })),
  ];
  items.sort((first, second) => taskItemStartedAt(second) - taskItemStartedAt(first));
  const wanted = searchFor(search);
  // As a task's opening spells it, which is not always the folder's whole name.
  const opening = folder === undefined ? undefined : folderOfTask(inFolder(folder, ''));
  return [...Map.groupBy(items, (item) => conversationKey(taskItemId(item), sources)).values()]
    .flatMap((conversation) => asOneItem(conversation, wanted))
    .filter((item) => opening === undefined || folderOfTask(taskItemTask(item)) === opening);
}

/** The item that stands for that run's conversation, when the list shows it. */
export function findTask(
  items: AgentTaskItem[],
  runId: string,
  sources: TaskSources,
): AgentTaskItem | undefined {
  const key = conversationKey(runId, sources);
  return items.find((item) => conversationKey(taskItemId(item), sources) === key);
}

/** Oldest first. */
export function earlierExchanges(item: AgentTaskItem, sources: TaskSources): ThreadExchange[] {
  const thread = liveViewOf(item)?.thread;
  if (thread) return thread;
  const id = taskItemId(item);
  const key = conversationKey(id, sources);
  return sources.stored
    .filter((run) => run.id !== id && (run.conversation || run.id) === key)
    .filter((run) => Date.parse(run.startedAt) < taskItemStartedAt(item))
    .sort((first, second) => Date.parse(first.startedAt) - Date.parse(second.startedAt))
    .map(({ task, result, closing }) => ({ said: task, answer: result, ...(closing && { closing }) }));
}
