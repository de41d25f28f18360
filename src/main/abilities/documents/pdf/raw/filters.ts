// Undoes the encodings of a PDF's streams.
import { constants, inflateSync } from 'node:zlib';
import { filtersOf } from './objects.ts';

const MAX_PICTURE_BYTES = 256 * 1024 * 1024;
const MAX_TEXT_STREAM_BYTES = 32 * 1024 * 1024;
/** From this one on, each row names its PNG filter itself. */
export const FIRST_PNG_PREDICTOR = 10;

/** Throws on corrupt data, and on data that would grow beyond `maxBytes`. */
export function inflate(data: Uint8Array, { maxBytes = MAX_PICTURE_BYTES, cutShort = false } = {}): Buffer {
  return inflateSync(data, {
    maxOutputLength: maxBytes,
    ...(cutShort && { finishFlush: constants.Z_SYNC_FLUSH }),
  });
}

function ascii85(data: Buffer): Buffer {
  const [encoded = ''] = data.toString('latin1').split('~', 1);
  const groups = encoded.replace(/[^!-uz]/g, '').match(/z|[!-u]{2,5}/g) ?? [];
  return Buffer.concat(
    groups.map((group) => {
      const bytes = Buffer.alloc(4);
      if (group === 'z') return bytes;
      const value = Array.from(group.padEnd(5, 'u')).reduce(
        (total, digit) => total * 85 + digit.charCodeAt(0) - 33,
        0,
      );
      bytes.writeUInt32BE(value >>> 0);
      return bytes.subarray(0, group.length - 1);
    }),
  );
}

export function asciiHex(data: Buffer | string): Buffer {
  const [encoded = ''] = data.toString('latin1').split('>', 1);
  const digits = encoded.replace(/[^\da-f]/gi, '');
  return Buffer.from(digits.length % 2 ? `${digits}0` : digits, 'hex');
}

const DECODERS = new Map<string, (data: Buffer) => Buffer>([
  ['FlateDecode', (data) => inflate(data, { maxBytes: MAX_TEXT_STREAM_BYTES })],
  ['ASCII85Decode', ascii85],
  ['ASCIIHexDecode', asciiHex],
]);

/** A stream as Latin-1 text. Null when one of its filters cannot be undone. */
export function decodeStream(data: Buffer, dictionary: string): string | null {
  const filters = filtersOf(dictionary);
  if (filters.length === 0 && !dictionary.includes('/Length')) return null;
  try {
    let decoded: Buffer | undefined = data;
    for (const filter of filters) decoded &&= DECODERS.get(filter)?.(decoded);
    return decoded?.toString('latin1') ?? null;
  } catch {
    return null;
  }
}

function paeth(left: number, up: number, upLeft: number): number {
  const distance = (value: number) => Math.abs(left + up - upLeft - value);
  if (distance(left) <= Math.min(distance(up), distance(upLeft))) return left;
  return distance(up) <= distance(upLeft) ? up : upLeft;
}

/** By PNG filter type. */
const PREDICTIONS: readonly ((left: number, up: number, upLeft: number) => number)[] = [
  () => 0,
  (left) => left,
  (_, up) => up,
  (left, up) => (left + up) >> 1,
  paeth,
];

/** Undoes PNG predictors. A row of an unknown type is taken as it is, and makes the result not `sound`. */
export function unpredict(
  data: Uint8Array,
  columns: number,
  colors: number,
  bits = 8,
): { pixels: Buffer; sound: boolean } {
  const pixelBytes = Math.max(1, Math.ceil((colors * bits) / 8));
  const rowBytes = Math.max(1, Math.ceil((columns * colors * bits) / 8));
  const rows = Math.floor(data.length / (rowBytes + 1));
  const pixels = Buffer.alloc(rows * rowBytes);
  let sound = rows > 0;
  for (let row = 0; row < rows; row++) {
    const source = row * (rowBytes + 1);
    const predict = PREDICTIONS[data[source] ?? 0];
    sound &&= predict !== undefined;
    for (let column = 0, at = row * rowBytes; column < rowBytes; column++, at++) {
      const hasLeft = column >= pixelBytes;
      const left = hasLeft ? (pixels[at - pixelBytes] ?? 0) : 0;
      const up = row > 0 ? (pixels[at - rowBytes] ?? 0) : 0;
      const upLeft = hasLeft && row > 0 ? (pixels[at - rowBytes - pixelBytes] ?? 0) : 0;
      pixels[at] = (data[source + 1 + column] ?? 0) + (predict?.(left, up, upLeft) ?? 0);
    }
  }
  return { pixels, sound };
}
