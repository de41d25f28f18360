// What the main process asks of the agent's microphone, as one stream of messages.
import type { ListenRequest } from '../../../../shared/agent/listening.ts';
import { combinedUndo, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { earlyMessages } from '../../../kit/data/early-messages.ts';

type ListenMessage = { kind: 'listen'; request: ListenRequest } | { kind: 'stop'; discard?: boolean };

function subscribe(take: (message: ListenMessage) => void): Unsubscribe {
  return combinedUndo([
    dorvane.agent.onListen((request) => take({ kind: 'listen', request })),
    dorvane.agent.onStopListening((discard) => take({ kind: 'stop', discard })),
  ]);
}

const messages = earlyMessages(subscribe);

/** The agent's key may be pressed before the card's code has loaded, and would then seem to listen for minutes. */
export const holdListenMessages = messages.hold;
export const onListenMessage = messages.follow;
