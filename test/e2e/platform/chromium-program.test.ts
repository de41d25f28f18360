// The whole program under the Chromium host: it starts, stays alone, and leaves nothing behind.
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { chromium } from '@playwright/test';
import { outputFolder } from '../../../scripts/build/configs.ts';
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { expect, test } from '../../support/e2e/test.ts';

test('shows the main window, whose page reaches the real clipboard', async ({ launch, desktop }) => {
  const app = await launch({ settings: { barScale: 1.25 } });
  const page = await app.page();
  await expect.poll(() => desktop.isShown('main-window')).toBe(true);
  expect(await page.evaluate('dorvane.clipboard.write("مرحبا, world")')).toBe(true);
  expect(await desktop.clipboardText()).toBe('مرحبا, world');

  await page.evaluate('window.open("https://example.com/help"); location.href = "https://example.com/"');
  await expect.poll(() => desktop.opened()).toEqual(['https://example.com/help']);
  await expect.poll(() => app.output).toContain('refused to navigate a window to https://example.com/');
  expect(await page.evaluate('location.pathname')).toBe('/index.html');

  expect(await (await launch()).exited()).toBe(0);
  await app.quit();
  expect(app.process.exitCode).toBe(0);
});

test('each page is built with a policy that refuses what it does not name, before all else', async () => {
  for (const name of ['index.html', 'video-render.html'])
    expect(await readFile(path.join(outputFolder('pages'), name), 'utf8')).toMatch(
      /<head>\s*<meta http-equiv="Content-Security-Policy" content="default-src &#39;none&#39;;/,
    );
});

test('no Chromium outlives a killed program; the next finds its storage, and quits in order at a logout', async ({
  launch,
  desktop,
}) => {
  const first = await launch();
  await (await first.page()).evaluate('localStorage.kept = "yes"');
  expect(processesUsing(desktop.userData).length).toBeGreaterThan(2);
  await first.quit('SIGKILL');
  await expect.poll(() => processesUsing(desktop.userData)).toEqual([]);

  const second = await launch();
  expect(await (await second.page()).evaluate('localStorage.kept')).toBe('yes');
  await second.hearsKeys();
  await desktop.endDisplay();
  expect(await second.exited()).toBe(0);
  expect(second.output).toContain('[hotkey] hook stopped');
});

test('opens no debugging port unless asked to', async ({ launch, desktop }) => {
  await launch({
    env: { DORVANE_CHROMIUM_ARGS: '--disable-gpu --host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1' },
  });
  // From the launch on, which takes its time on a busy machine.
  await expect(async () => expect(await desktop.isShown('main-window')).toBe(true)).toPass();
  await expect(desktop.run('cat', `${desktop.userData}/chromium/DevToolsActivePort`)).rejects.toThrow(
    'No such file',
  );
});

test('without a display, prints an address that opens the main window, also after its tab was closed', async ({
  launch,
}) => {
  const app = await launch({ env: { DISPLAY: '' } });
  const address = await until('the address', () => /^http:\S+\/host\/page\/\S+$/m.exec(app.output)?.[0]);
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const closed = await browser.newPage();
    await closed.goto(address);
    await closed.waitForURL(/index\.html/);
    await closed.close();
    const page = await browser.newPage();
    await page.goto(address);
    await page.waitForURL(/index\.html/);
    await page.reload();
    await page.evaluate(
      'dorvane.incognito.onState((on) => (window.pushed = on)); dorvane.incognito.set(true)',
    );
    await expect.poll(() => page.evaluate('window.pushed')).toBe(true);
    expect(app.log()).not.toContain(address);
  } finally {
    await browser.close();
  }
});

test('without a display, the page tells what is due, and that another tab or nothing stands behind it', async ({
  launch,
}) => {
  const app = await launch({ env: { DISPLAY: '' } });
  const address = await until('the address', () => /^http:\S+\/host\/page\/\S+$/m.exec(app.output)?.[0]);
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.goto(address);
    await page.waitForURL(/index\.html/);
    await page.evaluate('dorvane.reminders.add({ text: "Stretch", dueAt: Date.now() + 1000 })');
    const notice = page.getByRole('alert').filter({ hasText: 'Stretch' });
    await expect(notice).toBeVisible();
    await page.reload();
    await notice.getByRole('button', { name: 'Close' }).click();
    await expect(notice).toBeHidden();

    const second = await browser.newPage();
    await second.goto(address);
    await expect(page.getByText('Dorvane is open in another tab')).toBeVisible();
    await expect(second.getByText('Sign in to start.')).toBeVisible();
    await expect(second.getByText('Stretch')).toBeHidden();
    await app.quit();
    await expect(second.getByText('Dorvane has ended')).toBeVisible();
  } finally {
    await browser.close();
  }
});

test('says what to do when there is no Chromium', async ({ launch }) => {
  const app = await launch({ env: { DORVANE_CHROMIUM: '/nowhere/chromium' } });
  expect(await app.exited()).toBe(1);
  await expect.poll(() => app.output).toContain('DORVANE_CHROMIUM names "/nowhere/chromium"');
});
