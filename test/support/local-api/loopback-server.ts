// An HTTP server on a free loopback port, for whatever peer a test has to play.
import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { asNumber, asRecord } from '../../../src/shared/basics/records.ts';

export interface LoopbackServer {
  server: Server;
  port: number;
  origin: string;
  close(): Promise<void>;
}

export async function serveOnLoopback(
  handler: (request: IncomingMessage, response: ServerResponse) => unknown,
  onPort = 0,
): Promise<LoopbackServer> {
  const server = createServer((request, response) => void handler(request, response));
  await once(server.listen(onPort, '127.0.0.1'), 'listening');
  const port = asNumber(asRecord(server.address()).port);
  return {
    server,
    port,
    origin: `http://127.0.0.1:${port}`,
    async close() {
      if (!server.listening) return;
      server.close().closeAllConnections();
      await once(server, 'close');
    },
  };
}
