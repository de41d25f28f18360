import { expect, test } from 'vitest';
import { soundEntry } from '../../../../../test/support/sound/entries.ts';
import { musicTargets, paceFit } from '../theory/mood.ts';
import { rankMusic } from './rank-music.ts';
import { type MusicContext, scoreTrack } from './score-track.ts';
import { briefFromWords, type MusicBrief } from './words-brief.ts';

const context = (brief: Partial<MusicBrief> = {}, more: Partial<MusicContext> = {}): MusicContext => {
  return { brief: { ...briefFromWords(), ...brief }, durationSec: 30, cuts: [], speechFrac: 0, ...more };
};
const track = (name = 'track.mp3', more = {}) =>
  soundEntry(name, { kind: 'music', durationSec: 60, bpm: 120, mode: 'major', key: 'C', ...more });

test('a track is scored by mood, rhythm, arc and length', () => {
  expect(scoreTrack(track(), context())).toMatchObject({ score: 0.802, bedDb: -8, startSec: 0 });
  expect(scoreTrack(track('short.mp3', { durationSec: 7 }), context())).toBeNull();
  expect(scoreTrack({ ...track(), features: null }, context())).toBeNull();
  const loop = scoreTrack(track('loop.mp3', { durationSec: 20, loopable: true }), context());
  expect(loop!.warn).toEqual(['loops (20 s) to cover 30 s']);
  expect(musicTargets(0.8, 0.6)).toEqual({
    bpm: [102, 137],
    mode: 'major',
    centroidHz: [1908, 4770],
    onsetRate: [1.7, 5.6],
  });
  expect([paceFit(120, 2), paceFit(120, 0.75), paceFit(0, 2)]).toEqual([1, 0, 0.5]);
});

test('the lift of a track lands on the climax of the video', () => {
  const sections = [12, 40];
  const placed = scoreTrack(track('long.mp3', { durationSec: 90, sections }), context({ climaxSec: 30 }));
  expect(placed).toMatchObject({ startSec: 10, riseAtSec: 30, offsetMs: -10_000, fadeOutAtSec: 26 });
  const nowhere = scoreTrack(track('flat.mp3', { sections: [12] }), context({ climaxSec: 30 }));
  expect(nowhere!.warn).toContain("its lift can't be placed on the climax");

  // It becomes quiet at 35 s and loud at 50 s. From 20 s on it would end before a video of 45 s.
  const energy = Array.from({ length: 60 }, (_, second) => (second >= 35 && second < 50 ? -30 : -12));
  const changing = track('changing.mp3', { energy, sections: [35, 50] });
  expect(scoreTrack(changing, context({ climaxSec: 30 }))).toMatchObject({ startSec: 20, riseAtSec: 30 });
  const long = scoreTrack(changing, context({ climaxSec: 30 }, { durationSec: 45 }));
  expect(long).toMatchObject({ startSec: 0, riseAtSec: null });
});

test('singing under speech, and what the brief rules out, do not win', async () => {
  const sung = track('sung.mp3', { vocalLikelihood: 0.8 });
  const piano = track('warm piano.mp3');
  const drums = track('drums.mp3');
  const hit = track('hit.mp3', { kind: 'oneshot' });
  const spoken = context({ styles: ['piano'], avoid: ['drums'] }, { speechFrac: 0.9 });
  const picks = await rankMusic([sung, drums, hit, piano], spoken);
  expect(picks.map(({ entry }) => entry.name)).toEqual(['warm piano.mp3', 'sung.mp3']);
  expect(picks[0]!.why[0]).toBe('it is piano');
  expect(picks[1]).toMatchObject({ bedDb: -20, warn: [expect.stringContaining('it will fight the voice')] });
});

test('a track that is told to be calm is taken for calm, whatever its key', async () => {
  const calm = track('calm tender.mp3', { mode: 'minor' });
  const gentle = context({ mood: ['tender'], valence: 0.5 });
  const picks = await rankMusic([track('party.mp3', { mode: 'major' }), calm], gentle);
  expect(picks[0]!.why[0]).toBe('it is tender');
});

test('calm music is quieter, but under a voice', () => {
  const level = (arousal: number, speechFrac = 0) =>
    scoreTrack(track(), context({ arousal }, { speechFrac }))?.gainDb;
  expect([0.2, 0.45, 0.9].map((arousal) => level(arousal))).toEqual([-13, -9, -8]);
  expect(level(0.2, 0.9)).toBe(level(0.9, 0.9));
});
