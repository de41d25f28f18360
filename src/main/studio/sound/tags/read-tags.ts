// Reads the tags of a sound file, without decoding its sound. Damaged tags end their reader, and what it found stays.
import fs from 'node:fs';
import path from 'node:path';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { parseAiff } from './aiff.ts';
import { ascii } from './bytes.ts';
import { parseId3, parseId3v1 } from './id3.ts';
import { emptyTags, type SoundTags } from './sound-tags.ts';
import { parseFlac, parseOgg } from './vorbis.ts';
import { isWav, parseWav } from './wav.ts';

const HEAD_BYTES = 256 * 1024;
const OLD_TAG_BYTES = 128;
const UNREAD = ['m4a', 'aac', 'mp4'];

type Container = 'wav' | 'mp3' | 'flac' | 'ogg' | 'aiff' | null;

const BY_EXTENSION = new Map<string, Container>([
  ['wav', 'wav'],
  ['mp3', 'mp3'],
  ['flac', 'flac'],
  ['ogg', 'ogg'],
  ['opus', 'ogg'],
  ['aif', 'aiff'],
  ['aiff', 'aiff'],
]);

const extensionOf = (file: string) => path.extname(file).slice(1).toLowerCase();

/** Files are often misnamed, so their first bytes are asked first. */
function sniff(bytes: Buffer, extension: string): Container {
  const named = BY_EXTENSION.get(extension) ?? null;
  const start = ascii(bytes, 0, 4);
  if (isWav(bytes)) return 'wav';
  if (start === 'fLaC') return 'flac';
  if (start === 'OggS') return 'ogg';
  if (start === 'FORM') return 'aiff';
  if (ascii(bytes, 4, 8) === 'ftyp') return null;
  if (start.startsWith('ID3')) return named === 'flac' || named === 'aiff' ? named : 'mp3';
  return named;
}

function parse(container: Container, bytes: Buffer, tags: SoundTags): void {
  if (container === 'mp3') parseId3(bytes, tags);
  if (container === 'flac') parseFlac(bytes, tags);
  if (container === 'ogg') parseOgg(bytes, tags);
  if (container === 'aiff') parseAiff(bytes, tags);
  if (container === 'wav')
    parseWav((from, length) => bytes.subarray(from, from + length), bytes.length, tags);
}

function readFrom(descriptor: number, from: number, length: number): Buffer {
  const bytes = Buffer.alloc(length);
  return bytes.subarray(0, fs.readSync(descriptor, bytes, 0, length, from));
}

/** Never throws. An unreadable file has no tags. */
export function readTags(file: string): SoundTags {
  const tags = emptyTags();
  const extension = extensionOf(file);
  if (UNREAD.includes(extension)) return tags;
  bestEffort(() => {
    const descriptor = fs.openSync(file, 'r');
    try {
      const { size } = fs.fstatSync(descriptor);
      const head = readFrom(descriptor, 0, Math.min(size, HEAD_BYTES));
      const container = sniff(head, extension);
      if (container === 'wav')
        return parseWav((from, length) => readFrom(descriptor, from, length), size, tags);
      bestEffort(() => parse(container, head, tags));
      if (container === 'mp3' && size >= OLD_TAG_BYTES)
        parseId3v1(readFrom(descriptor, size - OLD_TAG_BYTES, OLD_TAG_BYTES), tags);
    } finally {
      fs.closeSync(descriptor);
    }
  });
  return tags;
}
