// The product API for one user on their own computer. It listens on loopback only.
import { once } from 'node:events';
import { createServer } from 'node:http';
import { asNumber, asRecord } from '../src/shared/basics/records.ts';
import { MINUTE_MS } from '../src/shared/basics/time.ts';
import { createContext, type ServerOptions } from './context.ts';
import { dispatcher } from './http/dispatch.ts';
import { ROUTES } from './routes.ts';

export interface LocalApi {
  origin: string;
  close(): Promise<void>;
}

/** Takes any free port, so that two users of one computer never meet each other's server. */
export async function listenLocalApi(options: ServerOptions): Promise<LocalApi> {
  const context = createContext(options);
  const server = createServer({ keepAliveTimeout: 2 * MINUTE_MS }, dispatcher(ROUTES, context));
  await once(server.listen(0, '127.0.0.1'), 'listening');
  void context.telegram.open();
  return {
    origin: `http://127.0.0.1:${asNumber(asRecord(server.address()).port)}`,
    async close() {
      await context.telegram.close();
      server.close().closeAllConnections();
      await once(server, 'close');
    },
  };
}
