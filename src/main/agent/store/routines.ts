// The saved routines, in the order they were first saved.
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import { changeAgentFile, readAgentFile } from './agent-file.ts';

export function listTasks(): Routine[] {
  return readAgentFile().tasks;
}

export function saveTask(routine: Routine): Routine[] {
  const tasks = listTasks();
  const index = tasks.findIndex(({ id }) => id === routine.id);
  return changeAgentFile({ tasks: index < 0 ? [...tasks, routine] : tasks.with(index, routine) }).tasks;
}

export function deleteTask(id: string): Routine[] {
  return changeAgentFile({ tasks: listTasks().filter((routine) => routine.id !== id) }).tasks;
}
