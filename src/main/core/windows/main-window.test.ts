import fs from 'node:fs';
import { runInNewContext } from 'node:vm';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { setSettings } from '../store/settings.ts';
import { brandIcon } from './brand-icon.ts';
import {
  createMainWindow,
  openBehind,
  openDorvanePage,
  openStudyPage,
  showMainWindow,
} from './main-window.ts';
import { windowSizeFor } from './window-size.ts';

const host = useFakeHost();

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function open(route = '/') {
  createMainWindow(route);
  await vi.advanceTimersByTimeAsync(0);
  return host().windows.named('main-window')!;
}

it.each([
  [
    { x: 0, y: 0, width: 1000, height: 600 },
    { x: 10, y: 0, width: 980, height: 600, minWidth: 980, minHeight: 600 },
  ],
  [
    { x: -2560, y: 40, width: 2560, height: 1400 },
    { x: -1870, y: 360, width: 1180, height: 760, minWidth: 980, minHeight: 640 },
  ],
])('fits the work area %j', (workArea, expected) => {
  expect(windowSizeFor(workArea)).toEqual(expected);
});

it('reloads a crashed page twice, asks at the third time, and forgets crashes after thirty sound seconds', async () => {
  const main = await open('/settings');
  const crash = async (thenMs: number) => {
    main.crash();
    await vi.advanceTimersByTimeAsync(thenMs);
  };
  await crash(1000);
  await crash(31_000);
  await crash(1000);
  await crash(1000);
  expect([main.isCrashed(), main.page, host().dialogs.shown]).toEqual([false, { route: '/settings' }, []]);

  await crash(0);
  expect([main.isCrashed(), host().dialogs.shown.length]).toEqual([false, 1]);
  host().dialogs.chosenButton = 1;
  await crash(1000);
  await crash(1000);
  expect(host().app.exitCode).toBeUndefined();
  await crash(0);
  expect(host().app.exitCode).toBe(0);
});

it('shows a window whose page never loads after four seconds', async () => {
  const silent = host().windows.create({ name: 'main-window', kind: 'framed' });
  silent.load = () => {};
  vi.spyOn(host().windows, 'create').mockReturnValue(silent);
  await open();
  expect(silent.isVisible()).toBe(false);
  await vi.advanceTimersByTimeAsync(4000);
  expect(silent.isVisible()).toBe(true);
});

it('moves an open page without reloading it, and lets no text become script', async () => {
  const main = await open();
  const stored = new Map<string, string>();
  const reload = vi.fn();
  const page = { location: { hash: '', reload }, sessionStorage: { setItem: stored.set.bind(stored) } };
  const hashAfter = (action: () => void) => {
    action();
    runInNewContext(main.evaluated.at(-1)!, page);
    return page.location.hash;
  };
  const seed = `"); throw 1; ("${'x'.repeat(300)}`;

  expect(hashAfter(() => openDorvanePage('/jobs/a-1'))).toBe('#/jobs/a-1');
  expect(hashAfter(() => openDorvanePage('/Jobs"'))).toBe('#/');
  expect(hashAfter(() => openStudyPage(` ${seed}`))).toBe('#/study');
  expect([stored.get('dorvane.studySeed'), main.page]).toEqual([seed.slice(0, 300), { route: '/' }]);
  expect([hashAfter(() => openStudyPage('')), reload.mock.calls.length]).toEqual(['#/study', 0]);
  expect(hashAfter(() => openStudyPage('volcanoes'))).toBe('#/study');
  expect([stored.get('dorvane.studySeed'), reload.mock.calls.length]).toEqual(['volcanoes', 1]);
  reload.mockClear();

  const wrap = () => showMainWindow('/wrap', { afresh: true });
  expect([hashAfter(wrap), reload.mock.calls.length]).toEqual(['#/wrap', 0]);
  expect([hashAfter(wrap), reload.mock.calls.length]).toEqual(['#/wrap', 1]);

  const evaluate = vi.spyOn(main, 'evaluate').mockRejectedValue(new Error('busy'));
  openDorvanePage('/notes');
  await vi.advanceTimersByTimeAsync(0);
  expect(main.page).toEqual({ route: '/notes' });
  evaluate.mockReturnValue(new Promise(() => {}));
  showMainWindow('/jobs');
  await vi.advanceTimersByTimeAsync(5000);
  expect(main.page).toEqual({ route: '/jobs' });
});

it('has a page that nobody asked for wait behind the program in front', async () => {
  openBehind('/integrations');
  await vi.advanceTimersByTimeAsync(5000);
  const main = host().windows.named('main-window')!;
  const state = () => [main.isVisible(), main.isFocused(), main.isFlashing];
  expect([main.page, ...state()]).toEqual([{ route: '/integrations' }, false, false, true]);
  openDorvanePage('/notes');
  expect(state()).toEqual([true, true, true]);
  main.blur();
  openBehind('/jobs');
  expect([main.evaluated.at(-1), ...state()]).toEqual([
    expect.stringContaining('#/notes'),
    true,
    false,
    true,
  ]);
  main.emit('focus');
  expect(main.evaluated.at(-1)).toContain('#/jobs');

  openBehind('/integrations');
  openDorvanePage('/notes');
  main.emit('focus');
  expect(main.evaluated.at(-1)).toContain('#/notes');
});

it("offers editing in the interface's language", async () => {
  const main = await open();
  setSettings({ uiLanguage: 'ar' });
  const request = {
    isEditable: false,
    selectionText: ' ',
    canCut: false,
    canCopy: false,
    canPaste: true,
    canSelectAll: true,
  };

  main.emit('context-menu', request);
  main.emit('context-menu', { ...request, selectionText: 'a' });
  main.emit('context-menu', { ...request, isEditable: true });
  const enabled = host().menus.popups.map((items) =>
    items.filter((item) => item.enabled).map((item) => item.label),
  );
  expect(enabled).toEqual([['نسخ'], ['لصق', 'تحديد الكل']]);
});

it('logs what a page says at its own level', async () => {
  const main = await open();
  const told = (['log', 'warn', 'error'] as const).map((method) =>
    vi.spyOn(console, method).mockReturnValue(),
  );
  for (const level of ['info', 'warning', 'error'] as const) main.emit('console', level, level);
  expect(told.map(({ mock }) => mock.calls)).toEqual(
    ['info', 'warning', 'error'].map((level) => [[`[renderer:main-window] ${level}`]]),
  );
});

it('has an icon even when the shipped ones are gone', async () => {
  vi.useRealTimers();
  host().app.paths.root = host().app.paths.temp;
  expect((await host().images.decode(fs.readFileSync(brandIcon())))?.size).toEqual({ width: 64, height: 64 });
});
