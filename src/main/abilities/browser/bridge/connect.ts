// Pairing by account: the extension asks, the user agrees, and it gets a session token to say hello with.
import { platform } from '../../../../platform/current.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { BrowserId } from '../../../../shared/browser/browsers.ts';
import type { ConnectRefusal } from '../../../../shared/browser/protocol.ts';
import { logger } from '../../../core/log/logger.ts';
import { browserArmedUntil, closeConnectWindow, noteAttempt, timesDeclined } from '../pairing/attempts.ts';
import { decideConnect } from '../pairing/decisions.ts';
import { extensionIdFromOrigin } from '../pairing/extension-ids.ts';
import { issuePairing } from '../pairing/ledger.ts';
import { ownExtensionIds } from '../pairing/own-extension.ts';
import { readLedger, writeLedger } from '../pairing/stored.ts';
import type { WsConnection } from '../socket/connection.ts';
import { say } from './helpers-present.ts';

const log = logger('bridge');

interface PairingAccount {
  id: string;
  email: string;
}

/** Who asks: the path of a program that this user runs, and which browser it is. */
export interface AskingProgram {
  path: string;
  browser: BrowserId | null;
}

export interface PairingHost {
  account(): PairingAccount | null;
  /** True when the user agrees. The signal takes the question away. */
  prompt(about: { email: string; program: AskingProgram | null }, signal: AbortSignal): Promise<boolean>;
  /** Null where nothing can tell. */
  programAt(peerPort: number | undefined): Promise<AskingProgram | null>;
}

const host = new Slot<PairingHost>('browserPairing');
/** Who waits for the user's answer. A question whose asker has gone leaves room for the next. */
let asking: WsConnection | undefined;
/** Each look-up starts programs, and anybody can ask for one. */
const lookUp = oneAtATime();

export function configureBrowserPairing(callbacks: PairingHost): Unsubscribe {
  return host.fill(callbacks);
}

export function pairingAccount(): PairingAccount | null {
  return host.current?.account() ?? null;
}

function deny(connection: WsConnection, reason: ConnectRefusal): void {
  noteAttempt(reason, connection.data);
  say(connection, { type: 'connect-denied', reason });
  connection.close();
}

async function askUser(
  connection: WsConnection,
  about: Parameters<PairingHost['prompt']>[0],
): Promise<boolean> {
  say(connection, { type: 'connect-pending' });
  asking = connection;
  try {
    return (await host.current?.prompt(about, connection.ended)) ?? false;
  } catch (error) {
    log.error('the connect prompt failed:', error);
    return false;
  } finally {
    if (asking === connection) asking = undefined;
  }
}

export async function answerConnect(connection: WsConnection): Promise<void> {
  const { origin } = connection.data;
  const { id: accountId = '', email = '' } = pairingAccount() ?? {};
  const decide = (isOwnBrowser: boolean) =>
    decideConnect({
      origin,
      allowed: ownExtensionIds(),
      accountId,
      now: Date.now(),
      armedUntil: browserArmedUntil(),
      isOwnBrowser,
      askInFlight: asking?.open === true,
      canAsk: platform().dialogs.isSupported(),
      timesDeclined: timesDeclined(),
    });
  let decision = decide(true);
  let program: AskingProgram | null = null;
  if (decision.kind !== 'deny') {
    program = (await lookUp(() => host.current?.programAt(connection.data.peerPort))) ?? null;
    if (!connection.open) return;
    decision = decide(Boolean(program?.browser));
  }
  if (decision.kind === 'deny') {
    log.warn(`connect request refused (${decision.reason}) from ${JSON.stringify(origin)}`);
    return deny(connection, decision.reason);
  }

  const approved = decision.kind === 'approve-now' || (await askUser(connection, { email, program }));
  if (!connection.open) return;
  if (!approved) return deny(connection, 'declined');

  closeConnectWindow();
  const extensionId = extensionIdFromOrigin(origin) ?? '';
  const { ledger, token } = issuePairing(readLedger(), { extensionId, accountId, now: Date.now() });
  writeLedger(ledger);
  noteAttempt('paired', connection.data);
  log.info(`Chrome connected by account (extension ${extensionId.slice(0, 6)}…)`);
  say(connection, { type: 'paired', session: token, email });
}
