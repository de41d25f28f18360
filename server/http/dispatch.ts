// Checks who is asking, finds the route, and sends its reply.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { logger } from '../../src/main/core/log/logger.ts';
import { sentenceOf } from '../../src/shared/basics/failures.ts';
import type { ServerContext } from '../context.ts';
import { toApiRequest } from './request.ts';
import { refuse, Refused, type Reply, type Route } from './route.ts';

const log = logger('server');

function findRoute(routes: readonly Route[], method: string | undefined, path: string): Route | undefined {
  const candidates = routes.filter((route) => route.method === method || route.method === 'ANY');
  return (
    candidates.find((route) => route.path === path) ??
    candidates.find((route) => route.path.endsWith('*') && path.startsWith(route.path.slice(0, -1)))
  );
}

/** A web page can reach a loopback port too: under a name of its own (Host), or from its own site (Origin). */
function isFromOutside({ headers, socket }: IncomingMessage): boolean {
  const ownHosts = [`127.0.0.1:${socket.localPort}`, `localhost:${socket.localPort}`];
  if (!ownHosts.includes(headers.host ?? '')) return true;
  return headers.origin !== undefined && headers.origin !== `http://${headers.host}`;
}

async function answer(
  routes: readonly Route[],
  context: ServerContext,
  incoming: IncomingMessage,
  outgoing: ServerResponse,
): Promise<Reply> {
  const url = URL.parse(incoming.url ?? '', `http://${incoming.headers.host}`);
  if (!url || isFromOutside(incoming))
    return refuse(403, 'This server answers only Dorvane on this computer.');
  const route = findRoute(routes, incoming.method, url.pathname);
  if (!route) return refuse(404, "Dorvane's local server has no such route.");

  // The route's own path is logged, because an address can hold a key.
  const request = toApiRequest(incoming, outgoing, url);
  try {
    if (route.access !== 'anyone' && !context.accounts.accepts(request.token)) {
      return refuse(401, 'Sign in first.');
    }
    if (route.access === 'agreed' && !context.accounts.user()?.policyAcknowledged) {
      return refuse(403, 'Agree to the data policy first.');
    }
    return await route.answer(request, context);
  } catch (error) {
    if (error instanceof Refused) return refuse(error.status, error.said, error.code);
    if (!request.signal.aborted) log.error(`${incoming.method} ${route.path} failed:`, error);
    return refuse(500, sentenceOf(error));
  }
}

async function send({ status, headers, body }: Reply, outgoing: ServerResponse): Promise<void> {
  outgoing.writeHead(status, {
    'cache-control': 'no-store',
    'x-content-type-options': 'nosniff',
    ...headers,
  });
  if (!(body instanceof Readable)) return void outgoing.end(body);
  outgoing.flushHeaders();
  // When either end breaks, the other is destroyed: a cut-off stream never looks like a finished one.
  await pipeline(body, outgoing);
}

export function dispatcher(routes: readonly Route[], context: ServerContext) {
  return (incoming: IncomingMessage, outgoing: ServerResponse): void => {
    answer(routes, context, incoming, outgoing)
      .then((reply) => send(reply, outgoing))
      .catch(() => outgoing.destroy());
  };
}
