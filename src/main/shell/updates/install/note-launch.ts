// The updater's first act of a launch. Writing the marker is also what tells a waiting watcher that this version runs.
import fs from 'node:fs';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { platform } from '../../../../platform/current.ts';
import { logger } from '../../../core/log/logger.ts';
import { hasSettings } from '../../../core/store/settings-file.ts';
import { keepForRollback } from '../installers.ts';
import { readMarker, writeMarker, type UpdateFailure } from '../marker.ts';
import { publish, resetUpdateState } from '../state.ts';
import { resultPath } from './hand-over.ts';
import { giveLaunchSignal } from './launch-signal.ts';
import { reconcileLaunch } from './reconcile.ts';
import { parseWatcherResult, type WatcherResult } from './watcher-script.ts';

const log = logger('update');

let unreported: UpdateFailure | null = null;

/** Gets the failure that this launch found, if there is one, once. Features register after `noteLaunch`. */
export function setUpdateReporter(report: (failure: UpdateFailure) => void): void {
  const failure = unreported;
  unreported = null;
  try {
    if (failure) report(failure);
  } catch (error) {
    log.error('could not report the failed update:', error);
  }
}

function takeWatcherResult(): WatcherResult | null {
  try {
    const text = fs.readFileSync(resultPath(), 'utf8');
    fs.rmSync(resultPath());
    return parseWatcherResult(text);
  } catch {
    return null;
  }
}

/** Must come before the first read of the settings, which creates the file that marks an earlier run. */
export function noteLaunch(): void {
  const { version: running, args } = platform().app;
  const outcome = reconcileLaunch({
    marker: readMarker(),
    running,
    args,
    result: takeWatcherResult(),
    hasRunBefore: hasSettings(),
    now: new Date().toISOString(),
  });
  const { justUpdated, failure, marker } = outcome;
  if (outcome.keepForRollback) keepForRollback(running);
  if (!writeMarker(marker) && justUpdated) giveLaunchSignal(running);

  if (justUpdated)
    log.info(
      `this launch is the first on ${running}${marker.appliedFrom ? `, up from ${marker.appliedFrom}` : ''}`,
    );
  if (failure) log.warn(`the update to ${failure.version} did not land: ${fillPlaceholders(failure.reason)}`);
  unreported = failure;
  resetUpdateState();
  publish({ justUpdated: justUpdated ? running : null, lastFailure: failure?.reason ?? null });
}
