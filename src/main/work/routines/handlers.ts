// What the pages can ask of the routines.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asString } from '../../../shared/basics/records.ts';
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

function runNow(taskId: unknown): void {
  agentFront.current?.showCard();
  contained('running a routine now', () => runTaskNow(asString(taskId)));
}

export function registerRoutineHandlers(): Unsubscribe[] {
  return [
    handle('agent:tasks', listTasks),
    handle('agent:task-save', readOnlyInIncognito(TASKS_READ_ONLY, changeTask)),
    handle(
      'agent:task-delete',
      readOnlyInIncognito(TASKS_READ_ONLY, (taskId: unknown) =>
        deleteWithWayBack(asString(taskId), { list: listTasks, remove: removeTask, putBack: restoreTask }),
      ),
    ),
    handle('agent:task-run', runNow),
    onTasksChanged(() => toMainWindow('agent:tasks-changed')),
  ];
}
