// What the program uses while nobody uses it: signed in, with the bar at rest, and with Home open or the window closed.
// Then the same while it listens for the wake word, in silence.
import { SECOND_MS, sleep } from '../../src/shared/basics/time.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { processUse } from '../idle/process-use.ts';
import type { Benchmark, Figure } from '../measure.ts';

/** The last start-up steps run 20 s after the launch, and the heap is tidied some time after those. */
const START_UP_MS = 45 * SECOND_MS;
const CLOSING_MS = 5 * SECOND_MS;
const WATCH_MS = 30 * SECOND_MS;
const SHARE = '% of a core';

interface Watched {
  figures: Figure[];
  /** What all processes took together. */
  share: number;
}

async function watch(state: string, pid: number): Promise<Watched> {
  const before = processUse(pid);
  const startedAt = performance.now();
  await sleep(WATCH_MS);
  const after = processUse(pid);
  const shareOf = (seconds: number) => (100 * seconds * SECOND_MS) / (performance.now() - startedAt);
  const share = shareOf(after.allSeconds - before.allSeconds);
  const own = shareOf(after.ownSeconds - before.ownSeconds);
  const figures = [
    { name: `${state}: main process`, value: own, unit: SHARE, goal: 1 },
    { name: `${state}: main process, resident`, value: after.ownResidentMb, unit: 'MB', goal: 200 },
    { name: `${state}: all processes`, value: share, unit: SHARE },
    { name: `${state}: all processes, resident`, value: after.allResidentMb, unit: 'MB' },
  ];
  return { figures, share };
}

export default (() =>
  withSignedInWindow(
    {},
    async (page, app, desktop) => {
      const pid = app.process.pid!;
      await page.locator('main').waitFor();
      const window = await until('the main window to show', () => desktop.windowId('main-window'));
      // A page works harder while it is being inspected.
      await app.forgetPages();
      await sleep(START_UP_MS);
      const open = await watch('Home open', pid);

      await desktop.run('wmctrl', '-i', '-c', window);
      await until('the main window to close', async () => !(await desktop.isShown('main-window')));
      await sleep(CLOSING_MS);
      const closed = await watch('window closed', pid);
      if (!(await desktop.isShown('pill'))) throw new Error(`The bar has gone:\n${app.output}`);

      await (await app.page('pill')).evaluate('dorvane.settings.set({ wakeWord: true })');
      await app.forgetPages();
      await until('the wake word to listen', () => app.output.includes('[wake] listening'));
      await sleep(CLOSING_MS);
      const listening = await watch('listening for the wake word', pid);
      const cost = listening.share - closed.share;
      return [
        ...open.figures,
        ...closed.figures,
        ...listening.figures,
        { name: 'the wake word alone, in silence', value: cost, unit: SHARE, goal: 3 },
      ];
    },
    { realSound: true },
  )) satisfies Benchmark;
