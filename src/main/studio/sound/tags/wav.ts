// WAV files keep their tags in chunks that may lie behind gigabytes of sound.
import { ascii, fieldText, uint32le } from './bytes.ts';
import { parseId3 } from './id3.ts';
import { parseIxml } from './ixml.ts';
import { setTag, type SoundTags, type TagField } from './sound-tags.ts';

const HEADER_BYTES = 12;
const MOST_CHUNKS = 512;
const MOST_INFO_CHUNKS = 256;
const MAX_CHUNK = 1024 * 1024;
/** The size of a chunk that is too large for its field. */
const ELSEWHERE = 0xffff_ffff;
const DESCRIPTION_BYTES = 256;

const INFO_FIELDS = new Map<string, TagField>([
  ['INAM', 'title'],
  ['ICMT', 'comment'],
  ['IGNR', 'genre'],
  ['IART', 'artist'],
  ['ISBJ', 'words'],
  ['IKEY', 'words'],
  ['IPRD', 'words'],
]);

function parseInfo(list: Buffer, tags: SoundTags): void {
  if (ascii(list, 0, 4) !== 'INFO') return;
  let at = 4;
  for (let chunk = 0; chunk < MOST_INFO_CHUNKS && at + 8 <= list.length; chunk++) {
    const field = INFO_FIELDS.get(ascii(list, at, at + 4));
    const size = uint32le(list, at + 4);
    if (field) setTag(tags, field, fieldText(list.subarray(at + 8, at + 8 + size)));
    at += 8 + size + (size % 2);
  }
}

/** The tempo of a loop. A single hit has none, whatever is written. */
function parseAcid(acid: Buffer, tags: SoundTags): void {
  const isOneShot = uint32le(acid, 0) & 1;
  if (acid.length < 24 || isOneShot) return;
  const bpm = acid.readFloatLE(20);
  if (Number.isFinite(bpm)) setTag(tags, 'bpm', bpm.toFixed(4));
}

const READERS = new Map<string, (data: Buffer, tags: SoundTags) => void>([
  ['bext', (data, tags) => setTag(tags, 'description', fieldText(data.subarray(0, DESCRIPTION_BYTES)))],
  ['LIST', parseInfo],
  ['iXML', (data, tags) => parseIxml(data.toString('utf8'), tags)],
  ['IXML', (data, tags) => parseIxml(data.toString('utf8'), tags)],
  ['acid', parseAcid],
  ['id3 ', parseId3],
  ['ID3 ', parseId3],
]);

/** Reads some bytes of the file; fewer at its end. */
type ReadAt = (from: number, length: number) => Buffer;

/** Calls `use` with each chunk that holds tags, and reads no other. */
function eachTagChunk(readAt: ReadAt, length: number, use: (id: string, data: Buffer) => void): void {
  let soundBytes = ELSEWHERE;
  let at = HEADER_BYTES;
  for (let chunk = 0; chunk < MOST_CHUNKS && at + 8 <= length; chunk++) {
    const header = readAt(at, 8);
    const id = ascii(header, 0, 4);
    if (!/^[\x20-\x7E]{4}$/.test(id)) return;
    let size = uint32le(header, 4);
    if (id === 'ds64') {
      const body = readAt(at + 8, 16);
      soundBytes = uint32le(body, 8) + uint32le(body, 12) * 2 ** 32;
    }
    if (id === 'data' && size === ELSEWHERE) size = soundBytes;
    if (size === ELSEWHERE) return;
    if (READERS.has(id) && size <= MAX_CHUNK) use(id, readAt(at + 8, size));
    at += 8 + size + (size % 2);
  }
}

export function isWav(bytes: Buffer): boolean {
  return ['RIFF', 'RF64', 'BW64'].includes(ascii(bytes, 0, 4));
}

/** A chunk that cannot be read ends the reading, and what was found stays. */
export function parseWav(readAt: ReadAt, length: number, tags: SoundTags): void {
  const header = readAt(0, HEADER_BYTES);
  if (!isWav(header) || ascii(header, 8, 12) !== 'WAVE') return;
  eachTagChunk(readAt, length, (id, data) => READERS.get(id)?.(data, tags));
}
