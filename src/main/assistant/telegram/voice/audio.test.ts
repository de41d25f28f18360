// The files that voice notes travel in, checked with the tools of others.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import { pcmToWav } from '../../../../shared/audio/wav.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { chooseVoiceEncoding } from './encode.ts';
import { oggOf, opusIn } from './opus-note.ts';
import { joinClips, parseWav, resample } from './samples.ts';
import { voiceScript } from './voice-script.ts';

useFakeHost();

/** Two seconds of a tone, encoded by others. */
const recording = (format: string, codec: string) =>
  ffmpeg('-f', 'lavfi', '-i', 'sine=frequency=440:duration=2', '-c:a', codec, '-f', format, 'pipe:1');

test.each(['webm', 'ogg'])(
  'the sound of a %s recording makes an Ogg file that opusinfo accepts',
  async (format) => {
    const sound = await opusIn(recording(format, 'libopus'));
    const file = path.join(dataPath(), 'note.ogg');
    writeFileSync(file, await oggOf(sound!));
    expect(execFileSync('opusinfo', [file]).toString()).not.toMatch(/warning|error/i);
    const asked = ['-v', 'error', '-show_entries', 'format=duration', '-of', 'csv=p=0', file];
    expect(Number(execFileSync('ffprobe', asked))).toBeCloseTo(2, 1);
  },
);

test('what has no Opus sound makes no voice note', async () => {
  expect([await opusIn(recording('ogg', 'flac')), await opusIn(Buffer.from('no sound'))]).toEqual([
    null,
    null,
  ]);
});

test('clips are read and joined at the rate of the first', () => {
  const second = (rate: number) => parseWav(pcmToWav(new Float32Array(rate).fill(0.5), rate));
  expect(joinClips([second(24_000), null, second(24_000)])?.samples).toHaveLength(52_800);
  expect(resample({ samples: Float32Array.of(0, 1, 0), rate: 16_000 }, 48_000).samples).toHaveLength(9);
  expect(parseWav(new Uint8Array(100))).toBeNull();
});

test('the spoken script ends with a sentence, and a page encodes as well as it can', () => {
  expect(voiceScript('```\ncode\n```')).toBe('');
  expect(voiceScript('# Done\n- **One**\n\n\n* two')).toBe('Done\n One \ntwo');
  const long = `${'word '.repeat(200)}end. ${'more '.repeat(100)}`;
  expect(voiceScript(long)).toMatch(/end\.$/);
  const recorder = { encoder: false, ogg: false, webm: true, mp4: true };
  const choices = [150, 100].map((seconds) => chooseVoiceEncoding(recorder, seconds)?.container);
  expect([...choices, chooseVoiceEncoding({ ...recorder, encoder: true }, 150)?.container]).toEqual([
    undefined,
    'webm',
    'ogg',
  ]);
});
