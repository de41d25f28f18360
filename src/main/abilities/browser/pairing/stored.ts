// What pairing keeps on disk: this install's pairing code, and the ledger.
import { randomBytes } from 'node:crypto';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY, readWhole, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isSameSecret } from '../../../core/store/digest.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { type Ledger, parseLedger } from './ledger.ts';

const log = logger('bridge');

const TOKEN_FILE = 'browser-bridge-token';
const LEDGER_FILE = 'browser-pairings.json';
const MIN_TOKEN_LENGTH = 16;

const kept = new KeptState<Ledger>(LEDGER_FILE, parseLedger, { mode: OWNER_ONLY });

function newToken(): string {
  return randomBytes(24).toString('base64url');
}

/** The pairing code. It is read at every use, so deleting its file makes a new one. Throws while it cannot be read. */
export function bridgeToken(): string {
  const stored = readWhole(dataPath(TOKEN_FILE))?.toString().trim() ?? '';
  if (stored.length >= MIN_TOKEN_LENGTH) return stored;
  const token = newToken();
  try {
    writeFileAtomic(dataPath(TOKEN_FILE), token, { mode: OWNER_ONLY });
  } catch (error) {
    log.error('could not save the pairing token:', error);
  }
  return token;
}

export function isBridgeToken(presented: string): boolean {
  return isSameSecret(bridgeToken(), presented);
}

export function readLedger(): Ledger {
  return kept.current;
}

/** The change holds for this run even when it cannot be saved now. */
export function writeLedger(ledger: Ledger): void {
  kept.note(() => ledger);
}
