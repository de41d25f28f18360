// Reads ZIP archives from anywhere, and never fails: what is damaged, foreign or inflates too far is left out.
import { closeSync, openSync, readSync, statSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { orElse } from '../../../shared/basics/attempt.ts';
import {
  CENTRAL_HEADER,
  CENTRAL_HEADER_BYTES,
  DEFLATED,
  END_OF_CENTRAL,
  END_RECORD_BYTES,
  LOCAL_HEADER,
  LOCAL_HEADER_BYTES,
  MAX_COMMENT_BYTES,
  STORED,
  type ArchivePart,
} from './zip-format.ts';

const MAX_ARCHIVE_BYTES = 1024 ** 3;
const MAX_DIRECTORY_BYTES = 1024 ** 2;

export interface ZipEntry {
  name: string;
  compression: number;
  /** Of its local header. */
  offset: number;
  compressedSize: number;
}

function hasRecord(bytes: Buffer, at: number, signature: number, length: number): boolean {
  return at + length <= bytes.length && bytes.readUInt32LE(at) === signature;
}

/** The end of the central directory. Null where there is none, so that this is no archive. */
export function endRecordAt(bytes: Buffer): number | null {
  const last = bytes.length - END_RECORD_BYTES;
  for (let at = last; at >= Math.max(0, last - MAX_COMMENT_BYTES); at--) {
    if (bytes.readUInt32LE(at) === END_OF_CENTRAL) return at;
  }
  return null;
}

/** The central directory, as far as it can be read. */
export function readZip(bytes: Buffer): ZipEntry[] {
  const end = endRecordAt(bytes);
  return end === null ? [] : entriesFrom(bytes, bytes.readUInt32LE(end + 16), bytes.readUInt16LE(end + 10));
}

function entriesFrom(bytes: Buffer, start: number, count: number): ZipEntry[] {
  const entries: ZipEntry[] = [];
  let at = start;
  while (entries.length < count && hasRecord(bytes, at, CENTRAL_HEADER, CENTRAL_HEADER_BYTES)) {
    const nameEnd = at + CENTRAL_HEADER_BYTES + bytes.readUInt16LE(at + 28);
    entries.push({
      name: bytes.toString('utf8', at + CENTRAL_HEADER_BYTES, nameEnd),
      compression: bytes.readUInt16LE(at + 10),
      offset: bytes.readUInt32LE(at + 42),
      compressedSize: bytes.readUInt32LE(at + 20),
    });
    at = nameEnd + bytes.readUInt16LE(at + 30) + bytes.readUInt16LE(at + 32);
  }
  return entries;
}

/** Of an archive of any size, of which only the end is read. Null when they cannot all be told. */
export function namesInZip(file: string): string[] | null {
  return orElse(() => {
    const { size } = statSync(file);
    const tail = readPart(file, Math.max(0, size - END_RECORD_BYTES - MAX_COMMENT_BYTES), size);
    const end = endRecordAt(tail);
    if (end === null) return null;
    const [count, length, start] = [
      tail.readUInt16LE(end + 10),
      tail.readUInt32LE(end + 12),
      tail.readUInt32LE(end + 16),
    ];
    if (length > MAX_DIRECTORY_BYTES) return null;
    const names = entriesFrom(readPart(file, start, start + length), 0, count).map(({ name }) => name);
    return names.length === count && names.every((name) => !name.includes('\uFFFD')) ? names : null;
  }, null);
}

function readPart(file: string, start: number, end: number): Buffer {
  const handle = openSync(file, 'r');
  try {
    const bytes = Buffer.alloc(end - start);
    return bytes.subarray(0, readSync(handle, bytes, 0, bytes.length, start));
  } finally {
    closeSync(handle);
  }
}

export function unzip(
  bytes: Buffer,
  { compression, offset, compressedSize }: ZipEntry,
  maxBytes: number,
): Buffer | null {
  if (!hasRecord(bytes, offset, LOCAL_HEADER, LOCAL_HEADER_BYTES)) return null;
  const start =
    offset + LOCAL_HEADER_BYTES + bytes.readUInt16LE(offset + 26) + bytes.readUInt16LE(offset + 28);
  const packed = bytes.subarray(start, start + compressedSize);
  if (compression === STORED) return packed.length <= maxBytes ? Buffer.from(packed) : null;
  return orElse(
    () => (compression === DEFLATED ? inflateRawSync(packed, { maxOutputLength: maxBytes }) : null),
    null,
  );
}

/**
 * `maxBytes` is for all parts together.
 */
export function readArchive(bytes: Buffer, maxBytes = MAX_ARCHIVE_BYTES): ArchivePart[] {
  let bytesLeft = maxBytes;
  return readZip(bytes).flatMap((entry) => {
    const data = unzip(bytes, entry, bytesLeft);
    bytesLeft -= data?.length ?? 0;
    return data ? [{ name: entry.name, data }] : [];
  });
}

export function findPart(parts: readonly ArchivePart[], name: string): Buffer | null {
  return parts.find((part) => part.name === name)?.data ?? null;
}

/**
 * A new list, with the part in the place of the first of its name, or at the end.
 */
export function putPart(parts: readonly ArchivePart[], name: string, data: Buffer): ArchivePart[] {
  const index = parts.findIndex((part) => part.name === name);
  return index < 0 ? [...parts, { name, data }] : parts.with(index, { name, data });
}
