// The keys that protect the index. Each has one role, so that what one protects cannot be matched with another's.
import { asRecord } from '../../../../shared/basics/records.ts';
import { keyedHash } from './keyed-hash.ts';

/** What each key protects, by the purpose that it is derived for. */
export const KEY_LABELS = {
  /** The nodes' content. */
  body: 'graph/body',
  /** Exact times. */
  ts: 'graph/ts',
  /** The words that can be searched for. */
  token: 'graph/token',
  /** Names, addresses, and whatever else would stand in an id. */
  entity: 'graph/entity',
  /** The hashes that tell whether a node has changed. */
  dedupe: 'graph/dedupe',
} as const;

export type IndexKeys = Record<keyof typeof KEY_LABELS, Buffer>;

const KEY_BYTES = 32;
/** Never changed: a file whose fingerprint is another counts as sealed with another key. */
const KEY_CHECK = 'dorvane index key check';
const FINGERPRINT_DIGITS = 24;

function keyOf(value: unknown): Buffer | null {
  return value instanceof Uint8Array && value.length === KEY_BYTES ? Buffer.from(value) : null;
}

/** The keys as they arrive in the worker, or null when one is missing or cut short. */
export function reviveKeys(value: unknown): IndexKeys | null {
  const sent = asRecord(value);
  const [body, ts, token, entity, dedupe] = [sent.body, sent.ts, sent.token, sent.entity, sent.dedupe].map(
    keyOf,
  );
  return body && ts && token && entity && dedupe ? { body, ts, token, entity, dedupe } : null;
}

export function keyFingerprint({ body }: IndexKeys): string {
  return keyedHash(body, KEY_CHECK).toString('hex').slice(0, FINGERPRINT_DIGITS);
}
