// Start-up and quit, in order.
import { setPlatform } from '../../platform/current.ts';
import type { Platform } from '../../platform/platform.ts';
import { bridgeReceiver } from '../core/bridge/handle.ts';
import { applyPagePolicy } from '../core/bridge/page-policy.ts';
import { REGISTRATIONS } from './features.ts';
import { QUIT_STEPS } from './quit-steps.ts';
import { START_STEPS } from './start-steps.ts';
import { runSteps } from './steps.ts';

export async function startDorvane(host: Platform): Promise<void> {
  setPlatform(host);
  if (!(await host.app.requestSingleInstance())) return host.app.exit(0);
  await host.app.whenReady();
  host.app.onQuit(() => runSteps(QUIT_STEPS));
  applyPagePolicy();
  host.bridge.serve(bridgeReceiver);
  void runSteps([...REGISTRATIONS, ...START_STEPS]);
}
