// Tags as other programs write them, and as damage leaves them.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import * as fc from 'fast-check';
import { afterAll, beforeEach, expect, test } from 'vitest';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import { readTags } from './read-tags.ts';

const folder = mkdtempSync(path.join(tmpdir(), 'dorvane-tags-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

const TITLE = 'Heavy Door Slam صوت باب ثقيل';
const FORMATS: Record<string, string[]> = {
  'plain.wav': [],
  'old.mp3': ['-id3v2_version', '3', '-write_id3v1', '0'],
  'new.mp3': ['-id3v2_version', '4'],
  'loss.flac': [],
  'vorbis.ogg': ['-c:a', 'libvorbis'],
  'voice.opus': ['-c:a', 'libopus'],
  'apple.aiff': [],
};
const NAMES = Object.keys(FORMATS);
const fileOf = (name: string) => path.join(folder, name);

beforeEach(() => {
  if (NAMES.every((name) => existsSync(fileOf(name)))) return;
  const outputs = NAMES.flatMap((name) => [
    ...(FORMATS[name] ?? []),
    '-metadata',
    `title=${TITLE}`,
    '-metadata',
    'artist=Sam',
    fileOf(name),
  ]);
  ffmpeg('-f', 'lavfi', '-i', 'sine=frequency=440:duration=0.3:sample_rate=48000', ...outputs);
});

/** The title as ffprobe reads it, from the file or from its stream. */
function probedTitle(file: string): string {
  const shown = ['-v', 'error', '-show_entries', 'format_tags=title:stream_tags=title'];
  return execFileSync('ffprobe', [...shown, '-of', 'default=nw=1:nk=1', file], { encoding: 'utf8' }).trim();
}

test('titles of every format are read as ffprobe reads them', () => {
  for (const name of NAMES) {
    expect(probedTitle(fileOf(name)), name).toBe(TITLE);
    expect(readTags(fileOf(name)).title, name).toBe(TITLE);
  }
});

function tagsOf(bytes: Buffer, extension: string) {
  const file = path.join(folder, `some.${extension}`);
  writeFileSync(file, bytes);
  return readTags(file);
}

test('no damage makes a reader throw or run away', async () => {
  const files = NAMES.map((name) => ({ name, bytes: readFileSync(fileOf(name)) }));
  const place = fc.record({ at: fc.nat(600), byte: fc.nat(255) });
  await fc.assert(
    fc.property(
      fc.constantFrom(...files),
      fc.array(place, { maxLength: 12 }),
      fc.nat(2000),
      (file, places, cut) => {
        const damaged = Buffer.from(file.bytes.subarray(0, file.bytes.length - cut));
        for (const { at, byte } of places) damaged[at % damaged.length] = byte;
        const started = performance.now();
        const { extraWords } = tagsOf(damaged, path.extname(file.name).slice(1));
        expect(extraWords.length).toBeLessThanOrEqual(40);
        expect(performance.now() - started).toBeLessThan(1000);
      },
    ),
    { numRuns: 400 },
  );
});

function chunk(id: string, data: Buffer | string, size?: number): Buffer {
  const body = Buffer.from(data);
  const header = Buffer.alloc(8);
  header.write(id, 'latin1');
  header.writeUInt32LE(size ?? body.length, 4);
  return Buffer.concat([header, body, Buffer.alloc(body.length % 2)]);
}
const wav = (...chunks: Buffer[]) => Buffer.concat([Buffer.from('RIFF\0\0\0\0WAVE'), ...chunks]);

const IXML = `<BWFXML><Description a="1">Slam &amp; <b>creak</b></Description><NOTE><![CDATA[ Close <mic> ]]></NOTE>
  <USER><CATEGORY>Doors</CATEGORY><SUBCATEGORY>Wood</SUBCATEGORY><KEYWORDS>heavy, old</KEYWORDS></USER>
  <TEMPO>128,5</TEMPO></BWFXML>`;

test('a WAV keeps what its first chunks say, wherever the sound lies', () => {
  const bext = Buffer.alloc(602);
  bext.write('From the recorder');
  const both = tagsOf(wav(chunk('bext', bext), chunk('iXML', IXML)), 'wav');
  expect(both).toMatchObject({ description: 'From the recorder', comment: 'Close <mic>', ucs: 'DOORS/WOOD' });
  expect(both).toMatchObject({ bpm: 128.5, extraWords: ['Doors', 'Wood', 'heavy, old'] });

  const acid = Buffer.alloc(24);
  acid.writeFloatLE(174, 20);
  expect(tagsOf(wav(chunk('acid', acid)), 'wav').bpm).toBe(174);
  acid.writeUInt32LE(1, 0);
  expect(tagsOf(wav(chunk('acid', acid)), 'wav').bpm).toBeNull();

  // The size of the sound stands elsewhere, because it does not fit its own field.
  const file = path.join(folder, 'huge.wav');
  const soundBytes = 5 * 2 ** 30;
  const ds64 = Buffer.alloc(28);
  ds64.writeBigUInt64LE(BigInt(soundBytes), 8);
  const head = wav(chunk('ds64', ds64), chunk('data', '', 0xffff_ffff));
  head.write('RF64');
  writeFileSync(file, head);
  truncateSync(file, head.length + soundBytes);
  writeFileSync(file, chunk('iXML', IXML), { flag: 'a' });
  expect(readTags(file).description).toBe('Slam & creak');
});

function frame(id: string, data: Buffer): Buffer {
  const header = Buffer.alloc(10);
  header.write(id);
  header.writeUInt32BE(data.length, 4);
  return Buffer.concat([header, data]);
}
function id3(...frames: Buffer[]): Buffer {
  const body = Buffer.concat(frames);
  return Buffer.concat([Buffer.from([73, 68, 51, 3, 0, 0, 0, 0, body.length >> 7, body.length & 127]), body]);
}

test('ID3 texts are read by their encoding, and players write no comments', () => {
  const little = Buffer.from('Thump', 'utf16le');
  expect(tagsOf(id3(frame('TIT2', Buffer.concat([Buffer.from([1]), little]))), 'mp3').title).toBe('Thump');
  const big = Buffer.from(little).swap16();
  expect(tagsOf(id3(frame('TIT2', Buffer.concat([Buffer.from([2]), big]))), 'mp3').title).toBe('Thump');
  const tags = tagsOf(
    id3(
      frame('COMM', Buffer.from('\0engiTunNORM\x000000')),
      frame('COMM', Buffer.from('\0eng\0By hand')),
      frame('TXXX', Buffer.from('\0Initial Key\x008A')),
      frame('TCON', Buffer.from('\0(17)Rock')),
      frame('TBPM', Buffer.from('\x00450')),
    ),
    'mp3',
  );
  expect(tags).toMatchObject({ comment: 'By hand', key: 'A minor', genre: 'Rock', bpm: null });
});

test('an MP3 without a title takes that of its old tag, and an M4A is never opened', () => {
  const old = Buffer.alloc(128);
  old.write('TAGOld title');
  const file = path.join(folder, 'old-tag.mp3');
  writeFileSync(file, Buffer.concat([id3(frame('TIT2', Buffer.from('\0  '))), Buffer.alloc(64), old]));
  expect(readTags(file).title).toBe('Old title');
  writeFileSync(`${file}.m4a`, readFileSync(file));
  expect(readTags(`${file}.m4a`).title).toBeNull();
  expect(readTags(path.join(folder, 'missing.mp3')).title).toBeNull();
});
