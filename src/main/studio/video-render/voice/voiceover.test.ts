import { readdirSync } from 'node:fs';
import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { synthesizeVoiceover } from './voiceover.ts';
import { readerClip } from '../../../speech/synthesis/speaking/clips.ts';

vi.mock('../../../speech/synthesis/speaking/clips.ts', () => ({ readerClip: vi.fn() }));

const host = useFakeHost();

const scene = (id: string, vo?: string): StoryboardScene => ({ id, vo, t: 'stat', p: 1, slots: {}, src: [] });

it("speaks each line in the agent's voice, and asks it no more once it has failed", async () => {
  vi.mocked(readerClip).mockImplementation(async (text) => {
    if (text === 'fail') throw new Error('no voice');
    return { wav: 'UklGRg==', seconds: text.length };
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
