// The bridge through real Chromium: what crosses it, and who is kept out.
import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { get } from 'node:http';
import path from 'node:path';
import { createCanvas } from '@napi-rs/canvas';
import { WebSocket } from 'ws';
import type { BridgeSender } from '../../../src/platform/bridge-transport.ts';
import type { Platform } from '../../../src/platform/platform.ts';
import { loadedWindow, nextEvent, test } from '../../support/e2e/hosts.ts';
import { expect } from '../../support/e2e/test.ts';

/** Answers every call with its first argument, or throws when that says so. */
function serveEcho(host: Platform) {
  const heard: { sender: BridgeSender; channel: string; args: unknown[] }[] = [];
  host.bridge.serve({
    async call(sender, channel, args) {
      heard.push({ sender, channel, args });
      if (args[0] === 'throw') throw new Error('The handler failed.');
      return args[0];
    },
    send: (sender, channel, args) => void heard.push({ sender, channel, args }),
  });
  return heard;
}

test('a call, a send and a push cross intact', async ({ host }) => {
  const heard = serveEcho(host);
  const window = await loadedWindow(host, { name: 'page', kind: 'hidden' });

  const echoed = await window.evaluate(`(async () => {
    const back = await dorvane.clipboard.write({
      bytes: Uint8Array.of(9, 0, 255, 7).subarray(1, 3), samples: Float32Array.of(0.5, -1), absent: undefined, none: null,
    });
    return [back.bytes instanceof Uint8Array, [...back.bytes], back.samples instanceof Float32Array, [...back.samples],
      'absent' in back && back.absent === undefined, back.none === null];
  })()`);
  expect(echoed).toEqual([true, [0, 255], true, [0.5, -1], true, true]);
  expect(heard[0]?.args).toStrictEqual([
    { bytes: Uint8Array.of(0, 255), samples: Float32Array.of(0.5, -1), absent: undefined, none: null },
  ]);
  expect(heard[0]?.sender.window).toBe(window);
  expect(heard[0]?.sender.url).toBe(window.inlineUrl);

  await window.evaluate('Promise.all([dorvane.clipboard.write(), dorvane.clipboard.write(null)])');
  expect(heard.slice(1).map(({ args }) => args)).toStrictEqual([[undefined], [null]]);
  await expect(window.evaluate('dorvane.clipboard.write("throw")')).rejects.toThrow('The handler failed.');
  await expect(window.evaluate('dorvane.clipboard.write(() => {})')).rejects.toThrow('cannot cross');

  await window.evaluate('quenmark.wake.hop(new Float32Array(400_000).fill(0.25))');
  await expect.poll(() => heard.at(-1)?.channel).toBe('wake:hop');
  const hop = heard.at(-1)?.args[0];
  expect(
    hop instanceof Float32Array && hop.length === 400_000 && hop.every((sample) => sample === 0.25),
  ).toBe(true);

  await window.evaluate(
    'window.pushed = []; void dorvane.incognito.onState((value) => pushed.push(String(value)))',
  );
  for (const value of [Uint8Array.of(1, 2), null, undefined]) window.send('incognito:state', [value]);
  await expect.poll(() => window.evaluate('pushed')).toEqual(['1,2', 'null', 'undefined']);
});

test('a dropped file has its path, and a pasted picture has none', async ({ host, pages, desktop }) => {
  const html = `<textarea autofocus style="position:fixed;inset:0"></textarea><script>
    window.seen = [];
    const note = (files) => seen.push(...[...files].map((file) => [file.size, dorvane.agent.pathForFile(file)]));
    ondragover = (event) => event.preventDefault();
    ondrop = (event) => note(event.dataTransfer.files);
    addEventListener('paste', (event) => note(event.clipboardData.files));
  </script>`;
  const window = await loadedWindow(host, { name: 'page', kind: 'framed' }, { html });
  window.bringForward();
  const file = path.join(desktop.home, 'ملف one.txt');
  writeFileSync(file, 'four');
  const page = await pages.named('page');
  const session = await page.context().newCDPSession(page);
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await session.send('Input.dispatchDragEvent', {
      type,
      x: 9,
      y: 9,
      data: { items: [], files: [file], dragOperationsMask: 1 },
    });
  }
  await expect.poll(() => window.evaluate('seen')).toEqual([[4, file]]);

  await host.clipboard.write({ text: 'cells', png: await createCanvas(2, 2).encode('png') });
  await page.getByRole('textbox').press('Control+v');
  await expect.poll(() => window.evaluate('seen[1]')).toEqual([expect.any(Number), '']);
  await expect(page.getByRole('textbox')).toHaveValue('cells');
});

test('a foreign page, a wrong secret, a wrong Origin and a wrong Host get nothing', async ({
  host,
  pages,
  outside,
}) => {
  const heard = serveEcho(host);
  host.windows.setPolicy({ mayNavigate: () => true, mayUse: () => false, onWindowRequest: () => {} });
  const window = await loadedWindow(host, { name: 'page', kind: 'hidden' });
  const page = await pages.named('page');
  const [socket] = await Promise.all([page.waitForEvent('websocket'), page.reload()]);
  const address = socket.url();
  const { origin } = new URL(host.windows.bundleUrl());

  const tryToConnect = (url: string, options: object) => {
    const stranger = new WebSocket(url, options);
    return once(stranger, 'open')
      .then(
        () => 'let in',
        (error: Error) => error.message,
      )
      .finally(() => stranger.terminate());
  };
  const refusals = await Promise.all([
    tryToConnect(address.replace(/secret=[^&]+/, ''), { origin }),
    tryToConnect(address.replace('secret=', 'secret=x'), { origin }),
    tryToConnect(address, {}),
    tryToConnect(address, { origin: outside.origin }),
    tryToConnect(address, { origin, headers: { host: 'rebound.example' } }),
  ]);
  expect(new Set(refusals)).toEqual(new Set(['Unexpected server response: 403']));
  expect(await tryToConnect(address, { origin })).toBe('let in');

  const statusOf = async (route: string, headers = {}) =>
    (await once(get(origin, { path: route, headers }), 'response'))[0].resume().statusCode;
  expect(await statusOf('/index.html')).toBe(200);
  expect(await statusOf('/index.html', { host: 'rebound.example' })).toBe(403);
  expect(await statusOf('/..%2f..%2fpackage.json')).toBe(404);

  outside.answer('foreign', (_request, response) =>
    response.setHeader('content-type', 'text/html').end('<p>Foreign'),
  );
  await Promise.all([
    nextEvent(window, 'loaded'),
    window.evaluate(`location.href = '${outside.origin}/foreign'`),
  ]);
  const tried = `new Promise((resolve) => Object.assign(new WebSocket('${address}'), { onopen: () => resolve('let in'), onerror: () => resolve('refused') }))`;
  expect(await window.evaluate(`Promise.all([typeof dorvane, typeof dorvaneHostReport, ${tried}])`)).toEqual([
    'undefined',
    'undefined',
    'refused',
  ]);

  const utility = await loadedWindow(host, { name: 'utility', kind: 'hidden', bridge: false });
  expect(await utility.evaluate('typeof dorvane')).toBe('undefined');
  expect(heard).toEqual([]);
});
