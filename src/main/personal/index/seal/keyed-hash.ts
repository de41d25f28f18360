// Hashes that tell equal texts apart from others, and nothing more to whoever lacks the key.
import { createHmac } from 'node:crypto';

const HASH_BYTES = 16;
const OPAQUE_DIGITS = 20;

export function keyedHash(key: Uint8Array, text: string): Buffer {
  return createHmac('sha256', key).update(text).digest().subarray(0, HASH_BYTES);
}

/** Stands in an id for a text that must not be stored. */
export function opaqueId(key: Uint8Array, text: string): string {
  return keyedHash(key, text).toString('hex').slice(0, OPAQUE_DIGITS);
}
