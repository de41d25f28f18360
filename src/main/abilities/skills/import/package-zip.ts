// Reads a skill package, which is a ZIP archive from anywhere, within strict limits. Unlike the reader of office
// documents it refuses what is damaged or sealed with a password, and says so.
import { inflateRawSync } from 'node:zlib';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { said } from '../../../../shared/language/said.ts';
import { endRecordAt } from '../../../core/archive/read-zip.ts';
import {
  type ArchivePart,
  CENTRAL_HEADER,
  CENTRAL_HEADER_BYTES,
  DEFLATED,
  LOCAL_HEADER,
  LOCAL_HEADER_BYTES,
  STORED,
} from '../../../core/archive/zip-format.ts';

const MIB = 1024 * 1024;

export const PACKAGE_LIMITS = {
  bytes: 10 * MIB,
  entries: 500,
  entryBytes: 5 * MIB,
  totalBytes: 20 * MIB,
  /** Of the text that the package becomes. */
  bodyChars: 5 * MIB,
} as const;

const ENCRYPTED = 0x0001;
const UTF8_NAME = 0x0800;

interface Entry {
  name: string;
  flags: number;
  compression: number;
  compressedSize: number;
  size: number;
  offset: number;
}

function requireRecord(bytes: Buffer, at: number, signature: number, length: number): void {
  const isWhole = at + length <= bytes.length && bytes.readUInt32LE(at) === signature;
  if (!isWhole) throw new SaidError(said('That package is damaged.'));
}

function* directory(bytes: Buffer): Generator<Entry> {
  const end = endRecordAt(bytes);
  if (end === null) throw new SaidError(said('That is not a .skill package (not a zip file).'));
  const count = bytes.readUInt16LE(end + 10);
  if (count > PACKAGE_LIMITS.entries)
    throw new SaidError(said('That package has too many files ({n}).', { n: count }));
  let at = bytes.readUInt32LE(end + 16);
  for (let index = 0; index < count; index++) {
    requireRecord(bytes, at, CENTRAL_HEADER, CENTRAL_HEADER_BYTES);
    const flags = bytes.readUInt16LE(at + 8);
    const nameEnd = at + CENTRAL_HEADER_BYTES + bytes.readUInt16LE(at + 28);
    const name = bytes.toString(flags & UTF8_NAME ? 'utf8' : 'latin1', at + CENTRAL_HEADER_BYTES, nameEnd);
    yield {
      name: name.replaceAll('\\', '/'),
      flags,
      compression: bytes.readUInt16LE(at + 10),
      compressedSize: bytes.readUInt32LE(at + 20),
      size: bytes.readUInt32LE(at + 24),
      offset: bytes.readUInt32LE(at + 42),
    };
    at = nameEnd + bytes.readUInt16LE(at + 30) + bytes.readUInt16LE(at + 32);
  }
}

/** Null for what cannot be unpacked, or unpacks to too much. */
function unpack(bytes: Buffer, { offset, compression, compressedSize }: Entry): Buffer | null {
  requireRecord(bytes, offset, LOCAL_HEADER, LOCAL_HEADER_BYTES);
  const start =
    offset + LOCAL_HEADER_BYTES + bytes.readUInt16LE(offset + 26) + bytes.readUInt16LE(offset + 28);
  const packed = bytes.subarray(start, start + compressedSize);
  if (compression === STORED) return packed;
  if (compression !== DEFLATED) return null;
  return orElse(() => inflateRawSync(packed, { maxOutputLength: PACKAGE_LIMITS.entryBytes }), null);
}

export function readPackage(bytes: Buffer): ArchivePart[] {
  if (bytes.length > PACKAGE_LIMITS.bytes)
    throw new SaidError(said('That package is too big (the limit is 10 MB).'));
  const parts: ArchivePart[] = [];
  let total = 0;
  for (const entry of directory(bytes)) {
    if (entry.name.endsWith('/')) continue;
    if (entry.flags & ENCRYPTED) throw new SaidError(said('That package is password-protected.'));
    if (entry.size > PACKAGE_LIMITS.entryBytes) continue;
    const data = unpack(bytes, entry);
    if (!data) continue;
    total += data.length;
    if (total > PACKAGE_LIMITS.totalBytes) throw new SaidError(said('That package unpacks to too much.'));
    parts.push({ name: entry.name, data });
  }
  return parts;
}
