// The saved routines, in the order they were first saved.
import { Emitter } from '../../../shared/basics/emitter.ts';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import { changeAgentFile, noteInAgentFile, readAgentFile } from './agent-file.ts';

const changed = new Emitter();

/** Also when one was run, and is due at another time. */
export const onTasksChanged = changed.on;

export function listTasks(): Routine[] {
  return readAgentFile().tasks;
}

function withTask(tasks: readonly Routine[], routine: Routine): Routine[] {
  const index = tasks.findIndex(({ id }) => id === routine.id);
  return index < 0 ? [...tasks, routine] : tasks.with(index, routine);
}

/** Throws when they could not be saved. */
function changeTasks(tasks: Routine[]): Routine[] {
  const stored = changeAgentFile({ tasks }).tasks;
  changed.emit();
  return stored;
}

/** Throws when it could not be saved. */
export function saveTask(routine: Routine): Routine[] {
  return changeTasks(withTask(listTasks(), routine));
}

/** For a run that is over: its routine goes on, whether that can be saved now or not. */
export function noteTask(routine: Routine): void {
  noteInAgentFile(({ tasks }) => ({ tasks: withTask(tasks, routine) }));
  changed.emit();
}

/** A run that incognito has met leaves no outcome, and must not pass for one that never ended. */
export function noteTaskEnded(id: string): void {
  if (!listTasks().some((routine) => routine.id === id && routine.begun)) return;
  const withoutBegun = ({ begun: _ended, ...routine }: Routine) => routine;
  noteInAgentFile(
    ({ tasks }) => ({ tasks: tasks.map((task) => (task.id === id ? withoutBegun(task) : task)) }),
    true,
  );
}

/** After its deletion. The index is where it stood. */
export function restoreTask(routine: Routine, index: number): void {
  changeTasks(listTasks().toSpliced(index, 0, routine));
}

export function deleteTask(id: string): Routine[] {
  return changeTasks(listTasks().filter((routine) => routine.id !== id));
}
