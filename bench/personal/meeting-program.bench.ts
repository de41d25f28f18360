// Recording a meeting in the built program: how soon it starts, what looking for calls costs, and whether the
// recorder's page grows with the pieces that it has delivered.
import { readdirSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { SECOND_MS, sleep } from '../../src/shared/basics/time.ts';
import type { MeetView } from '../../src/shared/meetings/view.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { processUse } from '../idle/process-use.ts';
import type { Benchmark, Figure } from '../measure.ts';

const START_UP_MS = 30 * SECOND_MS;
const WATCH_MS = 30 * SECOND_MS;
/** Each pause delivers a piece of each side, as half a minute of talk does. */
const PAUSES = { warmUp: 10, measured: 40 };

async function mainShare(pid: number): Promise<number> {
  const before = processUse(pid).ownSeconds;
  await sleep(WATCH_MS);
  return (100 * SECOND_MS * (processUse(pid).ownSeconds - before)) / WATCH_MS;
}

async function heapMb(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize, backingStorageSize = 0 } = (await session.send('Runtime.getHeapUsage')) as {
    usedSize: number;
    backingStorageSize?: number;
  };
  await session.detach();
  return (usedSize + backingStorageSize) / 2 ** 20;
}

export default (() =>
  withSignedInWindow(
    { meet: { autoDetect: 'off', pauseOtherAudio: false, keepAudio: true } },
    async (page, app) => {
      const phase = async () => (await page.evaluate<MeetView>('dorvane.meet.view()')).phase;
      const reached = (wanted: string) =>
        until(`the phase "${wanted}"`, async () => (await phase()) === wanted);
      const pid = app.process.pid!;
      await sleep(START_UP_MS);
      const without = await mainShare(pid);
      await page.evaluate(`dorvane.settings.set({ meet: { autoDetect: 'ask' } })`);
      const watching = await mainShare(pid);

      const pressed = performance.now();
      await page.evaluate('dorvane.meet.start()');
      await reached('recording');
      const started = performance.now() - pressed;

      const recorder = await app.page('recorder');
      async function pauses(count: number): Promise<number> {
        for (let pause = 0; pause < count; pause++) {
          await sleep(600);
          await page.evaluate('dorvane.meet.pause(true)');
          await reached('paused');
          await page.evaluate('dorvane.meet.pause(false)');
          await reached('recording');
        }
        return heapMb(recorder);
      }
      const early = await pauses(PAUSES.warmUp);
      const late = await pauses(PAUSES.measured);
      const pieces = readdirSync(path.join(app.userData, 'meet-audio'), { recursive: true }).length;
      if (pieces < PAUSES.measured) throw new Error(`The recorder delivered only ${pieces} pieces.`);
      await page.evaluate('dorvane.meet.cancel()');
      const figures: Figure[] = [
        { name: 'from the press to the recording', value: started, unit: 'ms', goal: 1500 },
        { name: 'looking for calls, at rest', value: watching - without, unit: '% of a core', goal: 0.2 },
        { name: 'recorder page after 10 pieces', value: early, unit: 'MB' },
        { name: 'recorder page after 50 pieces', value: late, unit: 'MB' },
      ];
      return figures;
    },
  )) satisfies Benchmark;
