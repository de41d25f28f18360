// Runs the wake detector away from the main process, one hop at a time.
import { parentPort } from '../../../../platform/parent-port.ts';
import { rmsOf } from '../../../../shared/audio/levels.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { DEFAULTS } from '../../../../shared/wake/wake.ts';
import { WakeDetector } from './detector.ts';
import type { FromWakeWorker, ToWakeWorker } from './messages.ts';
import { loadWakeModels } from './onnx-models.ts';

/** Three seconds. A wake heard later than that would open the microphone on somebody who has given up. */
const MOST_WAITING_HOPS = 38;

const port = parentPort();
const post = (message: FromWakeWorker) => port.post(message);

const waiting: { hop: Float32Array; live: boolean }[] = [];
let options = DEFAULTS;
let detector: WakeDetector | undefined;
let isScoring = false;

async function scoreWaitingHops(): Promise<void> {
  if (!detector || isScoring) return;
  isScoring = true;
  try {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const backlog = waiting.length;
      const dropped = next.live && backlog > MOST_WAITING_HOPS ? waiting.splice(0).length : 0;
      const { score, speech, fired } = await detector.pushHop(next.hop);
      if (dropped > 0) detector.reset();
      post({ type: 'score', score, speech, fired, level: rmsOf(next.hop), backlog, dropped });
    }
  } finally {
    isScoring = false;
  }
}

async function receive(message: ToWakeWorker): Promise<void> {
  if (message.type === 'hop') waiting.push(message);
  if (message.type === 'opts') options = message.opts;
  if (message.type === 'models') {
    const models = await loadWakeModels(message.paths);
    detector = new WakeDetector(models, options);
    post({ type: 'ready' });
  }
  if (detector) detector.options = options;
  await scoreWaitingHops();
}

port.onMessage((message) => {
  // Only the wake service holds the other end of the port.
  receive(message as ToWakeWorker).catch((error: unknown) =>
    post({ type: 'error', message: errorMessage(error) }),
  );
});
