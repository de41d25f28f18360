// The files that voice notes travel in, checked with the tools of others.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { pcmToWav } from '../../../../shared/audio/wav.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { chooseVoiceEncoding } from './encode.ts';
import { muxOggOpus, opusPacketSamples, readOggPages } from './ogg-opus.ts';
import { joinClips, parseWav, resample } from './samples.ts';
import { voiceScript } from './voice-script.ts';
import { demuxWebmOpus } from './webm-opus.ts';

useFakeHost();

const ffmpeg = (...args: string[]) => execFileSync('ffmpeg', ['-v', 'error', '-y', ...args]);

/** Two seconds of a tone, encoded by others. */
function recording(name: string): Uint8Array {
  const tone = ['-f', 'lavfi', '-i', 'sine=frequency=440:duration=2'];
  return ffmpeg(...tone, '-c:a', 'libopus', '-f', name, '-');
}

test('packets out of a WebM recording make an Ogg file that opusinfo accepts', () => {
  const track = demuxWebmOpus(recording('webm'));
  const file = path.join(dataPath(), 'note.ogg');
  const bytes = muxOggOpus(track?.packets ?? [], { head: track?.head, pcmSamples: 96_000 });
  writeFileSync(file, bytes);
  expect(execFileSync('opusinfo', [file]).toString()).not.toMatch(/warning|error/i);
  const length = execFileSync('ffprobe', [
    '-v',
    'error',
    '-show_entries',
    'format=duration',
    '-of',
    'csv=p=0',
    file,
  ]);
  expect(Number(length)).toBeCloseTo(2, 1);
  expect(readOggPages(bytes)?.every(({ crcOk }) => crcOk)).toBe(true);
  expect(demuxWebmOpus(recording('ogg'))).toBeNull();
});

test('pages of others are read, and a changed byte is noticed', () => {
  const file = Buffer.from(recording('ogg'));
  const pages = readOggPages(file) ?? [];
  const samples = pages.slice(2).flatMap(({ packets }) => packets.map(opusPacketSamples));
  expect(samples.reduce((sum, count) => sum + count, 0)).toBeGreaterThanOrEqual(96_000);
  file[file.length - 1] = (file.at(-1) ?? 0) ^ 1;
  expect(readOggPages(file)?.at(-1)?.crcOk).toBe(false);
  expect(readOggPages(file.subarray(1))).toBeNull();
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
