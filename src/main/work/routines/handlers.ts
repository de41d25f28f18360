// What the pages can ask of the routines.
import type { ListedRoutine, Routine } from '../../../shared/agent/routines/routine.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { deleteWithWayBack } from '../../core/store/deletions.ts';
import { readOnlyInIncognito } from '../../core/store/incognito.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { contained } from '../../agent/runs/contained.ts';
import { liveRoutineIds, onAgentDesk } from '../../agent/runs/desk/desk.ts';
import { agentFront } from '../../agent/runs/slots.ts';
import { TASKS_READ_ONLY } from '../../agent/store/agent-file.ts';
import { deleteTask, listTasks, onTasksChanged, restoreTask } from '../../agent/store/routines.ts';
import { changeTask } from './routine-list.ts';
import { runTaskNow } from './scheduler.ts';
import { closeSaveQuestion } from './spoken/save-question.ts';

function listed(routines: readonly Routine[]): ListedRoutine[] {
  const live = liveRoutineIds();
  return routines.map((routine) => (live.includes(routine.id) ? { ...routine, running: true } : routine));
}

/** The desk changes with every step of a run, and the lists only as one begins or ends. */
function onRoutineRuns(listener: () => void): Unsubscribe {
  let known = '';
  return onAgentDesk(() => {
    const live = liveRoutineIds().join(' ');
    if (live === known) return;
    known = live;
    listener();
  });
}

function runNow(taskId: unknown): void {
  agentFront.current?.showCard();
  contained('running a routine now', () => runTaskNow(asString(taskId)));
}

function change(changes: unknown): ListedRoutine[] {
  const routines = changeTask(changes);
  closeSaveQuestion(asString(asRecord(changes).id));
  return listed(routines);
}

function remove(id: string): ListedRoutine[] {
  const routines = deleteTask(id);
  closeSaveQuestion(id);
  return listed(routines);
}

export function registerRoutineHandlers(): Unsubscribe[] {
  const tellPages = () => toMainWindow('agent:tasks-changed');
  return [
    handle('agent:tasks', () => listed(listTasks())),
    handle('agent:task-save', readOnlyInIncognito(TASKS_READ_ONLY, change)),
    handle(
      'agent:task-delete',
      readOnlyInIncognito(TASKS_READ_ONLY, (taskId: unknown) =>
        deleteWithWayBack(asString(taskId), { list: listTasks, remove, putBack: restoreTask }),
      ),
    ),
    handle('agent:task-run', runNow),
    onTasksChanged(tellPages),
    onRoutineRuns(tellPages),
  ];
}
