// The two minutes after Connect is pressed, and what came of the attempts to pair.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { PairingAttempt, PairingOutcome } from '../../../../shared/browser/helper-status.ts';
import { browserFromHeaders } from '../../../../shared/browser/recognise.ts';
import type { Peer } from '../socket/connection.ts';
import { extensionIdFromOrigin } from './extension-ids.ts';

const ARM_FOR_MS = 2 * MINUTE_MS;

let armedAt = 0;
let armedUntil = 0;
let lastAttempt: PairingAttempt | null = null;
let declined = 0;

/** The next request to connect is approved without a question. */
export function armBrowserConnect(): void {
  armedAt = Date.now();
  armedUntil = armedAt + ARM_FOR_MS;
  declined = 0;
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

/** How often in a row the user has said no, since Connect was last pressed. */
export function timesDeclined(): number {
  return declined;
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
  if (outcome === 'declined') declined++;
  if (outcome === 'paired') declined = 0;
}

export function lastPairingAttempt(): PairingAttempt | null {
  return lastAttempt;
}

export function forgetAttempts(): void {
  armedAt = 0;
  armedUntil = 0;
  lastAttempt = null;
  declined = 0;
}
