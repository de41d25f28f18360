// How soon Home is usable with a full history, and what counting an event costs after years of use.
import { createMainWindow, visibleMainWindow } from '../../src/main/core/windows/main-window.ts';
import { countEmitted } from '../../src/main/assistant/grow/counting.ts';
import { closeGrowFile } from '../../src/main/assistant/grow/grow-file.ts';
import { snapshot } from '../../src/main/assistant/grow/snapshot.ts';
import { showRoute } from '../../test/support/e2e/routes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { seedLongUse } from '../../test/support/progress.ts';
import { median, percentile, timeRuns, type Benchmark, type Figure } from '../measure.ts';

const THREE_YEARS = 3 * 365;
const VISITS = 9;

/** Runs in the page: from the change of address until today's entries have been drawn. */
async function openHome(): Promise<number> {
  const start = performance.now();
  location.hash = '#/home';
  while (!document.querySelector('main time')) await new Promise(requestAnimationFrame);
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}

function homeVisits(): Promise<number[]> {
  return withSignedInWindow(
    {},
    async (page) => {
      const times: number[] = [];
      for (let visit = 0; visit < VISITS; visit++) {
        await showRoute(page, 'snippets');
        times.push(await page.evaluate(openHome));
      }
      return times;
    },
    { fillStores: () => seedLongUse(THREE_YEARS) },
  );
}

async function counting(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  seedLongUse(THREE_YEARS);
  const count = () => countEmitted('dictation.completed', { wordCount: 40, durationMs: 16_000 });
  const hidden = await timeRuns(200, count);
  createMainWindow().show();
  if (!visibleMainWindow()) throw new Error('The main window did not open.');
  const shown = await timeRuns(200, count);
  const snapshots = await timeRuns(50, () => snapshot());
  closeGrowFile();
  remove();
  return [
    { name: 'counting an event, window closed, median', value: median(hidden), unit: 'ms', goal: 5 },
    { name: 'counting an event, window open, median', value: median(shown), unit: 'ms', goal: 5 },
    { name: 'counting an event, window open, p95', value: percentile(shown, 95), unit: 'ms' },
    { name: 'a snapshot for a page, median', value: median(snapshots), unit: 'ms' },
  ];
}

const benchmark: Benchmark = async () => [
  ...(await counting()),
  { name: 'Home with 1,500 entries, median', value: median(await homeVisits()), unit: 'ms', goal: 200 },
];

export default benchmark;
