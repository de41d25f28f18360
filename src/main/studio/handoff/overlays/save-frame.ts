// A drawn frame as a PNG file with a clear background, without the rows that carry its number.
import { writeFile } from 'node:fs/promises';
import { inflateSync } from 'node:zlib';
import { isMarkedAs, MARKER_AT } from '../../../../shared/video-render/frame-marker.ts';
import { unpredict } from '../../../abilities/documents/pdf/raw/filters.ts';
import { type PngFormat, pngOfRows } from '../../../abilities/documents/pictures/png.ts';

export interface DrawnFrame {
  file: string;
  /** The frame that was asked for. */
  frame: number;
  bytes: Uint8Array;
  isPng: boolean;
  /** Of the video. The drawn picture is a few rows higher. */
  width: number;
  height: number;
}

const CHUNK = { first: 8, name: 4, content: 8, overhead: 12 };
const COLOUR_TYPE_AT = 25;
const RGBA = 6;
/** Hardly larger than at a higher level, because most of a picture is clear, and much faster. */
const COMPRESSION = 1;

interface Rows extends PngFormat {
  rows: Uint8Array;
}

function packedRows(png: Buffer): Buffer {
  const parts: Buffer[] = [];
  for (let at = CHUNK.first; at < png.length; at += png.readUInt32BE(at) + CHUNK.overhead) {
    const start = at + CHUNK.content;
    if (png.toString('latin1', at + CHUNK.name, start) === 'IDAT')
      parts.push(png.subarray(start, start + png.readUInt32BE(at)));
  }
  return inflateSync(Buffer.concat(parts));
}

/** A row is packed by what is above and to the left of it, so the lower rows can be cut off as they are. */
function rowsOfPng({ bytes, frame, width, height }: DrawnFrame): Rows {
  const png = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const channels = png[COLOUR_TYPE_AT] === RGBA ? 4 : 3;
  const rows = packedRows(png);
  const rowBytes = 1 + width * channels;

  // For the marker, the left edge of each row is enough.
  const markerBytes = 1 + (MARKER_AT.x + 1) * channels;
  const markerRow = height + MARKER_AT.y;
  const edge = Buffer.alloc(markerBytes * (markerRow + 1));
  for (let row = 0; row <= markerRow; row++)
    edge.set(rows.subarray(row * rowBytes, row * rowBytes + markerBytes), row * markerBytes);
  const [red = 0, green = 0, blue = 0] = unpredict(edge, MARKER_AT.x + 1, channels).pixels.subarray(
    -channels,
  );
  if (!isMarkedAs(frame, red, green, blue)) throw new Error(`frame ${frame} never painted`);
  return {
    rows: rows.subarray(0, rowBytes * height),
    width,
    height,
    colour: channels === 4 ? 'rgba' : 'rgb',
  };
}

/** Blue, green, red and alpha, with the colours already darkened by their alpha, which a PNG's are not. */
function rowsOfPixels({ bytes, width, height }: DrawnFrame): Rows {
  const rows = Buffer.alloc((1 + width * 4) * height);
  for (let row = 0, from = 0, to = 0; row < height; row++) {
    to++;
    for (let column = 0; column < width; column++, from += 4, to += 4) {
      const alpha = bytes[from + 3] ?? 0;
      if (alpha === 0) continue;
      const whole = 255 / alpha;
      rows[to] = Math.min(255, Math.round((bytes[from + 2] ?? 0) * whole));
      rows[to + 1] = Math.min(255, Math.round((bytes[from + 1] ?? 0) * whole));
      rows[to + 2] = Math.min(255, Math.round((bytes[from] ?? 0) * whole));
      rows[to + 3] = alpha;
    }
  }
  return { rows, width, height, colour: 'rgba' };
}

export async function saveFrame(drawn: DrawnFrame): Promise<void> {
  const { rows, ...format } = drawn.isPng ? rowsOfPng(drawn) : rowsOfPixels(drawn);
  await writeFile(drawn.file, pngOfRows(rows, format, COMPRESSION));
}
