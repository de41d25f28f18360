// The key of this installation, kept in "sealing.key" under the operating system's protection.
// Losing it loses everything that was sealed, so an existing key file is never overwritten.
import { randomBytes } from 'node:crypto';
import { platform } from '../../../platform/current.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { logger } from '../log/logger.ts';
import { OWNER_ONLY, readWhole, setAside, writeFileAtomic } from './atomic-file.ts';
import { dataPath } from './data-folder.ts';

const log = logger('sealed');

export const KEY_BYTES = 32;

let state: { file: string; key: Buffer | null; warned: Set<string> } | undefined;

function warnOnce(message: string): void {
  if (state?.warned.has(message)) return;
  state?.warned.add(message);
  log.warn(message);
}

/** Null while there can be none. That is not remembered: the next call tries again. */
export function installKey(): Buffer | null {
  const file = dataPath('sealing.key');
  if (state?.file !== file) state = { file, key: null, warned: new Set() };
  state.key ??= canEncrypt() ? loadKey(file) : null;
  return state.key;
}

export function canEncrypt(): boolean {
  return orElse(() => platform().encryption.isAvailable(), false);
}

function loadKey(file: string): Buffer | null {
  let stored: Buffer | undefined;
  try {
    stored = readWhole(file);
  } catch (error) {
    warnOnce(`the install key cannot be read at the moment: ${errorMessage(error)}`);
    return null;
  }
  if (!stored) return createKey(file);
  try {
    const key = Buffer.from(platform().encryption.decrypt(stored), 'base64');
    if (key.length === KEY_BYTES) return key;
  } catch {
    warnOnce('the install key could not be read on this account — starting a new one');
  }
  return createKey(file);
}

function createKey(file: string): Buffer | null {
  try {
    const key = randomBytes(KEY_BYTES);
    const stored = platform().encryption.encrypt(key.toString('base64'));
    // An old key that this account cannot open may still open on the account that made it.
    writeFileAtomic(file, stored, {
      mode: OWNER_ONLY,
      temporary: `${file}.tmp`,
      beforeReplace: () => setAside(file),
    });
    return key;
  } catch (error) {
    log.warn(`could not create the install key: ${errorMessage(error)}`);
    return null;
  }
}
