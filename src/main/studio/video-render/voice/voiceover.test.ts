import { readdirSync } from 'node:fs';
import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { synthesizeVoiceover } from './voiceover.ts';
import { wavSeconds } from './wav-seconds.ts';
import { readerClip } from '../../../speech/synthesis/speaking/clips.ts';

vi.mock('../../../speech/synthesis/speaking/clips.ts', () => ({ readerClip: vi.fn() }));

const host = useFakeHost();

/** One byte a sample at 100 a second, with an odd chunk before the sound. */
function wav(seconds: number, declared = seconds * 100): Buffer {
  const head = Buffer.alloc(36 + 12 + 8);
  head.write('RIFF', 0);
  head.write('fmt ', 12);
  head.writeUInt32LE(16, 16);
  head.writeUInt32LE(100, 28);
  head.write('LIST', 36);
  head.writeUInt32LE(3, 40);
  head.write('data', 48);
  head.writeUInt32LE(declared, 52);
  return Buffer.concat([head, Buffer.alloc(seconds * 100)]);
}

const scene = (id: string, vo?: string): StoryboardScene => ({ id, vo, t: 'stat', p: 1, slots: {}, src: [] });

it('measures a WAV file by the bytes that it has', () => {
  expect(
    [wav(2), wav(2, 9999), wav(2).subarray(0, 40), Buffer.from('no sound'.repeat(9))].map((bytes) =>
      wavSeconds(bytes),
    ),
  ).toEqual([2, 2, 0, 0]);
});

it("speaks each line in the agent's voice, and asks it no more once it has failed", async () => {
  vi.mocked(readerClip).mockImplementation(async (text) => {
    if (text === 'fail') throw new Error('no voice');
    return { wav: wav(text.length).toString('base64'), seconds: 9 };
  });
  const dir = path.join(host().app.paths.temp, 'voices');
  const told: number[][] = [];
  const storyboard = { scenes: [scene('intro/1', ' 3% '), scene('b'), scene('c', '  '), scene('d', '🎉')] };
  const clips = await synthesizeVoiceover(storyboard, {
    dir,
    onProgress: (...progress) => told.push(progress),
  });
  expect(Object.fromEntries(clips)).toEqual({
    'intro/1': { path: path.join(dir, 'vo-intro_1.wav'), durSec: 9, engine: 'agent-voice' },
    d: { path: path.join(dir, 'vo-d.wav'), durSec: 2, engine: 'agent-voice' },
  });
  expect([told, readdirSync(dir).toSorted()]).toEqual([
    [
      [1, 2],
      [2, 2],
    ],
    ['vo-d.wav', 'vo-intro_1.wav'],
  ]);
  expect(readerClip).toHaveBeenCalledWith('3 percent', 'af_heart', 1);

  vi.mocked(readerClip).mockClear();
  const failing = { scenes: [scene('a', 'fail'), scene('b', 'fine')] };
  expect((await synthesizeVoiceover(failing, { dir })).size).toBe(0);
  expect(readerClip).toHaveBeenCalledTimes(1);
});
