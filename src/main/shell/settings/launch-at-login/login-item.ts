// Keeps the program's start at login registered, by the means that each kind of install has.
import fs from 'node:fs';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import type { LaunchAtLoginStatus } from '../../../../shared/bridge/channels/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { autostartEntry, autostartPath, xdgConfigHome } from '../../../core/machine/locations.ts';
import { loginItemRoute } from '../../../core/machine/store-package.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { startupTask } from './startup-task.ts';

const log = logger('store');

function loginArguments(background: boolean): string[] {
  return background ? ['--background'] : [];
}

function autostartFile(): string {
  return autostartPath(xdgConfigHome(process.env, platform().app.paths.home));
}

function applyLinuxAutostart(background: boolean): void {
  // An AppImage runs from a mount point that is gone by the next login.
  const executable = process.env.APPIMAGE || platform().app.paths.exe;
  fs.mkdirSync(path.dirname(autostartFile()), { recursive: true });
  fs.writeFileSync(autostartFile(), autostartEntry(executable, background));
}

/** An installed Dorvane always starts at login, whatever `launchAtLogin` says; only how it starts can change. */
export function applyLoginItem(background: boolean): void {
  const { isPackaged, loginItem } = platform().app;
  if (!isPackaged) return;
  try {
    const route = loginItemRoute();
    if (route === 'startup-task') void startupTask.apply(true);
    else if (route === 'xdg-autostart') applyLinuxAutostart(background);
    else loginItem?.set({ openAtLogin: true, args: loginArguments(background) });
  } catch (error) {
    log.error('could not update the launch-at-login entry:', error);
  }
}

export function launchAtLoginStatus(): LaunchAtLoginStatus {
  const { isPackaged, loginItem } = platform().app;
  if (!isPackaged) return 'not installed';
  try {
    const route = loginItemRoute();
    if (route === 'startup-task') return startupTask.status();
    if (route === 'xdg-autostart') return fs.existsSync(autostartFile()) ? 'on' : 'off';
    const item = loginItem?.get(loginArguments(getSettings().backgroundWorker === true));
    if (!item) return 'unknown';
    if (!item.openAtLogin) return 'off';
    return item.blocked ? 'blocked' : 'on';
  } catch {
    return 'unknown';
  }
}
