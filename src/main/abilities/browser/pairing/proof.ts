// The program may not be running, and then any other can take its port. So the helper has whoever answers there prove
// that it knows their common secret before it says the secret itself.
import { createHmac } from 'node:crypto';
import { sha256Hex } from '../../../core/store/digest.ts';
import { bridgeToken, readLedger } from './stored.ts';

const NONCE = /^[\da-f]{32,128}$/;

/** One proof for each secret that this helper may hold. Null for a challenge that is none. */
export function proofsFor(nonce: string, extensionId: string | null): string[] | null {
  if (!NONCE.test(nonce)) return null;
  const pairings = readLedger().pairings.filter((pairing) => pairing.extensionId === extensionId);
  const hashes = [
    sha256Hex(bridgeToken()),
    ...pairings.flatMap(({ current, previous }) => (previous ? [current, previous] : [current])),
  ];
  return hashes.map((hash) => createHmac('sha256', hash).update(nonce).digest('hex'));
}
