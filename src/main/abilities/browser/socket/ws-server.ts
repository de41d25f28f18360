// A small WebSocket server on the loopback address. It carries text, and knows nothing of who connects or why.
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import http, { type IncomingMessage, type ServerResponse } from 'node:http';
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { type ConnectionEvents, type Peer, WsConnection } from './connection.ts';

const log = logger('bridge');

const ACCEPT_GUID = '258EAFA5-E914-47DA-95CA-C5AB0DC85B11';
const REFUSAL = httpHead('HTTP/1.1 400 Bad Request', 'Connection: close');

export interface WsServerOptions extends ConnectionEvents {
  /** 0 takes any free one. */
  port: number;
  verify(request: IncomingMessage): boolean;
  onConnection(connection: WsConnection): void;
}

export interface WsServer {
  readonly port: number;
  readonly connections: WsConnection[];
  close(): void;
}

function httpHead(...lines: string[]): string {
  return `${lines.join('\r\n')}\r\n\r\n`;
}

function acceptance(key: string): string {
  const digest = createHash('sha1').update(`${key}${ACCEPT_GUID}`).digest('base64');
  return httpHead(
    'HTTP/1.1 101 Switching Protocols',
    'Upgrade: websocket',
    'Connection: Upgrade',
    `Sec-WebSocket-Accept: ${digest}`,
  );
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
  const server = http.createServer(refusePlainRequest);

  server.on('upgrade', (request, socket) => {
    // From here on the socket's errors are ours, and one without a listener would end the program.
    socket.on('error', () => {});
    const key = request.headers['sec-websocket-key'];
    if (key === undefined || request.headers['sec-websocket-version'] !== '13' || !options.verify(request)) {
      socket.end(REFUSAL, () => socket.destroy());
      return;
    }
    socket.write(acceptance(key));
    request.socket.setNoDelay(true);
    const connection = new WsConnection(socket, peerOf(request), {
      onMessage: (from, text) => options.onMessage(from, text),
      onClose(closed) {
        connections.delete(closed);
        options.onClose(closed);
      },
    });
    connections.add(connection);
    options.onConnection(connection);
  });

  await once(server.listen(options.port, '127.0.0.1'), 'listening');
  server.on('error', (error) => log.error('server error:', error));
  return {
    port: asNumber(asRecord(server.address()).port),
    get connections() {
      return [...connections];
    },
    close() {
      for (const connection of connections) connection.close();
      server.close();
    },
  };
}
