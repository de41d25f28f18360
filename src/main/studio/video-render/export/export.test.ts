import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { defaultVideoPath } from '../default-path.ts';
import { creditsFor } from './credits.ts';
import { FrameStream, windowCount } from './frame-stream.ts';
import { OutputFiles } from './output-files.ts';
import { runExport } from './run-export.ts';
import { FileSender, sendSounds } from './sound-files.ts';
import { Recordings } from './recordings.ts';
import { drawingMessage } from './time-left.ts';

const host = useFakeHost();

it('refuses an odd size, and a place that cannot be written to, before it opens a page', async () => {
  const outPath = path.join(host().app.paths.videos, 'odd.mp4');
  const result = await runExport({
    kind: 'testcard',
    payload: {},
    width: 1081,
    height: 720,
    fps: 30,
    outPath,
  });
  writeFileSync(path.join(host().app.paths.videos, 'file'), '');
  const nowhere = path.join(host().app.paths.videos, 'file/in/odd.mp4');
  const size = { width: 720, height: 720, fps: 30 };
  expect((await runExport({ kind: 'testcard', payload: {}, ...size, outPath: nowhere })).error).toMatch(
    /^the video could not be written to disk: That file or folder/,
  );
  expect(result).toMatchObject({
    state: 'failed',
    error: 'the size must be even (1081×720)',
    message: 'The video could not be made: the size must be even (1081×720)',
  });
  expect(host().studio.windows).toEqual([]);
  const stopped = await runExport(
    { kind: 'testcard', payload: {}, width: 720, height: 720, fps: 30, outPath },
    { signal: AbortSignal.abort() },
  );
  expect([stopped.state, stopped.message]).toEqual(['cancelled', 'Stopped']);
});

it('draws on as many pages as the machine and the video allow', () => {
  expect(windowCount(1080, 1920, 90, undefined, 8)).toBe(3);
  expect(windowCount(3840, 2160, 600, undefined, 8)).toBe(2);
  expect(windowCount(1080, 1920, 10, undefined, 1)).toBe(1);
  expect(windowCount(3840, 2160, 10, 7, 1)).toBe(4);
});

it('holds no more pictures for a long video than for a short one', async () => {
  let [held, most, acknowledged] = [0, 0, 0];
  const sent: number[] = [];
  const page = {
    async capture(frame: number) {
      most = Math.max(most, ++held);
      // Every fourth frame is slow, so that later ones wait for it.
      if (frame % 4 === 0) await sleep(1);
      return { bytes: new Uint8Array(), isPng: false, width: 0, height: 0, ms: 1 };
    },
  };
  const stream = new FrameStream({
    pages: [page, page, page, page],
    count: 300,
    pictureBytes: 3840 * 2160 * 4,
    check: () => {},
    async send(message) {
      if (message.t !== 'frame') return;
      sent.push(message.f);
      setTimeout(() => {
        held--;
        stream.hear(message.f);
        acknowledged++;
      });
    },
    onSent: () => {},
  });
  await stream.run();
  expect(sent).toEqual(Array.from({ length: 300 }, (_, frame) => frame));
  // Eight may wait their turn, four may be on their way, and each page draws one.
  expect(most).toBeLessThanOrEqual(8 + 4 + 4 + 1);
  await expect.poll(() => acknowledged).toBe(300);
});

it('says how long the drawing will still take, once it can tell', () => {
  expect(fillPlaceholders(drawingMessage(5, 100, 1000))).toBe('Drawing frame 5 of 100');
  expect(fillPlaceholders(drawingMessage(10, 100, 5000))).toBe('Drawing frame 10 of 100, about 45 s left');
  expect(fillPlaceholders(drawingMessage(10, 260, 5000))).toBe(
    'Drawing frame 10 of 260, about 2 min 5 s left',
  );
  expect(fillPlaceholders(drawingMessage(100, 100, 5000))).toBe('Drawing frame 100 of 100');
});

it('keeps two exports of one name apart, and replaces no file, nor the captions beside one', async () => {
  const folder = host().app.paths.videos;
  const wanted = path.join(folder, 'my video.mp4');
  writeFileSync(wanted, 'older');
  writeFileSync(path.join(folder, 'my video (2).srt'), 'corrected by hand');
  const files = [1, 2].map(() => new OutputFiles(wanted, () => {}, ['.srt']));
  await Promise.all(files.map((file) => file.open()));
  files.forEach((file, at) => {
    file.write(Buffer.from(`       data ${at}`), 0);
    file.write(Buffer.from('index'), 0);
  });
  await Promise.all(files.map((file) => file.close()));
  const published = await Promise.all(files.map((file) => file.publish()));
  await Promise.all(files.map((file) => file.cleanUp()));
  expect(published.map((file) => readFileSync(file, 'utf8'))).toEqual(['index  data 0', 'index  data 1']);
  expect(readdirSync(folder).toSorted()).toEqual([
    'my video (2).srt',
    'my video (3).mp4',
    'my video (4).mp4',
    'my video.mp4',
  ]);
});

it('leaves out a track that cannot be read, but never the sound that a cut needs', async () => {
  const folder = host().app.paths.music;
  mkdirSync(folder, { recursive: true });
  const track = path.join(folder, 'track.mp3');
  writeFileSync(track, 'sound');
  const sent: object[] = [];
  const send = (audio: Parameters<typeof sendSounds>[0]) =>
    sendSounds(audio, [], new FileSender(async (message) => void sent.push(message)), new Recordings());

  expect(await send({ sfx: false, tracks: [{ path: `${track}.missing` }] })).toBeNull();
  const request = await send({ tracks: [{ path: track, gainDb: -3, attribution: 'By A' }] });
  expect(request?.tracks).toEqual([{ bytes: 1, gainDb: -3 }]);
  expect(sent).toEqual([{ t: 'part', file: 1, bytes: Buffer.from('sound') }]);
  const source = { key: 'a', path: path.join(folder, 'gone.mp4') };
  expect(await send({ sources: [source], segments: [] })).toBeNull();
  await expect(send({ sources: [source], segments: [{ key: 'a', at: 0, from: 0, to: 1 }] })).rejects.toThrow(
    'the sound of gone.mp4 could not be read',
  );
});

it('makes a file name of a title', () => {
  const { videos } = host().app.paths;
  const named = (title: string) => path.relative(path.join(videos, 'Dorvane'), defaultVideoPath(title));
  expect([' Q3: results? ', '...', '', '火'.repeat(90)].map(named)).toEqual([
    'Q3 results.mp4',
    'Dorvane video.mp4',
    'Dorvane video.mp4',
    `${'火'.repeat(66)}.mp4`,
  ]);
});

it('names each maker of a sound once', () => {
  const tracks = [' By A ', 'By B', '', undefined, 'By A'].map((attribution) => ({
    path: '',
    attribution,
  }));
  expect(creditsFor({ tracks })).toEqual(['By A', 'By B']);
});
