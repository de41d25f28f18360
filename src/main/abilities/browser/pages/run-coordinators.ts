// One coordinator for each run. Runs that overlap share a session of the input telemetry.
import { startTelemetry, stopTelemetry } from '../policy/input-telemetry.ts';
import { type CoordinatorOptions, DorvaneCoordinator } from './coordinator.ts';

const coordinators = new Map<string, DorvaneCoordinator>();

/** Replaces the one that the task had. */
export function initDorvaneCore(options: CoordinatorOptions): DorvaneCoordinator {
  shutdownDorvaneCore(options.taskId);
  const coordinator = new DorvaneCoordinator(options);
  coordinators.set(options.taskId, coordinator);
  startTelemetry();
  return coordinator;
}

export function getDorvaneCore(taskId: string): DorvaneCoordinator | null {
  return coordinators.get(taskId) ?? null;
}

export function shutdownDorvaneCore(taskId: string): void {
  if (coordinators.delete(taskId) && coordinators.size === 0) stopTelemetry();
}
