// What locking and unlocking do to the program's windows and modes.
import type { UpdateState } from '../../../../shared/updates/update-state.ts';
import { logger } from '../../../core/log/logger.ts';
import { openBehind } from '../../../core/windows/main-window.ts';
import { refreshTrayMenu } from '../../menus/tray.ts';
import { lockEffects, setAppLocked } from '../../../core/lifecycle/app-lock.ts';

const log = logger('update');

/** Gives a listener for the update state. It acts only on a change, so that progress does not reopen the window. */
export function updateLockApplier(): (state: UpdateState) => void {
  let applied = false;
  return function applyUpdateLock({ mandatory, required, version }) {
    setAppLocked(mandatory);
    if (mandatory === applied) return;
    applied = mandatory;
    refreshTrayMenu();
    if (mandatory) log.warn(`Dorvane is locked until ${required ?? version ?? 'the update'} is installed`);
    for (const effect of lockEffects.filled()) effect(mandatory);
    if (mandatory) openBehind('/');
  };
}
