// Writes plain ZIP archives: deflate or stored, UTF-8 names, no ZIP64, no data descriptors.
import { existsSync, readdirSync } from 'node:fs';
import path from 'node:path';
import { crc32, deflateRawSync } from 'node:zlib';
import {
  CENTRAL_HEADER,
  DEFLATED,
  END_OF_CENTRAL,
  LOCAL_HEADER,
  STORED,
  type ArchivePart,
} from './zip-format.ts';

const ZIP_VERSION = 20;
const UTF8_NAMES = 0x0800;
const COMPRESSION = { level: 6 };
/** The largest value of each field says that the real one is in a ZIP64 record. */
const MAX_ENTRIES = 0xfffe;
const MAX_PART_BYTES = 0xffff_fffe;
const MAX_SIZE = 0xffff_ffff;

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
function packEntry({ name, data }: ArchivePart, deflated: Buffer, offset: number, time: Date) {
  if (data.length > MAX_PART_BYTES)
    throw new Error(`"${name}" is too large for a plain ZIP (${data.length} bytes)`);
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
    local: Buffer.concat([littleEndian([4, LOCAL_HEADER]), common, nameBytes, packed]),
    central: Buffer.concat([
      littleEndian([4, CENTRAL_HEADER], [2, ZIP_VERSION]),
      common,
      noCommentDiskOrAttributes,
      littleEndian([4, offset]),
      nameBytes,
    ]),
  };
}

class ArchiveWriter {
  readonly #locals: Buffer[] = [];
  readonly #centrals: Buffer[] = [];
  #offset = 0;

  add(part: ArchivePart, deflated: Buffer, time: Date): void {
    if (this.#locals.length === MAX_ENTRIES)
      throw new Error(`a ZIP archive cannot hold more than ${MAX_ENTRIES} files`);
    const { local, central } = packEntry(part, deflated, this.#offset, time);
    this.#locals.push(local);
    this.#centrals.push(central);
    this.#offset += local.length;
  }

  finish(): Buffer {
    const directory = Buffer.concat(this.#centrals);
    const count: Field = [2, this.#locals.length];
    const end = littleEndian(
      [4, END_OF_CENTRAL],
      [2, 0],
      [2, 0],
      count,
      count,
      [4, directory.length],
      [4, this.#offset],
      [2, 0],
    );
    return Buffer.concat([...this.#locals, directory, end]);
  }
}

/**
 * A document's package. Its date is fixed, so the same parts always pack to the same bytes.
 */
export function writeArchive(parts: readonly ArchivePart[]): Buffer {
  if (parts.length > MAX_ENTRIES)
    throw new Error(`a document with ${parts.length} parts needs ZIP64, which this does not write`);
  const writer = new ArchiveWriter();
  for (const part of parts) writer.add(part, deflateRawSync(part.data, COMPRESSION), new Date(2000, 0, 1));
  return writer.finish();
}
