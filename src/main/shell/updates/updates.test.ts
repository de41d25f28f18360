// The updater as a whole, against a feed on loopback and a stand-in for PowerShell.
import { createHash, randomBytes } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fillPlaceholders, said } from '../../../shared/language/said.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { fileJson, putFile } from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { serveOnLoopback, type LoopbackServer } from '../../../../test/support/local-api/loopback-server.ts';
import { encodedCommand } from '../../../../test/support/processes/encoded-command.ts';
import { standInProgram } from '../../../../test/support/processes/stand-in-program.ts';
import { removeAllHandlers } from '../../core/bridge/handle.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setSettings } from '../../core/store/settings.ts';
import { fileNamesIn } from '../../core/store/upkeep.ts';
import { createTrayIcon } from '../menus/tray.ts';
import { setSignalSink } from '../../core/telemetry/signals/signals.ts';
import { appLocked, lockEffects } from '../../core/lifecycle/app-lock.ts';
import { updateFeedFolder } from './feed.ts';
import { noteLaunch, setUpdateReporter } from './install/note-launch.ts';
import { applyStagedUpdateAtLaunch, applyWhenIdle } from './install/unattended.ts';
import { registerUpdates, startUpdates, stopUpdates } from './register.ts';
import { stageUpdate } from './staging.ts';
import { findUpdate, reconsiderLock, updateState } from './state.ts';
import { checkForUpdateNow } from './watch.ts';

const host = useFakeHost({ os: 'win32' });

const INSTALLER = randomBytes(300_000);
const RELEASE = {
  available: true,
  version: '1.5.0',
  url: 'https://downloads.example/setup.exe',
  size: INSTALLER.length,
  sha512: createHash('sha512').update(INSTALLER).digest('base64'),
};

let site: LoopbackServer;
let feed: object;
let download: Buffer | 'stalls' | 404;
let requests: string[];

beforeEach(async () => {
  [feed, download, requests] = [RELEASE, INSTALLER, []];
  site = await serveOnLoopback((request, response) => {
    requests.push(request.url!);
    if (request.url!.startsWith('/updates/latest.json')) response.end(JSON.stringify(feed));
    else if (request.url === '/api/anything') response.writeHead(426).end('{"minAppVersion":"1.4.5"}');
    else if (download === 'stalls') response.write('MZ');
    else if (download === 404) response.writeHead(404).end();
    else response.end(download);
  });
  vi.stubEnv('DORVANE_API_ORIGIN', site.origin);
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', site.origin);
  Object.assign(host().app, { version: '1.4.0', isPackaged: true });
});

afterEach(async () => {
  stopUpdates();
  vi.useRealTimers();
  await site.close();
});

function launch(version = host().app.version) {
  stopUpdates();
  removeAllHandlers();
  Object.assign(host().app, { version, exitCode: undefined });
  noteLaunch();
  registerUpdates();
  startUpdates();
  return host().openPage().update;
}

const staged = () => fileNamesIn(dataPath('updates'));
const downloads = () => requests.filter((url) => url.endsWith('setup.exe'));

describe('a release on the feed', () => {
  it('is downloaded once, checked and staged, and locks the program until the feed takes it back', async () => {
    const told: boolean[] = [];
    lockEffects.fill('bar', (locked) => told.push(locked));
    const update = launch();
    createTrayIcon();

    await Promise.all([checkForUpdateNow(), checkForUpdateNow()]);
    expect(await update.download()).toEqual({ ok: true });
    expect(fs.readFileSync(dataPath('updates', 'Dorvane Setup 1.5.0.exe')).equals(INSTALLER)).toBe(true);
    expect(downloads()).toHaveLength(1);
    expect(host().windows.named('main-window')!.payloads('update:state').at(-1)).toMatchObject({
      stage: 'ready',
      received: INSTALLER.length,
      required: '1.5.0',
      mandatory: true,
      via: 'install',
    });
    expect(host().menus.tray!.items.map(({ label }) => label)).toEqual([
      'Update Dorvane',
      undefined,
      'Quit Dorvane',
    ]);

    feed = { available: false };
    await checkForUpdateNow();
    expect([staged(), appLocked(), told]).toEqual([[], false, [true, false]]);
    expect(fileJson('update-state.json')).not.toHaveProperty('staged');
    expect(await update.install()).toEqual({
      ok: false,
      message: said('Nothing newer is available.'),
    });
  });

  it.each<[typeof download, string]>([
    [randomBytes(INSTALLER.length), 'the download does not match the published checksum'],
    [INSTALLER.subarray(1), 'the copy is 299999 bytes but the installer is 300000'],
    [404, 'the download answered 404'],
  ])(
    'is refused when its download is bad (%#), and tried again at the next check',
    async (served, logged) => {
      const lines = consoleLines();
      download = served;
      const update = launch();
      await checkForUpdateNow();
      await update.download();
      expect(updateState()).toMatchObject({
        stage: 'failed',
        error: said('The update could not be downloaded. It will try again on its own.'),
      });
      expect(lines.join('\n')).toContain(logged);
      expect(staged()).toEqual([]);

      download = INSTALLER;
      await checkForUpdateNow();
      await expect.poll(() => updateState().stage).toBe('ready');
    },
  );

  it.each([
    { sha512: undefined },
    { sha512: 'abc==' },
    { version: '9.0.0/../../evil' },
    { url: 'http://downloads.example/setup.exe' },
    { version: '1.4.0' },
  ])('with %j is no offer, and locks nothing', async (fault) => {
    feed = { ...RELEASE, ...fault };
    launch();
    await checkForUpdateNow();
    expect([findUpdate(), appLocked(), downloads()]).toEqual([null, false, []]);
  });

  it('is never staged without a checksum or under a name that is no version, however it was offered', async () => {
    launch();
    const offer = { ...RELEASE, file: '', releasedAt: '', notes: '' };
    expect(await stageUpdate({ ...offer, sha512: undefined })).toBe(false);
    expect(await stageUpdate({ ...offer, version: '/../../evil' })).toBe(false);
    expect(staged()).toEqual([]);
  });

  it('is only announced on Linux', async () => {
    host().app.os = 'linux';
    const update = launch();
    await checkForUpdateNow();
    expect(updateState()).toMatchObject({
      stage: 'available',
      version: '1.5.0',
      via: 'website',
      mandatory: true,
    });
    expect(new Set(requests)).toEqual(new Set(['/updates/latest.json?platform=linux-deb']));

    expect(await update.install()).toMatchObject({ ok: false, pending: true });
    await update.now();
    expect(host().shell.openedUrls).toEqual([RELEASE.url, `${site.origin}/download?platform=linux-deb`]);
  });

  it('keeps the lock across a restart without a network, until it is installed', async () => {
    host().app.os = 'linux';
    launch();
    await checkForUpdateNow();
    await site.close();

    launch();
    expect(appLocked()).toBe(true);
    await checkForUpdateNow();
    expect(updateState()).toMatchObject({ required: '1.5.0', mandatory: true });
    launch('1.5.0');
    expect(appLocked()).toBe(false);
  });

  it('lets go of a waived lock once the download has taken fifteen minutes', async () => {
    host().app.isPackaged = false;
    vi.stubEnv('DORVANE_NO_UPDATE_LOCK', '1');
    download = 'stalls';
    const update = launch();
    const checking = checkForUpdateNow();
    await expect.poll(downloads).toHaveLength(1);
    const { message = '' } = await update.install();
    expect(fillPlaceholders(message)).toMatch(/^Still downloading 1\.5\.0 \(0 MB\)/);
    expect(appLocked()).toBe(true);

    vi.setSystemTime(Date.now() + 16 * 60_000);
    reconsiderLock();
    expect(appLocked()).toBe(false);
    await site.close();
    await checking;
  });
});

it('takes the newest installer of a feed folder without a checksum, and never installs it unasked', async () => {
  const folder = host().app.paths.downloads;
  for (const version of ['1.5.0', '1.10.0', '2'])
    fs.writeFileSync(path.join(folder, `Dorvane Setup ${version}.exe`), version);
  setSettings({ updateFeed: folder });
  expect(updateFeedFolder()).toBe(`${site.origin}/updates/latest.json`);

  vi.stubEnv('DORVANE_DEV_FEED', '1');
  expect(await launch().download()).toEqual({ ok: true });
  expect(staged()).toEqual(['Dorvane Setup 1.10.0.exe']);
  expect(await applyStagedUpdateAtLaunch()).toBe(false);
});

it("locks a Store install on the server's minimum alone", async () => {
  vi.stubEnv('DORVANE_STORE_MODE', '1');
  const update = launch();
  await checkForUpdateNow();
  expect([requests, appLocked()]).toEqual([[], false]);

  await fetch(`${site.origin}/api/anything`);
  await expect
    .poll(updateState)
    .toMatchObject({ tooOld: '1.4.5', required: '1.4.5', mandatory: true, via: 'store' });
  expect((await update.now()).message).toEqual(
    said('Dorvane updates through the Microsoft Store. The Store is open.'),
  );
});

describe('a staged update', () => {
  const watcher = () => fs.readFileSync(dataPath('updates', 'install.ps1'), 'utf8');
  /** Starts nothing, and says what the watcher says once it runs. */
  const standInWatcher = () => standInProgram('powershell.exe', `echo > '${dataPath('update-result.json')}'`);

  beforeEach(async () => {
    const update = launch();
    await checkForUpdateNow();
    await update.download();
  });

  it('is handed to one watcher, and its installer becomes the way back from the next', async () => {
    const runs = standInWatcher();
    const { update } = host().openPage();
    expect(await Promise.all([update.install(), update.now()])).toEqual([{ ok: true }, { ok: true }]);
    await expect.poll(() => host().app.exitCode).toBe(0);
    await expect.poll(runs).toHaveLength(1);
    const [, inner = ''] =
      /-EncodedCommand (\S+)' -WindowStyle Hidden/.exec(encodedCommand(runs()[0]!)) ?? [];
    expect(encodedCommand([inner])).toContain(`-LiteralPath '${dataPath('updates', 'install.ps1')}'`);
    expect(watcher()).toContain(`$installer = '${dataPath('updates', 'Dorvane Setup 1.5.0.exe')}'`);

    const updated = launch('1.5.0');
    expect(updateState()).toMatchObject({ justUpdated: '1.5.0', mandatory: false });
    expect(fileJson('update-state.json')).not.toHaveProperty('installingTo');
    await updated.seen();
    expect(updateState().justUpdated).toBeNull();

    feed = { ...RELEASE, version: '1.6.0' };
    await checkForUpdateNow();
    await updated.download();
    await updated.install();
    await expect.poll(runs).toHaveLength(2);
    expect(watcher()).toContain(`$rollback = '${dataPath('update-rollback', 'Dorvane Setup 1.5.0.exe')}'`);
  });

  it('waits while the user is there or something is live', async () => {
    standInWatcher();
    await applyWhenIdle();
    host().power.idle = 300;
    const endRun = activities.fill('agentRun', () => true);
    await applyWhenIdle();
    expect(updateState().stage).toBe('ready');
    endRun();
    await applyWhenIdle();
    expect(updateState().stage).toBe('installing');
  });

  it('is tried at two launches, and each failure is explained and reported once', async () => {
    standInWatcher();
    const report = vi.fn();
    setSignalSink(report);
    for (let attempt = 0; attempt < 2; attempt++) {
      expect(await applyStagedUpdateAtLaunch()).toBe(true);
      putFile('update-result.json', '\uFEFF{"version":"1.5.0","outcome":"installer-failed","exitCode":2}');
      launch();
      // The launch has reported it, so a later reporter gets nothing.
      setUpdateReporter(report);
    }
    const reason = 'The installer for 1.5.0 stopped with code 2.';
    expect(fillPlaceholders(updateState().lastFailure!)).toBe(reason);
    expect(fileJson('update-state.json')).toMatchObject({ lastFailure: { reason } });
    expect(report).toHaveBeenCalledTimes(2);
    expect(report).toHaveBeenLastCalledWith('error', expect.objectContaining({ where: 'update' }));
    expect(await applyStagedUpdateAtLaunch()).toBe(false);
  });

  it('leaves the program running when the watcher does not start, or is not allowed to run', async () => {
    const { update } = host().openPage();
    const refused = { ok: false, message: said('The update watcher would not start.') };
    standInProgram('powershell.exe');
    let answer: object | undefined;
    void update.install().then((given) => (answer = given));
    const later = () => {
      vi.setSystemTime(Date.now() + 60_000);
      return answer;
    };
    await expect.poll(later).toEqual(refused);
    expect(fs.existsSync(dataPath('updates', 'install.ps1'))).toBe(false);

    for (const name of ['PATH', 'SystemRoot']) vi.stubEnv(name, host().app.paths.temp);
    expect(await update.install()).toEqual(refused);
    expect(host().app.exitCode).toBeUndefined();
    expect(updateState()).toMatchObject({ stage: 'failed', error: said('The installer would not start.') });
    expect(fileJson('update-state.json')).not.toHaveProperty('installingTo');
  });
});
