import { expect, test } from 'vitest';
import { soundEntry } from '../../../../../test/support/sound/entries.ts';
import { findMoments, thin } from './moments.ts';
import { spot } from './spot.ts';
import type { SoundTimeline } from './timeline.ts';

const timeline = (more: Partial<SoundTimeline>): SoundTimeline => {
  return { durationSec: 20, cuts: [], words: [], speech: [], overlays: [], ...more };
};
const kindsOf = (more: Partial<SoundTimeline>) => findMoments(timeline(more)).map(({ kind, t }) => [kind, t]);
const word = (text: string, t: number) => ({ text, t, e: t + 0.3 });

test('only what stands out is a moment', () => {
  expect(kindsOf({ cuts: [5], speech: [[0, 20]] })).toEqual([]);
  expect(kindsOf({ cuts: [5.3, 12], speech: [[0, 5]] })).toEqual([
    ['cut', 5.3],
    ['transition', 12],
  ]);
  const overlays = [
    { t: 0, end: 20, kind: 'logo' },
    { t: 3, end: 7, kind: 'lower_third' },
    { t: 10, end: 11, kind: 'stat' },
    { t: 17, end: 20, kind: 'end_card' },
  ];
  expect(findMoments(timeline({ overlays })).map(({ kind, reason }) => `${kind}: ${reason}`)).toEqual([
    'text-in: a lower third appears',
    'text-out: the graphic leaves',
    'text-in: a stat appears',
    'logo: the end card appears',
  ]);
  const words = [word('free!', 1), word('40%', 11), word('Never', 14), word('free.', 30)];
  expect(kindsOf({ words })).toEqual([
    ['emphasis', 1],
    ['emphasis', 14],
  ]);
  const motion = [2.9, 3, 4.5].map((strength, t) => ({ t, strength }));
  expect(kindsOf({ motion })).toEqual([
    ['whoosh-by', 1],
    ['impact', 2],
  ]);
});

test('there are never more cues than a video bears, and the most important stay', () => {
  const moment = (t: number, priority: number) => ({ t, priority, kind: 'cut' as const, reason: '' });
  const close = [moment(1, 3), moment(1.2, 7), moment(2, 5), moment(3, 6), moment(4, 9), moment(4.5, 4)];
  expect(thin(close).map(({ t }) => t)).toEqual([1.2, 2, 3, 4]);
});

test('two cues of one kind never lead with the same sound', async () => {
  const clicks = ['UI Click Pop one.wav', 'UI Click Pop two.wav'].map((name) =>
    soundEntry(name, { durationSec: 0.1, tailMs: 50, centroidHz: 3000 }),
  );
  const overlays = [2, 9].map((t) => ({ t, end: t + 1, kind: 'stat' }));
  const cues = await spot(timeline({ overlays, speech: [[8, 12]] }), clicks);
  expect(cues.map(({ id, underSpeech }) => [id, underSpeech])).toEqual([
    ['c1', false],
    ['c2', true],
  ]);
  const leads = cues.map(({ layers }) => layers[0]!.picks[0]!.entry.id);
  expect(new Set(leads).size).toBe(2);
});
