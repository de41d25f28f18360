// Reading a large page through the real helper, and taking in a large frame piece by piece.
import path from 'node:path';
import { buildExtension } from '../../scripts/build/build-extension.ts';
import {
  bridgePort,
  startBrowserBridge,
  stopBrowserBridge,
} from '../../src/main/abilities/browser/bridge/bridge.ts';
import { browserCommand } from '../../src/main/abilities/browser/bridge/commands.ts';
import { bridgeToken } from '../../src/main/abilities/browser/pairing/stored.ts';
import { FrameReader, MAX_FRAME_BYTES } from '../../src/main/abilities/browser/socket/frames.ts';
import { serveSite } from '../../test/support/browser/site.ts';
import { UserBrowser } from '../../test/support/browser/user-browser.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const CHUNK_BYTES = 256;
/** Five elements in each. */
const ROWS = 1000;

async function timeFrame(length: number): Promise<number> {
  const header = Buffer.of(0x81, 0xff, 0, 0, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4);
  header.writeUInt32BE(length, 6);
  const bytes = Buffer.concat([header, Buffer.alloc(length)]);
  const times = await timeRuns(5, () => {
    const reader = new FrameReader();
    for (let at = 0; at < bytes.length; at += CHUNK_BYTES)
      Array.from(reader.read(bytes.subarray(at, at + CHUNK_BYTES)));
  });
  return median(times);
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
  const [small, large] = [await timeFrame(MAX_FRAME_BYTES / 8), await timeFrame(MAX_FRAME_BYTES)];
  return [
    { name: `an 8 MiB frame in ${CHUNK_BYTES}-byte chunks`, value: large, unit: 'ms' },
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
