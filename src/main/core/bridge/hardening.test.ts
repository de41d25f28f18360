import { describe, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { bridgeReceiver, handle } from './handle.ts';
import { isOwnPageUrl } from './own-page.ts';
import { applyPagePolicy } from './page-policy.ts';

const host = useFakeHost();

describe('own pages', () => {
  const bundleUrl = 'file:///C:/Users/S%C3%A1ra%7E1/app.asar/dist/pages/index.html';

  it.each([
    [`${bundleUrl}#/pill`, true],
    [`${bundleUrl}?load=2#/`, true],
    ['file:///c:/users/S%C3%A1ra~1/app.asar/dist/pages/index.html', true],
    ['about:blank#x', true],
    ['about:blankets', false],
    ['file:///C:/Users/Sara/Downloads/dist/pages/index.html', false],
    [bundleUrl.replace('file://', 'file://elsewhere'), false],
    [`${bundleUrl}/../other.html`, false],
    ['data:text/html,<script></script>', false],
    ['https://example.com/dist/pages/index.html', false],
    ['devtools://devtools/inspector.html', false],
    ['', false],
  ])('%s: %s', (url, own) => {
    expect(isOwnPageUrl(url, { bundleUrl, isPackaged: true })).toBe(own);
  });

  it('takes the development server by its whole address, and the developer tools with it', () => {
    const own = { bundleUrl: 'http://127.0.0.1:5173/', isPackaged: false };
    expect(isOwnPageUrl('http://127.0.0.1:5173/#/', own)).toBe(true);
    expect(isOwnPageUrl('DevTools://devtools/inspector.html', own)).toBe(true);
    expect(isOwnPageUrl('http://127.0.0.1:5173@example.com/', own)).toBe(false);
    expect(isOwnPageUrl('http://127.0.0.1:51730/', own)).toBe(false);
  });
});

describe('the sender guard', () => {
  it('keeps a foreign page from every handler, and logs all but a frame that is gone', async () => {
    const warn = vi.spyOn(console, 'warn');
    const handler = vi.fn(() => true);
    handle('clipboard:write', handler);
    const foreign = `https://example.com/${'a'.repeat(200)}`;

    for (const url of [foreign, '', undefined]) {
      await expect(bridgeReceiver.call({ url, window: undefined }, 'clipboard:write', ['x'])).rejects.toThrow(
        'not allowed',
      );
    }
    expect(warn.mock.calls.flat()).toEqual([
      `[hardening] refused an IPC message from ${foreign.slice(0, 120)}`,
      '[hardening] refused an IPC message from an unknown frame',
    ]);
    bridgeReceiver.send({ url: foreign, window: undefined }, 'clipboard:write', ['x']);
    expect(handler).not.toHaveBeenCalled();
  });

  it('trusts an inline page only in the window that it was loaded into', async () => {
    handle('clipboard:write', () => true);
    applyPagePolicy();
    const loaded = host().windows.create({ name: 'inline', kind: 'hidden' });
    const other = host().windows.create({ name: 'other', kind: 'hidden' });
    loaded.load({ html: '<p>ours</p>' });
    const url = loaded.inlineUrl!;

    expect(await bridgeReceiver.call({ url, window: loaded }, 'clipboard:write', ['x'])).toBe(true);
    await expect(bridgeReceiver.call({ url, window: other }, 'clipboard:write', ['x'])).rejects.toThrow(
      'not allowed',
    );
    expect(host().windows.policy!.mayNavigate(url, other)).toBe(false);
    expect(host().windows.policy!.mayNavigate('data:text/html,theirs', loaded)).toBe(false);
  });
});

it('logs a handler that holds the thread for 120 ms, also when it throws, but not one that waits', async () => {
  const warn = vi.spyOn(console, 'warn');
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  handle('clipboard:write', (text) => {
    if (text === 'waits') return Promise.resolve().then(() => (now += 500) > 0);
    now += Number(text);
    throw new Error('failed');
  });
  const { clipboard } = host().openPage();

  await clipboard.write('waits');
  await expect(clipboard.write('119')).rejects.toThrow('failed');
  await expect(clipboard.write('120')).rejects.toThrow('failed');
  expect(warn.mock.calls.flat()).toEqual(['[slow-ipc] clipboard:write held the main thread for 120ms']);
});

it('hands only web and Telegram links to the desktop, and grants only listed permissions', () => {
  applyPagePolicy();
  const policy = host().windows.policy!;
  const opened = ['HTTPS://example.com', 'tg://resolve?domain=abc', 'tg://resolve?domain=abc&start=a-1'];
  const dropped = [
    'tg://resolve?domain=ab',
    'tg://resolve?domain=abc&x=1',
    'mailto:a@b.c',
    'file:///C:/a.exe',
  ];

  for (const url of [...opened, ...dropped]) policy.onWindowRequest(url);
  expect(host().shell.openedUrls).toEqual(opened);
  expect([policy.mayUse('clipboard-read', ''), policy.mayUse('geolocation', '')]).toEqual([true, false]);
});
