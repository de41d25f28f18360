// How long a clip lasts and which shape it has, read from its headers. Clips are gigabytes, so only the boxes' headers are read.
import { open, type FileHandle } from 'node:fs/promises';

const HEADER_BYTES = 16;
/** A movie header up to its length, in either version. */
const MOVIE_HEADER_BYTES = 40;
/** A track's header with the size of its picture, in either version. */
const TRACK_HEADER_BYTES = 96;
const MAX_TRACKS = 20;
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

async function movieSeconds(file: FileHandle, movie: Box): Promise<number | null> {
  const found = await findBox(file, 'mvhd', movie.start, movie.end);
  if (!found) return null;
  const header = await readAt(file, found.start, MOVIE_HEADER_BYTES);
  const isLong = header.readUInt8(0) === 1;
  const timescale = header.readUInt32BE(isLong ? 20 : 12);
  const duration = isLong ? Number(header.readBigUInt64BE(24)) : header.readUInt32BE(16);
  return timescale === 0 || duration === UNKNOWN_LENGTH ? null : duration / timescale;
}

/** As it is shown: a phone held upright stores its pictures lying down, with a note to turn them. */
async function pictureSize(file: FileHandle, movie: Box): Promise<ClipFacts['size']> {
  let from = movie.start;
  for (let count = 0; count < MAX_TRACKS; count++) {
    const track = await findBox(file, 'trak', from, movie.end);
    if (!track) return undefined;
    from = track.end;
    const found = await findBox(file, 'tkhd', track.start, track.end);
    if (!found) continue;
    const header = await readAt(file, found.start, TRACK_HEADER_BYTES);
    const matrix = header.readUInt8(0) === 1 ? 52 : 40;
    const [width, height] = [header.readUInt16BE(matrix + 36), header.readUInt16BE(matrix + 40)];
    const isTurned = header.readInt32BE(matrix) === 0;
    // Sound has no size.
    if (width > 0 && height > 0) return isTurned ? { width: height, height: width } : { width, height };
  }
  return undefined;
}

export interface ClipFacts {
  /** Null where the clip does not say. */
  seconds: number | null;
  size?: { width: number; height: number };
}

/** Nothing is known of a clip that cannot be read. */
export async function clipFacts(path: string): Promise<ClipFacts> {
  const file = await open(path).catch(() => null);
  if (!file) return { seconds: null };
  let seconds: number | null = null;
  try {
    const movie = await findBox(file, 'moov', 0, (await file.stat()).size);
    if (!movie) return { seconds };
    seconds = await movieSeconds(file, movie);
    const size = await pictureSize(file, movie);
    return { seconds, ...(size && { size }) };
  } catch {
    return { seconds };
  } finally {
    await file.close();
  }
}
