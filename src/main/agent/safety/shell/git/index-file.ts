// Reads git's index, which names every file that a repository tracks, for the repositories that lie in it.
import { existsSync, readFileSync } from 'node:fs';

const HEADER_BYTES = 12;
const MODE_AT = 24;
const FLAGS_AT = 60;
const FIXED_BYTES = 62;
const IS_EXTENDED = 0x4000;
const IS_REPOSITORY = 0xe000;
const CHECKSUM_BYTES = 20;
/** Its entries lie in a second file. */
const SPLIT = 'link';

/** By their paths from the root. Null when the file is not one that this reader knows through and through. */
export function repositoriesWithin(path: string): string[] | null {
  try {
    return existsSync(path) ? repositoriesIn(readFileSync(path)) : [];
  } catch {
    return null;
  }
}

function repositoriesIn(index: Buffer): string[] | null {
  const version = index.readUInt32BE(4);
  if (index.toString('latin1', 0, 4) !== 'DIRC' || version < 2 || version > 4) return null;
  const repositories: string[] = [];
  let at = HEADER_BYTES;
  let name = '';
  for (let left = index.readUInt32BE(8); left > 0; left--) {
    const isExtended = (index.readUInt16BE(at + FLAGS_AT) & IS_EXTENDED) !== 0;
    const start = at + FIXED_BYTES + (isExtended ? 2 : 0);
    const kept = version === 4 ? sharedWithLast(index, start) : { dropped: name.length, next: start };
    const end = index.indexOf(0, kept.next);
    if (end < 0) return null;
    // Version 4 leaves out what a name has in common with the one before it. Its bytes are counted, so they stay bytes.
    name = name.slice(0, name.length - kept.dropped) + index.toString('latin1', kept.next, end);
    const isRepository = (index.readUInt32BE(at + MODE_AT) & 0xf000) === IS_REPOSITORY;
    if (isRepository) repositories.push(Buffer.from(name, 'latin1').toString('utf8'));
    at = version === 4 ? end + 1 : at + (Math.floor((end - at) / 8) + 1) * 8;
  }
  const isSplit = at + CHECKSUM_BYTES < index.length && index.toString('latin1', at, at + 4) === SPLIT;
  return isSplit ? null : repositories;
}

/** How many bytes of the last name are dropped, as git writes such a number. */
function sharedWithLast(index: Buffer, start: number): { dropped: number; next: number } {
  let next = start;
  let byte = index.readUInt8(next++);
  let dropped = byte & 127;
  while (byte & 128) {
    byte = index.readUInt8(next++);
    dropped = ((dropped + 1) << 7) + (byte & 127);
  }
  return { dropped, next };
}
