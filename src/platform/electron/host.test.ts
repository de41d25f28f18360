// The host that ships, on a stand-in for the `electron` module: what the program's windows, its quit and its clipboard
// ask of it on Windows.
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import * as electron from '../../../test/support/electron/electron-module.ts';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { showLearnPanel } from '../../main/assistant/learn/panel.ts';
import { createFixChipWindow } from '../../main/assistant/commands/fix/chip-window.ts';
import { createMainWindow } from '../../main/core/windows/main-window.ts';
import { ScriptPage } from '../../main/core/windows/script-page.ts';
import { openFeedbackCard } from '../../main/shell/feedback/card/card-window.ts';
import { showReminderToast } from '../../main/personal/notes/reminders/toast.ts';
import { restoreClipboard } from '../../main/shell/delivery/clipboard-snapshot.ts';
import { createPillWindow } from '../../main/shell/panels/bar/bar-window.ts';
import { createNotchWindow } from '../../main/shell/panels/card/card-window.ts';
import { showClipboard } from '../../main/shell/panels/clipboard/clipboard-window.ts';
import { createFloatingWindow } from '../../main/shell/panels/floating/floating-window.ts';
import { openLanguagePicker } from '../../main/shell/panels/language-panel.ts';
import { toggleSessions } from '../../main/shell/panels/sessions/sessions-window.ts';
import { LEARN_AT_REST } from '../../shared/agent/skills/learn-session.ts';
import type { Platform } from '../platform.ts';

vi.mock('electron', () => import('../../../test/support/electron/electron-module.ts'));

const fake = useFakeHost({ os: 'win32' });
const realSystem = process.platform;
const runOn = (value: string) => Object.defineProperty(process, 'platform', { value });
let host: Platform;

beforeEach(async () => {
  runOn('win32');
  vi.stubEnv('DORVANE_TEST_FOLDER', fake().app.paths.temp);
  // Once: it follows the process's signals.
  host ??= (await import('./host.ts')).createElectronHost();
  Object.assign(fake(), { windows: host.windows });
});

afterEach(() => {
  for (const created of electron.BrowserWindow.created.splice(0)) created.destroy();
  runOn(realSystem);
});

const created = () => electron.BrowserWindow.created.at(-1)!;

const PANEL = {
  show: false,
  frame: false,
  transparent: true,
  backgroundColor: '#00000000',
  hasShadow: false,
  resizable: false,
  minimizable: false,
  maximizable: false,
  fullscreenable: false,
  alwaysOnTop: true,
  skipTaskbar: true,
  type: 'toolbar',
  acceptFirstMouse: true,
  webPreferences: { contextIsolation: true, nodeIntegration: false, backgroundThrottling: false },
};
const learning = { ...LEARN_AT_REST, running: true };

it.each([
  ['the dictation bar', createPillWindow, { movable: true, focusable: false, width: 420, height: 76 }],
  ['the agent card', createNotchWindow, { movable: false, focusable: false, width: 460, height: 76 }],
  ['the sessions list', toggleSessions, { movable: false, focusable: true, width: 330, height: 560 }],
  ['the clipboard', showClipboard, { movable: false, focusable: true, width: 420, height: 520 }],
  [
    'the language picker',
    () => openLanguagePicker('a test'),
    { movable: false, focusable: true, width: 300 },
  ],
  ['the fix chip', createFixChipWindow, { movable: false, focusable: false, width: 264, height: 56 }],
  ['the feedback card', openFeedbackCard, { movable: false, focusable: true, width: 392, height: 360 }],
  ['the Learn panel', () => showLearnPanel(learning), { movable: true, focusable: false, width: 248 }],
])('%s is a panel over every program, on every desktop', (_name, open, own) => {
  open();
  expect(created().options).toMatchObject({ ...PANEL, ...own });
  expect(created().calls).toContainEqual(['setAlwaysOnTop', true, 'screen-saver']);
  expect(created().calls).toContainEqual(['setVisibleOnAllWorkspaces', true, { visibleOnFullScreen: true }]);
});

it('an ordinary window has its frame, and a hidden one neither frame nor focus', () => {
  createMainWindow();
  expect(created().options).toMatchObject({
    show: false,
    autoHideMenuBar: true,
    title: 'Dorvane',
    backgroundColor: '#EEF0EA',
    webPreferences: { contextIsolation: true, nodeIntegration: false },
  });
  new ScriptPage('measure');
  expect(created().options).toMatchObject({ show: false, frame: false, focusable: false, skipTaskbar: true });
});

it('a panel that was shown stays open while it counts as hidden, and takes clicks again afterwards', () => {
  const panel = createFloatingWindow({ name: 'card', route: '/notch' });
  const { calls, webContents } = created();
  const taken = () => calls.splice(0);
  panel.hide();
  panel.setClickThrough(false);
  panel.show();
  taken();

  panel.hide();
  panel.setOpacity(0.55);
  expect([panel.isVisible(), taken()]).toEqual([
    false,
    [
      ['setOpacity', 0],
      ['setIgnoreMouseEvents', true, { forward: false }],
    ],
  ]);
  panel.show();
  expect([panel.isVisible(), taken()]).toEqual([
    true,
    [
      ['setOpacity', 0.55],
      ['setIgnoreMouseEvents', false, { forward: false }],
    ],
  ]);
  expect(webContents.scripts).toEqual([
    expect.stringContaining("'data-away', true"),
    expect.stringContaining("'data-away', false"),
  ]);
  panel.setFocusable(false);
  expect(taken()).toEqual([]);
});

it('what nobody has asked for takes no keyboard, and covers the program in front only as an alert', () => {
  const shownBy = (kind: 'alert' | 'framed') => {
    const window = host.windows.create({ name: 'due', kind });
    const { calls } = created();
    calls.length = 0;
    window.maximize();
    window.demandAttention();
    return calls.map(([name]) => name);
  };
  expect(shownBy('alert')).toEqual(['showInactive', 'setAlwaysOnTop', 'moveTop', 'flashFrame']);
  expect(shownBy('framed')).toEqual(['minimize', 'flashFrame']);
  created().emit('restore');
  expect(created().calls.at(-1)).toEqual(['maximize']);
});

it('a window that can have the focus hides for good, and gives it up', () => {
  toggleSessions();
  toggleSessions();
  expect(created().calls.at(-1)).toEqual(['hide']);
});

it.each([
  ['quits', () => host.app.quit()],
  ['closes the console', () => process.emit('SIGHUP')],
  [
    'signs out of Windows',
    () => {
      createMainWindow();
      electron.app.emit('browser-window-created', {}, created());
      created().emit('session-end');
    },
  ],
])('when the user %s, every listener is waited for in order', async (_how, quit) => {
  const steps: string[] = [];
  electron.app.exitCode = undefined;
  const undo = [
    host.app.onQuit(() => new Promise((resolve) => setImmediate(() => resolve(void steps.push('first'))))),
    host.app.onQuit(() => void steps.push(`then, exit code ${electron.app.exitCode}`)),
  ];
  quit();
  await expect.poll(() => electron.app.exitCode).toBe(0);
  expect(steps).toEqual(['first', 'then, exit code undefined']);
  for (const forget of undo) forget();
});

it('a window has the size that it was given, also on a monitor of another scale', () => {
  const panel = createFloatingWindow({ name: 'card', route: '/notch' });
  const bounds = { x: 2000, y: 10, width: 460, height: 76 };
  panel.setBounds(bounds);
  expect(panel.bounds()).toEqual(bounds);
});

it('what was switched off in Task Manager stays off', () => {
  const { loginItem } = host.app;
  loginItem?.set({ openAtLogin: true, args: [] });
  expect(electron.app.login.enabled).toBe(true);
  electron.app.login.enabled = false;
  loginItem?.set({ openAtLogin: true, args: ['--background'] });
  expect(electron.app.login).toMatchObject({ openAtLogin: true, args: ['--background'], enabled: false });
});

it('a copied text counts as text alone, whatever Windows makes of it', async () => {
  const raw = (name: string) => `electron application/osclipboard;format="${name}"`;
  electron.offered.splice(
    0,
    Infinity,
    'text/plain',
    raw('CF_LOCALE'),
    raw('CF_OEMTEXT'),
    raw('Object Descriptor'),
  );
  expect(await host.clipboard.formats()).toEqual(['text/plain', raw('Object Descriptor')]);
});

it('tells which window is to have the keyboard, since Windows may not give it to one that a shortcut opens', () => {
  const told: number[] = [];
  const stop = host.windows.onShown?.((handle) => told.push(handle));
  showClipboard();
  createPillWindow()?.show();
  stop?.();
  expect(told).toEqual([0x10000]);
});

it('shows a reminder itself when Windows refuses it in every form', async () => {
  Object.assign(fake(), { notifications: host.notifications });
  showReminderToast({ id: 'a', text: 'Take the pills', sound: true });
  expect(created().options).toMatchObject({ frame: false, alwaysOnTop: true, focusable: false });
  await expect.poll(() => created().isVisible()).toBe(true);
});

it('copies a text with the line breaks of Windows, and knows it again', async () => {
  const { clipboard } = host;
  Object.assign(fake(), { clipboard });
  const mine = { empty: false, restorable: true, content: { text: 'mine' } };
  const restored = vi.spyOn(clipboard, 'write').mockResolvedValue();
  await clipboard.writeText('one\ntwo\r\nthree');
  expect(electron.clipboard.text).toBe('one\r\ntwo\r\nthree');
  expect(await restoreClipboard(mine, 'one\ntwo\nthree')).toBe(true);
  expect(await restoreClipboard(mine, 'one two three')).toBe(false);
  expect(restored.mock.calls).toEqual([[mine.content]]);
});
