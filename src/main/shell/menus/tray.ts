// The tray icon, where the program lives while it has no window.
import { platform } from '../../../platform/current.ts';
import type { MenuItem, Tray } from '../../../platform/menus.ts';
import { brandIcon } from '../../core/windows/brand-icon.ts';
import { showMainWindow } from '../../core/windows/main-window.ts';
import { appLocked } from '../../core/lifecycle/app-lock.ts';
import {
  agentRows,
  barPositionRows,
  lastTranscriptRows,
  pageRow,
  quitRow,
  separated,
} from './common-rows.ts';
import { backgroundBrowserInMenus, feedbackInMenus, meetingInMenus } from './menu-slots.ts';

let tray: Tray | null = null;

function backgroundBrowserRows(): MenuItem[] {
  const browser = backgroundBrowserInMenus.current;
  if (!browser?.mode()) return [];
  const label = browser.mode() === 'user' ? "Hand Dorvane's browser back…" : "Watch Dorvane's browser";
  return [{ label, click: () => browser.openWatch() }];
}

function meetingRows(): MenuItem[] {
  const meeting = meetingInMenus.current;
  if (!meeting?.isRecording()) return [];
  return [
    { label: 'Stop recording this meeting', click: () => meeting.stop('the user stopped it from the tray') },
    { label: 'Stop and delete the recording', click: () => meeting.discard() },
  ];
}

function feedbackRows(): MenuItem[] {
  const feedback = feedbackInMenus.current;
  return feedback ? [{ label: 'Send feedback…', click: () => feedback.open('manual') }] : [];
}

function trayMenu(): MenuItem[] {
  if (appLocked()) return separated([pageRow('Update Dorvane', '/')], [quitRow()]);
  return separated(
    [pageRow('Open Dorvane', '/'), pageRow('Settings', '/settings')],
    [...agentRows(), ...backgroundBrowserRows()],
    meetingRows(),
    [...lastTranscriptRows(), ...barPositionRows()],
    [...feedbackRows(), quitRow()],
  );
}

export function refreshTrayMenu(): void {
  tray?.setMenu(trayMenu());
}

export function createTrayIcon(): void {
  tray = platform().menus.createTray({ iconPath: brandIcon(), onClick: () => showMainWindow('/') });
  tray?.setTooltip('Dorvane');
  refreshTrayMenu();
}

/** Windows goes on showing the icon of a process that has exited until the pointer passes over it. */
export function removeTrayIcon(): void {
  tray?.destroy();
  tray = null;
}
