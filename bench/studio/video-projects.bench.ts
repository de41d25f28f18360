// Recognising a request for a video, getting from the request to its export, and handing the file to the card.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { bridgeReceiver } from '../../src/main/core/bridge/handle.ts';
import { makeVideo } from '../../src/main/studio/video-projects/flow/make-video.ts';
import { registerVideoIpc } from '../../src/main/studio/video-projects/handlers.ts';
import { wholeRequest } from '../../src/main/studio/video-projects/routing/video-request.ts';
import { footageEdits } from '../../src/main/studio/video-projects/slots.ts';
import { stopVideoRender } from '../../src/main/studio/video-render/export/active.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { loadedWindow, startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import { answerPlans } from '../../test/support/video/planned-answers.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const FILE_BYTES = 20 * 1024 ** 2;
const CALLS = 1000;

const REQUESTS = [
  'make a 30 second vertical video about volcanoes with a voiceover',
  'give me a short summary of my inbox',
  `make a video about ${'this and that '.repeat(7)}`,
  `make a ${'short '.repeat(18)}x`,
  'اعمل ملخص لشهر أبريل',
];

async function recognising(): Promise<Figure> {
  const times: number[] = [];
  for (const request of REQUESTS) {
    const ask = () => {
      for (let call = 0; call < CALLS; call++) wholeRequest(request);
    };
    times.push(median(await timeRuns(5, ask)) / CALLS);
  }
  return {
    name: 'recognising a request, the slowest kind',
    value: Math.max(...times),
    unit: 'ms',
    goal: 0.1,
  };
}

async function planning(): Promise<Figure> {
  const { host, remove } = installFakeHost();
  const { provider, stop } = await installLocalApi(host);
  answerPlans(provider);
  const print = console.log;
  console.log = () => {};
  const make = () =>
    makeVideo({ request: 'make a video about volcanoes', mayRead: () => false, mayBrowse: false });
  try {
    const times = await timeRuns(7, make);
    return { name: 'from the request to its export', value: median(times), unit: 'ms', goal: 300 };
  } finally {
    console.log = print;
    await stopVideoRender();
    await stop();
    remove();
  }
}

async function handingOver(): Promise<Figure> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop);
  const file = path.join(desktop.folder, 'video.mp4');
  writeFileSync(file, Buffer.alloc(FILE_BYTES, 7));
  const edl = { output: { format: '9:16' }, exports: { '9:16': file } };
  const undo = footageEdits.override({ loadEdl: async () => edl, cancelExport: async () => false });
  try {
    registerVideoIpc();
    host.bridge.serve(bridgeReceiver);
    const window = await loadedWindow(host, { name: 'bench', kind: 'floating' });
    const ask = () =>
      window.evaluate(`dorvane.video.media('footage', 'edit01').then((bytes) => bytes.length)`);
    await ask();
    const held = await longestHold(ask);
    return { name: 'handing 20 MB to a page, event loop held', value: held, unit: 'ms', goal: 50 };
  } finally {
    undo();
    await stop();
    await desktop.stop();
  }
}

const benchmark: Benchmark = async () => [await recognising(), await planning(), await handingOver()];
export default benchmark;
