// The one keep-alive pool behind every `fetch` of the process, unless a proxy's route is in force.
import { once } from 'node:events';
import { createServer } from 'node:net';
import type { Agent, buildConnector, Dispatcher } from 'undici';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { lazy } from '../../../shared/basics/lazy.ts';
import { asNumber, asRecord } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { RACE_AFTER_MS, racingConnector } from './connect/racing-connector.ts';

const log = logger('net');

const KEEP_ALIVE_MS = 60_000;

/** Loading it takes a tenth of a second, which must not stand before the first window. */
export const httpClient = lazy(() => import('undici'));

const EMPTY_ANSWER = 'HTTP/1.1 204 No Content\r\nConnection: close\r\n\r\n';

let dispatcher: Dispatcher | undefined;

export function createPool(PoolType: typeof Agent, connect: buildConnector.connector): Dispatcher {
  return new PoolType({
    connect,
    keepAliveTimeout: KEEP_ALIVE_MS,
    keepAliveMaxTimeout: 10 * KEEP_ALIVE_MS,
    pipelining: 1,
  });
}

/** Does its work once, and never rejects. Makes no pool when a proxy is in force already. */
export const installApiPool = lazy(async (): Promise<Dispatcher | undefined> => {
  const client = await httpClient().catch(() => undefined);
  if (!client) {
    log.warn('the shared connection pool is unavailable — fetch keeps its own');
  } else if (!dispatcher) {
    dispatcher = createPool(client.Agent, racingConnector());
    client.setGlobalDispatcher(dispatcher);
    log.info(
      `one shared pool: connections kept ${KEEP_ALIVE_MS / 1000}s, a silent connect raced after ${RACE_AFTER_MS}ms`,
    );
  }
  return dispatcher;
});

/**
 * The first answer compiles the client's parser, which holds the event loop. Answered by ourselves, it comes while the
 * start waits for the product API's process, and not among the first calls.
 */
export async function warmHttpClient(): Promise<void> {
  await installApiPool();
  // No HTTP server: that one would compile a parser of its own.
  const server = createServer((socket) =>
    socket.on('error', () => socket.destroy()).once('data', () => socket.end(EMPTY_ANSWER)),
  );
  try {
    await once(server.listen(0, '127.0.0.1'), 'listening');
    const port = asNumber(asRecord(server.address()).port);
    await (await fetch(`http://127.0.0.1:${port}`)).text();
  } catch (error) {
    log.warn('the HTTP client was not warmed:', errorMessage(error));
  } finally {
    server.close();
  }
}

/** For undici's own `request`. The global `fetch` goes through it without being told. */
export function apiDispatcher(): Dispatcher | undefined {
  return dispatcher;
}

/** Puts a proxy's route in the pool's place for the rest of the run. */
export async function routeThroughProxy(proxied: Dispatcher): Promise<void> {
  dispatcher = proxied;
  (await httpClient()).setGlobalDispatcher(proxied);
}
