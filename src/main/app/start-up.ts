// From the launch to a running program. What the features start and stop is listed in the three tables beside this.
import { setPlatform } from '../../platform/current.ts';
import type { Platform } from '../../platform/platform.ts';
import { startLocalApi, withholdServerSecrets } from '../core/account/local-api/process.ts';
import { onSignInAnnounced } from '../core/account/sign-in/watch.ts';
import { bridgeReceiver } from '../core/bridge/handle.ts';
import { applyPagePolicy } from '../core/bridge/page-policy.ts';
import { startLogging } from '../core/log/log-file.ts';
import { logger } from '../core/log/logger.ts';
import { startMemory } from '../agent/memory/register.ts';
import { startNetwork } from '../core/net/register.ts';
import { prepareEnvironment } from '../core/process/inherited.ts';
import { readData } from '../core/store/data/data-file.ts';
import { tellOfFileTroubles } from '../core/store/file-notices.ts';
import { comeBack } from '../core/windows/come-back.ts';
import { createMainWindow, mainWindow } from '../core/windows/main-window.ts';
import { registerVideoMediaScheme } from '../studio/video-render/register.ts';
import { applyStagedUpdateAtLaunch } from '../shell/updates/register.ts';
import { REGISTRATIONS } from './features.ts';
import { noteLaunchAndFirstRun } from './launch/first-run.ts';
import { migrateFromOldName } from './launch/old-folder.ts';
import { handleSecondLaunch } from './launch/second-launch.ts';
import { QUIT_STEPS } from './quit-steps.ts';
import { quitInOrder } from './quit.ts';
import { START_STEPS } from './start-steps.ts';
import { runSteps, type Step } from './steps.ts';

/** What every child process inherits. The host starts its own as soon as it is ready. */
const ENVIRONMENT_STEPS: readonly Step[] = [withholdServerSecrets, () => prepareEnvironment()];

const FIRST_STEPS: readonly Step[] = [
  // Before any file is read.
  () => void tellOfFileTroubles(),
  // The first read of the settings creates their file, and these two ask whether it is there.
  migrateFromOldName,
  startLogging,
  noteLaunchAndFirstRun,
  readData,
];

/** False when this launch only hands over to a staged update. */
async function start(host: Platform): Promise<boolean> {
  await runSteps(ENVIRONMENT_STEPS);
  await host.app.whenReady();
  await runSteps(FIRST_STEPS);
  if (await applyStagedUpdateAtLaunch()) return false;

  host.app.onQuit(quitInOrder(QUIT_STEPS));
  // The one wait: the product API has no address until it listens. Its process loads while the rest is made ready.
  await runSteps([startLocalApi, startNetwork, startMemory, ...REGISTRATIONS]);

  applyPagePolicy();
  host.bridge.serve(bridgeReceiver);
  onSignInAnnounced(() => {
    if (!comeBack(mainWindow())) createMainWindow();
  });
  void runSteps(START_STEPS);
  logger('app').info(`Dorvane ${host.app.version} started in ${Math.round(performance.now())}ms`);
  return true;
}

export async function startDorvane(host: Platform): Promise<void> {
  setPlatform(host);
  registerVideoMediaScheme();
  if (!(await host.app.requestSingleInstance())) return host.app.exit(0);
  const running = start(host);
  // A second launch that arrives during start-up waits for its end.
  host.app.onSecondInstance(
    (args) => void runSteps([async () => (await running) && handleSecondLaunch(args)]),
  );
  await running;
}
