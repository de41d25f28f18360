import { describe, expect, test } from 'vitest';
import { sum } from '../../../../shared/basics/numbers.ts';
import type { VoiceClip } from '../../../../shared/video/timeline.ts';
import { validateSchema } from '../storyboard/schema.ts';
import { fitTimeline, timelineSeconds } from './fit-timeline.ts';
import { requestedSeconds } from './requested-length.ts';
import { assignVariations } from './variation.ts';
import { paceToFit } from './voice-pace.ts';

test.each([
  ['make a 2 minute video', 120],
  ['1.5 minutes', 90],
  ['1 minute 30 seconds', 90],
  ['a 30-second video', 30],
  ['45s', 45],
  ['٣ دقائق', 180],
  ['٢٠ ثانية', 20],
  ['make a video', undefined],
  ['معلومات دقيقة عن 5 كواكب', undefined],
  ['music of the 1990s, and the 80s', undefined],
  ['yoga for the over 60s, and a disco for our under-8s', undefined],
  ['how the U12s trained, with MP3s', undefined],
  ['keep it under 30s', 30],
  ['خليه ب30 ثانية', 30],
  ['a recipe: 1. Boil it for 20 minutes 2. Eat. Make it 30 seconds', 30],
  ['كشري: ١. اسلق العدس ٢٠ دقيقة ٢. اقلي البصل', undefined],
  ['10 secrets of great teams, in 5 sections', undefined],
  ['show each photo for 3 seconds, 30 seconds in all', 30],
  ['a quiz with 5 seconds for every question', undefined],
  ['كل سؤال لمدة 5 ثواني', undefined],
  ['فيديو عن كل الكواكب 30 ثانية', 30],
  ['a video about each planet in 30 seconds', 30],
])('%j asks for %j seconds', (request, seconds) => {
  expect(requestedSeconds(request)).toBe(seconds);
});

function storyboard(target_sec: number, energy = 2) {
  const scenes = [
    { id: 's1', p: 1, t: 'hook_headline', slots: { headline: 'Why now?' } },
    { id: 's2', p: 2, t: 'stat', slots: { value: 42, label: 'of teams ship every day' } },
    {
      id: 's3',
      p: 3,
      t: 'chip_row',
      slots: { headline: 'What they share', chips: ['small PRs', 'CI', 'reviews'] },
    },
    { id: 's4', p: 1, t: 'cta_outro', slots: { line: 'Ship a little daily', button: 'Follow' } },
  ];
  return validateSchema({ meta: { lang: 'en', target_sec }, style: { energy }, scenes }).storyboard;
}

const framesOf = (timeline: ReturnType<typeof fitTimeline>) =>
  timeline.scenes.map(({ id, start, dur, crossIn }) => [id, start, dur, crossIn]);

describe('a timeline', () => {
  test('gives each scene the time to be read, and fades between them', () => {
    const timeline = fitTimeline(storyboard(12), { projectId: 'v1' });
    expect(framesOf(timeline)).toEqual([
      ['s1', 0, 55, 0],
      ['s2', 40, 119, 15],
      ['s3', 144, 123, 15],
      ['s4', 252, 119, 15],
    ]);
    expect(timeline).toMatchObject({ fps: 30, width: 1080, height: 1920, totalFrames: 371, notes: [] });
  });

  test.each([
    [8, 240, ['dropped s3 (p3) to fit 8s']],
    [20, 425, ['shorter than the 20s target (14.1s): not padded with filler']],
  ])('of a video planned for %d s has %d frames', (target, frames, notes) => {
    expect(fitTimeline(storyboard(target), { projectId: 'v1' })).toMatchObject({
      totalFrames: frames,
      notes,
    });
  });

  test('holds its words for a length that the user named, unless the plan may still say more', () => {
    const board = storyboard(16);
    const asked = { ...board, meta: { ...board.meta, length_asked: true } };
    const seconds = (isDraft: boolean) => timelineSeconds(fitTimeline(asked, { projectId: 'v1', isDraft }));
    expect([seconds(false), seconds(true)]).toEqual([expect.closeTo(16, 0), expect.closeTo(14.1, 0)]);
  });

  test('drops nothing for a length that nobody asked for, and no picture or point of a list', () => {
    const board = storyboard(6);
    const image: (typeof board.scenes)[number] = {
      id: 's5',
      t: 'image_focus',
      p: 3,
      slots: { image: 'a1' },
      src: [],
    };
    const shown = (meta: Partial<typeof board.meta>, ...more: typeof board.scenes) =>
      fitTimeline(
        { ...board, meta: { ...board.meta, ...meta }, scenes: [...board.scenes, ...more] },
        { projectId: 'v1' },
      ).scenes.map(({ id }) => id);
    expect(shown({ length_asked: false })).toEqual(['s1', 's2', 's3', 's4']);
    expect(shown({}, image)).toEqual(['s1', 's4', 's5']);
    expect(shown({ shape: 'list' }, image)).toEqual(['s1', 's2', 's4', 's5']);
  });

  test('gives pictures the time to be looked at, and fills an asked length with them', () => {
    const seconds = (length_asked: boolean, target_sec = 10) => {
      const scenes = Array.from({ length: 6 }, () => ({ t: 'image_focus', p: 1, slots: { image: 'a1' } }));
      const assets = [{ id: 'a1', kind: 'image', path: '', label: '' }] as const;
      const meta = { lang: 'en', target_sec, length_asked };
      const board = validateSchema({ meta, scenes }, { assets }).storyboard;
      return fitTimeline(board, { projectId: 'v1' }).totalFrames / 30;
    };
    expect(seconds(false)).toBeCloseTo(6 * 3.6 - 5 * 0.5);
    expect(seconds(true, 30)).toBeCloseTo(30, 0);
  });

  const pictures = [{ id: 'a1', kind: 'image', path: '', label: '' }] as const;
  const lengths = (scenes: object[], meta: object) => {
    const { storyboard } = validateSchema({ meta: { lang: 'en', ...meta }, scenes }, { assets: pictures });
    return fitTimeline(storyboard, { projectId: 'v1' }).scenes.map(({ dur }) => dur / 30);
  };

  test('holds a card with a day or a figure, but not for the number of its point', () => {
    const cards = [
      { title: 'Now go: Take a walk' },
      { title: 'Tip 3: Take a walk' },
      { title: 'Tip 3', sub: 'Take a walk' },
      { title: 'Now go: Take a walk', icon: 'sun' },
      { title: 'May 3: Take a walk' },
      { title: 'Take a walk at 8' },
    ];
    const scenes = [
      { t: 'hook_headline', slots: { headline: 'Sleep better' } },
      ...cards.map((slots) => ({ t: 'title_card', p: 1, slots })),
      { t: 'cta_outro', slots: { line: 'Good night' } },
    ];
    const [usual = 0, ...others] = lengths(scenes, { length_asked: false, target_sec: 30 }).slice(1, -1);
    expect(others.map((seconds) => seconds > usual + 0.5)).toEqual([false, false, false, true, true]);
  });

  test('shares the time by what there is to see and to read, whatever the template', () => {
    const scenes = [
      { t: 'hook_headline', slots: { headline: 'Is this a baboon?', image: 'a1' } },
      { t: 'image_focus', slots: { image: 'a1', caption: 'No, a mandrill' } },
      { t: 'hook_headline', slots: { headline: 'The third day', image: 'a1' } },
      { t: 'image_focus', slots: { image: 'a1' } },
      { t: 'cta_outro', slots: { line: 'Good night', image: 'a1' } },
    ];
    for (const [meta, least, most] of [
      [{ length_asked: false, target_sec: 20 }, 3.5, 5],
      [{ target_sec: 14 }, 2.5, 3.6],
      [{ target_sec: 25 }, 4.8, 6],
    ] as const) {
      const shared = lengths(scenes, meta);
      expect(Math.min(...shared)).toBeGreaterThanOrEqual(least);
      expect(Math.max(...shared)).toBeLessThanOrEqual(most);
    }
  });

  test('shares the time of words by how long they take to read, in every template and for every length', () => {
    const hours = ['Monday to Friday from 7:30 to 18:00', 'Saturday from 8:00 to 14:00', 'Sunday closed'];
    const scenes = [
      { t: 'hook_headline', p: 1, slots: { headline: 'The new hours of our bakery' } },
      { t: 'bullets', p: 1, slots: { title: 'From the first of March', points: hours } },
      { t: 'cta_outro', p: 1, slots: { line: 'See you soon' } },
    ];
    const [hook = 0, list = 0, closing = 0] = lengths(scenes, { length_asked: false, target_sec: 10 });
    expect(hook).toBeGreaterThan(2.5);
    expect(list).toBeGreaterThan(2.5 * closing);
    const total = hook + list + closing - 2 * 0.5;
    const shorter = lengths(scenes, { length_asked: true, target_sec: Math.floor(total) });
    expect(sum(shorter) - 2 * 0.5).toBeCloseTo(Math.floor(total), 1);
    const longer = lengths(scenes, { length_asked: true, target_sec: 1.25 * total });
    const shares = longer.map((seconds, index) => seconds / ([hook, list, closing][index] ?? 0));
    expect(Math.max(...shares) - Math.min(...shares)).toBeLessThan(0.05);
  });

  test('keeps a scene for as long as the plan says', () => {
    const question = { t: 'hook_headline', sec: 5, slots: { headline: 'Is this a baboon?', image: 'a1' } };
    const answer = { t: 'image_focus', slots: { image: 'a1' } };
    for (const target_sec of [6, 12, 30]) {
      const [asked = 0] = lengths([question, answer, { ...answer, sec: '2' }], { target_sec });
      // Until the next one stands in its place.
      expect(asked).toBeCloseTo(5 + 0.5);
    }
    expect(lengths([answer, { ...answer, sec: '2' }], {})[1]).toBe(2);
  });

  test('leaves a number the time to be taken in, however short its words', () => {
    const goals = { t: 'stat', slots: { value: 18, label: 'goals' } };
    const [, seconds] = lengths([{ t: 'hook_headline', slots: { headline: 'Our year' } }, goals], {
      length_asked: false,
      target_sec: 5,
    });
    expect(seconds).toBeGreaterThanOrEqual(3.5);
  });

  test('shows a card with many words for as long as they take to read', () => {
    const seconds = (title: string, sub?: string) => {
      const hook = { t: 'hook_headline', slots: { headline: 'Our party' } };
      const scenes = [hook, { t: 'title_card', slots: { title, sub } }];
      const meta = { lang: 'en', length_asked: false };
      const board = validateSchema({ meta, scenes }).storyboard;
      return (fitTimeline(board, { projectId: 'v1' }).scenes[1]?.dur ?? 0) / 30;
    };
    expect(seconds('Saturday')).toBeLessThan(3.5);
    // Long enough to note when and where.
    expect(seconds('Saturday 19 June, from 3 pm', 'Lime Street, by the school')).toBeGreaterThan(5.5);
    // An amount is read at a glance, and a telephone number figure by figure.
    expect(seconds('From 412 to 538 bikes')).toBeLessThan(seconds('Call 0171 555 0134'));
  });

  test.each([undefined, { path: '/line.wav', durSec: 1.5 }])(
    'ends with a telephone number for as long as it takes to note it',
    (voice) => {
      const seconds = (handle: string) => {
        const closing = { id: 'end', p: 1, t: 'cta_outro', slots: { line: 'للإيجار في عبدون', handle } };
        const scenes = [{ t: 'hook_headline', slots: { headline: 'شقة للإيجار' } }, closing];
        const board = validateSchema({ meta: { lang: 'ar', target_sec: 6 }, scenes }).storyboard;
        const voClips = new Map(voice && [['end', voice]]);
        return (fitTimeline(board, { projectId: 'v1', voClips }).scenes.at(-1)?.dur ?? 0) / 30;
      };
      expect(seconds('0791234567')).toBeGreaterThan(5);
      expect(seconds('عقارات')).toBeLessThan(4);
    },
  );

  test('shows more words than a voice says for as long as they take to read', () => {
    const items = ['Can you push the gates yet?', 'No, the water is too heavy'];
    const scene = { id: 'why', t: 'problem_stack', slots: { items, fix: 'Wait until both are as high' } };
    const board = validateSchema({ meta: { lang: 'en', target_sec: 9 }, scenes: [scene] }).storyboard;
    const voClips = new Map([['why', { path: '/line.wav', durSec: 1.2 }]]);
    expect(fitTimeline(board, { projectId: 'v1', voClips }).scenes[0]?.dur).toBeGreaterThan(4.5 * 30);
  });

  test('never drops the first scene or a must-keep', () => {
    const board = storyboard(5);
    for (const scene of board.scenes) scene.p = scene.id === 's1' ? 3 : 1;
    const { scenes, notes } = fitTimeline(board, { projectId: 'v1' });
    expect(scenes).toHaveLength(4);
    expect(notes).toEqual([expect.stringMatching(/^longer than the 5s target by [\d.]+s; every scene left/)]);
  });

  test('leaves a spoken scene and a clip their own length', () => {
    const spoken: VoiceClip = { path: '/line.wav', durSec: 9.2 };
    const board = storyboard(60);
    board.scenes.push({ id: 'c', t: 'clip', p: 1, src: [], slots: { video: 'a1', from: 10, to: 40 } });
    const timeline = fitTimeline(board, { projectId: 'v1', fps: 60, voClips: new Map([['s4', spoken]]) });
    expect(timeline.scenes.slice(3).map(({ dur, vo }) => [dur / 60, vo])).toEqual([
      [10.25, spoken],
      [30, undefined],
    ]);
  });

  test('leaves no more than a breath between two lines, whatever length was asked for', () => {
    const seconds = (length_asked: boolean, target_sec: number) => {
      const scenes = Array.from({ length: 6 }, () => ({
        t: 'insight',
        slots: { statement: 'Mind the blade' },
      }));
      const { storyboard: board } = validateSchema({ meta: { lang: 'en', target_sec }, scenes });
      const voClips = new Map(board.scenes.map(({ id }) => [id, { path: '/line.wav', durSec: 3 }]));
      const meta = { ...board.meta, length_asked };
      return timelineSeconds(fitTimeline({ ...board, meta }, { projectId: 'v1', voClips }));
    };
    expect(seconds(true, 23)).toBeCloseTo(23, 0);
    expect(seconds(true, 90)).toBeLessThan(25);
    expect(seconds(false, 23)).toBeLessThan(22);
  });
});

test('a voice reads somewhat faster or slower for a length that was asked for, and only for that', () => {
  const scenes = Array.from({ length: 5 }, () => ({ t: 'insight', slots: { statement: 'Mind the blade' } }));
  const pace = (target_sec: number, meta: object = {}, before = 1) => {
    const { storyboard: board } = validateSchema({ meta: { lang: 'en', target_sec }, scenes });
    const voClips = new Map(board.scenes.map(({ id }) => [id, { path: '/line.wav', durSec: 3.4 }]));
    return paceToFit({ ...board, meta: { ...board.meta, length_asked: true, ...meta } }, voClips, before);
  };
  expect(pace(20)).toBe(1);
  expect(pace(18)).toBeCloseTo(1.11, 1);
  expect(pace(21)).toBeCloseTo(0.94, 1);
  expect([pace(60), pace(8)]).toEqual([0.9, 1.15]);
  // What was slowed down already goes no further.
  expect(pace(60, {}, 0.9)).toBe(0.9);
  expect([pace(18, { length_asked: false }), pace(18, { voice: { speed: 1.1 } })]).toEqual([1, 1]);
});

test('two clips fade into each other slowly only where they are not heard', () => {
  const part = (video: string, volume?: number) => ({ t: 'clip', slots: { video, from: 0, to: 8, volume } });
  const assets = ['a1', 'a2'].map((id) => ({ id, kind: 'video', path: '/a.mp4', label: 'talk' }) as const);
  const fadeOf = (...scenes: object[]) =>
    fitTimeline(validateSchema({ scenes }, { assets }).storyboard, { projectId: 'v1' }).scenes[1]?.crossIn;
  expect([fadeOf(part('a1'), part('a2')), fadeOf(part('a1', 0), part('a2', 0))]).toEqual([6, 15]);
});

test('the parts of one recording follow each other without a fade', () => {
  const part = (from: number, to: number) => ({ t: 'clip', p: 1, slots: { video: 'a1', from, to } });
  const assets = [{ id: 'a1', kind: 'video', path: '/a.mp4', label: 'talk' } as const];
  const given = { meta: { lang: 'en', target_sec: 20 }, scenes: [part(0, 8), part(8, 15), part(17, 20)] };
  const { scenes } = fitTimeline(validateSchema(given, { assets }).storyboard, { projectId: 'v1' });
  expect(scenes.map(({ crossIn, isSameTake }) => [crossIn > 0, isSameTake])).toEqual([
    [false, undefined],
    [false, true],
    [false, true],
  ]);
  expect(scenes[1]?.variation).toEqual(scenes[0]?.variation);
});

test('neighbouring scenes look different, and the brand kit may choose a layout', () => {
  const scenes = Array.from({ length: 60 }, () => ({ t: 'stat', slots: {} }) as const);
  const variations = assignVariations('v1', scenes);
  for (const [index, variation] of variations.slice(1).entries()) {
    const before = variations[index];
    for (const trait of ['variant', 'entrance', 'watermark'] as const)
      expect(variation[trait]).not.toBe(before?.[trait]);
  }
  expect(assignVariations('v1', scenes)).toEqual(variations);
  const brand = { variants: { stat: 'left_big' } };
  expect(assignVariations('v1', scenes.slice(0, 2), brand)).toMatchObject([
    { variant: 'left_big', isPinned: true },
    { variant: 'center' },
  ]);
  const [first, second] = assignVariations(
    'v1',
    scenes.slice(0, 2).map((scene) => ({ ...scene, variant: 'center' })),
    brand,
  );
  expect(first).toMatchObject({ variant: 'center', isPinned: true });
  expect(second).toEqual(first);
});
