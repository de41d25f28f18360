// Ties a run to its card: what the loop is given, and where what it shows and says goes.
import { withoutQuestions } from '../../../../shared/agent/answered-task.ts';
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import type { RunMode } from '../../../../shared/agent/safety/approval-levels.ts';
import { runMode } from '../../../../shared/agent/safety/request-words.ts';
import { isSaid } from '../../../../shared/language/said.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { type CheckpointStore, createCheckpointStore } from '../../loop/checkpoints/store.ts';
import type { AgentTask, FailedAttempt } from '../../loop/task.ts';
import { listTasks } from '../../store/routines.ts';
import { requestConfirm } from '../desk/confirmations.ts';
import { type DeskEntry, showView } from '../desk/desk.ts';
import { stepSignal, userIsSpeakingToAgent, userWordsAreToCome } from '../desk/messages.ts';
import { inWords, speakStatus } from '../desk/voice.ts';
import type { RunRequest } from '../request.ts';
import { longTasksLink } from '../slots.ts';

export function checkpointFolder(): string {
  return dataPath('agent-runs');
}

export function checkpointStore(): CheckpointStore {
  return createCheckpointStore(checkpointFolder());
}

function modeOf(task: string, { agentMode }: Settings, { job, mode }: RunRequest): RunMode {
  if (mode === 'ask') return 'ask';
  return job ? agentMode : runMode(agentMode, task);
}

function lastAttempt({ lastResult = '', history = [] }: Routine): FailedAttempt {
  return { result: lastResult, from: history[0]?.runId };
}

export function agentTaskFor(entry: DeskEntry, task: string, settings: Settings): AgentTask {
  const { id } = entry.view;
  const {
    userWords,
    taskId = null,
    unattended = false,
    screen = null,
    resume = null,
    follows = null,
    why,
    job = null,
    approval,
    askFirst,
    scopes = null,
    sendsTo,
    wordsGrantNothing,
    spokenLanguage = null,
  } = entry.request;
  const routine = taskId ? listTasks().find((saved) => saved.id === taskId) : undefined;
  const fromJob = {
    ...(job?.label && { task: job.label }),
    ...(job?.automation && { automation: job.automation }),
  };
  return {
    id,
    task,
    about: withoutQuestions(job?.about ?? task),
    userWords,
    taskId,
    unattended,
    fromPhone: entry.request.origin === 'telegram',
    approval: approval ?? routine?.approvalMode ?? null,
    askFirst,
    sendsTo,
    wordsGrantNothing,
    scopes,
    mode: modeOf(task, settings, entry.request),
    screen,
    follows,
    spokenLanguage,
    resume,
    ...(why === 'retry' && routine && { retryOf: lastAttempt(routine) }),
    checkpoints: job ? null : checkpointStore(),
    criteria: job?.criteria,
    since: job?.since,
    mayWrite: job?.mayWrite,
    quotes: job?.quotes,
    sentence: job?.sentence,
    isPartOfMore: job?.isPartOfMore,
    earlierRuns: job?.earlierRuns,
    answers: job?.answers,
    long:
      longTasksLink.current?.longSetupFor(id, task, {
        resumeId: resume?.id ?? null,
        job,
        followUp: follows !== null,
      }) ?? null,
    signal: entry.controller.signal,
    stepSignal: () => stepSignal(entry),
    onView(view) {
      showView(entry, { ...view, ...fromJob });
      job?.onView?.(view);
    },
    speak: (line) => void speakStatus(entry, isSaid(line) ? inWords(line) : line),
    takeMessages: () => entry.messages.splice(0),
    userSpeaking: userIsSpeakingToAgent,
    wordsToCome: userWordsAreToCome,
    messagesWaiting: () => entry.messages,
    onMessage(keep) {
      entry.onMessage = keep;
    },
    requestConfirm: (card) => requestConfirm(entry, card),
    onGoal: job?.onGoal,
    allows: job?.allows,
  };
}
