// Each change to an edit gives a new one, and says what it did.
import { expect, test } from 'vitest';
import type { EDL, EdlCut, Reframe } from '../../../../shared/video/footage/edl.ts';
import { frameFit } from '../../../../shared/video/footage/pieces.ts';
import { resolveEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import { footageAudio } from '../export/sound-plan.ts';
import type { FootageWord } from '../words/align-words.ts';
import { pauseAt } from '../words/pause-at.ts';
import { clearCuts, cutFillers, cutSilences, cutStretch, cutWords, restoreWords, trim } from './cuts.ts';
import {
  addOverlay,
  withoutTwins,
  editCaptionLine,
  removeOverlay,
  setCaptions,
  setFormat,
  turnPicture,
} from './picture.ts';
import { makeShort, momentRange } from './shorts.ts';
import { musicFromPick, setAudio } from './sound.ts';
import { isShown } from '../words/shown-silently.ts';

const cut = (startMs: number, endMs: number, reason: EdlCut['reason']): EdlCut => {
  return { sourceId: 'v1', startMs, endMs, reason };
};

function edit(more: Partial<EDL> = {}): EDL {
  const source = { path: '/v/talk.mp4', durationMs: 20_000, width: 1920, height: 1080, fps: 30 };
  return {
    v: 1,
    id: 'f1',
    name: 'talk',
    createdAt: 1,
    updatedAt: 1,
    sources: [{ id: 'v1', ...source, hasAudio: true, bytes: 1, mtimeMs: 1 }],
    ranges: [{ sourceId: 'v1', inMs: 0, outMs: 20_000 }],
    cuts: [],
    reframe: { mode: 'fill', x: 0.5, y: 0.5 },
    output: { format: '16:9', width: 1920, height: 1080, fps: 30 },
    captions: { enabled: false, lang: 'en', dir: 'ltr' },
    overlays: [],
    audio: { gainDb: 0, crossfadeMs: 24, music: null, sfx: true },
    style: { preset: 'glossy_grid', mode: 'dark', seed: null },
    ...more,
  };
}

const word = (i: number, s: number, e: number, filler?: true): FootageWord => ({
  i,
  w: 'w',
  s,
  e,
  seg: i,
  filler,
});
const WORDS = [word(0, 1000, 2000), word(1, 2200, 2600, true), word(2, 9000, 9500)];
const quiet = {
  hopMs: 10,
  db: Array.from({ length: 2000 }, (_, hop) => (hop < 260 || hop >= 900 ? -20 : -70)),
};
const cutsOf = ({ cuts }: EDL) => cuts.map(({ startMs, endMs, reason }) => `${startMs}-${endMs} ${reason}`);

test('a silence in which something is shown stays, and one in which another picture begins does not', () => {
  const grey = (level: number) => Array.from({ length: 4 }, () => level);
  const [talk, jar, other] = [100, 160, 40];
  const pause = (...rest: number[]) => [talk, talk, ...rest].map(grey);
  expect(isShown(pause(talk, talk, jar, talk), false)).toBe(true);
  expect(isShown(pause(other, talk, other, other), false)).toBe(false);
  expect(isShown(pause(jar, talk, jar, jar), true)).toBe(true);
  const { edl, did } = cutSilences(edit(), quiet, WORDS, { shown: [[2750, 8850]] });
  expect([did, edl.cuts]).toEqual([
    'Found no silences long enough to cut. Left 0:02.8–0:08.9, where something is shown',
    [],
  ]);
});

test('found cuts take the place of older ones of their kind, and all others stay', () => {
  const first = cutSilences(edit(), quiet, WORDS);
  expect([first.did, cutsOf(first.edl)]).toEqual([
    'Cut 1 silences (6.1s shorter): 0:02.8–0:08.9',
    ['2750-8850 silence'],
  ]);
  const wider = cutSilences(first.edl, quiet, WORDS, { padMs: 0 });
  expect(cutsOf(wider.edl)).toEqual(['2600-9000 silence']);
  expect(cutSilences(first.edl, { hopMs: 10, db: [] }, WORDS)).toEqual({
    edl: edit(),
    did: 'Found no silences long enough to cut',
  });
  expect(cutFillers(edit(), WORDS).did).toBe('Cut 1 filler words (3.7s shorter)');
  expect(cutFillers(edit(), []).did).toMatch(/^Found no filler words to cut\. Some .* may still be heard$/);

  const chosen = cutWords(wider.edl, WORDS, [2]);
  expect([chosen.did, cutsOf(chosen.edl)]).toEqual(['Cut 1 word', ['2600-9000 silence', '6500-9800 words']]);
  const again = cutSilences(chosen.edl, quiet, WORDS);
  expect(cutsOf(again.edl)).toEqual(['2750-8850 silence', '6500-9800 words']);
  const fillers = cutFillers(again.edl, WORDS).edl;
  expect(cutsOf(cutSilences(fillers, quiet, WORDS).edl)).toContain('2100-5800 filler');
  const byHand = cutWords(edit({ cuts: [cut(500, 3000, 'user')] }), WORDS, [1]);
  expect(cutsOf(byHand.edl)).toEqual(['500-5100 user']);
  const beside = cutSilences(edit({ cuts: [cut(500, 3000, 'user')] }), quiet, WORDS).edl;
  expect(cutsOf(clearCuts(beside, 'silence').edl)).toEqual(['500-3000 user']);
});

test('a word that is brought back splits the cut around it', () => {
  const long = edit({ cuts: [cut(500, 8000, 'silence'), { ...cut(0, 9000, 'user'), sourceId: 'v2' }] });
  const { edl, did } = restoreWords(long, WORDS, [0, 1]);
  expect(did).toBe('Brought back 2 words');
  expect(cutsOf(edl)).toEqual(['500-980 silence', '2020-2180 silence', '2620-8000 silence', '0-9000 user']);
  expect(cutsOf(restoreWords(edit({ cuts: [cut(960, 2040, 'words')] }), WORDS, [0]).edl)).toEqual([]);
  expect(clearCuts(long, 'filler').did).toBe('There were no cuts to undo');
  expect(cutsOf(clearCuts(long, 'silence').edl)).toEqual(['0-9000 user']);
});

test('silences are cut and put back where it is said, and a chosen cut there gives back a part', () => {
  const pauses = { hopMs: 10, db: Array.from({ length: 2000 }, (_, hop) => (hop % 500 < 300 ? -20 : -70)) };
  const cutAt = (edl: EDL, fromMs: number, toMs: number) =>
    cutSilences(edl, pauses, [], { within: { fromMs, toMs } }).edl;
  const two = cutAt(cutAt(edit(), 0, 6000), 12_000, 16_000);
  expect(cutsOf(two)).toEqual(['3150-4850 silence', '13150-14850 silence']);
  const all = cutSilences(two, pauses, []).edl;
  expect(all.cuts).toHaveLength(4);
  const spared = clearCuts(all, 'silence', { fromMs: 7000, toMs: 10_500 }).edl;
  expect(cutsOf(spared)).toEqual(['3150-4850 silence', '13150-14850 silence', '18150-20000 silence']);
  const byHand = edit({ cuts: [cut(1000, 9000, 'user')] });
  expect(cutsOf(clearCuts(byHand, undefined, { fromMs: 4000, toMs: 5000 }).edl)).toEqual([
    '1000-4000 user',
    '5000-9000 user',
  ]);
});

test.each([
  [10_000, 5000, [10_000, 10_100], '0.1s'],
  [-5, 90_000, [0, 20_000], '20s'],
])('trimmed to %i–%i', (from, to, [inMs, outMs], length) => {
  const { edl, did } = trim(edit(), from, to);
  expect([edl.ranges, did]).toEqual([[{ sourceId: 'v1', inMs, outMs }], `Trimmed to ${length}`]);
});

test('with no cut to undo, what was trimmed off comes back, but a short stays short', () => {
  const { edl: trimmed } = trim(edit(), 0, 5000);
  expect(clearCuts(trimmed, 'silence').edl).toEqual(trimmed);
  expect(clearCuts(cutStretch(trimmed, 1000, 2000).edl).edl).toEqual(trimmed);
  expect(clearCuts(trimmed)).toEqual({ edl: edit(), did: 'Put the cut parts back' });
  const short = { ...trimmed, parent: 'f0' };
  expect(clearCuts(short)).toEqual({ edl: short, did: 'There were no cuts to undo' });
});

test('the frame, the captions and the graphics keep to their limits', () => {
  const upright = setFormat(edit(), 'banana', { x: 1 });
  expect(upright.edl).toMatchObject({
    output: { format: '9:16', width: 1080, fps: 30 },
    reframe: { x: 1, y: 0.5 },
  });
  expect(setFormat(edit(), '640x360', { mode: 'fit' }).did).toBe(
    'Made it 640x360 (640×360), with the whole picture showing',
  );
  expect(setCaptions(edit(), { scale: 2 }).edl.captions).toMatchObject({ enabled: true, scale: 1.3 });
  const keys = ['v1:0', 'v1:1'];
  expect(editCaptionLine(edit(), keys, 'Hello').edl.captions.edits).toEqual({ 'v1:0': 'Hello', 'v1:1': '' });

  const graphic = {
    t: 'lower_third',
    slots: { name: 'Sara' },
    sourceId: 'v1',
    atMs: 5400,
    durMs: 20_000,
  } as const;
  const first = addOverlay(edit(), { ...graphic, id: 'o7' });
  expect(first.did).toBe('Added a name');
  const second = addOverlay(first.edl, { ...graphic, atMs: 100 }).edl;
  expect(second.overlays.map(({ id, durMs }) => [id, durMs])).toEqual([
    ['o8', 8000],
    ['o7', 8000],
  ]);
  expect(removeOverlay(second, 'o8').edl.overlays).toHaveLength(1);
});

test('a graphic takes the place of an earlier one with the same text, but not of one that came with it', () => {
  const named = (edl: EDL, name: string, more: object, time: object) =>
    addOverlay(edl, {
      t: 'lower_third',
      slots: { name, pos: 'auto', ...more },
      sourceId: 'v1',
      atMs: 0,
      durMs: 4000,
      ...time,
    }).edl;
  const before = named(
    named(edit(), 'Sara', { title: 'Baker', pos: 'left' }, {}),
    'Omar',
    {},
    { atMs: 9000 },
  );
  const longer = withoutTwins(before, named(before, 'Sara', {}, { untilMs: 8000 }));
  expect(longer.overlays).toMatchObject([
    { slots: { name: 'Sara', title: 'Baker', pos: 'left' }, untilMs: 8000 },
    { slots: { name: 'Omar' } },
  ]);
  const twice = named(named(edit(), 'Sara', {}, {}), 'Sara', {}, { atMs: 20_000 });
  expect(withoutTwins(edit(), twice).overlays).toHaveLength(2);
  expect(withoutTwins(twice, twice).overlays).toHaveLength(2);
});

test('the sound says all that was changed, and a credit comes only with music that asks for it', () => {
  const { edl, did } = setAudio(edit(), { gainDb: -50, music: '/m.mp3', musicDb: 10 });
  expect(did).toBe('Set the sound to -30 dB, put music under it, quieter while someone talks');
  expect(edl.audio.music).toEqual({ path: '/m.mp3', gainDb: 0, duck: true });
  expect(setAudio(edl, { musicDb: -12, sfx: false }).did).toBe(
    'Set the music to -12 dB, turned the sound effects off',
  );
  expect(setAudio(edit(), { musicDb: -12 }).did).toBe('Nothing to change in the sound');
  const pick = { ok: true, path: '/m.mp3', startSec: 3, attribution: 'By Ann', why: ['calm'] } as const;
  expect(musicFromPick(edit(), pick)).toMatchObject({
    edl: { audio: { music: { startSec: 3, credit: 'By Ann' } } },
    did: 'Chose music: a track (calm), quieter while someone talks, with this credit: By Ann',
  });
  expect(musicFromPick(edit(), { ...pick, license: 'own' }).edl.audio.music).not.toHaveProperty('credit');
});

test('a time cuts in the pause beside it, and never just through a word', () => {
  const words = [
    [13_600, 14_200],
    [14_250, 23_300],
    [24_930, 25_400],
    [25_420, 26_600],
    [36_000, 37_000],
  ].map(([s = 0, e = 0]) => ({ s, e }));
  const at = (ms: number, keeps: 'before' | 'after') => pauseAt(ms, keeps, words, 60_000);
  expect([at(14_000, 'after'), at(25_000, 'before'), at(25_000, 'after')]).toEqual([13_350, 23_550, 24_680]);
  expect([at(25_100, 'after'), at(23_200, 'before'), at(18_500, 'after')]).toEqual([24_730, 23_500, 18_500]);
  // Where a phrase ends or begins, its own quiet stays beside it.
  expect([at(26_600, 'before'), at(24_930, 'after'), at(25_400, 'before')]).toEqual([26_800, 24_730, 25_410]);
  // The last word of what is kept stays whole, also where its end was told a little early.
  expect(at(25_350, 'before')).toBe(25_410);
  expect(pauseAt(1000, 'before', [], 2000)).toBe(1000);
  // Something else is shown in a long pause, an exact time is meant, and the recording itself has two ends.
  expect([at(30_000, 'before'), at(24_500, 'before'), at(0, 'after'), at(60_000, 'before')]).toEqual([
    30_000, 24_500, 0, 60_000,
  ]);
});

test('a picture is turned with its frame, unless the video has another shape', () => {
  const edl = edit();
  const turned = turnPicture(edl, 270);
  expect(turned).toMatchObject({
    did: 'Turned the picture 90° to the left',
    edl: { sources: [{ width: 1080, height: 1920, turn: 270 }], output: { format: '9:16', width: 1080 } },
  });
  expect(turnPicture(turned.edl, 90).edl).toEqual({
    ...edl,
    sources: [{ ...edl.sources[0], turn: undefined }],
  });
  expect(turnPicture(setFormat(edl, '1:1').edl, 90).edl.output.format).toBe('1:1');
});

test('a tall picture is moved up and down in a square, with the head in view', () => {
  const face = { x: 0.3, y: 0.4, w: 0.4, h: 0.2 };
  const tall = edit({
    sources: turnPicture(edit(), 90).edl.sources,
    reframe: { mode: 'fill', x: 0.5, y: 0.5, face },
  });
  const shown = (place: Partial<Reframe>) =>
    frameFit(
      tall.sources[0] ?? tall.output,
      { width: 1, height: 1 },
      setFormat(tall, '1:1', place).edl.reframe,
    ).crop;
  const top = shown({ y: 0.25 });
  expect([top.y > 0, top.y < 0.2, top.y + top.h > 0.65]).toEqual([true, true, true]);
  expect(shown({ x: 0, y: 0 }).y).toBe(0);
  expect(setFormat(tall, '1:1', { x: 0.25 })).toMatchObject({ edl: tall, isMissing: true });
});

test('a short begins and ends with whole sentences, wherever the recogniser parted them', () => {
  const segments = ['It went well. He said, I', 'cannot bake any more. He was', 'nine. Then he left.'];
  const words = segments.flatMap((text, seg) => text.split(' ').map((w) => ({ w, seg })));
  const timed = words.map((word, i) => ({ ...word, i, s: 1000 * i, e: 1000 * i + 900 }));
  const saidIn = (from: number, to: number) => {
    const range = momentRange(timed, from, to, 20_000);
    return timed
      .filter(({ s, e }) => range && s >= range.inMs && e <= range.outMs)
      .map(({ w }) => w)
      .join(' ');
  };
  expect(saidIn(1, 1)).toBe('He said, I cannot bake any more. He was nine.');
  expect(saidIn(0, 0)).toBe('It went well.');
  const unmarked = [word(0, 0, 900), { ...word(1, 2000, 3900), seg: 1, w: 'end.' }];
  expect([0, 1].map((seg) => momentRange(unmarked, seg, seg, 9000)?.inMs)).toEqual([0, 1800]);
  expect(saidIn(1, 2)).toBe('He said, I cannot bake any more. He was nine. Then he left.');
});

test('a short keeps what the edit looks like, but not its files', () => {
  const graphic = { t: 'title_overlay', slots: { title: 'Hi' }, sourceId: 'v1', durMs: 2000 } as const;
  const whole = edit({
    exports: { '16:9': '/v/out.mp4' },
    overlays: [
      { ...graphic, id: 'o1', atMs: 800 },
      { ...graphic, id: 'o2', atMs: 9850 },
      { ...graphic, id: 'o3', atMs: 0, untilMs: 20_000 },
      { ...graphic, id: 'o4', atMs: 0, untilMs: 700 },
    ],
  });
  const range = momentRange(WORDS, 0, 2, 9700);
  expect(range).toEqual({ sourceId: 'v1', inMs: 800, outMs: 9700 });
  expect(momentRange(WORDS, 1, 1, 20_000)).toBeNull();
  const short = makeShort(whole, [range ?? whole.ranges[0]!], {
    id: 'f2',
    name: 'talk short 1',
    format: '1:1',
  });
  expect(short).toMatchObject({
    parent: 'f1',
    output: { format: '1:1', width: 1080 },
    overlays: [{ id: 'o1' }, { id: 'o3' }],
  });
  expect(short).not.toHaveProperty('exports');
});

test('the sound ends where it was cut, and not with the last frame', () => {
  const edl = edit({ cuts: [cut(1020, 1500, 'filler')] });
  const resolved = resolveEdl(edl);
  expect(resolved.segments[0]?.frames).toBe(31);
  const [before, after] = footageAudio(edl, resolved).segments ?? [];
  const half = edl.audio.crossfadeMs / 2000;
  expect(before?.to).toBeCloseTo(1.02 + half);
  expect(after?.from).toBeCloseTo(1.5 - half);
  expect(after?.at).toBeCloseTo(31 / 30 - half);
});
