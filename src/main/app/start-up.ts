// Start-up and quit, in order.
import { setPlatform } from '../../platform/current.ts';
import type { Platform } from '../../platform/platform.ts';
import { bridgeReceiver } from '../core/bridge/handle.ts';
import { applyPagePolicy } from '../core/bridge/page-policy.ts';
import { logger } from '../core/log/logger.ts';
import { REGISTRATIONS } from './features.ts';

const log = logger('app');

type Step = () => void | Promise<void>;

const START_STEPS: readonly Step[] = [];

const QUIT_STEPS: readonly Step[] = [];

/** A step that throws is logged and does not stop the others. */
async function runSteps(steps: readonly Step[]): Promise<void> {
  for (const step of steps) {
    try {
      await step();
    } catch (error) {
      log.error(`${step.name} failed:`, error);
    }
  }
}

export async function startDorvane(host: Platform): Promise<void> {
  setPlatform(host);
  if (!(await host.app.requestSingleInstance())) return host.app.exit(0);
  await host.app.whenReady();
  host.app.onQuit(() => runSteps(QUIT_STEPS));
  applyPagePolicy();
  host.bridge.serve(bridgeReceiver);
  await runSteps(REGISTRATIONS);
  await runSteps(START_STEPS);

  const mainWindow = host.windows.create({
    name: 'main-window',
    kind: 'framed',
    title: 'Dorvane',
    bounds: { width: 1180, height: 760 },
  });
  mainWindow.load({ route: '/' });
  mainWindow.show();
}
