// Changes to the list of routines. Each works the next due time out afresh, unless the routine is about to start.
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import { readTaskApproval } from '../../../shared/agent/safety/approval-levels.ts';
import { asRecord, asString, asTrimmed } from '../../../shared/basics/records.ts';
import { listTasks, saveTask } from '../../agent/store/routines.ts';
import { isDue, nextRun } from './schedule/next-run.ts';
import { hasScheduleKind, readSchedule } from './schedule/read-schedule.ts';

export function findTask(id: string): Routine | undefined {
  return listTasks().find((routine) => routine.id === id);
}

/** One that is switched off also loses its planned retry, which would run as soon as it is switched on again. */
export function withNextRun({ nextRunAt: _earlier, retry, ...routine }: Routine): Routine {
  const nextRunAt = routine.enabled ? nextRun(routine.schedule, Date.now()) : null;
  return { ...routine, ...(routine.enabled && retry && { retry }), ...(nextRunAt !== null && { nextRunAt }) };
}

export function upsertTask(routine: Routine): Routine[] {
  return saveTask(withNextRun(routine));
}

function blankRoutine(id: string): Routine {
  return {
    id,
    name: 'Saved task',
    instruction: '',
    schedule: { kind: 'manual' },
    unattended: false,
    enabled: true,
    createdAt: new Date().toISOString(),
  };
}

/**
 * Lays the fields of a `RoutineChange` over the routine as it is stored now, so that what its runs have added since
 * the caller read it is kept. A change that brings a schedule may add a routine. Throws a sentence for the person.
 */
export function changeTask(change: unknown): Routine[] {
  const { id, name, instruction, schedule, unattended, enabled, approvalMode } = asRecord(change);
  const taskId = asString(id);
  const stored = findTask(taskId);
  if (!stored && !(taskId && schedule)) throw new Error('That task no longer exists.');
  if (schedule !== undefined && !hasScheduleKind(schedule)) throw new Error('That is not a schedule.');

  const { approvalMode: storedLevel, ...base } = stored ?? blankRoutine(taskId);
  const level = approvalMode === undefined ? storedLevel : readTaskApproval(approvalMode);
  const routine: Routine = {
    ...base,
    name: asTrimmed(name) || base.name,
    instruction: asString(instruction, base.instruction),
    ...(schedule !== undefined && { schedule: readSchedule(schedule) }),
    ...(typeof unattended === 'boolean' && { unattended }),
    ...(typeof enabled === 'boolean' && { enabled }),
    ...(level && { approvalMode: level }),
  };
  if (!routine.instruction.trim()) throw new Error('A task needs an instruction.');
  // Its time has come, and it is only edited: by a new due time that run would be lost.
  const isStarting = stored?.enabled && enabled !== false && !schedule && isDue(stored.nextRunAt);
  return isStarting ? saveTask(routine) : upsertTask(routine);
}
