// The two minutes after Connect is pressed, and the last time that anything tried to pair.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { PairingAttempt, PairingOutcome } from '../../../../shared/browser/helper-status.ts';
import { browserFromHeaders } from '../../../../shared/browser/recognise.ts';
import type { Peer } from '../socket/connection.ts';
import { extensionIdFromOrigin } from './extension-ids.ts';

const ARM_FOR_MS = 2 * MINUTE_MS;

let armedAt = 0;
let armedUntil = 0;
let lastAttempt: PairingAttempt | null = null;

/** The next request to connect is approved without a question. */
export function armBrowserConnect(): void {
  armedAt = Date.now();
  armedUntil = armedAt + ARM_FOR_MS;
}

export function closeConnectWindow(): void {
  armedUntil = 0;
}

export function browserArmedAt(): number {
  return armedAt;
}

export function browserArmedUntil(): number {
  return armedUntil;
}

export function noteAttempt(
  outcome: PairingOutcome,
  { origin = '', userAgent = '', clientHints = '' }: Partial<Peer>,
  detail?: string,
): void {
  lastAttempt = {
    at: Date.now(),
    outcome,
    extensionId: extensionIdFromOrigin(origin),
    browser: browserFromHeaders(userAgent, clientHints),
    ...(detail && { detail }),
  };
}

export function lastPairingAttempt(): PairingAttempt | null {
  return lastAttempt;
}

export function forgetAttempts(): void {
  armedAt = 0;
  armedUntil = 0;
  lastAttempt = null;
}
