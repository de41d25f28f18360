// A run's task_plan.md, kept sealed beside its checkpoint. A run that has met incognito leaves no plan on disk.
import { rmSync } from 'node:fs';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito, onIncognito } from '../../../core/store/incognito.ts';
import { canSealFiles, readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';

const log = logger('agent');

const SEALED_ENDING = '.plan.sealed';
/** Plans were once kept as plain text. */
const PLAIN_ENDING = '.plan.md';

const registeredRuns = new Set<string>();
const privateRuns = new Set<string>();

const watchIncognito = lazy(() =>
  onIncognito((on) => {
    if (on) for (const runId of registeredRuns) privateRuns.add(runId);
  }),
);

function pathWith(runId: string, ending: string): string {
  return dataPath('agent-runs', runId.replace(/[^\w-]/g, '') + ending);
}

export function planFilePath(runId: string): string {
  return pathWith(runId, SEALED_ENDING);
}

/** A run that is known while incognito is on, now or later, stays private for good. */
export function registerPlanRun(runId: string): void {
  watchIncognito();
  registeredRuns.add(runId);
  if (isIncognito()) privateRuns.add(runId);
}

/** The run holds its plan in memory as well, so a failed write is logged and the run goes on. */
export function savePlanFile(runId: string, text: string): void {
  registerPlanRun(runId);
  if (privateRuns.has(runId)) return;
  if (writeSealedFile(planFilePath(runId), text)) return;
  log.warn(
    `could not write task_plan.md: ${canSealFiles() ? 'the write failed' : 'files cannot be sealed here'}`,
  );
}

export function readPlanFile(runId: string): string | null {
  if (isIncognito() || privateRuns.has(runId)) return null;
  return readSealedText(planFilePath(runId));
}

export function deletePlanFile(runId: string): void {
  for (const ending of [SEALED_ENDING, PLAIN_ENDING]) {
    try {
      rmSync(pathWith(runId, ending), { force: true });
    } catch {
      // A plan that cannot be removed must not fail the run that has just ended.
    }
  }
}
