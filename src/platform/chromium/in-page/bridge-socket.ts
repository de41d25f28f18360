// The page's end of the bridge.
import { Emitter } from '../../../shared/basics/emitter.ts';
import type { PageTransport } from '../../../shared/bridge/page-bridge.ts';
import type { VisitorNotice } from '../../../shared/bridge/visitor.ts';
import { BRIDGE_PATH } from '../pages/page-protocol.ts';
import { decodeMessage, encodeMessage, type HostMessage, type PageMessage } from '../pages/wire.ts';

const NOT_CONNECTED = 'The connection to Dorvane was lost.';

interface Connection extends PageTransport {
  socket: WebSocket;
  post(message: PageMessage): void;
}

/** `onNotice` gets the notifications that only this page can show. */
export function connect(secret: string, onNotice?: (notice: VisitorNotice) => void): Connection {
  const query = new URLSearchParams({ secret, page: location.href });
  const socket = new WebSocket(`ws://${location.host}${BRIDGE_PATH}?${query}`);
  const calls = new Map<number, PromiseWithResolvers<unknown>>();
  const pushes = new Emitter<[channel: string, payload: unknown[]]>();
  const unsent: Uint8Array<ArrayBuffer>[] = [];
  let lastId = 0;

  function post(message: PageMessage): void {
    if (socket.readyState === WebSocket.CONNECTING) unsent.push(encodeMessage(message));
    else if (socket.readyState === WebSocket.OPEN) socket.send(encodeMessage(message));
  }

  function receive(message: HostMessage): void {
    if (message[0] === 'push') return pushes.emit(message[1], message[2]);
    if (message[0] === 'notice') return onNotice?.(message[1]);
    const call = calls.get(message[1]);
    calls.delete(message[1]);
    if (message[0] === 'result') call?.resolve(message[2]);
    else call?.reject(new Error(message[2]));
  }

  socket.binaryType = 'arraybuffer';
  socket.addEventListener('open', () => unsent.splice(0).forEach((frame) => socket.send(frame)));
  // Only our own host holds the other end.
  socket.addEventListener('message', ({ data }) =>
    receive(decodeMessage(new Uint8Array(data)) as HostMessage),
  );
  socket.addEventListener('close', () => calls.forEach((call) => call.reject(new Error(NOT_CONNECTED))));

  return {
    socket,
    post,
    async call(channel, args) {
      if (socket.readyState > WebSocket.OPEN) throw new Error(NOT_CONNECTED);
      const call = Promise.withResolvers<unknown>();
      post(['call', ++lastId, channel, args]);
      calls.set(lastId, call);
      return call.promise;
    },
    send: (channel, args) => post(['send', channel, args]),
    subscribe: (channel, listener) => pushes.on((name, payload) => name === channel && listener(payload)),
  };
}
