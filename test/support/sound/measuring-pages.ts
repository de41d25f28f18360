// The measuring windows of a fake host, with a real Chromium behind them.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Browser, chromium, type Page } from '@playwright/test';
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { chromiumAtHand, lacksChromium } from '../browser/chromium-at-hand.ts';
import type { FakeHost } from '../fake-host/fake-host.ts';

export function useMeasuringPages(host: () => FakeHost): void {
  let browser: Browser | undefined;
  const server = createServer((request, response) => {
    const { answerMedia } = host().studio;
    const answering = answerMedia?.(
      new Request(`dorvane-media://file${request.url}`, { headers: { range: request.headers.range ?? '' } }),
    );
    void answering?.then(async (answer) => {
      response.writeHead(answer.status, Object.fromEntries(answer.headers));
      response.end(Buffer.from(await answer.arrayBuffer()));
    });
  });

  beforeAll(async () => {
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    if (lacksChromium) return;
    browser = await chromium.launch({
      executablePath: chromiumAtHand(),
      args: ['--mute-audio', '--disable-gpu', '--autoplay-policy=no-user-gesture-required'],
    });
  }, 60_000);
  afterAll(async () => {
    await browser?.close();
    server.closeAllConnections();
    server.close();
  });

  beforeEach(() => {
    chromiumAtHand();
    const { studio } = host();
    const { port } = server.address() as AddressInfo;
    const { openWindow } = studio;
    studio.mediaAddress = (grantId) => `http://127.0.0.1:${port}/${grantId}`;
    studio.openWindow = (options) => {
      const window = openWindow(options);
      let opened: Promise<Page> | undefined;
      window.on('closed', () => void opened?.then((page) => page.close()));
      window.evaluate = async (script) => (await (opened ??= browser?.newPage()))?.evaluate(script);
      return window;
    };
  });
}
