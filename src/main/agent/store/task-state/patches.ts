// Turns a run's view, its trigger and a long task's ledger into patches for the hub.
import type { AgentPhase, AgentRun } from '../../../../shared/agent/run.ts';
import type {
  TaskPhase,
  TaskProgress,
  TaskSource,
  TaskState,
} from '../../../../shared/agent/tasks/task-state.ts';
import { fillPlaceholders, isSaid, said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { TaskPatch, TaskStateHub } from './hub.ts';

const STATUS_CHARS = 200;

const PHASES: Partial<Record<AgentPhase, TaskPhase>> = {
  waiting: 'waiting',
  ask: 'asking',
  confirm: 'confirming',
  done: 'done',
};

const SOURCES: readonly [source: TaskSource, triggers: readonly string[]][] = [
  ['schedule', ['scheduled']],
  ['ask', ['chat']],
  ['resume', ['resume']],
  ['card', ['card', 'typed', 'tray', 'again', 'answer', 'follow_up']],
  ['voice', ['wake', 'caps', 'hotkey']],
];

function phaseOf({ phase, error }: Pick<AgentRun, 'phase' | 'error'>): TaskPhase {
  if (phase === 'error') return /cancel|stopp/i.test(error ?? '') ? 'stopped' : 'failed';
  return PHASES[phase] ?? 'working';
}

export function sourceOf(
  trigger: string | null | undefined,
  flags: { job?: boolean; scheduled?: boolean } = {},
): TaskSource {
  if (flags.job) return 'jobs';
  if (flags.scheduled) return 'schedule';
  return SOURCES.find(([, triggers]) => triggers.includes(trigger ?? ''))?.[0] ?? 'other';
}

function patchFromView(view: AgentRun): TaskPatch {
  const { confirm, todo = [] } = view;
  const isAsking = view.phase === 'ask';
  const total = todo.length;
  const done = todo.filter((item) => item.done).length;
  const progress = said('{done} of {total} done', { done, total });
  return {
    id: view.id,
    task: view.task,
    phase: phaseOf(view),
    status: cutText(fillPlaceholders(view.status), STATUS_CHARS),
    words: isSaid(view.status) ? view.status : null,
    question: isAsking ? view.question : null,
    options: isAsking ? view.options : null,
    confirm: confirm && { id: confirm.id, title: confirm.title, label: confirm.confirmLabel },
    result: view.result,
    closing: view.closing,
    error: view.error,
    screen: view.screenUse ?? 'background',
    ...(total >= 2 && {
      progress: { done, total, line: fillPlaceholders(progress), words: progress, etaMs: null },
    }),
  };
}

export function patchFromLong(
  runId: string,
  ledger: { id: string; parent?: string | null; life?: string },
  { done, verified, total, line, words, etaMs }: TaskProgress,
): TaskPatch {
  return {
    id: runId,
    longId: ledger.id,
    ...(ledger.parent && { parentId: ledger.parent }),
    life: ledger.life,
    progress: { done, verified, total, line, words, etaMs },
  };
}

export function feedView(hub: TaskStateHub, view: AgentRun, extra: Partial<TaskState> = {}): TaskState {
  const patch = { ...patchFromView(view), ...extra, id: view.id };
  // A long task counts its own progress, which the run's todo list must not overwrite.
  if (hub.get(view.id)?.longId) delete patch.progress;
  return hub.upsert(patch);
}
