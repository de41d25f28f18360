// Opens the main window at launch, unless this launch is meant to go unseen.
import { platform } from '../../../platform/current.ts';
import { workerMode } from '../../core/lifecycle/launch-mode.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { createMainWindow } from '../../core/windows/main-window.ts';

export function openFirstWindow(): void {
  const { enabled, workspaceId, off } = workerMode();
  if (enabled) {
    const log = logger('worker');
    log.info('worker mode — no window');
    log.info(`worker mode${workspaceId ? ` (${workspaceId})` : ''} leaves off: ${off.join(', ')}`);
  } else if (platform().app.args.includes('--background') && getSettings().backgroundWorker === true) {
    logger('jobs').info('started at login in the background — no window until it is asked for');
  } else {
    createMainWindow();
  }
}
