// Writes and reads plain ZIP archives: deflate or stored, UTF-8 names, no ZIP64, no data descriptors.
import { existsSync, readdirSync } from 'node:fs';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { crc32, deflateRaw, inflateRawSync } from 'node:zlib';

const SIGNATURE = { local: 0x04034b50, central: 0x02014b50, end: 0x06054b50 };
const LOCAL_HEADER_BYTES = 30;
const CENTRAL_HEADER_BYTES = 46;
const END_RECORD_BYTES = 22;
const ZIP_VERSION = 20;
const UTF8_NAMES = 0x0800;
const STORED = 0;
const DEFLATED = 8;
const MAX_ENTRIES = 0xffff;
const MAX_SIZE = 0xffff_ffff;

export interface ZipEntry {
  name: string;
  data: Buffer;
}

/** The regular files below a folder, as sorted relative paths with forward slashes. */
export function listFiles(folder: string): string[] {
  if (!existsSync(folder)) return [];
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => path.relative(folder, path.join(entry.parentPath, entry.name)).replaceAll(path.sep, '/'))
    .sort();
}

type Field = [bytes: 2 | 4, value: number];

function littleEndian(...fields: Field[]): Buffer {
  return Buffer.concat(
    fields.map(([bytes, value]) => {
      if (value > MAX_SIZE) throw new Error('a ZIP archive cannot hold more than 4 GiB');
      const field = Buffer.alloc(bytes);
      field.writeUIntLE(value, 0, bytes);
      return field;
    }),
  );
}

function dosTimeAndDate(time: Date): Buffer {
  const years = Math.max(0, time.getFullYear() - 1980);
  return littleEndian(
    [2, time.getHours() * 2048 + time.getMinutes() * 32 + Math.floor(time.getSeconds() / 2)],
    [2, years * 512 + (time.getMonth() + 1) * 32 + time.getDate()],
  );
}

/** An entry as it lies in the archive, and its line of the central directory. */
async function packEntry({ name, data }: ZipEntry, offset: number, time: Date) {
  const deflated = await promisify(deflateRaw)(data, { level: 6 });
  const packed = deflated.length < data.length ? deflated : data;
  const nameBytes = Buffer.from(name);
  // From "version needed" to "extra field length", the two headers are the same.
  const common = Buffer.concat([
    littleEndian([2, ZIP_VERSION], [2, UTF8_NAMES], [2, packed === data ? STORED : DEFLATED]),
    dosTimeAndDate(time),
    littleEndian([4, crc32(data)], [4, packed.length], [4, data.length], [2, nameBytes.length], [2, 0]),
  ]);
  const noCommentDiskOrAttributes = Buffer.alloc(10);
  return {
    local: Buffer.concat([littleEndian([4, SIGNATURE.local]), common, nameBytes, packed]),
    central: Buffer.concat([
      littleEndian([4, SIGNATURE.central], [2, ZIP_VERSION]),
      common,
      noCommentDiskOrAttributes,
      littleEndian([4, offset]),
      nameBytes,
    ]),
  };
}

/** The bytes of an archive that holds `entries` in their order. */
export async function zipEntries(
  entries: Iterable<ZipEntry> | AsyncIterable<ZipEntry>,
  time = new Date(),
): Promise<Buffer> {
  const locals: Buffer[] = [];
  const centrals: Buffer[] = [];
  let offset = 0;
  for await (const entry of entries) {
    if (locals.length === MAX_ENTRIES)
      throw new Error(`a ZIP archive cannot hold more than ${MAX_ENTRIES} files`);
    const { local, central } = await packEntry(entry, offset, time);
    locals.push(local);
    centrals.push(central);
    offset += local.length;
  }
  const directory = Buffer.concat(centrals);
  const count: Field = [2, locals.length];
  const end = littleEndian(
    [4, SIGNATURE.end],
    [2, 0],
    [2, 0],
    count,
    count,
    [4, directory.length],
    [4, offset],
    [2, 0],
  );
  return Buffer.concat([...locals, directory, end]);
}

/** Gives the number of entries written. */
export async function zipFolder(folder: string, archive: string, time = new Date()): Promise<number> {
  const names = listFiles(folder);
  async function* entries() {
    for (const name of names) yield { name, data: await readFile(path.join(folder, name)) };
  }
  const bytes = await zipEntries(entries(), time);
  await mkdir(path.dirname(archive), { recursive: true });
  await writeFile(archive, bytes);
  return names.length;
}

/** Reads an archive of the form that this file writes. Not for archives from elsewhere. */
export function readZipEntries(archive: Buffer): ZipEntry[] {
  const end = archive.length - END_RECORD_BYTES;
  if (end < 0 || archive.readUInt32LE(end) !== SIGNATURE.end) throw new Error('This is not a ZIP archive.');
  const entries: ZipEntry[] = [];
  let central = archive.readUInt32LE(end + 16);
  while (central < end) {
    const nameBytes = archive.readUInt16LE(central + 28);
    const start = archive.readUInt32LE(central + 42) + LOCAL_HEADER_BYTES + nameBytes;
    const packed = archive.subarray(start, start + archive.readUInt32LE(central + 20));
    const isDeflated = archive.readUInt16LE(central + 10) === DEFLATED;
    central += CENTRAL_HEADER_BYTES + nameBytes;
    const name = archive.toString('utf8', central - nameBytes, central);
    entries.push({ name, data: isDeflated ? inflateRawSync(packed) : packed });
  }
  return entries;
}
