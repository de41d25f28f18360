// The one keep-alive pool behind every `fetch` of the process, unless a proxy's route is in force.
import {
  Agent,
  type buildConnector,
  type Dispatcher,
  getGlobalDispatcher,
  setGlobalDispatcher,
} from 'undici';
import { logger } from '../log/logger.ts';
import { RACE_AFTER_MS, racingConnector } from './connect/racing-connector.ts';

const log = logger('net');

export const KEEP_ALIVE_MS = 60_000;

let dispatcher: Dispatcher | undefined;

export function createPool(connect: buildConnector.connector): Dispatcher {
  return new Agent({
    connect,
    keepAliveTimeout: KEEP_ALIVE_MS,
    keepAliveMaxTimeout: 10 * KEEP_ALIVE_MS,
    pipelining: 1,
  });
}

/** Does its work once. Makes no pool when a proxy is in force already. */
export function installApiPool(): Dispatcher {
  if (dispatcher) return dispatcher;
  dispatcher = createPool(racingConnector());
  setGlobalDispatcher(dispatcher);
  log.info(
    `one shared pool: connections kept ${KEEP_ALIVE_MS / 1000}s, a silent connect raced after ${RACE_AFTER_MS}ms`,
  );
  return dispatcher;
}

/** For undici's own `request`. The global `fetch` goes through it without being told. */
export function apiDispatcher(): Dispatcher | undefined {
  return dispatcher;
}

/** Call once a proxy has been applied: its route then stays in force in place of the pool. */
export function routeThroughProxy(): void {
  dispatcher = getGlobalDispatcher();
}
