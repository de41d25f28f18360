// Private content on disk, encrypted and authenticated with AES-256-GCM under the install key:
//
//   "DVS1" | IV (12 bytes) | tag (16 bytes) | ciphertext
//
// Nothing falls back to plain storage. A process that has no install key is handed a derived one. A damaged file is set
// aside before another takes its place; reading one that cannot be read now throws, and nothing takes its place.
import { createCipheriv, createDecipheriv, hkdfSync } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { orElse } from '../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { logger } from '../log/logger.ts';
import { pacer } from '../process/pacer.ts';
import {
  KeyShutNow,
  makeRoom,
  markUnreadable,
  noteFailedWrite,
  OWNER_ONLY,
  readWhole,
  renameInTime,
  UnreadableNow,
  writeFileAtomic,
} from './atomic-file.ts';
import { canEncrypt, installKey, isKeyShut, KEY_BYTES, openingKeys, sealingKey } from './install-key.ts';
import type { StoredJsonOptions } from './stored-json.ts';
import { readKept, writeKept } from './kept-file.ts';
import { fewRandomBytes } from './random-bytes.ts';
import { temporaryNameOf } from './temporary-name.ts';

const log = logger('sealed');

const CIPHER = 'aes-256-gcm';
const MAGIC = Buffer.from('DVS1');
const IV_BYTES = 12;
const TAG_BYTES = 16;
const TAG_OFFSET = MAGIC.length + IV_BYTES;
/** What `looksSealed` needs of a file. */
export const SEALED_HEAD_BYTES = TAG_OFFSET + TAG_BYTES;

const SLICE_BYTES = 256 * 1024;
/** The same in every installation. Changing it changes every derived key. */
const HKDF_SALT = 'dorvane-sealed-v1';

export function canSealFiles(): boolean {
  return sealingKey() !== null;
}

export function looksSealed(bytes: Uint8Array): boolean {
  return bytes.length >= SEALED_HEAD_BYTES && MAGIC.equals(bytes.subarray(0, MAGIC.length));
}

/** For a large file that is saved often: sealing it in one piece copies it three times. */
function sealInPieces(content: Uint8Array | string, key = sealingKey()): Buffer[] | null {
  if (!key) return null;
  const iv = fewRandomBytes(IV_BYTES);
  const cipher = createCipheriv(CIPHER, key, iv);
  const bytes = typeof content === 'string' ? Buffer.from(content) : content;
  const ciphertext: Buffer[] = [];
  for (let at = 0; at < bytes.length; at += SLICE_BYTES)
    ciphertext.push(cipher.update(bytes.subarray(at, at + SLICE_BYTES)));
  ciphertext.push(cipher.final());
  return [Buffer.concat([MAGIC, iv, cipher.getAuthTag()]), ...ciphertext];
}

export function sealBuffer(content: Uint8Array | string, key = sealingKey()): Buffer | null {
  const pieces = sealInPieces(content, key);
  return pieces && Buffer.concat(pieces);
}

function decipherFor(bytes: Uint8Array, key: Buffer) {
  const decipher = createDecipheriv(CIPHER, key, bytes.subarray(MAGIC.length, TAG_OFFSET));
  return decipher.setAuthTag(bytes.subarray(TAG_OFFSET, SEALED_HEAD_BYTES));
}

function unsealWith(bytes: Uint8Array, key: Buffer): Buffer | null {
  return orElse(() => {
    const decipher = decipherFor(bytes, key);
    return Buffer.concat([decipher.update(bytes.subarray(SEALED_HEAD_BYTES)), decipher.final()]);
  }, null);
}

/** Null for anything that is damaged, foreign or tampered with. */
export function unsealBuffer(bytes: Uint8Array, keys: Iterable<Buffer> = openingKeys()): Buffer | null {
  if (!looksSealed(bytes)) return null;
  for (const key of keys) {
    const content = unsealWith(bytes, key);
    if (content) return content;
  }
  return null;
}

/** Throws when it could not be written; the previous file is then untouched. False when this computer protects no key. */
export function replaceSealedFile(
  file: string,
  content: Uint8Array | string,
  { hasNoCopy = false }: Pick<StoredJsonOptions, 'hasNoCopy'> = {},
): boolean {
  const sealed = sealInPieces(content);
  if (!sealed && isKeyShut()) throw new KeyShutNow();
  // The key can be made in a moment.
  if (!sealed && canEncrypt()) throw new UnreadableNow();
  if (!sealed) return false;
  const write = hasNoCopy ? writeFileAtomic : writeKept;
  write(file, sealed, { mode: OWNER_ONLY });
  return true;
}

/** For what serves the work of the moment: a failure is no more than a missing key, and there is no second copy. */
export function writeSealedFile(file: string, content: Uint8Array | string): boolean {
  try {
    return replaceSealedFile(file, content, { hasNoCopy: true });
  } catch (error) {
    log.warn(`could not write a sealed file: ${errorMessage(error)}`);
    return false;
  }
}

/**
 * The content of a file whose bytes were just read, or of its second copy. Null when both are damaged; throws while the
 * key that they may need is shut.
 */
export function openSealed(file: string, bytes: Buffer | undefined): Buffer | null {
  const open = (sealed: Buffer) => {
    const content = unsealBuffer(sealed);
    if (!content && looksSealed(sealed) && isKeyShut()) throw markUnreadable(file, new KeyShutNow());
    return content ?? undefined;
  };
  return readKept(file, open, bytes) ?? null;
}

/** Null when it is missing or damaged. Throws while it cannot be read. */
export function readSealedFile(file: string): Buffer | null {
  return openSealed(file, readWhole(file));
}

export function readSealedText(file: string): string | null {
  return readSealedFile(file)?.toString('utf8') ?? null;
}

/** `writeSealedFile` for many megabytes, given in small pieces: it never holds the event loop for long. */
export async function writeSealedGently(file: string, pieces: Iterable<string>): Promise<boolean> {
  const key = sealingKey();
  if (!key) return false;
  const iv = fewRandomBytes(IV_BYTES);
  const cipher = createCipheriv(CIPHER, key, iv);
  const pace = pacer();
  const ciphertext: Buffer[] = [];
  for (const piece of pieces) {
    ciphertext.push(cipher.update(piece));
    await pace();
  }
  ciphertext.push(cipher.final());
  // The same file may be written twice at a time.
  const temporary = temporaryNameOf(`${file}.${iv.toString('hex')}`);
  try {
    await fs.promises.mkdir(path.dirname(file), { recursive: true });
    // Written piece by piece: joining them would be one long hold.
    const sealed = [MAGIC, iv, cipher.getAuthTag(), ...ciphertext];
    await fs.promises.writeFile(temporary, sealed, { mode: OWNER_ONLY, flush: true });
    makeRoom(file);
    await renameInTime(temporary, file);
    return true;
  } catch (error) {
    log.warn(`could not write a sealed file: ${errorMessage(error)}`);
    noteFailedWrite(error);
    await fs.promises.rm(temporary, { force: true }).catch(() => {});
    return false;
  }
}

async function unsealGentlyWith(bytes: Uint8Array, key: Buffer): Promise<Buffer | null> {
  const decipher = decipherFor(bytes, key);
  const pace = pacer();
  const content = Buffer.alloc(bytes.length - SEALED_HEAD_BYTES);
  for (let at = 0; at < content.length; at += SLICE_BYTES) {
    decipher
      .update(bytes.subarray(SEALED_HEAD_BYTES + at, SEALED_HEAD_BYTES + at + SLICE_BYTES))
      .copy(content, at);
    await pace();
  }
  try {
    decipher.final();
    return content;
  } catch {
    return null;
  }
}

/** `unsealBuffer` for many megabytes. Throws while the key that they may need is shut. */
export async function unsealGently(bytes: Uint8Array): Promise<Buffer | null> {
  if (!looksSealed(bytes)) return null;
  for (const key of openingKeys()) {
    const content = await unsealGentlyWith(bytes, key);
    if (content) return content;
  }
  if (isKeyShut()) throw new KeyShutNow();
  return null;
}

/** A key of its own for each purpose ("graph/body"), for a feature or a process that does its own encryption. */
export function deriveKey(purpose: string): Buffer | null {
  const key = installKey();
  return key && Buffer.from(hkdfSync('sha256', key, HKDF_SALT, `dorvane/${purpose}`, KEY_BYTES));
}
