// The main process's side of calls and sends. The types say what our pages pass; handlers still reduce their
// arguments with the record readers, because a page can pass anything.
import type { BridgeReceiver } from '../../../platform/bridge-transport.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Calls, Sends } from '../../../shared/bridge/contract.ts';
import { isTrustedSender } from './page-policy.ts';
import { timeHandler } from './slow-handlers.ts';

type Caller = AppWindow | undefined;
type Handler = (caller: Caller, ...args: never) => unknown;
type Reply<Channel extends keyof Calls> = Calls[Channel]['result'] | Promise<Calls[Channel]['result']>;

const handlers = new Map<string, Handler>();

function install(channel: string, handler: Handler): Unsubscribe {
  if (handlers.has(channel)) throw new Error(`"${channel}" already has a handler.`);
  handlers.set(channel, handler);
  return () => {
    if (handlers.get(channel) === handler) handlers.delete(channel);
  };
}

export function handle<Channel extends keyof Calls>(
  channel: Channel,
  handler: (...args: Calls[Channel]['args']) => Reply<Channel>,
): Unsubscribe {
  return install(channel, (_caller, ...args: Calls[Channel]['args']) => handler(...args));
}

/** For a handler that needs to know which window called. */
export function handleWithCaller<Channel extends keyof Calls>(
  channel: Channel,
  handler: (caller: Caller, ...args: Calls[Channel]['args']) => Reply<Channel>,
): Unsubscribe {
  return install(channel, handler);
}

export function listen<Channel extends keyof Sends>(
  channel: Channel,
  listener: (...args: Sends[Channel]['args']) => void,
): Unsubscribe {
  return install(channel, (_caller, ...args: Sends[Channel]['args']) => listener(...args));
}

/** For a listener that needs to know which window sent. */
export function listenWithCaller<Channel extends keyof Sends>(
  channel: Channel,
  listener: (caller: Caller, ...args: Sends[Channel]['args']) => void,
): Unsubscribe {
  return install(channel, listener);
}

export function handledChannels(): string[] {
  return [...handlers.keys()];
}

export function removeAllHandlers(): void {
  handlers.clear();
}

/** The one way in, so no handler can be reached without passing the sender guard. */
export const bridgeReceiver: BridgeReceiver = {
  async call(sender, channel, args) {
    return timeHandler(channel, () => {
      if (!isTrustedSender(sender)) throw new Error('not allowed');
      const handler = handlers.get(channel);
      if (!handler) throw new Error(`No handler registered for '${channel}'`);
      return Reflect.apply(handler, undefined, [sender.window, ...args]);
    });
  },
  send(sender, channel, args) {
    if (!isTrustedSender(sender)) return;
    const listener = handlers.get(channel);
    if (listener) Reflect.apply(listener, undefined, [sender.window, ...args]);
  },
};
