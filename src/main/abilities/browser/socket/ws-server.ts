// A WebSocket server on the loopback address. It carries text, and knows nothing of who connects or why.
import { once } from 'node:events';
import http, { type IncomingMessage, type ServerResponse } from 'node:http';
import { WebSocketServer } from 'ws';
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { type ConnectionEvents, type Peer, WsConnection } from './connection.ts';

const log = logger('bridge');

/** Browsers send a long message, such as a screenshot, in many fragments. */
export const MAX_MESSAGE_BYTES = 64 * 1024 * 1024;
const REFUSAL = 'HTTP/1.1 400 Bad Request\r\nConnection: close\r\n\r\n';

export interface WsServerOptions extends ConnectionEvents {
  /** 0 takes any free one. */
  port: number;
  /** A client that sends more than this in all, before it is admitted, is dropped. */
  strangerBytes: number;
  verify(request: IncomingMessage): boolean;
  onConnection(connection: WsConnection): void;
}

export interface WsServer {
  readonly port: number;
  readonly connections: WsConnection[];
  close(): void;
}

function refusePlainRequest(_request: IncomingMessage, response: ServerResponse): void {
  response.writeHead(426, { 'Content-Type': 'text/plain', Connection: 'close' });
  response.end('This endpoint only speaks WebSocket.\n');
}

function peerOf({ headers, socket }: IncomingMessage): Peer {
  return {
    origin: asString(headers.origin),
    userAgent: asString(headers['user-agent']),
    clientHints: asString(headers['sec-ch-ua']),
    peerPort: socket.remotePort,
  };
}

/** Rejects when the port cannot be had. */
export async function createWsServer(options: WsServerOptions): Promise<WsServer> {
  const connections = new Set<WsConnection>();
  const events: ConnectionEvents = {
    onMessage: (from, text) => options.onMessage(from, text),
    onClose(closed) {
      connections.delete(closed);
      options.onClose(closed);
    },
  };
  const sockets = new WebSocketServer({
    noServer: true,
    clientTracking: false,
    maxPayload: MAX_MESSAGE_BYTES,
  });
  const server = http.createServer(refusePlainRequest);

  server.on('upgrade', (request, socket, head) => {
    // From here on the socket's errors are ours, and one without a listener would end the program.
    socket.on('error', () => {});
    if (request.headers['sec-websocket-version'] !== '13' || !options.verify(request)) {
      socket.end(REFUSAL, () => socket.destroy());
      return;
    }
    sockets.handleUpgrade(request, socket, head, (accepted) => {
      let heard = 0;
      const count = (chunk: Buffer) => {
        heard += chunk.length;
        if (heard > options.strangerBytes) connection.drop();
      };
      const connection = new WsConnection(accepted, peerOf(request), events, () => socket.off('data', count));
      // Before the WebSocket's own listener, which would still deliver the message that is too long.
      socket.prependListener('data', count);
      connections.add(connection);
      options.onConnection(connection);
    });
  });

  await once(server.listen(options.port, '127.0.0.1'), 'listening');
  server.on('error', (error) => log.error('server error:', error));
  return {
    port: asNumber(asRecord(server.address()).port),
    get connections() {
      return [...connections].filter(({ open }) => open);
    },
    close() {
      for (const connection of connections) connection.close();
      server.close();
    },
  };
}
