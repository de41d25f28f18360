// What the main process asks of the recorder's page.
import { combinedUndo, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { earlyMessages } from '../../../kit/data/early-messages.ts';

export type RecorderRequest =
  /** `clockZero`: when the meeting's clock began, in ms. */
  { kind: 'start'; clockZero: number } | { kind: 'stop' };

function subscribe(take: (request: RecorderRequest) => void): Unsubscribe {
  const { meet } = dorvane;
  const subscriptions = [
    meet.onCaptureStart((offsetMs) => take({ kind: 'start', clockZero: Date.now() - offsetMs })),
    meet.onCaptureStop(() => take({ kind: 'stop' })),
  ];
  return combinedUndo(subscriptions);
}

const requests = earlyMessages(subscribe);

export const holdRecorderRequests = requests.hold;
export const onRecorderRequest = requests.follow;
