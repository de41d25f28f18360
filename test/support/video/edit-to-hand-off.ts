// An edit with all that an editor can be handed: three pieces, graphics at the same time, captions and music.
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { newEdl } from '../../../src/main/studio/footage/store/new-edl.ts';
import { saveEdl } from '../../../src/main/studio/footage/store/edl-store.ts';
import type { EDL, EdlOverlay } from '../../../src/shared/video/footage/edl.ts';
import { ffmpeg } from './ffmpeg.ts';
import { knownRecording, type Said } from './known-recording.ts';

export const HAND_OFF_NAME = `خطاب "A & B" <1>`;

const SAID: Said = [
  [1, 3, 'Good morning to all.'],
  [5, 8, 'Is 3 < 4 & 5 > 4?'],
  [12, 15, 'صباح الخير يا جماعة.'],
];

const graphic = (id: string, atMs: number, look: Pick<EdlOverlay, 't' | 'slots'>): EdlOverlay => {
  return { id, ...look, sourceId: 'v1', atMs, durMs: 2000 };
};

export async function editToHandOff(folder: string, more: Partial<EDL> = {}): Promise<EDL> {
  mkdirSync(folder, { recursive: true });
  const cache = await knownRecording(path.join(folder, "خطاب & 'friends' 100%.mp4"), SAID, 20);
  const music = path.join(folder, 'bed #1.wav');
  ffmpeg('-f', 'lavfi', '-i', 'sine=300:d=6', music);
  const edl = newEdl(cache, { name: HAND_OFF_NAME, format: '9:16' });
  const cut = (startMs: number, endMs: number) => {
    return { sourceId: 'v1', startMs, endMs, reason: 'user' } as const;
  };
  return saveEdl({
    ...edl,
    cuts: [cut(3333, 4777), cut(9000, 11_111)],
    reframe: { mode: 'fill', x: 0.25, y: 0.5 },
    captions: { ...edl.captions, enabled: true },
    overlays: [
      graphic('o1', 1000, { t: 'title_overlay', slots: { title: 'First' } }),
      graphic('o2', 2000, { t: 'stat_callout', slots: { value: 2, label: 'Second' } }),
      graphic('o3', 6000, { t: 'title_overlay', slots: { title: 'Third' } }),
    ],
    audio: { ...edl.audio, music: { path: music, gainDb: -20, duck: true } },
    ...more,
  });
}
