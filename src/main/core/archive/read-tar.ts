// The names in a tar archive, plain or packed with gzip, without unpacking it.
import { closeSync, openSync, readFileSync, readSync, statSync } from 'node:fs';
import { gunzipSync } from 'node:zlib';
import { orElse } from '../../../shared/basics/attempt.ts';

const BLOCK = 512;
/** As much can be looked through in a moment. */
const MAX_PACKED = 16 * 1024 ** 2;
const MAX_UNPACKED = 128 * 1024 ** 2;
const MAX_NAMES = 50_000;
const MAX_LONG_NAME = 64 * 1024;
const GZIP = 0x1f8b;

type Read = (at: number, length: number) => Buffer;

const textIn = (block: Buffer, at: number, length: number) =>
  block.toString('utf8', at, at + length).replace(/\0.*$/s, '');

/** "27 path=a/b.txt\n" for each thing that is said of the file that follows. */
const saidIn = (block: Buffer, name: string) =>
  new RegExp(String.raw`^\d+ ${name}=(.*)$`, 'm').exec(block.toString('utf8'))?.[1];

/** A link can lead what follows out of the folder. */
const leadsOut = (target: string) => /^(?:[\\/]|[a-z]:)|(?:^|[\\/])\.\.(?:[\\/]|$)/i.test(target);

/** Null where not all can be told. */
function namesFrom(read: Read): string[] | null {
  const names: string[] = [];
  let long: string | undefined;
  for (let at = 0; names.length < MAX_NAMES;) {
    const header = read(at, BLOCK);
    if (header.length < BLOCK || header.every((byte) => byte === 0)) return at > 0 ? names : null;
    if (textIn(header, 257, 5) !== 'ustar') return null;
    const size = Number.parseInt(textIn(header, 124, 12).trim() || '0', 8);
    const type = textIn(header, 156, 1) || '0';
    if (!Number.isSafeInteger(size)) return null;
    const content = () => read(at + BLOCK, Math.min(size, MAX_LONG_NAME));
    if (type === 'x') {
      long = saidIn(content(), 'path') ?? long;
      if (saidIn(content(), 'linkpath') || saidIn(content(), 'size')) return null;
    } else if (type === 'L') {
      long = textIn(content(), 0, size);
    } else if (type !== 'g') {
      const isLink = type === '1' || type === '2';
      if (!/^[0-257]$/.test(type) || (isLink && leadsOut(textIn(header, 157, 100)))) return null;
      const folder = textIn(header, 257, 6) === 'ustar' ? textIn(header, 345, 155) : '';
      names.push(long ?? [folder, textIn(header, 0, 100)].filter(Boolean).join('/'));
      long = undefined;
    }
    at += BLOCK * (1 + Math.ceil(size / BLOCK));
  }
  return null;
}

export function namesInTar(path: string): string[] | null {
  return orElse(() => {
    const file = openSync(path, 'r');
    try {
      const read: Read = (at, length) => {
        const part = Buffer.alloc(length);
        return part.subarray(0, readSync(file, part, 0, length, at));
      };
      if (read(0, 2).readUInt16BE() !== GZIP) return namesFrom(read);
      if (statSync(path).size > MAX_PACKED) return null;
      const whole = gunzipSync(readFileSync(path), { maxOutputLength: MAX_UNPACKED });
      return namesFrom((at, length) => whole.subarray(at, at + length));
    } finally {
      closeSync(file);
    }
  }, null);
}
