// How a node lies in the database: its content sealed like a sealed file, and its time sealed alone, so that the times
// of many rows can be read at once.
import { createCipheriv, createDecipheriv } from 'node:crypto';
import { deflateRawSync, inflateRawSync } from 'node:zlib';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { isFiniteNumber, parseJson } from '../../../../shared/basics/records.ts';
import { fewRandomBytes } from '../../../core/store/random-bytes.ts';
import { sealBuffer, unsealBuffer } from '../../../core/store/sealed.ts';
import type { IndexKeys } from './keys.ts';

const PLAIN = 0;
const DEFLATED = 1;
/** Shorter texts gain nothing. */
const DEFLATE_ABOVE = 160;
const WORTH_DEFLATING = 0.9;
/** Short texts need no large window, which takes longer to make than to fill. */
const DEFLATE = { level: 1, windowBits: 12, memLevel: 4 };

const TIME_CIPHER = 'aes-256-ecb';
const BLOCK_BYTES = 16;

/** The content is led by a byte that says how it was packed. */
function pack(json: Buffer): Buffer {
  if (json.length > DEFLATE_ABOVE) {
    const deflated = deflateRawSync(json, DEFLATE);
    if (deflated.length < json.length * WORTH_DEFLATING)
      return Buffer.concat([Buffer.of(DEFLATED), deflated]);
  }
  return Buffer.concat([Buffer.of(PLAIN), json]);
}

/** Those that a row is sealed with. */
export type SealingKeys = Pick<IndexKeys, 'body' | 'ts'>;

export function sealJson({ body }: SealingKeys, value: unknown): Buffer {
  const sealed = sealBuffer(pack(Buffer.from(JSON.stringify(value))), body);
  if (!sealed) throw new Error('there is no key to seal a row with');
  return sealed;
}

/** Null for a row that is damaged, or sealed with another key. */
export function openJson({ body }: SealingKeys, sealed: unknown): unknown {
  if (!(sealed instanceof Uint8Array)) return null;
  const packed = unsealBuffer(sealed, [body]);
  if (!packed?.length) return null;
  const content = packed.subarray(1);
  const json = packed[0] === DEFLATED ? orElse(() => inflateRawSync(content), null) : content;
  return (json && parseJson(json.toString())) ?? null;
}

/** The rest of the block is random, so equal times do not look alike. */
export function sealTs({ ts }: SealingKeys, ms: number): Buffer {
  const block = Buffer.from(fewRandomBytes(BLOCK_BYTES));
  block.writeDoubleBE(Number.isFinite(ms) ? ms : 0);
  const cipher = createCipheriv(TIME_CIPHER, ts, null).setAutoPadding(false);
  return Buffer.concat([cipher.update(block), cipher.final()]);
}

/** A time for each, 0 where there is none to be read. */
export function openTsMany({ ts }: SealingKeys, sealed: readonly unknown[]): number[] {
  const isBlock = (value: unknown) => value instanceof Uint8Array && value.length === BLOCK_BYTES;
  const blocks = sealed.filter((value) => value instanceof Uint8Array).filter(isBlock);
  const decipher = createDecipheriv(TIME_CIPHER, ts, null).setAutoPadding(false);
  const opened = Buffer.concat([decipher.update(Buffer.concat(blocks)), decipher.final()]);
  let next = 0;
  return sealed.map((value) => {
    if (!isBlock(value)) return 0;
    const ms = opened.readDoubleBE(BLOCK_BYTES * next++);
    return isFiniteNumber(ms) ? ms : 0;
  });
}
