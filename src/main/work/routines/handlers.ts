// What the pages can ask of the routines.
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { deleteWithWayBack } from '../../core/store/deletions.ts';
import { readOnlyInIncognito } from '../../core/store/incognito.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { contained } from '../../agent/runs/contained.ts';
import { agentFront } from '../../agent/runs/slots.ts';
import { TASKS_READ_ONLY } from '../../agent/store/agent-file.ts';
import { listTasks, onTasksChanged, restoreTask } from '../../agent/store/routines.ts';
import { changeTask, removeTask } from './routine-list.ts';
import { runTaskNow } from './scheduler.ts';
import { closeSaveQuestion } from './spoken/save-question.ts';

function runNow(taskId: unknown): void {
  agentFront.current?.showCard();
  contained('running a routine now', () => runTaskNow(asString(taskId)));
}

function change(changes: unknown): Routine[] {
  const routines = changeTask(changes);
  closeSaveQuestion(asString(asRecord(changes).id));
  return routines;
}

function remove(id: string): Routine[] {
  const routines = removeTask(id);
  closeSaveQuestion(id);
  return routines;
}

export function registerRoutineHandlers(): Unsubscribe[] {
  return [
    handle('agent:tasks', listTasks),
    handle('agent:task-save', readOnlyInIncognito(TASKS_READ_ONLY, change)),
    handle(
      'agent:task-delete',
      readOnlyInIncognito(TASKS_READ_ONLY, (taskId: unknown) =>
        deleteWithWayBack(asString(taskId), { list: listTasks, remove, putBack: restoreTask }),
      ),
    ),
    handle('agent:task-run', runNow),
    onTasksChanged(() => toMainWindow('agent:tasks-changed')),
  ];
}
