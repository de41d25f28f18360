import { expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { MenuItem } from '../../../platform/menus.ts';
import { pinFor } from '../../../shared/language/pin.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { barMenu, popupBarMenu } from './bar-menu.ts';
import { barInMenus, dictationInMenus, meetingInMenus } from './menu-slots.ts';
import { createTrayIcon, refreshTrayMenu } from './tray.ts';

const host = useFakeHost();

const labels = (items: MenuItem[]) => items.map((item) => (item.checked ? '✓ ' : '') + (item.label ?? '-'));
const find = (items: MenuItem[], start: string) => items.find((item) => item.label?.startsWith(start))!;

function fillSlots() {
  const bar = host().windows.create({ name: 'pill', kind: 'floating' });
  const state = { bar, transcript: '', inMeeting: false };
  const undo = [
    barInMenus.fill({ window: () => bar, resetPosition() {}, toggleLanguagePanel() {} }),
    meetingInMenus.fill({
      isRecording: () => state.inMeeting,
      start: async () => {},
      stop() {},
      discard() {},
    }),
    dictationInMenus.fill({
      isRecording: () => false,
      start() {},
      stop() {},
      lastTranscript: () => state.transcript,
      chooseLanguage: (code, scope) => void setSettings({ languagePin: pinFor(code, scope) }),
    }),
  ];
  onTestFinished(() => undo.forEach((empty) => empty()));
  return state;
}

it('gives the tray the rows of the features that are there, and copies the newest transcript', async () => {
  createTrayIcon();
  const tray = host().menus.tray!;
  expect(labels(tray.items)).toEqual(['Open Dorvane', 'Settings', '-', 'Quit Dorvane']);

  const state = Object.assign(fillSlots(), { transcript: 'first', inMeeting: true });
  refreshTrayMenu();
  expect(labels(tray.items).slice(2, -2)).toEqual([
    '-',
    'Stop recording this meeting',
    'Stop and delete the recording',
    '-',
    'Copy last transcript',
    'Reset bar position',
  ]);
  state.transcript = 'second';
  find(tray.items, 'Copy').click!();
  expect(await host().clipboard.readText()).toBe('second');
  find(tray.items, 'Settings').click!();
  expect(host().windows.named('main-window')!.page).toEqual({ route: '/settings' });

  setSettings({ uiLanguage: 'ar' });
  expect(tray.items.filter(({ type }) => type !== 'separator')).toHaveLength(7);
  const inEnglish = [...labels(tray.items), ...labels(barMenu())].filter((label) => !/[-ء-ي]/.test(label));
  expect(inEnglish).toEqual([]);
});

it('pins a language with the scope that the menu shows', () => {
  fillSlots();
  setSettings({ language: { mode: 'auto', languages: ['en', 'ar'] }, languageHotkey: 'ctrl+alt+l' });
  const menu = () => barMenu()[1]!.submenu!;
  expect(labels(menu())).toEqual([
    '✓ Auto (your languages): English + Arabic',
    '-',
    'English',
    'Arabic',
    'Other languages',
    '-',
    'Only for the next dictation',
    'Choose with the keyboard… (Ctrl+Alt+L)',
  ]);

  find(menu(), 'Only for').click!();
  find(find(menu(), 'Other').submenu!, 'French').click!();
  expect(barMenu()[1]!.label).toBe('Dictation language: French only (next dictation)');
  find(menu(), 'Only for').click!();
  expect(getSettings().languagePin).toEqual({ code: 'fr', scope: 'sticky' });
  find(menu(), 'Auto').click!();
  expect(getSettings().languagePin).toBeNull();
});

it('lends the bar the focus for its menu, whose rows save their settings', async () => {
  const { bar } = fillSlots();
  const barAtRest = vi.fn();
  onTestFinished(settingsEffects.fill('barAtRest', barAtRest));
  const { meet } = setSettings({ showBarAlways: true, showAgentAlways: true });

  const shown = popupBarMenu();
  expect(bar.focusable).toBe(true);
  await shown;
  expect(bar.focusable).toBe(false);
  const menu = host().menus.popups[0]!;
  find(menu, 'Hide the bars').click!();
  find(find(menu, 'Meeting language').submenu!, 'Arabic — ').click!();
  expect(getSettings()).toMatchObject({
    showBarAlways: false,
    showAgentAlways: false,
    meet: { ...meet, language: 'ar' },
  });
  expect(barAtRest).toHaveBeenCalledOnce();
});
