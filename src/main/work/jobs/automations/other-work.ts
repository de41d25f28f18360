// The scheduled tasks and background jobs, which the tool for automations lists, pauses and ends too.
import { awaitsYes, type Routine } from '../../../../shared/agent/routines/routine.ts';
import { describeRunTime, describeSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { bothBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { hasEnded } from '../../../../shared/jobs/views.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { deleteTask, listTasks, restoreTask } from '../../../agent/store/routines.ts';
import { findTask, upsertTask } from '../../routines/routine-list.ts';
import { nextRun } from '../../routines/schedule/next-run.ts';
import type { JobEngine } from '../engine/engine.ts';
import type { JobRecord } from '../record/model.ts';
import type { Named } from './tool-request.ts';

export type Change = 'update' | 'pause' | 'resume' | 'delete';

interface Changed {
  answer: string;
  takeBack?: (bounds: RunBounds) => unknown;
}

export interface OtherWork extends Named {
  /** For the list. */
  line: string;
  /** Gives the reason where it cannot be done. What is turned on is held to `bounds`. */
  change(how: Change, bounds: RunBounds): Changed | string;
}

function routineLine({ id, instruction, schedule, nextRunAt }: Routine): string {
  const state = nextRunAt ? `on, next run ${describeRunTime(nextRunAt)}` : 'off';
  return `- ${shortId(id)} [scheduled, ${state}] ${describeSchedule(schedule)}: ${instruction}`;
}

const heldTo = (routine: Routine, bounds: RunBounds): Routine => ({
  ...routine,
  bounds: bothBounds(routine.bounds ?? {}, bounds),
});

function deleteRoutine(routine: Routine): Changed {
  const index = listTasks().findIndex(({ id }) => id === routine.id);
  deleteTask(routine.id);
  return {
    answer: `Deleted:\n${routineLine(routine)}\n"undo" puts it back.`,
    takeBack: (bounds) => restoreTask(heldTo(routine, bounds), index),
  };
}

function switchRoutine(routine: Routine, enabled: boolean, bounds: RunBounds): Changed {
  upsertTask({ ...(enabled ? heldTo(routine, bounds) : routine), enabled });
  return {
    answer: `${enabled ? 'On again' : 'Paused'}:\n${routineLine(findTask(routine.id) ?? routine)}`,
    takeBack: (held) => switchRoutine(routine, routine.enabled, held),
  };
}

function routineWork(routine: Routine): OtherWork {
  return {
    id: routine.id,
    does: routine.instruction,
    when: `${routine.name} ${describeSchedule(routine.schedule)}`,
    line: routineLine(routine),
    change(how, bounds) {
      if (how === 'update')
        return `that is a scheduled task: save it anew with task.schedule and "instead_of": "${routine.id}".`;
      return how === 'delete' ? deleteRoutine(routine) : switchRoutine(routine, how === 'resume', bounds);
    },
  };
}

function jobWork({ job }: JobRecord, engine: JobEngine): OtherWork {
  const status = fillPlaceholders(job.statusLine);
  return {
    id: job.id,
    does: job.sentence,
    when: status,
    line: `- ${shortId(job.id)} [background job, ${job.status}] ${job.sentence} (${status})`,
    change(how) {
      if (how !== 'delete') return 'that is a background job, which can only be ended, with action "delete".';
      engine.stop(job.id);
      return { answer: `Stopped: ${job.sentence}. It can be carried on from Dorvane's Jobs page.` };
    },
  };
}

const isOver = ({ schedule, nextRunAt }: Routine) =>
  schedule.kind === 'once' && nextRunAt === undefined && nextRun(schedule) === null;

/** What is over is left out, and so is a routine that the person has not said yes to. */
export function otherWork(engine: JobEngine): OtherWork[] {
  const routines = listTasks().filter((routine) => !isOver(routine) && !awaitsYes(routine));
  const jobs = engine.list().filter(({ job }) => !hasEnded(job));
  return [...routines.map(routineWork), ...jobs.map((record) => jobWork(record, engine))];
}
