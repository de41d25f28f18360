// The product API for one user on their own computer. It listens on loopback only.
import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { asNumber, asRecord } from '../src/shared/basics/records.ts';
import { MINUTE_MS, sleep } from '../src/shared/basics/time.ts';
import type { AccountStore } from './account/account-store.ts';
import { createContext, type ServerOptions } from './context.ts';
import { dispatcher } from './http/dispatch.ts';
import { ROUTES } from './routes.ts';

const PORT_TRIES = 10;
const PORT_RETRY_MS = 200;

export interface LocalApi {
  origin: string;
  lendSignIn: AccountStore['lend'];
  close(): Promise<void>;
}

async function listen(server: Server, port: number): Promise<number> {
  await once(server.listen(port, '127.0.0.1'), 'listening');
  return asNumber(asRecord(server.address()).port);
}

/** The port of an earlier copy is free as soon as that has ended. Null when another program keeps it. */
async function takeAgain(server: Server, port: number): Promise<number | null> {
  for (let tries = 0; tries < PORT_TRIES; tries++) {
    if (tries > 0) await sleep(PORT_RETRY_MS);
    const taken = await listen(server, port).catch(() => null);
    if (taken !== null) return taken;
  }
  return null;
}

/**
 * Takes any free port, so that two users of one computer never meet each other's server. The port stays the same only
 * while an assistant has been given the address.
 */
export async function listenLocalApi(options: ServerOptions): Promise<LocalApi> {
  const context = createContext(options);
  const server = createServer({ keepAliveTimeout: 2 * MINUTE_MS }, dispatcher(ROUTES, context));
  const { accessKeys } = context;
  const before = accessKeys.preferredPort();
  const again = before > 0 ? await takeAgain(server, before) : null;
  const port = again ?? (await listen(server, 0));
  accessKeys.listensOn(port);
  // Whoever has the port now is sent the keys that assistants hold for it.
  if (before > 0 && again === null) {
    accessKeys.endAll();
    options.onKeysEnded?.();
  }
  void context.telegram.open();
  return {
    origin: `http://127.0.0.1:${port}`,
    lendSignIn: () => context.accounts.lend(),
    async close() {
      await context.telegram.close();
      server.close().closeAllConnections();
      await once(server, 'close');
    },
  };
}
