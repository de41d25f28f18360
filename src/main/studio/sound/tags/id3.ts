// ID3 tags: of MP3 files, and within files of other formats.
import { ascii, fieldText, syncSafe, uint24be, uint32be } from './bytes.ts';
import { cleanText, setTag, type SoundTags, type TagField } from './sound-tags.ts';

const HEADER_BYTES = 10;
const MOST_FRAMES = 512;

/** The short names of version 2.2. */
const LONG_NAMES = new Map([
  ['TT2', 'TIT2'],
  ['TCO', 'TCON'],
  ['TBP', 'TBPM'],
  ['TKE', 'TKEY'],
  ['TP1', 'TPE1'],
  ['COM', 'COMM'],
  ['TXX', 'TXXX'],
  ['TAL', 'TALB'],
  ['TT1', 'TIT1'],
  ['TT3', 'TIT3'],
]);

const TEXT_FRAMES = new Map<string, TagField>([
  ['TIT2', 'title'],
  ['TCON', 'genre'],
  ['TBPM', 'bpm'],
  ['TKEY', 'key'],
  ['TPE1', 'artist'],
  ['TALB', 'words'],
  ['TIT1', 'words'],
  ['TIT3', 'words'],
]);

/** By the description of a user's own text. */
const OWN_TEXTS: readonly (readonly [description: RegExp, field: TagField])[] = [
  [/^(?:bpm|tempo)$/, 'bpm'],
  [/^(?:key|initial ?key)$/, 'key'],
  [/^(?:ucs|catid)$/, 'ucs'],
  [/^description$/, 'description'],
  [/keyword|category|library|fxname/, 'words'],
];
/** What players write for themselves. */
const PLAYER_COMMENT = /^(?:itun|itunes_cddb|musicmatch)/i;
const GENRE_NUMBER = /\((?:\d+|RX|CR)\)/g;

interface Layout {
  idLength: 3 | 4;
  headerLength: 6 | 10;
  sizeAt(bytes: Buffer, at: number): number;
}

const LAYOUTS = new Map<number, Layout>([
  [2, { idLength: 3, headerLength: 6, sizeAt: uint24be }],
  [3, { idLength: 4, headerLength: 10, sizeAt: uint32be }],
  [4, { idLength: 4, headerLength: 10, sizeAt: syncSafe }],
]);

/** Undoes what keeps a tag from looking like sound: a 0 after each 255. */
function resynchronise(bytes: Buffer): Buffer {
  return Buffer.from(bytes.filter((byte, at) => byte !== 0 || at === 0 || bytes[at - 1] !== 0xff));
}

function decode(encoding: number, bytes: Buffer): string {
  if (encoding === 3) return bytes.toString('utf8');
  if (encoding !== 1 && encoding !== 2) return bytes.toString('latin1');
  const mark = ascii(bytes, 0, 2);
  const isMarked = mark === '\xFF\xFE' || mark === '\xFE\xFF';
  const isBigEndian = isMarked ? mark === '\xFE\xFF' : encoding === 2;
  const start = isMarked ? 2 : 0;
  const even = Buffer.from(
    bytes.subarray(start, start + (bytes.length - start - ((bytes.length - start) % 2))),
  );
  return (isBigEndian ? even.swap16() : even).toString('utf16le');
}

/** Splits a description from the value after it. */
function splitDescribed(encoding: number, bytes: Buffer): { description: string; value: string } | null {
  const isWide = encoding === 1 || encoding === 2;
  const width = isWide ? 2 : 1;
  let end = 0;
  while (end + width <= bytes.length && (bytes[end] !== 0 || (isWide && bytes[end + 1] !== 0))) end += width;
  if (end + width > bytes.length) return null;
  return {
    description: cleanText(decode(encoding, bytes.subarray(0, end))),
    value: decode(encoding, bytes.subarray(end + width)),
  };
}

/** Several values are joined. */
function textOf(encoding: number, bytes: Buffer): string {
  const parts = decode(encoding, bytes).split('\0');
  return parts
    .map((part) => part.trim())
    .filter(Boolean)
    .join('; ');
}

function plainGenre(text: string): string {
  const genre = text.replace(GENRE_NUMBER, '').trim();
  return /^\d+$/.test(genre) ? '' : genre;
}

function readFrame(id: string, data: Buffer, tags: SoundTags): void {
  const encoding = data[0] ?? 0;
  const field = TEXT_FRAMES.get(id);
  if (field) {
    const text = textOf(encoding, data.subarray(1));
    setTag(tags, field, field === 'genre' ? plainGenre(text) : text);
  } else if (id === 'COMM' && data.length >= 5) {
    const comment = splitDescribed(encoding, data.subarray(4));
    if (comment && !PLAYER_COMMENT.test(comment.description)) setTag(tags, 'comment', comment.value);
  } else if (id === 'TXXX') {
    const own = splitDescribed(encoding, data.subarray(1));
    const description = own?.description.toLowerCase() ?? '';
    const target = OWN_TEXTS.find(([pattern]) => pattern.test(description))?.[1];
    if (own && target) setTag(tags, target, own.value);
  }
}

/** The frame's content as it was before it was packed; null when it cannot be had. */
function unpack(version: number, flags: number, data: Buffer): Buffer | null {
  if (version === 3) return flags & 0x00c0 ? null : data;
  if (version !== 4) return data;
  if (flags & 0x000c) return null;
  const content = flags & 0x0001 ? data.subarray(4) : data;
  return flags & 0x0002 ? resynchronise(content) : content;
}

/** How many bytes the tag at the start of the file takes; 0 without one. */
export function id3Length(bytes: Buffer): number {
  return ascii(bytes, 0, 3) === 'ID3' ? HEADER_BYTES + syncSafe(bytes, 6) : 0;
}

export function parseId3(bytes: Buffer, tags: SoundTags): void {
  const version = bytes[3] ?? 0;
  const flags = bytes[5] ?? 0;
  const layout = LAYOUTS.get(version);
  if (bytes.length < HEADER_BYTES || ascii(bytes, 0, 3) !== 'ID3' || !layout) return;
  const packed = bytes.subarray(HEADER_BYTES, id3Length(bytes));
  const body = version < 4 && flags & 0x80 ? resynchronise(packed) : packed;
  const { idLength, headerLength, sizeAt } = layout;

  let at = 0;
  if (flags & 0x40 && version > 2) at = version === 4 ? syncSafe(body, 0) : uint32be(body, 0) + 4;
  for (let frame = 0; frame < MOST_FRAMES && at + headerLength <= body.length; frame++) {
    const id = ascii(body, at, at + idLength);
    if (!/^[A-Z0-9]+$/.test(id)) return;
    const size = sizeAt(body, at + idLength);
    const frameFlags = headerLength === 10 ? body.readUInt16BE(at + 8) : 0;
    const start = at + headerLength;
    const data = unpack(version, frameFlags, body.subarray(start, start + size));
    if (data?.length) readFrame(LONG_NAMES.get(id) ?? id, data, tags);
    at = start + size;
  }
}

/** The old tag, in the last 128 bytes. */
export function parseId3v1(bytes: Buffer, tags: SoundTags): void {
  const tag = bytes.subarray(-128);
  if (tag.length < 128 || ascii(tag, 0, 3) !== 'TAG') return;
  setTag(tags, 'title', fieldText(tag.subarray(3, 33)));
  setTag(tags, 'artist', fieldText(tag.subarray(33, 63)));
  setTag(tags, 'words', fieldText(tag.subarray(63, 93)));
  setTag(tags, 'comment', fieldText(tag.subarray(97, 125)));
}
