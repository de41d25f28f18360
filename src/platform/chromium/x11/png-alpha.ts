// Reads how opaque each pixel of one of Chromium's PNGs is. A picture library would stay in memory for this alone.
import { inflateSync } from 'node:zlib';
import type { Size } from '../../../shared/geometry/rect.ts';

export interface AlphaPlane {
  size: Size;
  /** One byte a pixel, row by row. */
  alpha: Uint8Array;
}

const SIGNATURE_BYTES = 8;
/** A chunk is its length, its name, its content and a checksum. */
const CHUNK = { name: 4, content: 8, overhead: 12 };
const HEADER = { width: 16, height: 20, colourType: 25 };
const RGBA = 6;
const PIXEL_BYTES = 4;
const FILTER = { left: 1, above: 2, average: 3, paeth: 4 };

function filteredRows(png: Buffer): Buffer {
  const parts: Buffer[] = [];
  for (let at = SIGNATURE_BYTES; at < png.length; at += png.readUInt32BE(at) + CHUNK.overhead) {
    const start = at + CHUNK.content;
    if (png.toString('latin1', at + CHUNK.name, start) === 'IDAT')
      parts.push(png.subarray(start, start + png.readUInt32BE(at)));
  }
  return inflateSync(Buffer.concat(parts));
}

/** A row holds each byte as its difference from this guess. */
function predict(filter: number, left: number, above: number, corner: number): number {
  if (filter === FILTER.left) return left;
  if (filter === FILTER.above) return above;
  if (filter === FILTER.average) return (left + above) >> 1;
  if (filter !== FILTER.paeth) return 0;
  const fromLeft = Math.abs(above - corner);
  const fromAbove = Math.abs(left - corner);
  const fromCorner = Math.abs(left + above - 2 * corner);
  if (fromLeft <= fromAbove && fromLeft <= fromCorner) return left;
  return fromAbove <= fromCorner ? above : corner;
}

/** Chromium writes eight bits a channel, not interlaced, and leaves the alpha channel out of an opaque picture. */
export function readAlpha(png: Buffer): AlphaPlane {
  const width = png.readUInt32BE(HEADER.width);
  const height = png.readUInt32BE(HEADER.height);
  const plane = { size: { width, height }, alpha: new Uint8Array(width * height) };
  if (png[HEADER.colourType] !== RGBA) return { ...plane, alpha: plane.alpha.fill(255) };

  const rows = filteredRows(png);
  let previous = new Uint8Array(width);
  for (let row = 0; row < height; row++) {
    const start = row * (1 + width * PIXEL_BYTES);
    const filter = rows[start] ?? 0;
    const current = plane.alpha.subarray(row * width, (row + 1) * width);
    for (let column = 0, left = 0, corner = 0; column < width; column++) {
      const above = previous[column] ?? 0;
      const difference = rows[start + (column + 1) * PIXEL_BYTES] ?? 0;
      left = current[column] = (difference + predict(filter, left, above, corner)) & 0xff;
      corner = above;
    }
    previous = current;
  }
  return plane;
}
