// What a run is held to, for whatever continues its work.
import { isRoutineRun } from '../../../shared/agent/run-row.ts';
import { boundsForWritten, boundsToPassOn, type RunBounds } from '../../../shared/agent/safety/run-bounds.ts';
import { listRuns } from '../store/runs.ts';
import { deskEntry } from './desk/desk.ts';

/** Also once its card has gone. */
export function boundsOfRun(runId: string): RunBounds {
  const held = deskEntry(runId)?.request ?? listRuns().find(({ id }) => id === runId);
  return boundsToPassOn(held ?? {});
}

/** For what the person says next in its conversation. Those words are their own, whoever gave the first task. */
export function boundsOfFollowUp(runId: string): RunBounds {
  return { ...boundsOfRun(runId), wordsGrantNothing: undefined };
}

/** For its task once more. What a routine or a job gave it first may be in words that a run has written. */
export function boundsOfAnotherTry(runId: string): RunBounds {
  const request = deskEntry(runId)?.request;
  const stored = listRuns().find(({ id }) => id === runId);
  const isFromProgram =
    Boolean(request?.job ?? request?.taskId) ||
    (stored !== undefined && isRoutineRun(stored)) ||
    ['job', 'scheduled'].includes(stored?.startedBy ?? '');
  return isFromProgram ? boundsForWritten(boundsOfRun(runId)) : boundsOfRun(runId);
}
