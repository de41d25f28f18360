// The one way in which a run begins, whoever asks for it.
import { randomUUID } from 'node:crypto';
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import type { RunStarter } from '../../../../shared/agent/run-trigger.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { failedWith } from '../../../../shared/agent/tasks/run-answer.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { said } from '../../../../shared/language/said.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { deepseekChat, SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import { privacyScoped } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { runAgent } from '../../loop/run-agent.ts';
import { listTasks } from '../../store/routines.ts';
import { closeQuestion, listRuns } from '../../store/runs.ts';
import { taskState } from '../../store/task-state/live.ts';
import { sourceOf } from '../../store/task-state/patches.ts';
import { takeWork } from '../../store/work-tally.ts';
import { backgroundWork } from '../../tools/sharing/background-work.ts';
import { contained } from '../contained.ts';
import {
  type DeskEntry,
  liveRoutineIds,
  openCard,
  retire,
  SOMETHING_BROKE,
  updateCard,
} from '../desk/desk.ts';
import type { RunRequest, StartRequest } from '../request.ts';
import { desktopLink, longTasksLink, secretMask } from '../slots.ts';
import { admit } from './admission.ts';
import { agentTaskFor } from './agent-task.ts';
import { fileRecords } from './file-records.ts';

const log = logger('agent');

export const NOT_SIGNED_IN: Partial<AgentRun> = {
  phase: 'error',
  status: said('Not signed in'),
  ...failedWith(said(SIGN_IN_FIRST)),
};

/** The thread that a stored run belongs to; a run that began a thread is that thread's id. */
export function conversationOf(
  runId: string,
  runs: readonly { id: string; conversation?: string }[] = listRuns(),
): string {
  return runs.find(({ id }) => id === runId)?.conversation ?? runId;
}

/** What the person says, with a reference in place of each secret in it. */
export function withReferences(text: string): string {
  return secretMask.current(text);
}

function noteRunCreated({ view, request }: DeskEntry, startedBy: RunStarter, conversation?: string): void {
  const flags = { job: Boolean(request.job), scheduled: Boolean(request.taskId) };
  taskState.upsert({
    id: view.id,
    task: view.task,
    source: request.job?.long ? 'subjob' : sourceOf(startedBy === 'demo' ? 'typed' : startedBy, flags),
    ...(conversation && { conversation }),
    phase: 'working',
    status: 'Thinking',
  });
}

/** A routine's recipients hold for all that comes of its runs, so they are kept with each of them. */
function recipientsOf(taskId: string | null): Pick<RunRequest, 'sendsTo'> {
  const sendsTo = listTasks().find(({ id }) => id === taskId)?.sendsTo;
  return sendsTo?.length ? { sendsTo } : {};
}

/** Null when the run broke. */
async function carryOut(entry: DeskEntry, task: string): Promise<RunRecord | null> {
  const { id } = entry.view;
  const { job, askFirst } = entry.request;
  const settings = { ...getSettings(), ...(askFirst && { agentAskFirst: true }) };
  const wantsOwnDesktop = settings.agentDesktop === 'own' && !backgroundWork().background;
  const onOwnDesktop = wantsOwnDesktop && (await desktopLink.current?.openAgentDesktop());
  try {
    return await runAgent(settings, agentTaskFor(entry, task, settings));
  } catch (error) {
    log.error(`run ${id} threw:`, error);
    takeWork(id);
    contained('interrupting its long task', () => longTasksLink.current?.interruptLong(id));
    updateCard(entry, {
      steps: [],
      todo: [],
      debug: null,
      confirm: null,
      phase: 'error',
      status: said('Something broke'),
      ...failedWith(SOMETHING_BROKE),
    });
    contained("the job's end", () => job?.onFinished(null, errorMessage(error)));
    return null;
  } finally {
    if (onOwnDesktop)
      contained("leaving the agent's desktop", () => desktopLink.current?.leaveAgentDesktop());
  }
}

/**
 * `heldTo` says what the run may do besides the settings: the bounds of whatever starts it, or `ONLY_SETTINGS` where that
 * is the person. Resolves when the run has ended: to its record, or to null when it was refused or broke.
 * A run that incognito touches at any time stays private to its end.
 */
export const startRun = privacyScoped(
  async (words: string, heldTo: RunBounds, given: StartRequest = {}): Promise<RunRecord | null> => {
    const task = withReferences(words);
    const request: RunRequest = { ...heldTo, ...given, approval: given.approval ?? heldTo.approval };
    const admission = admit(task, request);
    if (!admission) return null;
    const { taskId = null, resume, follows, job } = request;
    if (taskId && liveRoutineIds().includes(taskId)) {
      log.info(`${inQuotes(task)} is already running; not starting a second copy`);
      return null;
    }

    const id = resume?.id ?? job?.id ?? randomUUID();
    const named = {
      id,
      task: job?.label ?? task,
      taskId,
      ...(job?.automation && { automation: job.automation }),
    };
    if (!deepseekChat().key) {
      retire(openCard({ ...named, ...NOT_SIGNED_IN }));
      job?.onFinished(null, 'Not signed in');
      return null;
    }

    const conversation = follows?.conversation ?? (follows?.from && conversationOf(follows.from));
    const entry = openCard(
      { ...named, ...(conversation && { conversation }), phase: 'thinking', status: said('Thinking') },
      { ...request, ...admission.bounds, ...recipientsOf(taskId) },
    );
    try {
      request.onStarted?.(id);
      if (follows?.from) closeQuestion(follows.from, 'answered');
      noteRunCreated(entry, admission.startedBy, conversation);
      const finished = await carryOut(entry, task);
      if (finished) fileRecords(entry, finished, admission, conversation);
      return finished;
    } finally {
      retire(entry);
    }
  },
);
