// How long a clip lasts, read from its headers. Clips are gigabytes, so only the boxes' headers are read.
import { open, type FileHandle } from 'node:fs/promises';

const HEADER_BYTES = 16;
/** A movie header up to its length, in either version. */
const MOVIE_HEADER_BYTES = 40;
const UNKNOWN_LENGTH = 0xffffffff;
/** More boxes than any whole file has at one level. */
const MAX_BOXES = 100_000;

interface Box {
  type: string;
  /** Where its content begins, and where it ends. */
  start: number;
  end: number;
}

async function readAt(file: FileHandle, position: number, length: number): Promise<Buffer> {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, position);
  return buffer.subarray(0, bytesRead);
}

async function boxAt(file: FileHandle, position: number, end: number): Promise<Box | null> {
  const header = await readAt(file, position, HEADER_BYTES);
  if (header.length < 8) return null;
  const size = header.readUInt32BE(0);
  const isLong = size === 1 && header.length === HEADER_BYTES;
  const length = isLong ? Number(header.readBigUInt64BE(8)) : size === 0 ? end - position : size;
  const start = position + (isLong ? 16 : 8);
  const type = header.toString('latin1', 4, 8);
  return position + length < start ? null : { type, start, end: Math.min(end, position + length) };
}

async function findBox(file: FileHandle, type: string, start: number, end: number): Promise<Box | null> {
  let position = start;
  for (let count = 0; count < MAX_BOXES && position < end; count++) {
    const box = await boxAt(file, position, end);
    if (!box || box.type === type) return box;
    position = box.end;
  }
  return null;
}

async function movieSeconds(file: FileHandle): Promise<number | null> {
  const { size } = await file.stat();
  const movie = await findBox(file, 'moov', 0, size);
  const found = movie && (await findBox(file, 'mvhd', movie.start, movie.end));
  if (!found) return null;
  const header = await readAt(file, found.start, MOVIE_HEADER_BYTES);
  const isLong = header.readUInt8(0) === 1;
  const timescale = header.readUInt32BE(isLong ? 20 : 12);
  const duration = isLong ? Number(header.readBigUInt64BE(24)) : header.readUInt32BE(16);
  return timescale === 0 || duration === UNKNOWN_LENGTH ? null : duration / timescale;
}

/** Null for a clip that does not say, and for one that cannot be read. */
export async function videoSeconds(path: string): Promise<number | null> {
  const file = await open(path).catch(() => null);
  if (!file) return null;
  try {
    return await movieSeconds(file);
  } catch {
    return null;
  } finally {
    await file.close();
  }
}
