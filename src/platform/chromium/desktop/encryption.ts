// String encryption under a random key. The desktop's secret service keeps the key; where there is none, a file
// that only the user can read does. The first byte of what is encrypted says which, since a service can come later.
import { spawnSync } from 'node:child_process';
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { lazy } from '../../../shared/basics/lazy.ts';
import type { Encryption } from '../../encryption.ts';

const CIPHER = 'aes-256-gcm';
const KEY_BYTES = 32;
const IV_END = 13;
const TAG_END = 29;
const IN_FILE = 1;
const IN_SERVICE = 2;
/** Long enough for the user to unlock the keyring. */
const SERVICE_TIMEOUT_MS = 60_000;

function keyFromService(userData: string): Buffer | undefined {
  if (!process.env.DBUS_SESSION_BUS_ADDRESS?.startsWith('unix:')) return undefined;
  const attributes = ['application', 'dorvane', 'folder', userData];
  const secretTool = (args: string[], input = '') =>
    spawnSync('secret-tool', [...args, ...attributes], {
      input,
      encoding: 'utf8',
      timeout: SERVICE_TIMEOUT_MS,
    });

  const found = secretTool(['lookup']);
  if (found.status === 0) return Buffer.from(found.stdout, 'base64');
  // A keyring that stays locked answers as if it held nothing. The key in it must never be replaced.
  const marker = path.join(userData, 'encryption.in-keyring');
  if (existsSync(marker)) return undefined;
  const key = randomBytes(KEY_BYTES);
  if (secretTool(['store', '--label=Dorvane'], key.toString('base64')).status !== 0) return undefined;
  writeFileSync(marker, '');
  return key;
}

function keyFromFile(userData: string): Buffer {
  const file = path.join(userData, 'encryption.key');
  // A crash can cut the file short. Nothing could be encrypted with it ever again.
  if (existsSync(file) && statSync(file).size !== KEY_BYTES) renameSync(file, `${file}.damaged`);
  if (!existsSync(file))
    writeFileSync(file, randomBytes(KEY_BYTES), { mode: 0o600, flag: 'wx', flush: true });
  return readFileSync(file);
}

export function createEncryption(userData: string): Encryption {
  const serviceKey = lazy(() => keyFromService(userData));
  const fileKey = lazy(() => keyFromFile(userData));

  function keyIn(place: number | undefined): Buffer {
    const key = place === IN_SERVICE ? serviceKey() : place === IN_FILE ? fileKey() : undefined;
    if (!key) throw new Error('The key that this was encrypted with is not available.');
    return key;
  }

  return {
    isAvailable() {
      try {
        return (serviceKey() ?? fileKey()).length === KEY_BYTES;
      } catch {
        return false;
      }
    },
    encrypt(text) {
      const place = serviceKey() ? IN_SERVICE : IN_FILE;
      const iv = randomBytes(IV_END - 1);
      const cipher = createCipheriv(CIPHER, keyIn(place), iv);
      const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
      return Buffer.concat([Buffer.of(place), iv, cipher.getAuthTag(), body]);
    },
    decrypt(bytes) {
      const decipher = createDecipheriv(CIPHER, keyIn(bytes[0]), bytes.subarray(1, IV_END), {
        authTagLength: TAG_END - IV_END,
      });
      decipher.setAuthTag(bytes.subarray(IV_END, TAG_END));
      return Buffer.concat([decipher.update(bytes.subarray(TAG_END)), decipher.final()]).toString('utf8');
    },
  };
}
