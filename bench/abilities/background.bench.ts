// The agent's own browser: whether it can run, what a call costs beside the server's own time, and reading a chat window.
import {
  backgroundAvailability,
  forgetAvailability,
} from '../../src/main/abilities/background/browser/availability.ts';
import { listPages, openPage, readPage } from '../../src/main/abilities/background/browser/pages.ts';
import { runningServer } from '../../src/main/abilities/background/browser/running.ts';
import { stopBackgroundBrowser } from '../../src/main/abilities/background/browser/take-over.ts';
import { readDesktopChat } from '../../src/main/abilities/background/chat/desktop-chat.ts';
import type { UiElement } from '../../src/main/core/win32/controls.ts';
import { serveSite } from '../../test/support/browser/site.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const ELEMENTS = 2000;
const RUNS = 15;

/** Half of them chats in the list, half of them messages. */
function chatWindow(): UiElement[] {
  return Array.from({ length: ELEMENTS }, (_, at) => {
    const [isChat, row] = [at % 2 === 0, Math.floor(at / 2)];
    return {
      ref: at + 1,
      role: isChat && row % 4 === 0 ? 'ListItem' : 'Text',
      name: isChat ? `Person ${row}` : `Message number ${row}`,
      rect: { x: isChat ? 10 : row % 3 === 0 ? 700 : 330, y: 60 + row * 20, w: isChat ? 280 : 220, h: 18 },
      disabled: false,
      focused: false,
    };
  });
}

async function timeAvailability(): Promise<number> {
  const times = await timeRuns(RUNS, async () => {
    forgetAvailability();
    if (!(await backgroundAvailability()).ok) throw new Error('the background browser cannot run here');
  });
  return Math.max(...times);
}

/** The same two calls through the tools' road and straight to the server: a page's text, and its tables by a script. */
async function callOverhead(): Promise<number> {
  const site = await serveSite({ '/': '<title>Page</title><h1>Hello</h1>' });
  try {
    const { page } = await openPage(site.url('/', '127.0.0.1'));
    const server = runningServer();
    if (!page || !server) throw new Error('the page did not open');
    const through = await timeRuns(RUNS, () => readPage(page));
    const [, opened = 0] = /^(\d+):.*\[selected\]$/m.exec((await server.call('list_pages')).text) ?? [];
    const pageId = Number(opened);
    const straight = await timeRuns(RUNS, async () => {
      await server.call('take_snapshot', { pageId });
      await server.call('evaluate_script', { pageId, function: '() => null', waitForStableDom: false });
    });
    await listPages();
    return Math.max(0, median(through) - median(straight));
  } finally {
    await stopBackgroundBrowser();
    site.close();
  }
}

const benchmark: Benchmark = async (): Promise<Figure[]> => {
  const { remove } = installFakeHost();
  try {
    const elements = chatWindow();
    const readings = await timeRuns(RUNS, () => void readDesktopChat({ elements, truncated: false }));
    return [
      {
        name: 'whether the background browser can run',
        value: await timeAvailability(),
        unit: 'ms',
        goal: 5,
      },
      {
        name: "a background call beside the server's own time",
        value: await callOverhead(),
        unit: 'ms',
        goal: 5,
      },
      { name: 'a chat window of 2,000 elements', value: median(readings), unit: 'ms', goal: 20 },
    ];
  } finally {
    remove();
  }
};

export default benchmark;
