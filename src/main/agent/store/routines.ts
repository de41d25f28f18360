// The saved routines, in the order they were first saved.
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import { changeAgentFile, noteInAgentFile, readAgentFile } from './agent-file.ts';

export function listTasks(): Routine[] {
  return readAgentFile().tasks;
}

function withTask(tasks: readonly Routine[], routine: Routine): Routine[] {
  const index = tasks.findIndex(({ id }) => id === routine.id);
  return index < 0 ? [...tasks, routine] : tasks.with(index, routine);
}

/** Throws when it could not be saved. */
export function saveTask(routine: Routine): Routine[] {
  return changeAgentFile({ tasks: withTask(listTasks(), routine) }).tasks;
}

/** For a run that is over: its routine goes on, whether that can be saved now or not. */
export function noteTask(routine: Routine): void {
  noteInAgentFile(({ tasks }) => ({ tasks: withTask(tasks, routine) }));
}

/** After its deletion. The index is where it stood. */
export function restoreTask(routine: Routine, index: number): void {
  changeAgentFile({ tasks: listTasks().toSpliced(index, 0, routine) });
}

export function deleteTask(id: string): Routine[] {
  return changeAgentFile({ tasks: listTasks().filter((routine) => routine.id !== id) }).tasks;
}
