// String encryption under a random key. The desktop's secret service keeps the key; where there is none, a file
// that only the user can read does. The first byte of what is encrypted says which, since a service can come later.
import { execFile, spawnSync } from 'node:child_process';
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { lazy } from '../../../shared/basics/lazy.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import type { Encryption } from '../../encryption.ts';

const CIPHER = 'aes-256-gcm';
const KEY_BYTES = 32;
const IV_END = 13;
const TAG_END = 29;
const IN_FILE = 1;
const IN_SERVICE = 2;
/** For what never asks the user anything. */
const ANSWER_MS = 3 * SECOND_MS;
const LOOK_AGAIN_MS = 2 * SECOND_MS;

const DEFAULT_KEYRING = [
  '--dest',
  'org.freedesktop.secrets',
  '--object-path',
  '/org/freedesktop/secrets/aliases/default',
];
const IS_LOCKED = [
  '--method',
  'org.freedesktop.DBus.Properties.Get',
  'org.freedesktop.Secret.Collection',
  'Locked',
];

/** Null when it did not go well. */
function output(program: string, args: readonly string[], input = ''): string | null {
  const { status, stdout } = spawnSync(program, args, { input, encoding: 'utf8', timeout: ANSWER_MS });
  return status === 0 ? stdout : null;
}

const isKeyringOpen = () =>
  output('gdbus', ['call', '--session', ...DEFAULT_KEYRING, ...IS_LOCKED])?.includes('false') ?? false;

/**
 * The key in the keyring, or undefined while there is none to be had. The program never stands still for the user to
 * unlock the keyring: that is asked for beside it, once, and the key is there from then on.
 */
function keyringKey(userData: string): () => Buffer | undefined {
  const attributes = ['application', 'dorvane', 'folder', userData];
  const marker = path.join(userData, 'encryption.in-keyring');
  let key: Buffer | undefined;

  /** A search finds what a locked keyring holds, but not its secret, and asks the user nothing. */
  function take(found: string | null): void {
    const secret = /^secret = (.+)$/m.exec(found ?? '')?.[1];
    if (secret) key = Buffer.from(secret, 'base64');
  }

  /** Without a limit: the user may be away from the desk. */
  function askBeside(args: string[], done: (output: string | null) => void, input = ''): void {
    const child = execFile('secret-tool', [...args, ...attributes], (error, stdout) =>
      done(error ? null : stdout),
    );
    child.stdin?.on('error', () => {}).end(input);
    child.unref();
  }

  function lookAgain(): void {
    if (key) return;
    setTimeout(() => {
      askBeside(['search'], (found) => {
        take(found);
        lookAgain();
      });
    }, LOOK_AGAIN_MS).unref();
  }

  function makeKey(): void {
    const made = randomBytes(KEY_BYTES);
    const store = ['store', '--label=Dorvane'];
    const keep = (stored: string | null) => {
      if (stored === null) return;
      writeFileSync(marker, '');
      key = made;
    };
    if (isKeyringOpen()) keep(output('secret-tool', [...store, ...attributes], made.toString('base64')));
    else askBeside(store, keep, made.toString('base64'));
  }

  const begin = lazy(() => {
    if (!process.env.DBUS_SESSION_BUS_ADDRESS?.startsWith('unix:')) return;
    const found = output('secret-tool', ['search', ...attributes]);
    take(found);
    if (key) return;
    // The key in a keyring that is locked, silent or not there yet must never be replaced.
    if (!found && !existsSync(marker)) return found === null ? undefined : makeKey();
    askBeside(['lookup'], () => {});
    lookAgain();
  });
  return () => {
    begin();
    return key;
  };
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
  const serviceKey = keyringKey(userData);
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
