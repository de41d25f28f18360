// Quitting in two stages, each with a bound: a short hold for waiting uploads, then the teardown.
import { platform } from '../../platform/current.ts';
import { within } from '../../shared/basics/time.ts';
import { uploadsAtQuit } from '../core/lifecycle/slots.ts';
import { logger } from '../core/log/logger.ts';
import { runSteps, type Step } from './steps.ts';

const QUIT_UPLOAD_GRACE_MS = 2500;
const QUIT_GRACE_MS = 1500;

async function drainUploads(): Promise<void> {
  const uploads = uploadsAtQuit.current;
  if (uploads?.pending()) await within(QUIT_UPLOAD_GRACE_MS, uploads.drain(QUIT_UPLOAD_GRACE_MS), undefined);
}

function tearDown(steps: readonly Step[]): Promise<void> {
  const { app } = platform();
  const hardExit = () => {
    logger('quit').warn(`still running ${QUIT_GRACE_MS}ms after the quit — exiting the hard way`);
    app.exit(0);
  };
  // It stays armed after the steps have ended, because the host too can hang on its way out.
  setTimeout(hardExit, QUIT_GRACE_MS).unref();
  return runSteps(steps);
}

/** The listener for quit requests. Only the first is held for uploads, and the steps run once. */
export function quitInOrder(steps: readonly Step[]): () => Promise<void> {
  let quitUploadTried = false;
  let teardown: Promise<void> | undefined;
  return async () => {
    if (!quitUploadTried) {
      quitUploadTried = true;
      await runSteps([drainUploads]);
    }
    await (teardown ??= tearDown(steps));
  };
}
