// The real helper in a real browser: getting in, coming back, and being turned away.
import { expect, onTestFinished, test, vi } from 'vitest';
import { runBridge } from '../../../../test/support/browser/bridge.ts';
import { ScriptedHelper } from '../../../../test/support/browser/scripted-helper.ts';
import { serveSite } from '../../../../test/support/browser/site.ts';
import { useUserBrowser } from '../../../../test/support/browser/use-user-browser.ts';
import { enterCode, HELPER_ID, storedInHelper } from '../../../../test/support/browser/user-browser.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { disconnectBrowser, startBrowserBridge, stopBrowserBridge } from './bridge/bridge.ts';
import { browserCommand } from './bridge/commands.ts';
import { connectedExtension, isBrowserConnected } from './bridge/helpers-present.ts';
import { lastPairingAttempt } from './pairing/attempts.ts';
import { bridgeToken } from './pairing/stored.ts';
import { createWsServer } from './socket/ws-server.ts';

const api = useLocalApi();
const browsers = useUserBrowser();

test('pairs by account, comes back with a new token for a waiting command, and after Disconnect needs the code', async () => {
  const port = await runBridge();
  let browser = await browsers.start();
  let popup = await browser.popup(port);
  await popup.getByRole('button', { name: 'Connect to Dorvane' }).click();
  await expect.poll(connectedExtension).toMatchObject({ browser: 'chromium', caps: ['background'] });
  expect(api().host.dialogs.shown).toMatchObject([{ message: 'Connect Chromium to Dorvane?' }]);
  await popup.getByText('Connected.').waitFor();
  const { session: first } = await storedInHelper(popup);

  await browser.close();
  await expect.poll(isBrowserConnected).toBe(false);
  const waiting = browserCommand('tabs.list');
  browser = await browsers.start();
  expect(await waiting).toMatchObject({ ok: true });
  popup = await browser.popup(port);
  await popup.getByText('Connected.').waitFor();
  const { session: rotated } = await storedInHelper(popup);
  expect(rotated).toMatch(/^dvs_/);
  expect(rotated).not.toBe(first);

  stopBrowserBridge();
  const heard: unknown[] = [];
  const impostor = await createWsServer({
    port,
    strangerBytes: Infinity,
    verify: () => true,
    onConnection: (connection) => connection.send('{"id":"1","name":"tabs.list","params":{}}'),
    onMessage(connection, text) {
      heard.push(JSON.parse(text));
      connection.send('{"type":"proof","proofs":["0"]}');
      connection.send('{"type":"welcome"}');
    },
    onClose() {},
  });
  await popup.getByText('does not know this browser').waitFor();
  impostor.close();
  expect(heard).toContainEqual({ type: 'prove', nonce: expect.any(String) });
  expect(JSON.stringify(heard)).not.toMatch(/hello|connect|dvs_|"id"/);
  vi.stubEnv('DORVANE_BRIDGE_PORT', String(port));
  await startBrowserBridge();
  await popup.getByText('Connected.').waitFor();
  const { session: latest } = await storedInHelper(popup);

  disconnectBrowser();
  await popup.getByText('Not connected.').waitFor();
  expect(await storedInHelper(popup)).toEqual({ port });
  const replay = await ScriptedHelper.open(port, `chrome-extension://${HELPER_ID}`);
  expect(await replay.ask({ type: 'hello', session: latest })).toEqual({
    type: 'session-rejected',
    reason: 'unknown-token',
  });

  await enterCode(popup, 'not the code');
  await popup.getByText('did not accept that code').waitFor();
  expect(await storedInHelper(popup)).toEqual({ port });
  await enterCode(popup, ` ${bridgeToken()} `);
  await expect.poll(isBrowserConnected).toBe(true);
  expect(await browserCommand('page.dance')).toEqual({ ok: false, error: 'unknown command "page.dance"' });
});

test('the browser lists no error of the helper while the program is not running', async () => {
  const [port, browser] = await Promise.all([runBridge(), browsers.start()]);
  stopBrowserBridge();
  const errors = await browser.watchErrors();
  const popup = await browser.popup(port);
  await popup.getByRole('button', { name: 'Connect to Dorvane' }).click();
  await popup.getByText('Dorvane does not answer.').waitFor();
  await browser.context.serviceWorkers()[0]?.evaluate('console.error("the last one")');
  await expect.poll(errors).toContain('the last one');
  expect(await errors()).toEqual(['the last one']);
});

test('a web page cannot connect, even with the code', async () => {
  const site = await serveSite({ '/': 'A page' });
  onTestFinished(site.close);
  const [port, browser] = await Promise.all([runBridge(), browsers.start()]);
  const page = await browser.open(site.url('/', '127.0.0.1'));
  const outcome = await page.evaluate(
    (url) =>
      new Promise((resolve) =>
        Object.assign(new WebSocket(url), {
          onopen: () => resolve('open'),
          onerror: () => resolve('refused'),
        }),
      ),
    `ws://127.0.0.1:${port}`,
  );
  expect(outcome).toBe('refused');
  expect(lastPairingAttempt()?.outcome).toBe('refused-origin');
});
