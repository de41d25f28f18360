// The bridge on a real socket, with a scripted helper on the other end.
import { statSync } from 'node:fs';
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { runBridge, withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import {
  SCRIPTED_EXTENSION_ID,
  ScriptedHelper,
} from '../../../../../test/support/browser/scripted-helper.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { fileText } from '../../../../../test/support/data-folder.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { rememberHelper } from '../helper/record.ts';
import { helperStatus } from '../helper/status.ts';
import { armBrowserConnect, lastPairingAttempt } from '../pairing/attempts.ts';
import { bridgeToken } from '../pairing/stored.ts';
import { stopBrowserBridge } from './bridge.ts';
import { browserCommand } from './commands.ts';
import { isBrowserConnected, onBrowserEvent } from './helpers-present.ts';

const api = useLocalApi();
afterEach(() => void vi.useRealTimers());

const never = () => new Promise(() => {});
const fakeClock = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });

describe('getting in', () => {
  test('nothing counts before a good hello', async () => {
    const port = await runBridge();
    const openings = [
      [{ type: 'event', name: 'page-changed' }, undefined],
      [{ type: 'hello', token: 'wrong' }, undefined],
      [{ type: 'hello' }, undefined],
      [
        { type: 'hello', token: bridgeToken(), session: 'wrong' },
        { type: 'session-rejected', reason: 'unknown-token' },
      ],
      [{ type: 'connect' }, { type: 'connect-denied', reason: 'unknown-extension' }],
      [{ type: 'connect', more: 'x'.repeat(64 * 1024) }, undefined],
    ] as const;
    for (const [opening, answer] of openings) {
      const helper = await ScriptedHelper.open(port);
      helper.socket.send('not JSON, which is ignored');
      expect(await helper.ask(opening)).toEqual(answer);
      await helper.closed;
    }
    const endless = await ScriptedHelper.open(port);
    endless.socket.send('x'.repeat(40 * 1024), { fin: false });
    endless.socket.send('x'.repeat(40 * 1024), { fin: false });
    await endless.closed;
    const probe = await ScriptedHelper.paired(port, bridgeToken(), { probe: true });
    expect(probe.heard).toEqual([{ type: 'welcome' }]);
    expect(isBrowserConnected()).toBe(false);
  });

  test('Connect approves one browser without a question, and the next, or another program, is asked about', async () => {
    vi.stubEnv('DORVANE_EXTENSION_IDS', SCRIPTED_EXTENSION_ID);
    api().host.app.os = 'win32';
    const port = await runBridge();
    const comesFrom = (program: string) => {
      // Every port belongs to it.
      standInProgram('netstat', `seq -f 'TCP 127.0.0.1:%.0f 127.0.0.1:${port} ESTABLISHED 22' 1024 65535`);
      standInProgram('powershell.exe', `echo '${program}'`);
    };
    comesFrom(String.raw`C:\Temp\steal.exe`);
    armBrowserConnect();
    api().host.dialogs.chosenButton = 1;
    const stranger = await ScriptedHelper.open(port);
    await stranger.ask({ type: 'connect' });
    await stranger.closed;
    expect(stranger.heard.at(-1)).toEqual({ type: 'connect-denied', reason: 'declined' });
    expect(api().host.dialogs.shown[0]?.detail).toContain(String.raw`C:\Temp\steal.exe`);

    comesFrom(String.raw`C:\Program Files\Google\Chrome\Application\chrome.exe`);
    const paired = await (await ScriptedHelper.open(port)).ask({ type: 'connect' });
    expect(paired).toMatchObject({ type: 'paired' });
    expect(api().host.dialogs.shown).toHaveLength(1);
    expect(fileText('browser-pairings.json')).not.toContain(paired?.session);
    const secrets = process.platform === 'win32' ? [] : ['browser-pairings.json', 'browser-bridge-token'];
    for (const name of secrets) expect(statSync(dataPath(name)).mode & 0o77).toBe(0);

    const answer = Promise.withResolvers<number>();
    const box = vi.spyOn(api().host.dialogs, 'message').mockReturnValue(answer.promise);
    const gone = await ScriptedHelper.open(port);
    expect(await gone.ask({ type: 'connect' })).toEqual({ type: 'connect-pending' });
    expect(box.mock.lastCall?.[0].signal?.aborted).toBe(false);
    await gone.close();
    expect(box.mock.lastCall?.[0].signal?.aborted).toBe(true);
    const asking = await ScriptedHelper.open(port);
    expect(await asking.ask({ type: 'connect' })).toEqual({ type: 'connect-pending' });
    expect(await (await ScriptedHelper.open(port)).ask({ type: 'connect' })).toMatchObject({
      reason: 'busy',
    });
    answer.resolve(1);
    await asking.closed;
    expect(asking.heard.at(-1)).toEqual({ type: 'connect-denied', reason: 'declined' });
    expect((await helperStatus()).advice).toBe('declined');

    const question = vi.spyOn(api().host.dialogs, 'message').mockResolvedValue(1);
    question.mockClear();
    for (let time = 0; time < 5; time++) {
      const again = await ScriptedHelper.open(port);
      await again.ask({ type: 'connect' });
      await again.closed;
    }
    expect(question).toHaveBeenCalledOnce();
    armBrowserConnect();
    expect(await (await ScriptedHelper.open(port)).ask({ type: 'connect' })).toMatchObject({
      type: 'paired',
    });
  });

  test('an installed program takes a folder copy only while no store lists the helper', async () => {
    api().host.app.isPackaged = true;
    await withScriptedHelper({ install: 'development' });
    expect(isBrowserConnected()).toBe(true);
  });

  test('once a store lists it, a folder copy is sent there', async () => {
    const storeUrl = 'https://chromewebstore.google.com/detail/dorvane/abc';
    const site = await serveOnLoopback((_, response) => response.end(JSON.stringify({ storeUrl })));
    onTestFinished(() => site.close());
    vi.stubEnv('DORVANE_SITE_ORIGIN', site.origin);
    api().host.app.isPackaged = true;
    const helper = await withScriptedHelper({ install: 'development' });
    expect(helper.heard).toEqual([{ type: 'session-rejected', reason: 'install-from-store', storeUrl }]);
    expect(lastPairingAttempt()?.outcome).toBe('not-from-store');
    expect(api().host.notifications.shown).toHaveLength(1);
  });

  test('takes the port once another copy has let go of it', async () => {
    const lines = consoleLines();
    const other = await serveOnLoopback(() => {});
    vi.stubEnv('DORVANE_BRIDGE_PORT', String(other.port));
    await runBridge();
    expect(lines.join()).toContain('another copy of the app still has it');
    await other.close();
    await expect.poll(() => lines.join()).toContain(`listening on 127.0.0.1:${other.port}`);
  });
});

describe('commands', () => {
  test('are answered in any order, and work in the background unless they say otherwise', async () => {
    const helper = await withScriptedHelper();
    const slow = Promise.withResolvers<string>();
    helper.on('slow', () => slow.promise).on('quick', () => 'quick');
    const first = browserCommand('slow');
    expect(await browserCommand('quick', { background: false })).toEqual({ ok: true, result: 'quick' });
    slow.resolve('slow');
    expect(await first).toEqual({ ok: true, result: 'slow' });
    expect(helper.commands.map(({ params }) => params)).toEqual([
      { background: true },
      { background: false },
    ]);
  });

  test('go to the newest helper, and fail when they run out of time or of helpers', async () => {
    const port = await runBridge();
    const events: string[] = [];
    onTestFinished(onBrowserEvent((name) => events.push(name)));
    const older = (await ScriptedHelper.paired(port, bridgeToken()))
      .on('who', () => 'older')
      .on('hang', never);
    const newer = (await ScriptedHelper.paired(port, bridgeToken())).on('who', () => 'newer');
    expect((await browserCommand('who')).result).toBe('newer');
    await newer.close();
    expect((await browserCommand('who')).result).toBe('older');
    expect((await browserCommand('hang', {}, 1)).error).toBe('"hang" did not answer within 1s');
    const hanging = browserCommand('hang');
    await older.close();
    expect((await hanging).error).toBe('the browser disconnected');
    expect(events).toEqual(['connected', 'connected', 'disconnected']);
  });

  test('wait 45 s together for a helper that is away, then fail at once for five minutes', async () => {
    await runBridge();
    expect((await browserCommand('tabs.list')).error).toMatch(/^Chrome is not connected/);
    rememberHelper({ version: '1.0.0', browser: 'chrome' });
    const lines = consoleLines();
    const waits = () => lines.filter((line) => line.includes('waiting for it to reconnect')).length;
    fakeClock();

    const waiting = Promise.all([browserCommand('one'), browserCommand('two')]);
    await vi.advanceTimersByTimeAsync(45_000);
    for (const { error } of [...(await waiting), await browserCommand('three')])
      expect(error).toContain('has not reconnected');
    expect(waits()).toBe(1);

    await vi.advanceTimersByTimeAsync(300_000);
    const again = browserCommand('four');
    expect(waits()).toBe(2);
    stopBrowserBridge();
    expect((await again).error).toBe('shutting down');
  });
});

test('the agent is refused until a helper has been here, and an old helper is pointed out once', async () => {
  const port = await runBridge();
  const { browser } = api().host.openPage();
  const takesSpoken = async () => (await browser.status()).takesSpoken;
  expect(await takesSpoken()).toBe(false);
  setSettings({ agentOffWithoutHelper: true });
  for (let visit = 0; visit < 2; visit++) {
    const helper = await ScriptedHelper.paired(port, bridgeToken(), { version: '0.8.0', browser: 'brave' });
    expect(await helperStatus()).toMatchObject({ connected: true, needsReload: true, agentOff: false });
    await helper.close();
  }
  await expect.poll(isBrowserConnected).toBe(false);
  expect(api().host.notifications.shown).toMatchObject([
    { body: expect.stringContaining('The helper in Brave is older') },
  ]);
  expect((await helperStatus()).extensionsUrl).toMatch(/^brave:\/\/extensions/);
  await browser.disconnect();
  expect([getSettings().agentOffWithoutHelper, await takesSpoken()]).toEqual([false, true]);
  setSettings({ agentOffWithoutHelper: true });
  expect(await takesSpoken()).toBe(false);
});
