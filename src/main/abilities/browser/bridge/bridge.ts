// The program's end of the link to the helper: listening, who may come in, and where each message goes.
import type { IncomingMessage } from 'node:http';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { asRecord, parseJson, toText } from '../../../../shared/basics/records.ts';
import { pause } from '../../../agent/tools/pause.ts';
import { BRIDGE_PORT } from '../../../../shared/browser/protocol.ts';
import { logger } from '../../../core/log/logger.ts';
import { forgetAttempts, noteAttempt } from '../pairing/attempts.ts';
import { extensionIdFromOrigin } from '../pairing/extension-ids.ts';
import { revokeAll } from '../pairing/ledger.ts';
import { proofsFor } from '../pairing/proof.ts';
import { forgetStoreListing } from '../pairing/store-listing.ts';
import { bridgeToken, readLedger, writeLedger } from '../pairing/stored.ts';
import type { WsConnection } from '../socket/connection.ts';
import { createWsServer, type WsServer } from '../socket/ws-server.ts';
import { abandonCommands, failPendingCommands, takeAnswer } from './commands.ts';
import { answerConnect } from './connect.ts';
import { answerHello, isAccepted } from './hello.ts';
import { browserEvents, isBrowserConnected, pairedHelpers, say } from './helpers-present.ts';

const log = logger('bridge');

const RETRY_EVERY_MS = 3000;
const RETRY_FOR_MS = 120_000;
/** Until it is let in, a client has only a few short things to say. Some that send more would fill the memory. */
const STRANGER_BYTES = 64 * 1024;
const LOOPBACK_PEERS = ['127.0.0.1', '::ffff:127.0.0.1'];

let server: WsServer | undefined;
/** There from a start until the stop, or until listening is given up. */
let wanted: AbortController | undefined;
const askedToConnect = new WeakSet<WsConnection>();

/** `DORVANE_BRIDGE_PORT` lets several copies run at once; 0 takes any free port. */
export function bridgePort(): number {
  const named = process.env.DORVANE_BRIDGE_PORT ?? '';
  return server?.port ?? (/^\d+$/.test(named) ? Number(named) : BRIDGE_PORT);
}

/** A browser sets the Origin itself, so no web page can pass for an extension. */
function verify({ socket: { remoteAddress = '' }, headers: { origin = '' } }: IncomingMessage): boolean {
  if (!LOOPBACK_PEERS.includes(remoteAddress)) {
    log.warn(`refused a connection from ${remoteAddress}`);
    return false;
  }
  if (origin.startsWith('chrome-extension://')) return true;
  log.warn(`refused a connection from origin ${JSON.stringify(origin)}`);
  noteAttempt('refused-origin', { origin });
  return false;
}

function onMessage(connection: WsConnection, text: string): void {
  const parsed = parseJson(text);
  if (parsed === undefined) return;
  const message = asRecord(parsed);
  const report = (error: unknown) => log.error('message handler threw:', error);

  if (isAccepted(connection)) {
    if (message.type === 'event') browserEvents.emit(toText(message.name), message.data);
    else takeAnswer(message);
  } else if (message.type === 'connect') {
    if (askedToConnect.has(connection)) return;
    askedToConnect.add(connection);
    answerConnect(connection).catch(report);
  } else if (message.type === 'prove') {
    const proofs = proofsFor(toText(message.nonce), extensionIdFromOrigin(connection.data.origin));
    if (proofs) say(connection, { type: 'proof', proofs });
  } else if (message.type === 'hello') {
    answerHello(connection, message).catch(report);
  } else {
    log.warn('rejected a connection that did not say hello first');
    connection.close();
  }
}

function onClose(connection: WsConnection): void {
  if (!pairedHelpers.delete(connection) || isBrowserConnected()) return;
  log.info('Chrome extension disconnected');
  failPendingCommands('the browser disconnected');
  browserEvents.emit('disconnected', null);
}

function onConnection(): void {
  log.info('a client connected — waiting for the pairing token');
}

/** False when it should be tried again. */
async function listen(stopped: AbortSignal): Promise<boolean> {
  const token = bridgeToken();
  try {
    const started = await createWsServer({
      port: bridgePort(),
      strangerBytes: STRANGER_BYTES,
      verify,
      onConnection,
      onMessage,
      onClose,
    });
    if (stopped.aborted) {
      started.close();
    } else {
      server = started;
      log.info(`listening on 127.0.0.1:${started.port} — pairing token ${token.slice(0, 4)}…`);
    }
    return true;
  } catch (error) {
    const inUse = errorCode(error) === 'EADDRINUSE' ? ' — another copy of the app still has it' : '';
    log.warn(`could not listen on 127.0.0.1:${bridgePort()}${inUse}:`, error);
    return false;
  }
}

/** After an update the copy that is leaving may hold the port for a while. */
async function keepTrying(stopped: AbortSignal): Promise<void> {
  const deadline = Date.now() + RETRY_FOR_MS;
  for (;;) {
    await pause(RETRY_EVERY_MS, stopped);
    if (stopped.aborted) return;
    if (Date.now() > deadline) break;
    if (await listen(stopped)) return;
  }
  wanted = undefined;
  log.error(
    `gave up on 127.0.0.1:${bridgePort()}. The Chrome extension cannot connect, so the agent will work on screen instead of in the page.`,
  );
}

/** Resolves after the first try. Never rejects. */
export async function startBrowserBridge(): Promise<void> {
  if (wanted) return;
  wanted = new AbortController();
  const { signal } = wanted;
  if (!(await listen(signal))) void keepTrying(signal);
}

export function stopBrowserBridge(): void {
  wanted?.abort();
  wanted = undefined;
  abandonCommands();
  server?.close();
  server = undefined;
  forgetAttempts();
  forgetStoreListing();
}

/** Ends every pairing by account. The pairing code stays good. */
export function disconnectBrowser(): void {
  writeLedger(revokeAll(readLedger()));
  for (const connection of pairedHelpers.keys()) {
    say(connection, { type: 'disconnected-by-app' });
    connection.close();
  }
}
