// What starts, in order: one line each. A step is started and never awaited, and whatever is heavy (a model, a word
// list) goes behind `after`, so that nothing stands between the launch and the hotkeys.
import { startAccount } from '../core/account/register.ts';
import { startLogging } from '../core/log/log-file.ts';
import { startMachineProbe } from '../core/machine/register.ts';
import { applyLanguageScripts } from '../dictation/language-scripts.ts';
import { createTrayIcon } from '../menus/tray.ts';
import { startLaunchAtLogin } from '../settings/register.ts';
import type { Step } from './steps.ts';
import { openFirstWindow } from './first-window.ts';

export const START_STEPS: readonly Step[] = [
  // The log, ahead of everything that has something to tell it.
  startLogging,

  // Telemetry, and the services that run on their own: habits, reviews, the day card.

  // The account.
  startAccount,

  // The desktop.
  startMachineProbe,
  startLaunchAtLogin,

  // Helpers and engines: the Windows helper, the browser bridge, the recogniser, the libraries, the wake word.
  applyLanguageScripts,

  // The tray and the main window.
  createTrayIcon,
  openFirstWindow,

  // The floating windows.

  // Schedulers, and recovery of what the last run left behind.

  // Upkeep of the dictionary.

  // Updates.

  // Hotkeys, with `unlessWorkerMode`.

  // Watches over the floating windows.
];
