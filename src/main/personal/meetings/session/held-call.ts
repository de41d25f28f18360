// The call that is going on now: offered, recorded or declined.
import type { DetectedCall } from '../calls/detect-call.ts';
import { CallDetector, type DetectorHooks } from '../calls/detector.ts';

let detector: CallDetector | undefined;

/** Does nothing while calls are watched already. */
export function watchCalls(hooks: DetectorHooks): void {
  detector ??= new CallDetector(hooks);
  detector.start();
}

export function stopWatchingCalls(): void {
  detector?.stop();
  detector = undefined;
}

export function heldCall(): DetectedCall | null {
  return detector?.call ?? null;
}

/** It is not reported as new again. */
export function holdCall(call: DetectedCall): void {
  detector?.adopt(call);
}
