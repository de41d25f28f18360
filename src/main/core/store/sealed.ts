// Private content on disk, encrypted and authenticated with AES-256-GCM under the install key:
//
//   "DVS1" | IV (12 bytes) | tag (16 bytes) | ciphertext
//
// Nothing here throws, and nothing falls back to plain storage. A process that has no install key is handed a derived one.
// A file that could not be opened is set aside before another takes its place.
import { createCipheriv, createDecipheriv, hkdfSync } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { orElse } from '../../../shared/basics/attempt.ts';
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import { logger } from '../log/logger.ts';
import { pacer } from '../process/pacer.ts';
import { OWNER_ONLY, renameInTime, setAside, writeFileAtomic } from './atomic-file.ts';
import { installKey, KEY_BYTES } from './install-key.ts';
import { fewRandomBytes } from './random-bytes.ts';

const log = logger('sealed');

const CIPHER = 'aes-256-gcm';
const MAGIC = Buffer.from('DVS1');
const IV_BYTES = 12;
const TAG_BYTES = 16;
const TAG_OFFSET = MAGIC.length + IV_BYTES;
const HEADER_BYTES = TAG_OFFSET + TAG_BYTES;

const SLICE_BYTES = 256 * 1024;
/** The same in every installation. Changing it changes every derived key. */
const HKDF_SALT = 'dorvane-sealed-v1';

export function canSealFiles(): boolean {
  return installKey() !== null;
}

export function looksSealed(bytes: Uint8Array): boolean {
  return bytes.length >= HEADER_BYTES && MAGIC.equals(bytes.subarray(0, MAGIC.length));
}

/** For a large file that is saved often: sealing it in one piece copies it three times. */
export function sealInPieces(content: Uint8Array | string, key = installKey()): Buffer[] | null {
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

export function sealBuffer(content: Uint8Array | string, key = installKey()): Buffer | null {
  const pieces = sealInPieces(content, key);
  return pieces && Buffer.concat(pieces);
}

function decipherFor(bytes: Uint8Array, key = installKey()) {
  if (!key || !looksSealed(bytes)) return null;
  const decipher = createDecipheriv(CIPHER, key, bytes.subarray(MAGIC.length, TAG_OFFSET));
  return decipher.setAuthTag(bytes.subarray(TAG_OFFSET, HEADER_BYTES));
}

/** Null for anything that is damaged, foreign or tampered with. */
export function unsealBuffer(bytes: Uint8Array, key = installKey()): Buffer | null {
  const decipher = decipherFor(bytes, key);
  if (!decipher) return null;
  return orElse(() => Buffer.concat([decipher.update(bytes.subarray(HEADER_BYTES)), decipher.final()]), null);
}

/** Whoever writes one of these now has not seen what it holds. */
const unopened = new Set<string>();

function rescue(file: string): void {
  if (!unopened.has(file)) return;
  setAside(file);
  unopened.delete(file);
}

/** False when nothing was written; the previous file is then untouched. */
export function writeSealedFile(file: string, content: Uint8Array | string): boolean {
  const sealed = sealBuffer(content);
  if (!sealed) return false;
  try {
    writeFileAtomic(file, sealed, { mode: OWNER_ONLY, beforeReplace: () => rescue(file) });
    return true;
  } catch (error) {
    log.warn(`could not write a sealed file: ${errorMessage(error)}`);
    return false;
  }
}

export function readSealedFile(file: string): Buffer | null {
  try {
    const content = unsealBuffer(fs.readFileSync(file));
    if (content) unopened.delete(file);
    else unopened.add(file);
    return content;
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') unopened.add(file);
    return null;
  }
}

export function readSealedText(file: string): string | null {
  return readSealedFile(file)?.toString('utf8') ?? null;
}

/** `writeSealedFile` for many megabytes, given in small pieces: it never holds the event loop for long. */
export async function writeSealedGently(file: string, pieces: Iterable<string>): Promise<boolean> {
  const key = installKey();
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
  const temporary = `${file}.${iv.toString('hex')}.tmp`;
  try {
    await fs.promises.mkdir(path.dirname(file), { recursive: true });
    // Written piece by piece: joining them would be one long hold.
    const sealed = [MAGIC, iv, cipher.getAuthTag(), ...ciphertext];
    await fs.promises.writeFile(temporary, sealed, { mode: OWNER_ONLY, flush: true });
    await renameInTime(temporary, file);
    return true;
  } catch (error) {
    log.warn(`could not write a sealed file: ${errorMessage(error)}`);
    await fs.promises.rm(temporary, { force: true }).catch(() => {});
    return false;
  }
}

/** `unsealBuffer` for many megabytes. */
export async function unsealGently(bytes: Uint8Array): Promise<Buffer | null> {
  const decipher = decipherFor(bytes);
  if (!decipher) return null;
  const pace = pacer();
  const content = Buffer.alloc(bytes.length - HEADER_BYTES);
  for (let at = 0; at < content.length; at += SLICE_BYTES) {
    decipher.update(bytes.subarray(HEADER_BYTES + at, HEADER_BYTES + at + SLICE_BYTES)).copy(content, at);
    await pace();
  }
  try {
    decipher.final();
    return content;
  } catch {
    return null;
  }
}

/** A key of its own for each purpose ("graph/body"), for a feature or a process that does its own encryption. */
export function deriveKey(purpose: string): Buffer | null {
  const key = installKey();
  return key && Buffer.from(hkdfSync('sha256', key, HKDF_SALT, `dorvane/${purpose}`, KEY_BYTES));
}
