import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ffmpeg } from '../../../../test/support/video/ffmpeg.ts';
import { blobReader, fetchMoov } from '../mp4/read-box.ts';
import { hevcCodecString } from './codec-string.ts';
import { pickDecodedFrame } from './frame-decoder.ts';
import { videoTrackOf } from './video-track.ts';

let folder: string;
beforeAll(() => void (folder = mkdtempSync(path.join(tmpdir(), 'dorvane-footage-'))));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

async function trackOf(name: string, ...options: string[]) {
  const file = path.join(folder, name);
  ffmpeg(...options, '-pix_fmt', 'yuv420p', file);
  const bytes = readFileSync(file);
  const index = await fetchMoov(blobReader(new Blob([bytes])), bytes.length);
  return index ? videoTrackOf(index) : undefined;
}

const PICTURE = ['-f', 'lavfi', '-i', 'testsrc=s=64x48:r=25:d=1'];

it('reads when each frame of a recording is shown, whatever order it is stored in', async () => {
  const track = await trackOf('a.mp4', ...PICTURE, '-c:v', 'libx264', '-bf', '3', '-g', '10');
  expect(track).toMatchObject({
    codec: expect.stringMatching(/^avc1\.64/),
    width: 64,
    height: 48,
    rotation: 0,
  });
  const shown = track?.samples.map(({ pts }) => pts) ?? [];
  expect(shown).not.toEqual(shown.toSorted((a, b) => a - b));
  expect(shown.toSorted((a, b) => a - b)).toEqual(Array.from({ length: 25 }, (_, frame) => frame * 40_000));
  expect(track?.samples.filter(({ key }) => key).length).toBe(3);
  expect(track?.durationUs).toBe(1_000_000);
});

it('shows a track late that begins with an empty edit', async () => {
  const late = ['-itsoffset', '0.5', ...PICTURE, '-f', 'lavfi', '-i', 'sine=d=2'];
  const track = await trackOf('late.mov', ...late, '-c:v', 'libx264', '-bf', '0', '-fps_mode', 'passthrough');
  // ffmpeg rounds the delay up to its own clock: ffprobe says the same.
  expect(track?.samples[0]?.pts).toBe(520_000);
});

it('names an HEVC codec as the web view does', () => {
  const record = Uint8Array.of(1, 1, 0x60, 0, 0, 0, 0xb0, 0, 0, 0, 0, 0, 93);
  expect(hevcCodecString('hvc1', record)).toBe('hvc1.1.6.L93.B0');
});

it('takes the exact frame, or the last before it once a later one has come', () => {
  const frames = (...times: number[]) => times.map((timestamp) => ({ timestamp }));
  const picked = (times: number[], target: number) => pickDecodedFrame(frames(...times), target)?.timestamp;
  expect([picked([0, 40], 40), picked([0, 20], 40), picked([0, 20, 60], 40), picked([60, 80], 40)]).toEqual([
    40,
    undefined,
    20,
    60,
  ]);
});
