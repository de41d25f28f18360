import { expect, test } from 'vitest';
import { soundEntry } from '../../../../../test/support/sound/entries.ts';
import { rangeFit } from './feature-fit.ts';
import { fmtSec } from './pick.ts';
import { rankEntries, type SoundRequest } from './rank-entries.ts';
import { layersOf, MOMENTS } from '../rules/moments.ts';

const click = soundEntry('UIClick_Small Tap.wav', {
  durationSec: 0.1,
  attackMs: 3,
  tailMs: 40,
  peakAtMs: 30,
  centroidHz: 4000,
});
const swell = soundEntry('Slow Riser Build.wav', {
  durationSec: 5,
  attackMs: 4000,
  peakAtMs: 4500,
  centroidHz: 900,
});
const unnamed = soundEntry('0001.wav', { durationSec: 0.1, attackMs: 3, tailMs: 40, centroidHz: 4000 });
const unmeasured = { ...soundEntry('door slam.aiff'), features: null, error: "can't be measured here" };
const all = [swell, click, unnamed, unmeasured];

const forMoment = (moment: keyof typeof MOMENTS, more: Partial<SoundRequest> = {}) => {
  const [layer] = layersOf(moment, false);
  return rankEntries(all, { words: layer!.words, moment, layer: layer!, ...more });
};

test('each moment finds its sound, placed on the moment', async () => {
  const [ui] = await forMoment('ui');
  expect(ui).toMatchObject({ entry: { id: click.id }, offsetMs: -27, gainDb: 0 });
  expect(ui!.why[0]).toMatch(/^named for "click", "ui", "tap" \(user interface\/click\)$/);
  expect((await forMoment('riser'))[0]).toMatchObject({ entry: { id: swell.id }, offsetMs: -4500 });
  expect((await forMoment('ui', { underSpeech: true }))[0]!.gainDb).toBe(-14);
});

test('a sound that is not named is found by what it measures, and never by chance', async () => {
  const found = await forMoment('ui');
  expect(found.map(({ entry }) => entry.id)).toEqual([click.id, unnamed.id]);
  expect(await rankEntries(all, { words: [] })).toHaveLength(4);
  const [door] = await rankEntries(all, { words: ['باب'] });
  expect(door).toMatchObject({ entry: { id: unmeasured.id }, warn: ["can't be measured here"], offsetMs: 0 });
});

test('tempo and key change the score', async () => {
  const loop = (name: string, bpm: number, key: 'C' | 'D') => soundEntry(name, { bpm, key, mode: 'major' });
  const loops = [
    loop('far beat.wav', 150, 'C'),
    loop('double beat.wav', 140, 'C'),
    loop('clash beat.wav', 70, 'D'),
  ];
  const picks = await rankEntries(loops, { words: ['beat'], bpm: 70, key: 'C', mode: 'major' });
  expect(picks.map(({ entry }) => entry.name.split(' ')[0])).toEqual(['double', 'clash', 'far']);
  expect(picks[0]!.why).toContain('140 BPM, half/double time');
  expect(picks[1]!.warn).toContain('D major clashes with C');
});

test('lengths and ranges read and fit as people expect', () => {
  expect([0.25, 1.5, 12, 65, 119.6].map(fmtSec)).toEqual(['250 ms', '1.5 s', '12 s', '1:05', '2:00']);
  expect([2, 4, 8, 1].map((value) => rangeFit(value, [1, 2]))).toEqual([1, 0.5, 0, 1]);
});
