// A document that is a ZIP archive. Only the parts that are asked for are inflated, and only so much in all.
import { posix } from 'node:path';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { said } from '../../../../shared/language/said.ts';
import { findPart, putPart, readArchive, readZip, unzip } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';

/** The first line of each part that is XML. */
export const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
export const OFFICE_RELATIONS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';

export const PACKAGE = 'http://schemas.openxmlformats.org/package/2006';

const MAX_INFLATED_BYTES = 256 * 1024 * 1024;

export interface DocumentPackage {
  names: string[];
  /** Empty for a part that is missing or damaged. */
  read(name: string): string;
}

/** With a password, Office wraps the whole archive in a container of its own. */
const CONTAINER = Buffer.from('d0cf11e0a1b11ae1', 'hex');
const LOCKED_PART = Buffer.from('EncryptedPackage', 'utf16le');

/** Office's formats from before 2007 lie in such a container too. */
export const isInContainer = (bytes: Buffer) => bytes.subarray(0, CONTAINER.length).equals(CONTAINER);

/** Else it would pass for a damaged file. */
export function refuseLocked(bytes: Buffer): void {
  if (isInContainer(bytes) && bytes.includes(LOCKED_PART))
    throw new SaidError(said('this file is locked with a password, so it cannot be read'));
}

export function openPackage(bytes: Buffer): DocumentPackage {
  refuseLocked(bytes);
  const entries = new Map(readZip(bytes).map((entry) => [entry.name, entry]));
  let bytesLeft = MAX_INFLATED_BYTES;
  return {
    names: [...entries.keys()],
    read(name) {
      const entry = entries.get(name);
      const data = entry && unzip(bytes, entry, MAX_INFLATED_BYTES);
      bytesLeft -= data?.length ?? 0;
      if (bytesLeft < 0) throw new Error('it unpacks to far more than any real document');
      return data?.toString() ?? '';
    },
  };
}

/** Every part, for a package that is written again. A reader can do without a damaged part; a writer would lose it. */
export function wholeArchive(bytes: Buffer): ArchivePart[] {
  refuseLocked(bytes);
  const parts = readArchive(bytes);
  if (parts.length < readZip(bytes).length)
    throw new Error('a part of that file is damaged, so changing it would lose data');
  return parts;
}

export function partText(parts: readonly ArchivePart[], name: string): string {
  return findPart(parts, name)?.toString('utf8') ?? '';
}

/** With the text of a part made anew, where it is there and changes. */
export function withPartChanged(
  parts: readonly ArchivePart[],
  name: string,
  change: (text: string) => string,
): ArchivePart[] {
  const text = partText(parts, name);
  const changed = text && change(text);
  return changed === text ? [...parts] : putPart(parts, name, Buffer.from(changed));
}

/** The part that a reference names, from the folder of the part that holds the reference. */
export function resolvePart(folder: string, reference: string): string {
  return posix.join('/', reference.startsWith('/') ? '' : folder, reference).slice(1);
}

export function relationship(id: string, type: string, target: string, mode = ''): string {
  return `<Relationship Id="${id}" Type="${type}" Target="${target}"${mode}/>`;
}

export function relationships(links: readonly string[]): string {
  return `${DECLARATION}<Relationships xmlns="${PACKAGE}/relationships">${links.join('')}</Relationships>`;
}

/** The part that says what each of the others holds. Pictures go by their endings. */
export function contentTypes(parts: Readonly<Record<string, string>>): string {
  return [
    `${DECLARATION}<Types xmlns="${PACKAGE}/content-types">`,
    '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
    '<Default Extension="xml" ContentType="application/xml"/>',
    ...['png', 'jpeg', 'gif'].map((type) => `<Default Extension="${type}" ContentType="image/${type}"/>`),
    ...Object.entries(parts).map(([part, type]) => `<Override PartName="/${part}" ContentType="${type}"/>`),
    '</Types>',
  ].join('');
}
