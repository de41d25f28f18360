// When a routine's run has ended: its history, its next run or retry, and a word to the person.
import { platform } from '../../../platform/current.ts';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { openDorvanePage } from '../../core/windows/main-window.ts';
import { CANCELLED } from '../../agent/loop/flow.ts';
import { type EndedRun, longTasksLink } from '../../agent/runs/slots.ts';
import { noteTask } from '../../agent/store/routines.ts';
import { afterRun, inWords, resultNotice, type RoutineOutcome } from './decisions.ts';
import { findTask, withNextRun } from './routine-list.ts';

const log = logger('agent');

const TITLE_CHARS = 120;
const BODY_CHARS = 240;

type TaskRunListener = (record: EndedRun['record'], routine: Routine) => void;

const taskRunListener = new Slot<TaskRunListener>('taskRunListener');

export function onTaskRunFinished(listener: TaskRunListener): Unsubscribe {
  return taskRunListener.fill(listener);
}

function notify(routine: Routine, outcome: RoutineOutcome): void {
  try {
    const { notifications } = platform();
    if (!getSettings().agentNotify || !notifications.isSupported()) return;
    const whole = runAnswer(outcome, inWords);
    const answer = longTasksLink.current?.withoutReport(whole) ?? whole;
    const result = markdownToPlain(answer);
    const { title, body } = resultNotice(routine, { ...outcome, result }, routine.retry?.at);
    notifications.show({
      title: cutText(title, TITLE_CHARS),
      body: cutText(body, BODY_CHARS),
      onClick: () => openDorvanePage('/scheduled'),
    });
  } catch (error) {
    log.warn('could not show the scheduled result:', error);
  }
}

/** Gives the routine as it is then stored; nothing when it was deleted while it ran. */
export function recordOutcome(taskId: string, outcome: RoutineOutcome): Routine | undefined {
  const before = findTask(taskId);
  if (!before) return undefined;
  noteTask(withNextRun(afterRun(before, outcome, Date.now())));
  const routine = findTask(taskId) ?? before;
  if (outcome.outcome !== 'stopped' && outcome.result !== CANCELLED.text) notify(routine, outcome);
  return routine;
}

export function finishRoutineRun({ record, request }: EndedRun): void {
  const { taskId, id: runId, ok, outcome, outcomeLabel, result, closing } = record;
  if (!taskId) return;
  const { why = request.resume ? 'retry' : 'schedule', attempt = 0 } = request;
  const routine = recordOutcome(taskId, {
    ok,
    outcome,
    outcomeLabel,
    result,
    closing,
    runId,
    why,
    attempt,
  });
  try {
    if (routine) taskRunListener.current?.(record, routine);
  } catch (error) {
    log.warn('the task-run listener threw:', error);
  }
}
