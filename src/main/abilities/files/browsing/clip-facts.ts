// How long a clip lasts, which shape it has and when it was taken, read from its headers. Clips are gigabytes, so only
// the boxes' headers are read.
import { open, type FileHandle } from 'node:fs/promises';
import { hourMinute, localDayKey, SECOND_MS } from '../../../../shared/basics/time.ts';
import { readAt } from '../../../core/files/read-range.ts';

const HEADER_BYTES = 16;
/** A movie header up to its length, in either version. */
const MOVIE_HEADER_BYTES = 40;
/** A track's header with the size of its picture, in either version. */
const TRACK_HEADER_BYTES = 96;
const MAX_TRACKS = 20;
const UNKNOWN_LENGTH = 0xffffffff;
/** Clips count their seconds from 1904 on. */
const FIRST_MOMENT = Date.UTC(1904, 0, 1);
/** Where a camera writes more about a clip. Pictures of it may follow. */
const MORE_BYTES = 64 * 1024;
const WRITTEN_TIME = /([12]\d{3}-\d\d-\d\d)T(\d\d:\d\d):\d\d/;
/** More boxes than any whole file has at one level. */
const MAX_BOXES = 100_000;

interface Box {
  type: string;
  /** Where its content begins, and where it ends. */
  start: number;
  end: number;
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

/** With the moment at which it began, in milliseconds; 0 where it does not say. */
async function movieTimes(file: FileHandle, movie: Box): Promise<{ seconds: number | null; begun: number }> {
  const found = await findBox(file, 'mvhd', movie.start, movie.end);
  if (!found) return { seconds: null, begun: 0 };
  const header = await readAt(file, found.start, MOVIE_HEADER_BYTES);
  const isLong = header.readUInt8(0) === 1;
  const timescale = header.readUInt32BE(isLong ? 20 : 12);
  const duration = isLong ? Number(header.readBigUInt64BE(24)) : header.readUInt32BE(16);
  const created = isLong ? Number(header.readBigUInt64BE(4)) : header.readUInt32BE(4);
  return {
    seconds: timescale === 0 || duration === UNKNOWN_LENGTH ? null : duration / timescale,
    begun: Math.max(0, FIRST_MOMENT + created * SECOND_MS),
  };
}

/** By the clock of the place where it was taken, if the camera wrote that down, else by this computer's. */
async function takenAt(file: FileHandle, movie: Box, begun: number): Promise<string | undefined> {
  for (const type of ['meta', 'udta']) {
    const more = await findBox(file, type, movie.start, movie.end);
    if (!more) continue;
    const text = await readAt(file, more.start, Math.min(MORE_BYTES, more.end - more.start));
    const [, day, time] = WRITTEN_TIME.exec(text.toString('latin1')) ?? [];
    if (day) return `${day} ${time}`;
  }
  return begun > 0 ? `${localDayKey(new Date(begun))} ${hourMinute(begun)}` : undefined;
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
  /** Such as "2026-08-14 10:02". */
  taken?: string;
}

/** Nothing is known of a clip that cannot be read. */
export async function clipFacts(path: string): Promise<ClipFacts> {
  const file = await open(path).catch(() => null);
  if (!file) return { seconds: null };
  let seconds: number | null = null;
  try {
    const movie = await findBox(file, 'moov', 0, (await file.stat()).size);
    if (!movie) return { seconds };
    const times = await movieTimes(file, movie);
    ({ seconds } = times);
    const size = await pictureSize(file, movie);
    const taken = await takenAt(file, movie, times.begun);
    return { seconds, ...(size && { size }), ...(taken && { taken }) };
  } catch {
    return { seconds };
  } finally {
    await file.close();
  }
}
