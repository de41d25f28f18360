// What pairing keeps on disk: this install's pairing code, and the ledger.
import { randomBytes } from 'node:crypto';
import fs from 'node:fs';
import { isRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isSameSecret } from '../../../core/store/digest.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { type Ledger, parseLedger } from './ledger.ts';

const log = logger('bridge');

const TOKEN_FILE = 'browser-bridge-token';
const LEDGER_FILE = 'browser-pairings.json';
const MIN_TOKEN_LENGTH = 16;

let loaded: { file: string; ledger: Ledger } | undefined;

function newToken(): string {
  return randomBytes(24).toString('base64url');
}

function storedToken(): string {
  try {
    return fs.readFileSync(dataPath(TOKEN_FILE), 'utf8').trim();
  } catch {
    return '';
  }
}

/** The pairing code. It is read at every use, so deleting its file makes a new one. */
export function bridgeToken(): string {
  const stored = storedToken();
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
  const file = dataPath(LEDGER_FILE);
  if (loaded?.file !== file) loaded = { file, ledger: parseLedger(readStoredJson(file, isRecord)) };
  return loaded.ledger;
}

/** The change holds for this run even when it cannot be saved. */
export function writeLedger(ledger: Ledger): void {
  loaded = { file: dataPath(LEDGER_FILE), ledger };
  try {
    writeStoredJson(loaded.file, ledger, { mode: OWNER_ONLY });
  } catch (error) {
    log.error('could not save browser pairings:', error);
  }
}
