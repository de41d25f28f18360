// Updates: found, staged and installed, with the program locked until they are.
import { platform } from '../../../platform/current.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { noteError } from '../../core/telemetry/signals/signals.ts';
import { onMainWindowAsked, toMainWindow } from '../../core/windows/main-window.ts';
import { setAppLocked } from '../../core/lifecycle/app-lock.ts';
import { updateLockApplier } from './lock/apply-lock.ts';
import { registerUpdateHandlers } from './handlers.ts';
import { setUpdateReporter } from './install/note-launch.ts';
import { followServerVersion } from './server-version.ts';
import { onUpdateState, updateState } from './state.ts';
import { checkForUpdateNow, startUpdateWatch, stopUpdateWatch } from './watch.ts';

export { applyStagedUpdateAtLaunch } from './install/unattended.ts';
export { noteLaunch } from './install/note-launch.ts';

const subscriptions: Unsubscribe[] = [];

export function registerUpdates(): void {
  // Before any window exists, so that a launch that starts locked never shows the bar.
  setAppLocked(updateState().mandatory);
  subscriptions.push(...followServerVersion());
  registerUpdateHandlers();
  setUpdateReporter(({ how, rolledBack }) =>
    noteError('update', rolledBack ? `${how}_rolled_back` : how, platform().app.version),
  );
}

export function startUpdates(): void {
  const applyUpdateLock = updateLockApplier();
  applyUpdateLock(updateState());
  subscriptions.push(
    onUpdateState((state) => toMainWindow('update:state', state)),
    onUpdateState(applyUpdateLock),
    onMainWindowAsked(() => void checkForUpdateNow()),
  );
  startUpdateWatch();
}

export function stopUpdates(): void {
  stopUpdateWatch();
  for (const unsubscribe of subscriptions.splice(0)) unsubscribe();
}
