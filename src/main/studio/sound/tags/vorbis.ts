// The comments of FLAC, Ogg Vorbis and Opus files.
import { ascii, uint24be, uint32le } from './bytes.ts';
import { id3Length, parseId3 } from './id3.ts';
import { setTag, type SoundTags, type TagField } from './sound-tags.ts';

const MOST_COMMENTS = 1024;
const MOST_BLOCKS = 128;
const MOST_PAGES = 256;
const MOST_JOINED_BYTES = 256 * 1024;
const COMMENT_BLOCK = 4;

const FIELDS = new Map<string, TagField>([
  ['TITLE', 'title'],
  ['GENRE', 'genre'],
  ['BPM', 'bpm'],
  ['TEMPO', 'bpm'],
  ['TBPM', 'bpm'],
  ['KEY', 'key'],
  ['INITIALKEY', 'key'],
  ['INITIAL KEY', 'key'],
  ['ARTIST', 'artist'],
  ['DESCRIPTION', 'description'],
  ['COMMENT', 'comment'],
  ['UCS', 'ucs'],
  ['CATID', 'ucs'],
  ['ALBUM', 'words'],
  ['KEYWORDS', 'words'],
  ['CATEGORY', 'words'],
  ['SUBCATEGORY', 'words'],
  ['LIBRARY', 'words'],
  ['FXNAME', 'words'],
  ['MOOD', 'words'],
]);

function parseComments(bytes: Buffer, tags: SoundTags): void {
  let at = 4 + uint32le(bytes, 0);
  const count = Math.min(uint32le(bytes, at), MOST_COMMENTS);
  at += 4;
  for (let comment = 0; comment < count && at + 4 <= bytes.length; comment++) {
    const end = at + 4 + uint32le(bytes, at);
    const text = bytes.toString('utf8', at + 4, end);
    const equals = text.indexOf('=');
    const field = FIELDS.get(text.slice(0, Math.max(0, equals)).trim().toUpperCase());
    if (field) setTag(tags, field, text.slice(equals + 1));
    at = end;
  }
}

export function parseFlac(bytes: Buffer, tags: SoundTags): void {
  parseId3(bytes, tags);
  let at = id3Length(bytes);
  if (ascii(bytes, at, at + 4) !== 'fLaC') return;
  at += 4;
  for (let block = 0; block < MOST_BLOCKS && at + 4 <= bytes.length; block++) {
    const header = bytes[at] ?? 0;
    const end = at + 4 + uint24be(bytes, at + 1);
    if ((header & 0x7f) === COMMENT_BLOCK) parseComments(bytes.subarray(at + 4, end), tags);
    if (header & 0x80) return;
    at = end;
  }
}

/** The content of the first stream's pages. */
function joinPages(bytes: Buffer): Buffer {
  const bodies: Buffer[] = [];
  let joined = 0;
  let serial: number | undefined;
  let at = 0;
  for (let page = 0; page < MOST_PAGES && joined <= MOST_JOINED_BYTES; page++) {
    if (at + 27 > bytes.length || ascii(bytes, at, at + 4) !== 'OggS') break;
    const segments = bytes[at + 26] ?? 0;
    const start = at + 27 + segments;
    if (start > bytes.length) break;
    const length = bytes.subarray(at + 27, start).reduce((total, lacing) => total + lacing, 0);
    const own = uint32le(bytes, at + 14);
    serial ??= own;
    if (own === serial) {
      bodies.push(bytes.subarray(start, start + length));
      joined += length;
    }
    at = start + length;
  }
  return Buffer.concat(bodies);
}

export function parseOgg(bytes: Buffer, tags: SoundTags): void {
  const stream = joinPages(bytes);
  for (const mark of ['\x03vorbis', 'OpusTags']) {
    const at = stream.indexOf(mark, 0, 'latin1');
    if (at >= 0) return parseComments(stream.subarray(at + mark.length), tags);
  }
}
