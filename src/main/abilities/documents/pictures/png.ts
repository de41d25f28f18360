// Writes plain pixels as a PNG file.
import { crc32, deflateSync } from 'node:zlib';

const SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex');
const BIT_DEPTH = 8;
const COLOUR_TYPE = { grey: 0, rgb: 2, rgba: 6 };

function bigEndian(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
}

function chunk(type: string, ...data: Buffer[]): Buffer {
  const typed = Buffer.concat([Buffer.from(type), ...data]);
  return Buffer.concat([bigEndian(typed.length - type.length), typed, bigEndian(crc32(typed))]);
}

export interface PngFormat {
  width: number;
  height: number;
  colour: keyof typeof COLOUR_TYPE;
}

/** `rows` are as the file holds them: each begins with its filter type. */
export function pngOfRows(rows: Uint8Array, { width, height, colour }: PngFormat, level = 6): Buffer {
  const format = Buffer.from([BIT_DEPTH, COLOUR_TYPE[colour], 0, 0, 0]);
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', bigEndian(width), bigEndian(height), format),
    chunk('IDAT', deflateSync(rows, { level })),
    chunk('IEND'),
  ]);
}

/** One byte for each channel, and one channel (grey) or three (red, green, blue). */
export function encodePng(pixels: Uint8Array, width: number, height: number, channels: number): Buffer {
  const rowBytes = width * channels;
  // Each row begins with its filter type, which stays 0.
  const rows = Buffer.alloc((rowBytes + 1) * height);
  for (let row = 0; row < height; row++)
    rows.set(pixels.subarray(row * rowBytes, (row + 1) * rowBytes), row * (rowBytes + 1) + 1);
  return pngOfRows(rows, { width, height, colour: channels === 3 ? 'rgb' : 'grey' });
}
