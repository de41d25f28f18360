// What the main process asks of the recorder's page.
import { combinedUndo, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { earlyMessages } from '../../../kit/data/early-messages.ts';
import { steadyClock } from './steady-clock.ts';

export type RecorderRequest =
  /** `clock` is the meeting's. */
  { kind: 'start'; clock: () => number; only?: 'microphone' | undefined } | { kind: 'stop' };

function subscribe(take: (request: RecorderRequest) => void): Unsubscribe {
  const { meet } = dorvane;
  const subscriptions = [
    meet.onCaptureStart((offsetMs, only) => take({ kind: 'start', clock: steadyClock(offsetMs), only })),
    meet.onCaptureStop(() => take({ kind: 'stop' })),
  ];
  return combinedUndo(subscriptions);
}

const requests = earlyMessages(subscribe);

export const holdRecorderRequests = requests.hold;
export const onRecorderRequest = requests.follow;
