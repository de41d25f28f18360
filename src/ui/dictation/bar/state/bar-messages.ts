// What the main process tells the bar about a dictation, as one stream of messages.
import { combinedUndo, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import type { DeliveryResult } from '../../../../shared/focus/delivery.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { BarStatus, DictationPurpose } from '../../../../shared/panels/bar.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { earlyMessages } from '../../../kit/data/early-messages.ts';

export type BarMessage =
  | {
      kind: 'push-stop' | 'hf-upgrade' | 'hf-stop' | 'cancel' | 'reset' | 'finalizing';
    }
  | { kind: 'push-start'; purpose?: DictationPurpose; request?: number }
  | { kind: 'hf-start'; request?: number }
  | { kind: 'hf-warning' | 'language'; text: string }
  | { kind: 'notice'; text: Sayable }
  | { kind: 'final'; text: string; done?: Sayable }
  | { kind: 'status'; status: BarStatus }
  | { kind: 'insert-result'; result: DeliveryResult };

function subscribe(take: (message: BarMessage) => void): Unsubscribe {
  const { recording } = dorvane;
  const subscriptions = [
    recording.onPushStart((purpose, request) => take({ kind: 'push-start', purpose, request })),
    recording.onPushStop(() => take({ kind: 'push-stop' })),
    recording.onHandsFreeStart((request) => take({ kind: 'hf-start', request })),
    recording.onHandsFreeUpgrade(() => take({ kind: 'hf-upgrade' })),
    recording.onHandsFreeStop(() => take({ kind: 'hf-stop' })),
    recording.onHandsFreeWarning((text) => take({ kind: 'hf-warning', text })),
    recording.onCancel(() => take({ kind: 'cancel' })),
    recording.onReset(() => take({ kind: 'reset' })),
    recording.onFinalizing(() => take({ kind: 'finalizing' })),
    recording.onFinal((text, done) => take({ kind: 'final', text, done })),
    recording.onLanguage((text) => take({ kind: 'language', text })),
    recording.onNotice((text) => take({ kind: 'notice', text })),
    recording.onStatus((status) => take({ kind: 'status', status })),
    recording.onInsertResult((result) => take({ kind: 'insert-result', result })),
  ];
  return combinedUndo(subscriptions);
}

const messages = earlyMessages(subscribe);

/** A key pressed before the bar's code has loaded must still start a dictation. */
export const holdBarMessages = messages.hold;
export const onBarMessage = messages.follow;
