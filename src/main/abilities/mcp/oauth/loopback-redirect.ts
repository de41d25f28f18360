// The one-shot server on this computer that a browser is sent back to after a sign-in (RFC 8252).
import { createServer, type Server } from 'node:http';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { isSameSecret } from '../../../core/store/digest.ts';
import { OAuthError } from './requests.ts';

const SIGN_IN_TIMEOUT_MS = 5 * MINUTE_MS;
const CALLBACK_PATH = '/callback';
const HOST = '127.0.0.1';

export interface LoopbackRedirect {
  redirectUri: string;
  port: number;
  /** The query of the first redirect that carries the sign-in's state. */
  next: Promise<URLSearchParams>;
  close(): void;
}

/** The port of an earlier redirect address, or 0. */
export function portOf(address: string): number {
  const url = URL.parse(address);
  return url?.hostname === HOST ? Number(url.port) : 0;
}

function page(title: string, text: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  body { max-width: 26rem; margin: 18vh auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; color: #1d2023; background: #fafbf8; }
  h1 { font-size: 1.5rem; }
</style>
<h1>${title}</h1>
<p>${text}</p>
</html>`;
}

const CONNECTED = page('Connected', 'You can close this tab and go back to Dorvane.');
const NOT_CONNECTED = page(
  'Not connected',
  'The sign-in did not finish. You can close this tab and try again in Dorvane.',
);

function listen(server: Server, port: number): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', reject).listen(port, HOST, () => {
      server.off('error', reject);
      resolve();
    });
  });
}

/**
 * Takes another port when the wanted one is not free. Any page and any program can call this server, and one that does
 * not know `state` ends nothing.
 */
export async function openLoopback(
  state: string,
  port = 0,
  { timeoutMs = SIGN_IN_TIMEOUT_MS, signal }: { timeoutMs?: number; signal?: AbortSignal } = {},
): Promise<LoopbackRedirect> {
  const arrived = Promise.withResolvers<URLSearchParams>();
  // Whoever closes the server early does not wait for it.
  arrived.promise.catch(() => {});
  const server = createServer((request, response) => {
    const url = URL.parse(request.url ?? '', `http://${HOST}`);
    if (request.method !== 'GET' || url?.pathname !== CALLBACK_PATH) {
      response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
      return;
    }
    const isOurs = isSameSecret(state, url.searchParams.get('state') ?? '');
    response.writeHead(200, {
      'content-type': 'text/html; charset=utf-8',
      'cache-control': 'no-store',
      'referrer-policy': 'no-referrer',
      connection: 'close',
    });
    if (!isOurs) return void response.end(NOT_CONNECTED);
    response.end(url.searchParams.has('error') ? NOT_CONNECTED : CONNECTED, close);
    arrived.resolve(url.searchParams);
  });
  const giveUp = (error: OAuthError) => {
    arrived.reject(error);
    close();
  };
  const timer = setTimeout(
    () => giveUp(new OAuthError(said('The sign-in took too long. Try again.'), 'timeout')),
    timeoutMs,
  ).unref();
  const onAbort = () => giveUp(new OAuthError(said('The sign-in was cancelled.'), 'cancelled'));
  signal?.addEventListener('abort', onAbort);

  function close(): void {
    clearTimeout(timer);
    signal?.removeEventListener('abort', onAbort);
    server.close();
    server.closeIdleConnections();
  }

  try {
    await listen(server, port).catch(() => listen(server, 0));
  } catch (error) {
    close();
    throw error;
  }
  const address = server.address();
  const opened = typeof address === 'object' && address ? address.port : 0;
  return {
    redirectUri: `http://${HOST}:${opened}${CALLBACK_PATH}`,
    port: opened,
    next: arrived.promise,
    close,
  };
}
