// The tray icon, where the program lives while it has no window.
import { platform } from '../../../platform/current.ts';
import type { MenuItem, Tray } from '../../../platform/menus.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { getSettings, onSettingsSaved } from '../../core/store/settings.ts';
import { brandIcon } from '../../core/windows/brand-icon.ts';
import { usesLocalApi } from '../../core/net/addresses.ts';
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
import { menuText } from './menu-texts.ts';

let tray: Tray | null = null;
let stopFollowingLanguage: Unsubscribe | undefined;

function backgroundBrowserRows(): MenuItem[] {
  const browser = backgroundBrowserInMenus.current;
  if (!browser?.mode()) return [];
  const label = menuText(
    browser.mode() === 'user' ? "Hand Dorvane's browser back…" : "Watch Dorvane's browser",
  );
  return [{ label, click: () => browser.openWatch() }];
}

function meetingRows(): MenuItem[] {
  const meeting = meetingInMenus.current;
  if (!meeting?.isRecording()) return [];
  return [
    {
      label: menuText('Stop recording this meeting'),
      click: () => meeting.stop('the user stopped it from the tray'),
    },
    { label: menuText('Stop and delete the recording'), click: () => meeting.discard() },
  ];
}

/** Without a hosted service nobody would read it. */
function feedbackRows(): MenuItem[] {
  const feedback = feedbackInMenus.current;
  return feedback && !usesLocalApi()
    ? [{ label: menuText('Give feedback…'), click: () => feedback.open('manual') }]
    : [];
}

function trayMenu(): MenuItem[] {
  if (appLocked()) return separated([pageRow(menuText('Update Dorvane'), '/')], [quitRow()]);
  return separated(
    [pageRow(menuText('Open Dorvane'), '/'), pageRow(menuText('Settings'), '/settings')],
    [...agentRows(), ...backgroundBrowserRows()],
    meetingRows(),
    [...lastTranscriptRows(), ...barPositionRows()],
    [...feedbackRows(), quitRow()],
  );
}

export function refreshTrayMenu(): void {
  tray?.setMenu(trayMenu());
}

function followLanguage(): Unsubscribe {
  let shown = uiLanguageOf(getSettings());
  return onSettingsSaved((settings) => {
    const chosen = uiLanguageOf(settings);
    if (chosen === shown) return;
    shown = chosen;
    refreshTrayMenu();
  });
}

export function createTrayIcon(): void {
  tray = platform().menus.createTray({ iconPath: brandIcon(), onClick: () => showMainWindow('/') });
  tray?.setTooltip('Dorvane');
  refreshTrayMenu();
  stopFollowingLanguage?.();
  stopFollowingLanguage = followLanguage();
}

/** Windows goes on showing the icon of a process that has exited until the pointer passes over it. */
export function removeTrayIcon(): void {
  stopFollowingLanguage?.();
  tray?.destroy();
  tray = null;
}
