// The tray icon, where the program lives while it has no window.
import { platform } from '../../../platform/current.ts';
import type { MenuItem, Tray } from '../../../platform/menus.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { getSettings, onSettingsSaved } from '../../core/store/settings.ts';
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
let stopFollowingLanguage: Unsubscribe | undefined;

const inWords = wordedBy({
  'Update Dorvane': 'تحديث Dorvane',
  'Quit Dorvane': 'إنهاء Dorvane',
  'Open Dorvane': 'فتح Dorvane',
  Settings: 'الإعدادات',
  'Stop listening': 'إيقاف الاستماع',
  'Talk to the agent': 'التحدث إلى الوكيل',
  "Hand Dorvane's browser back…": 'إعادة متصفح Dorvane إليه…',
  "Watch Dorvane's browser": 'مشاهدة متصفح Dorvane',
  'Stop recording this meeting': 'إيقاف تسجيل هذا الاجتماع',
  'Stop and delete the recording': 'إيقاف التسجيل وحذفه',
  'Copy last transcript': 'نسخ آخر إملاء',
  'Reset bar position': 'إعادة الشريط إلى موضعه',
  'Send feedback…': 'أرسل رأيك…',
});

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
  tray?.setMenu(trayMenu().map((item) => (item.label ? { ...item, label: inWords(item.label) } : item)));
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
