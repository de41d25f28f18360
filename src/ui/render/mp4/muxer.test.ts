import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { ffmpeg, probe } from '../../../../test/support/video/ffmpeg.ts';
import { inspect, type Mp4Track } from './inspect.ts';
import { Mp4Muxer } from './muxer.ts';
import { blobReader, fetchMoov, findBox, readBoxes, viewOf } from './read-box.ts';
import { pictureProblems } from './verify.ts';

const FPS = 30;
const FRAMES = 90;
const folder = mkdtempSync(path.join(tmpdir(), 'dorvane-muxer-'));
const source = path.join(folder, 'source.mp4');

beforeEach(() => {
  if (existsSync(source)) return;
  const picture = ['-f', 'lavfi', '-i', `testsrc=s=160x120:r=${FPS}:d=3`];
  const sound = ['-f', 'lavfi', '-i', 'sine=440:r=48000:d=3'];
  const codecs = [
    '-c:v',
    'libx264',
    '-bf',
    '3',
    '-g',
    '60',
    '-pix_fmt',
    'yuv420p',
    '-c:a',
    'aac',
    '-ac',
    '2',
  ];
  ffmpeg(...picture, ...sound, ...codecs, source);
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

async function inspectBytes(bytes: Uint8Array) {
  const blob = new Blob([Uint8Array.from(bytes)]);
  return inspect(blobReader(blob), blob.size);
}

/** Each sample's bytes, and when it is shown, in units of the track. */
function samplesOf(bytes: Uint8Array, track: Mp4Track) {
  const [step = 0] = track.deltas;
  return track.sizes.map((size, at) => {
    const offset = track.offsets[at] ?? 0;
    const shownAt = at * step + (track.compositionOffsets?.[at] ?? 0) - track.editMediaTime;
    return { data: bytes.subarray(offset, offset + size), frame: Math.round(shownAt / step), number: at + 1 };
  });
}

it('writes frames out of order and AAC packets into a file that ffmpeg decodes alike', async () => {
  const original = readFileSync(source);
  const { tracks } = await inspectBytes(original);
  const video = tracks.find(({ handler }) => handler === 'vide');
  const audio = tracks.find(({ handler }) => handler === 'soun');
  if (!video?.config || !audio?.config) throw new Error('ffmpeg wrote something else');

  const data: Uint8Array[] = [];
  const muxer = new Mp4Muxer({ fps: FPS, sink: (bytes) => data.push(bytes) });
  muxer.setVideo({
    codec: video.codec,
    width: 160,
    height: 120,
    fps: FPS,
    description: video.config,
    color: null,
  });
  muxer.setAudio({ sampleRate: 48_000, channels: 2, description: audio.config });
  samplesOf(original, audio).forEach(({ data: bytes }, at) =>
    muxer.addAudio(bytes, at * 1024 - audio.editMediaTime, 1024),
  );
  for (const { data: bytes, frame, number } of samplesOf(original, video))
    muxer.addVideo(bytes, frame, video.syncSamples?.includes(number) ?? true);
  const { header, videoFrames, durationSec } = muxer.finish();
  expect([videoFrames, durationSec]).toEqual([FRAMES, 3]);

  const written = path.join(folder, 'written.mp4');
  const whole = Buffer.concat([header, ...data]);
  writeFileSync(written, whole);
  const sumOf = (file: string, ...options: string[]) =>
    ffmpeg('-i', file, ...options, '-f', 'md5', '-').toString();
  expect(sumOf(written, '-map', '0:v')).toBe(sumOf(source, '-map', '0:v'));
  // What the encoder put before the sound is not heard.
  const sound = ['-map', '0:a', '-t', '2.9'];
  expect(sumOf(written, ...sound)).toBe(sumOf(source, ...sound));
  expect(probe(written)).toMatchObject({
    video: { frames: FRAMES, rate: '30/1', seconds: 3 },
    audio: { codec: 'aac' },
  });

  const found = await inspectBytes(whole);
  expect([found.topLevel, found.faststart, found.problems]).toEqual([['ftyp', 'moov', 'mdat'], true, []]);
  const again = found.tracks.find(({ handler }) => handler === 'vide');
  const expected = { width: 160, height: 120, fps: FPS, frames: FRAMES, audio: true };
  expect(again && pictureProblems(again, expected)).toEqual([]);
  expect(again && pictureProblems(again, { ...expected, width: 162, frames: 100 })).toEqual([
    'the picture is 160×120, expected 162×120',
    'it runs 3.000 s, expected 3.333 s',
    'it has 90 frames, expected 100',
  ]);
});

it('reports a file that is cut short, and one whose index lies behind its data', async () => {
  const original = readFileSync(source);
  const behind = await inspectBytes(original);
  expect([behind.faststart, behind.problems]).toEqual([false, []]);
  // ffmpeg writes the index last, so half of the file has none.
  const half = await inspectBytes(original.subarray(0, original.length / 2));
  expect(half.problems).toEqual([
    'there is no moov box',
    'there is no mdat box',
    expect.stringContaining('runs past'),
  ]);
  expect((await inspectBytes(Buffer.from('no video at all'))).problems).toContain(
    'the file does not start with ftyp',
  );
});

function finished(frames: readonly number[], bytesEach = 1) {
  const muxer = new Mp4Muxer({ fps: FPS, sink: () => {} });
  const sample = { length: bytesEach } as Uint8Array;
  muxer.setVideo({ codec: '', width: 2, height: 2, fps: FPS, description: new Uint8Array(4), color: null });
  for (const frame of frames) muxer.addVideo(sample, frame, true);
  const { header } = muxer.finish();
  const view = viewOf(header);
  const movie = readBoxes(view).find(({ type }) => type === 'moov');
  const track = findBox(view, movie, 'trak');
  const at = (...types: string[]) => findBox(view, track, ...types)?.body;
  return { view, at, table: (type: string) => at('mdia', 'minf', 'stbl', type) };
}

it('shifts decode times by as much as reordered frames need, and then only', () => {
  const { view, at, table } = finished([0, 3, 1, 2]);
  const offsets = table('ctts') ?? 0;
  const runs = [0, 1, 2].map((row) => [
    view.getUint32(offsets + 8 + row * 8),
    view.getUint32(offsets + 12 + row * 8),
  ]);
  expect(runs).toEqual([
    [1, 1000],
    [1, 3000],
    [2, 0],
  ]);
  expect(view.getUint32((at('edts', 'elst') ?? 0) + 12)).toBe(1000);
  const plain = finished([0, 1, 2]);
  expect([plain.table('ctts'), plain.table('stss'), plain.at('edts')]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

it('changes to 64-bit offsets when 32 bits no longer hold the file', () => {
  const largest = 4_293_967_295;
  expect([finished([0], largest).table('stco'), finished([0], largest + 1).table('stco')]).toEqual([
    expect.any(Number),
    undefined,
  ]);
  expect(finished([0], largest + 1).table('co64')).toBeDefined();
});

it('finds the index behind a long data box with few reads', async () => {
  const ftyp = Buffer.from('\0\0\0\x10ftypisom\0\0\0\0', 'latin1');
  const data = Buffer.alloc(116);
  data.writeUInt32BE(1, 0);
  data.write('mdat', 4);
  data.writeBigUInt64BE(116n, 8);
  const file = Buffer.concat([ftyp, data, Buffer.from('\0\0\0\x0cmoovabcd', 'latin1')]);
  const reads: number[] = [];
  const read = blobReader(new Blob([file]));
  const moov = await fetchMoov((offset, length) => {
    reads.push(offset);
    return read(offset, length);
  }, file.length);
  expect([Buffer.from(moov ?? []).toString('latin1', 4), reads]).toEqual(['moovabcd', [0, 16, 132, 132]]);
});
