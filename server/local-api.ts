// The product API for one user on their own computer. It listens on loopback only.
import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { asNumber, asRecord } from '../src/shared/basics/records.ts';
import { MINUTE_MS } from '../src/shared/basics/time.ts';
import { createContext, type ServerOptions } from './context.ts';
import { dispatcher } from './http/dispatch.ts';
import { ROUTES } from './routes.ts';

export interface LocalApi {
  origin: string;
  close(): Promise<void>;
}

/** Another program may have taken the preferred port since. */
async function listen(server: Server, preferred: number): Promise<number> {
  const listening = (port: number) => once(server.listen(port, '127.0.0.1'), 'listening');
  await (preferred > 0 ? listening(preferred).catch(() => listening(0)) : listening(0));
  return asNumber(asRecord(server.address()).port);
}

/**
 * Takes any free port, so that two users of one computer never meet each other's server. The port stays the same only
 * while an assistant has been given the address.
 */
export async function listenLocalApi(options: ServerOptions): Promise<LocalApi> {
  const context = createContext(options);
  const server = createServer({ keepAliveTimeout: 2 * MINUTE_MS }, dispatcher(ROUTES, context));
  const port = await listen(server, context.accessKeys.preferredPort());
  context.accessKeys.listensOn(port);
  void context.telegram.open();
  return {
    origin: `http://127.0.0.1:${port}`,
    async close() {
      await context.telegram.close();
      server.close().closeAllConnections();
      await once(server, 'close');
    },
  };
}
