// Shows each coding job in the live list of all of the agent's work.
import {
  phaseWord,
  type JobWatchView,
  reasonsText,
  type WatchPhase,
} from '../../../../../shared/agent/tasks/coding-watch.ts';
import type { TaskPhase } from '../../../../../shared/agent/tasks/task-state.ts';
import { fillPlaceholders, joined, said } from '../../../../../shared/language/said.ts';
import { cutText } from '../../../../../shared/text/cut.ts';
import { taskState } from '../../../../agent/store/task-state/live.ts';
import type { TerminalJob } from '../../records/processes.ts';

const STATUS_CHARS = 200;

const PHASES: Partial<Record<WatchPhase, TaskPhase>> = {
  'needs-input': 'asking',
  'needs-you': 'asking',
  finished: 'done',
  stopped: 'stopped',
};

const entryId = (id: string) => `code:${id}`;

/** After a restart the list has marked it as stopped, though it went on. */
export function listAgain({ id }: TerminalJob): void {
  taskState.reopen(entryId(id));
}

export function feedHub(view: JobWatchView, { runId }: TerminalJob): void {
  const { id, label, folder, phase, verdict, reasons, question } = view;
  const words = joined([said(phaseWord(phase, verdict)), reasons[0]], ' — ');
  const isSecret = question?.kind === 'secret';
  taskState.upsert({
    id: entryId(id),
    task: `${label} — ${folder}`,
    source: 'code',
    ...(runId && { conversation: runId }),
    phase: phase === 'finished' && verdict === 'failed' ? 'failed' : (PHASES[phase] ?? 'working'),
    status: cutText(fillPlaceholders(words), STATUS_CHARS),
    words,
    question: isSecret ? 'It wants a password or code: type it in the terminal.' : (question?.text ?? null),
    options: question?.options.length ? question.options : null,
    result: phase === 'finished' ? reasonsText(reasons) || null : null,
  });
}
