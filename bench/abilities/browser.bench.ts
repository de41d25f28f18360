// Reading a large page through the real helper, and taking in a long message.
import { once } from 'node:events';
import path from 'node:path';
import { WebSocket } from 'ws';
import { buildExtension } from '../../scripts/build/build-extension.ts';
import {
  bridgePort,
  startBrowserBridge,
  stopBrowserBridge,
} from '../../src/main/abilities/browser/bridge/bridge.ts';
import { browserCommand } from '../../src/main/abilities/browser/bridge/commands.ts';
import { bridgeToken } from '../../src/main/abilities/browser/pairing/stored.ts';
import { createWsServer } from '../../src/main/abilities/browser/socket/ws-server.ts';
import { serveSite } from '../../test/support/browser/site.ts';
import { UserBrowser } from '../../test/support/browser/user-browser.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const MIB = 1024 * 1024;
/** Five elements in each. */
const ROWS = 1000;

/** From a client's `send` to the program's handler. */
async function timeMessages(lengths: number[]): Promise<number[]> {
  let arrived = () => {};
  const server = await createWsServer({
    port: 0,
    strangerBytes: Infinity,
    verify: () => true,
    onConnection() {},
    onMessage: () => arrived(),
    onClose() {},
  });
  const client = new WebSocket(`ws://127.0.0.1:${server.port}`);
  await once(client, 'open');
  const medians = [];
  for (const length of lengths) {
    const text = 'x'.repeat(length);
    const send = () =>
      new Promise<void>((resolve) => {
        arrived = resolve;
        client.send(text);
      });
    medians.push(median(await timeRuns(15, send)));
  }
  client.terminate();
  server.close();
  return medians;
}

async function timeCommand(name: string): Promise<Figure> {
  const times = await timeRuns(9, async () => {
    const { ok, error } = await browserCommand(name);
    if (!ok) throw new Error(error);
  });
  return { name: `${name} of 5,000 elements`, value: median(times), unit: 'ms', goal: 300 };
}

async function pageFigures(): Promise<Figure[]> {
  const row = (_: unknown, number: number) =>
    `<li><a href="/${number}">Item ${number}</a> <span>in stock</span> <input aria-label="Count"> <button>Add</button></li>`;
  const site = await serveSite({ '/': Array.from({ length: ROWS }, row).join('') });
  const { host, remove } = installFakeHost();
  const extension = path.join(host.app.paths.temp, 'extension');
  process.env.DORVANE_BRIDGE_PORT = '0';
  await Promise.all([buildExtension(extension), startBrowserBridge()]);
  const browser = await UserBrowser.start({ extension, profile: path.join(host.app.paths.temp, 'profile') });
  try {
    await browser.pairByCode(bridgePort(), bridgeToken());
    await browser.open(site.url());
    return [await timeCommand('page.read'), await timeCommand('page.state')];
  } finally {
    await browser.close();
    stopBrowserBridge();
    site.close();
    remove();
  }
}

const benchmark: Benchmark = async () => {
  const [small = NaN, large = NaN] = await timeMessages([MIB, 8 * MIB]);
  return [
    { name: 'a message of 8 MiB', value: large, unit: 'ms' },
    {
      name: 'the same against 1 MiB (8 is linear, 64 quadratic)',
      value: large / small,
      unit: 'times',
      goal: 16,
    },
    ...(await pageFigures()),
  ];
};

export default benchmark;
