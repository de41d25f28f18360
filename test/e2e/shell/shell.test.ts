// The program's life on a real desktop: one instance, its launch modes, its quit, and the update lock.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { processesUsing } from '../../support/e2e/processes.ts';
import { expect, test } from '../../support/e2e/test.ts';

const STARTED = /\[app\] Dorvane \S+ started/;

test('a second launch hands its sign-in callback to the first, and exits', async ({ launch, outside }) => {
  const codes: string[] = [];
  outside.answer('api/auth/token', async (request, response) => {
    codes.push(JSON.parse(await text(request)).code);
    const user = { id: 'u1', email: 'sara@example.com', policyAcknowledged: true };
    response.end(JSON.stringify({ token: 'secret', user }));
  });
  const env = { DORVANE_API_ORIGIN: outside.origin };
  const page = await (await launch({ env })).page();
  await page.evaluate('dorvane.account.signIn("google")');

  const second = await launch({ env, args: ['dorvane://auth?code=from-the-browser'] });
  expect(await second.exited()).toBe(0);
  await expect
    .poll(() => page.evaluate('dorvane.account.get()'))
    .toMatchObject({ email: 'sara@example.com' });
  expect(codes).toEqual(['from-the-browser']);
});

test('goes on without its main window, which a second launch brings back', async ({ launch, desktop }) => {
  const app = await launch();
  // A first run is not an update, although its settings file is there by now.
  expect(await (await app.page()).evaluate('dorvane.update.state()')).toMatchObject({ justUpdated: null });
  await expect.poll(() => desktop.isShown('main-window')).toBe(true);
  await desktop.run('wmctrl', '-i', '-c', (await desktop.windowId('main-window'))!);
  await expect.poll(() => desktop.isShown('main-window')).toBe(false);

  expect(await (await launch()).exited()).toBe(0);
  await expect.poll(() => desktop.isShown('main-window')).toBe(true);
  expect(await (await app.page()).evaluate('dorvane.changelog.current()')).toMatch(/^\d/);
});

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  test(`quits on ${signal} and leaves no process`, async ({ launch, desktop }) => {
    const app = await launch();
    await app.page();
    await expect.poll(() => app.output).toContain('[graph] ready');
    const children = (await desktop.run('pgrep', '-P', app.process.pid!)).trim().split('\n').map(Number);
    await app.quit(signal);
    expect(app.process.exitCode).toBe(0);
    // The index was closed in time, so the next start need not check it.
    const index = path.join(desktop.userData, 'graph/graph.db');
    expect(await desktop.run('sqlite3', index, "SELECT v FROM meta WHERE k = 'clean'")).toBe('1\n');
    const isOurs = (pid: number) => children.includes(pid);
    await expect
      .poll(() => [...processesUsing(desktop.folder).filter(isOurs), ...processesUsing(desktop.userData)])
      .toEqual([]);
  });
}

for (const [args, logged] of [
  [['--background'], 'started at login in the background'],
  [['--worker', '--workspace=w1'], 'worker mode (w1)'],
] as const) {
  test(`opens no main window with ${args[0]} until it is asked to`, async ({ launch, desktop }) => {
    const app = await launch({ args: [...args], settings: { backgroundWorker: true } });
    await expect.poll(() => app.output).toMatch(STARTED);
    expect(app.log()).toContain(logged);
    expect(await desktop.isShown('main-window')).toBe(false);

    await launch();
    await expect.poll(() => desktop.isShown('main-window')).toBe(true);
  });
}

test('takes its settings from the folder of its earlier name', async ({ launch, desktop }) => {
  const old = path.join(desktop.userData, '../pervik');
  mkdirSync(old);
  writeFileSync(path.join(old, 'settings.json'), '{"uiLanguage":"ar"}');
  const page = await (await launch({ firstRun: true })).page();
  expect(await page.evaluate('dorvane.settings.get()')).toMatchObject({ uiLanguage: 'ar' });
});

test('locks itself for a newer release, also after a restart without the feed', async ({
  launch,
  outside,
}) => {
  const release = { available: true, version: '99.0.0', url: 'https://downloads.example/dorvane.deb' };
  outside.answer('feed', (_request, response) => response.end(JSON.stringify(release)));
  const env = { TALLOWIN_UPDATE_URL: `${outside.origin}/feed` };
  const online = await launch({ env, signedIn: true });
  await expect.poll(() => online.log()).toContain('Dorvane is locked until 99.0.0 is installed');
  await online.quit();

  outside.answer('feed', (request) => request.destroy());
  const page = await (await launch({ env })).page();
  await expect(page.getByText('99.0.0').first()).toBeVisible();
  expect(await page.evaluate('dorvane.update.state()')).toMatchObject({
    required: '99.0.0',
    mandatory: true,
  });
});
