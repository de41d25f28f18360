// Random bytes in small pieces. Asking the system for twelve of them costs more than sealing a row with them.
import { randomBytes } from 'node:crypto';

const POOL_BYTES = 16 * 1024;

let pool = Buffer.alloc(0);

/** Each byte is given out once. */
export function fewRandomBytes(count: number): Buffer {
  if (pool.length < count) pool = randomBytes(POOL_BYTES);
  const bytes = pool.subarray(0, count);
  pool = pool.subarray(count);
  return bytes;
}
