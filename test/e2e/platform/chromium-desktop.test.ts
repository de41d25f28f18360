// The Chromium host's services among other programs: clipboard, capture, dialogs, menus and notifications.
import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { createEncryption } from '../../../src/platform/chromium/desktop/encryption.ts';
import type { Point } from '../../../src/shared/geometry/rect.ts';
import { SCREEN } from '../../support/e2e/desktop.ts';
import { loadedWindow, nextEvent, test } from '../../support/e2e/hosts.ts';
import { until } from '../../support/e2e/processes.ts';
import { expect } from '../../support/e2e/test.ts';

const MENU_EDGE = 'C5C9C0';
const GRAPHITE = '1D2023';

test('large content crosses the clipboard both ways, and another program pastes it', async ({
  host,
  desktop,
  openEditor,
}) => {
  const png = randomBytes(6_000_000);
  await desktop.copy(png, 'image/png');
  expect(await host.clipboard.formats()).toEqual(['image/png']);
  expect(png.equals((await host.clipboard.read()).png!)).toBe(true);

  const html = `<p>${'طويل '.repeat(100_000)}</p>`;
  await host.clipboard.write({ text: 'short ✓', html });
  expect((await desktop.run('xclip', '-selection', 'clipboard', '-t', 'text/html', '-o')) === html).toBe(
    true,
  );
  const editor = await openEditor();
  await desktop.xdotool('key', 'ctrl+v');
  await expect.poll(editor.text).toBe('short ✓');
  await desktop.xdotool('type', '!');
  await desktop.xdotool('key', 'ctrl+a', 'ctrl+c');
  await expect.poll(() => host.clipboard.readText()).toBe('short ✓!');
});

test('knows the keys that paste in a terminal, and whether a paste arrived', async ({
  host,
  desktop,
  openEditor,
}) => {
  const typed = path.join(desktop.home, 'typed.txt');
  desktop.spawn('xterm', '-e', 'sh', '-c', `cat > ${typed}`);
  const [terminal = ''] = (
    await desktop.xdotool('search', '--sync', '--onlyvisible', '--class', 'xterm')
  ).split('\n');
  await desktop.xdotool('windowactivate', '--sync', terminal);
  await expect.poll(() => existsSync(typed)).toBe(true);
  await host.clipboard.writeText('ls docs\n');
  expect(await host.clipboard.pasteKeys?.()).toBe('shift+insert');
  const fetched = host.clipboard.nextFetch?.();
  await desktop.xdotool('key', 'shift+Insert');
  expect(await fetched).toBe(true);
  await expect.poll(() => readFileSync(typed, 'utf8')).toBe('ls docs\n');
  expect(await host.clipboard.selectedInTerminal?.()).toBe('');
  // The first word of the first line.
  await desktop.xdotool('mousemove', '--window', terminal, 8, 10, 'click', '--repeat', 2, 1);
  await expect.poll(() => host.clipboard.selectedInTerminal?.()).toBe('ls');

  const editor = await openEditor();
  await host.clipboard.writeText('Hello');
  expect(await host.clipboard.pasteKeys?.()).toBe('ctrl+v');
  expect(await host.clipboard.selectedInTerminal?.()).toBeNull();
  expect(await host.clipboard.nextFetch?.()).toBe(false);
  const taken = host.clipboard.nextFetch?.();
  await desktop.xdotool('key', 'ctrl+v');
  expect(await taken).toBe(true);
  await expect.poll(editor.text).toBe('Hello');
});

test('sees the screen, its windows and the pointer', async ({ host, desktop }) => {
  const bounds = { x: 100, y: 100, width: 600, height: 400 };
  const window = await loadedWindow(
    host,
    { name: 'red', kind: 'framed', bounds },
    { html: '<title>Red ✓</title><body bgcolor="#ff2000">' },
  );
  window.bringForward();
  const pixel = async () => {
    const [screen] = await host.screen.captureSources(['screen'], SCREEN);
    return [...screen!.thumbnail!.crop({ x: 300, y: 300, width: 1, height: 1 }).toRgba()];
  };
  await expect.poll(pixel).toEqual([255, 32, 0, 255]);
  const windows = await host.screen.captureSources(['window'], { width: 300, height: 300 });
  expect(windows.map(({ name, thumbnail }) => [name, thumbnail?.size])).toEqual([
    ['Red ✓', { width: 300, height: 200 }],
  ]);
  expect(await host.screen.windowAt?.({ x: 300, y: 300 })).toEqual({
    app: 'Dorvane',
    title: 'Red ✓',
    inMenu: false,
  });
  expect(await host.screen.windowAt?.({ x: 50, y: 50 })).toBeNull();
  await desktop.xdotool('mousemove', 31, 42);
  await expect.poll(() => host.screen.pointer()).toEqual({ x: 31, y: 42 });
  // And again once the desktop has been quiet.
  await expect.poll(() => host.power.idleSeconds()).toBeGreaterThanOrEqual(1);
  await desktop.xdotool('mousemove', 53, 64);
  await expect.poll(() => host.screen.pointer()).toEqual({ x: 53, y: 64 });
});

test("knows another program's menu from its window", async ({ host, desktop, openEditor }) => {
  await openEditor();
  const at = { x: 300, y: 300 };
  const under = () => host.screen.windowAt?.({ x: at.x + 10, y: at.y + 10 });
  const inMenu = async () => (await under())?.inMenu;
  expect((await under())?.app).toMatch(/chrom/i);
  expect(await inMenu()).toBe(false);
  await desktop.xdotool('mousemove', at.x, at.y, 'click', 3);
  await expect.poll(inMenu).toBe(true);
});

test('a message box answers with its button, and as cancelled when it is closed or taken away', async ({
  host,
  pages,
  desktop,
}) => {
  const box = {
    type: 'question' as const,
    title: 'Dorvane',
    message: 'Delete <all> of it?',
    detail: 'This cannot be undone. '.repeat(12),
    buttons: ['Delete', 'Keep', 'Later'],
    cancelId: 2,
  };
  const answer = host.dialogs.message(box);
  const page = await pages.named('dialog');
  await expect(page.getByRole('heading')).toHaveText(box.message);
  const cutOff = () => page.locator('p').evaluate((text) => text.scrollHeight - text.clientHeight);
  await expect.poll(cutOff).toBe(0);
  await page
    .getByRole('button', { name: 'Keep' })
    .click()
    .catch(() => {});
  expect(await answer).toBe(1);

  await expect.poll(() => desktop.isShown('dialog')).toBe(false);
  const second = host.dialogs.message(box);
  await desktop.run('wmctrl', '-i', '-c', await until('the dialog', () => desktop.windowId('dialog')));
  expect(await second).toBe(2);

  const taking = new AbortController();
  const third = host.dialogs.message({ ...box, signal: taking.signal });
  await until('the dialog', () => desktop.windowId('dialog'));
  taking.abort();
  expect(await third).toBe(2);
  await expect.poll(() => desktop.isShown('dialog')).toBe(false);
});

test('the file chooser walks folders, filters, and asks before replacing', async ({
  host,
  pages,
  desktop,
}) => {
  const documents = path.join(desktop.home, 'Documents');
  for (const name of ['a "1".csv', 'b.csv', 'c.txt']) writeFileSync(path.join(documents, name), '');

  const opened = host.dialogs.open({ pick: 'files', filters: [{ name: 'Tables', extensions: ['csv'] }] });
  let page = await pages.named('dialog');
  await page.getByRole('button', { name: 'Documents/' }).click();
  await expect(page.getByRole('checkbox')).toHaveCount(2);
  for (const box of await page.getByRole('checkbox').all()) await box.check();
  await page
    .getByRole('button', { name: 'Open' })
    .click()
    .catch(() => {});
  expect(await opened).toEqual([path.join(documents, 'a "1".csv'), path.join(documents, 'b.csv')]);
  await expect.poll(() => page.isClosed()).toBe(true);

  const saved = host.dialogs.save({ defaultPath: path.join(documents, 'b.csv') });
  page = await pages.named('dialog');
  await page.getByRole('textbox').press('Enter');
  await expect(page.getByRole('alert')).toHaveText('b.csv already exists.');
  await page
    .getByRole('button', { name: 'Replace' })
    .click()
    .catch(() => {});
  expect(await saved).toBe(path.join(documents, 'b.csv'));
});

test('a right click offers a menu, whose items edit the page or run their action', async ({
  host,
  pages,
  desktop,
}) => {
  const bounds = { x: 100, y: 100, width: 600, height: 400 };
  const window = await loadedWindow(
    host,
    { name: 'form', kind: 'framed', bounds },
    { html: '<textarea style="width:500px;height:300px"></textarea>' },
  );
  window.bringForward();
  await host.clipboard.writeText('pasted');
  await expect.poll(() => desktop.colourAt({ x: 200, y: 200 })).toBe('FFFFFF');
  const [[request]] = await Promise.all([
    nextEvent(window, 'context-menu'),
    desktop.xdotool('mousemove', 200, 200, 'click', 3),
  ]);
  expect(request).toMatchObject({ isEditable: true, canPaste: true, canCopy: false });

  const clicked: string[] = [];
  const items = [
    { role: 'copy' as const, enabled: false },
    { role: 'paste' as const },
    { type: 'separator' as const },
    { label: 'More', submenu: [{ label: 'Inner', click: () => void clicked.push('inner') }] },
  ];
  const openMenu = async () => {
    const closed = host.menus.popup(items, window);
    const page = await pages.named('menu');
    await expect(page.getByRole('menuitem')).toHaveCount(3);
    await expect.poll(() => desktop.colourAt({ x: 200, y: 240 })).toBe(MENU_EDGE);
    return { closed: Promise.all([closed, page.waitForEvent('close')]), page };
  };

  let menu = await openMenu();
  await desktop.xdotool('key', 'Down');
  await desktop.xdotool('key', 'Return');
  await menu.closed;
  await expect.poll(() => window.evaluate('document.querySelector("textarea").value')).toBe('pasted');
  await expect.poll(() => window.isFocused()).toBe(true);

  menu = await openMenu();
  await menu.page.getByText('More').click();
  await menu.page
    .getByText('Inner')
    .click()
    .catch(() => {});
  await menu.closed;
  menu = await openMenu();
  await desktop.xdotool('mousemove', 650, 450, 'click', 1);
  await menu.closed;
  expect(clicked).toEqual(['inner']);
});

test('notifications stand one above the other, report a click, and leave the keyboard where it is', async ({
  host,
  desktop,
  openEditor,
}) => {
  await openEditor();
  const focused = await desktop.focusedWindow();
  const pressed: string[] = [];
  const remind = (body: string) =>
    host.notifications.show({
      title: 'Reminder',
      body,
      staysUntilAnswered: true,
      onClick: () => pressed.push(body),
    });
  // Where each card ends, and above its upper corner, is a place to press.
  const [low, high] = [SCREEN.height - 238, SCREEN.height - 338].map((y) => ({ x: SCREEN.width - 100, y }));
  const isCard = (place: Point) => expect.poll(() => desktop.colourAt(place));
  remind('Take the <pills>');
  await isCard(low!).toBe(GRAPHITE);
  remind('Call the office');
  await isCard(high!).toBe(GRAPHITE);
  expect(await desktop.focusedWindow()).toBe(focused);
  const panel = host.windows.create({
    name: 'panel',
    kind: 'floating',
    bounds: { x: SCREEN.width - 400, y: SCREEN.height - 500, width: 400, height: 500 },
  });
  panel.load({ html: '<body style="margin: 0; height: 100vh; background: #ff4f8b">' });
  panel.show();
  await isCard({ x: SCREEN.width - 100, y: SCREEN.height - 20 }).toBe('FF4F8B');
  panel.raise();
  await isCard(low!).toBe(GRAPHITE);
  await isCard(high!).toBe(GRAPHITE);
  panel.close();
  await desktop.xdotool('mousemove', high!.x, high!.y, 'click', 1);
  await expect.poll(() => pressed).toEqual(['Take the <pills>']);
  await isCard(high!).not.toBe(GRAPHITE);
  await desktop.xdotool('mousemove', low!.x, low!.y, 'click', 1);
  await expect.poll(() => pressed).toEqual(['Take the <pills>', 'Call the office']);
  await expect.poll(() => desktop.isShown('notice')).toBe(false);
  host.notifications.followDirection(() => 'rtl');
  remind('Water the plants');
  await isCard({ x: 100, y: low!.y }).toBe(GRAPHITE);
});

test('the key file is private, and serves the next run', ({ host }) => {
  const { userData } = host.app.paths;
  const sealed = host.encryption.encrypt('token');
  expect(statSync(path.join(userData, 'encryption.key')).mode & 0o777).toBe(0o600);
  expect(createEncryption(userData).decrypt(sealed)).toBe('token');
});
