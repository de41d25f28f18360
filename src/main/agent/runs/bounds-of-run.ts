// What a run is held to, for whatever continues its work.
import { boundsToPassOn, type RunBounds } from '../../../shared/agent/safety/run-bounds.ts';
import { listRuns } from '../store/runs.ts';
import { deskEntry } from './desk/desk.ts';

/** Once its card has gone, only the limits of a named agent are still known. */
export function boundsOfRun(runId: string): RunBounds {
  const request = deskEntry(runId)?.request;
  if (request) return boundsToPassOn(request);
  return boundsToPassOn({ scopes: listRuns().find(({ id }) => id === runId)?.scopes });
}
