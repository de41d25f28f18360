// Judging a hello: its token, where the extension was installed from, and whether it becomes the helper.
import { platform } from '../../../../platform/current.ts';
import { asList, asString, asStrings, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { isBrowserId } from '../../../../shared/browser/browsers.ts';
import { extensionNeedsReload } from '../../../../shared/browser/extension-version.ts';
import { browserFromHeaders } from '../../../../shared/browser/recognise.ts';
import { logger } from '../../../core/log/logger.ts';
import { noteAttempt } from '../pairing/attempts.ts';
import { extensionIdFromOrigin } from '../pairing/extension-ids.ts';
import { verifyAndRotate } from '../pairing/ledger.ts';
import { storeListing, tellToReinstall } from '../pairing/store-listing.ts';
import { isBridgeToken, readLedger, writeLedger } from '../pairing/stored.ts';
import type { WsConnection } from '../socket/connection.ts';
import { clearReconnectGiveUp } from './commands.ts';
import { pairingAccount } from './connect.ts';
import { browserEvents, pairedHelpers, say } from './helpers-present.ts';

const log = logger('bridge');

const MAX_CAPS = 20;

/** Null for a refusal. Otherwise what the welcome carries. */
type Admission = { session?: string } | null;

const accepted = new WeakSet<WsConnection>();

/** True for a probe too, which is never among the paired helpers. */
export function isAccepted(connection: WsConnection): boolean {
  return accepted.has(connection);
}

function checkSession(connection: WsConnection, session: string): Admission {
  const verdict = verifyAndRotate(readLedger(), session, {
    extensionId: extensionIdFromOrigin(connection.data.origin),
    accountId: pairingAccount()?.id ?? null,
    now: Date.now(),
  });
  writeLedger(verdict.ledger);
  if (verdict.ok) return { session: verdict.next };
  log.warn(`rejected a session token (${verdict.reason})`);
  noteAttempt('session-rejected', connection.data, verdict.reason);
  say(connection, { type: 'session-rejected', reason: verdict.reason });
  return null;
}

function checkCode(connection: WsConnection, token: string): Admission {
  if (isBridgeToken(token)) return {};
  log.warn('rejected a connection that did not present the pairing token');
  noteAttempt('token-rejected', connection.data);
  return null;
}

function sendToStore(connection: WsConnection, install: string, storeUrl: string): void {
  const kind = JSON.stringify(install || 'a folder copy');
  log.warn(`refused an extension installed as ${kind} — the Chrome Web Store copy is required`);
  noteAttempt('not-from-store', connection.data);
  say(connection, { type: 'session-rejected', reason: 'install-from-store', storeUrl });
  connection.close();
  tellToReinstall(storeUrl);
}

function logVersion(version: string): void {
  const own = platform().app.version;
  // A manifest's version can hold only numbers.
  const ownAsManifest = [own, own.replace(/-beta\.(\d+)$/, '.$1'), own.split('-')[0]];
  const shown = version || 'unknown version';
  if (ownAsManifest.includes(version) || !extensionNeedsReload(version)) {
    return log.info(`Chrome extension paired (${shown})`);
  }
  log.warn(
    `Chrome extension paired but it is ${shown} and this app is ${own}. Reload it from chrome://extensions — an old copy answers 'unknown command' for anything added since.`,
  );
}

function enrol(connection: WsConnection, hello: UnknownRecord): void {
  const { userAgent, clientHints, peerPort } = connection.data;
  const version = asString(hello.version);
  noteAttempt('paired', connection.data);
  pairedHelpers.set(connection, {
    version,
    caps: asStrings(asList(hello.caps).slice(0, MAX_CAPS)),
    browser: isBrowserId(hello.browser) ? hello.browser : browserFromHeaders(userAgent, clientHints),
    peerPort,
  });
  logVersion(version);
  clearReconnectGiveUp();
  browserEvents.emit('connected', null);
}

export async function answerHello(connection: WsConnection, hello: UnknownRecord): Promise<void> {
  const session = asString(hello.session);
  const admission = session
    ? checkSession(connection, session)
    : checkCode(connection, asString(hello.token));
  if (!admission) return connection.close();

  const storeUrl = platform().app.isPackaged && hello.install !== 'normal' ? await storeListing() : null;
  if (storeUrl) return sendToStore(connection, asString(hello.install), storeUrl);
  if (!connection.open) return;

  accepted.add(connection);
  connection.admit();
  say(connection, { type: 'welcome', ...admission });
  if (hello.probe === true) log.info("token checked by the extension's options page");
  else enrol(connection, hello);
}
