import { execFileSync } from 'node:child_process';
import { readFileSync, truncateSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { ffmpeg } from '../../../../test/support/video/ffmpeg.ts';
import { mediaSeconds } from './media-file.ts';

const host = useFakeHost();

test('the length of a sound or a recording is found, and a damaged file is no fault', async () => {
  const made = (name: string, ...options: string[]) => {
    const file = join(host().app.paths.videos, name);
    ffmpeg('-f', 'lavfi', '-i', 'sine=300:d=7.3', ...options, file);
    return file;
  };
  const files = [
    made('a.wav'),
    made('a.flac'),
    made('a.m4a'),
    made('constant.mp3', '-b:a', '128k', '-write_xing', '0'),
    made('variable.mp3', '-q:a', '4'),
    made('voice.mp3', '-ar', '22050'),
  ];
  // A tag with a large picture in it.
  const tagged = join(host().app.paths.videos, 'tagged.mp3');
  const tag = Buffer.alloc(10 + 20 * 128 ** 2);
  tag.set([...Buffer.from('ID3'), 3, 0, 0, 0, 20, 0, 0]);
  writeFileSync(tagged, Buffer.concat([tag, readFileSync(files.at(-1)!)]));
  files.push(tagged);
  for (const file of files) {
    const asked = ['-v', 'error', '-show_entries', 'format=duration', '-of', 'csv=p=0', file];
    const seconds = Number(execFileSync('ffprobe', asked, { encoding: 'utf8' }));
    expect(Math.abs(((await mediaSeconds(file)) ?? NaN) - seconds), file).toBeLessThan(0.1);
  }

  // Whoever writes to a pipe cannot go back to say how long it became.
  const piped = (format: string) => {
    const file = join(host().app.paths.videos, `piped.${format}`);
    writeFileSync(file, ffmpeg('-f', 'lavfi', '-i', 'sine=300:d=7.3', '-f', format, 'pipe:1'));
    return file;
  };
  for (const file of [piped('wav'), piped('webm')]) {
    expect(await mediaSeconds(file), file).toBeCloseTo(7.3, 1);
    files.push(file);
  }

  for (const file of files) {
    for (const length of [3000, 150, 30, 9, 0]) {
      truncateSync(file, length);
      const measured = await mediaSeconds(file);
      expect(measured === null || measured > 0, `${file} of ${length}`).toBe(true);
    }
  }
  expect(await mediaSeconds('/none.wav')).toBeNull();
});

test('nothing is fetched that a playlist names which calls itself a clip', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('no network here'));
  onTestFinished(() => fetched.mockRestore());
  const clip = join(host().app.paths.videos, 'clip.mp4');
  writeFileSync(
    clip,
    '#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\nhttp://127.0.0.1:9/a.ts\n#EXT-X-ENDLIST\n',
  );
  expect([await mediaSeconds(clip), fetched.mock.calls]).toEqual([null, []]);
});
