import * as fc from 'fast-check';
import { describe, expect, test } from 'vitest';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { kebab } from './coerce-slots.ts';
import { parseOrSalvage } from './salvage.ts';
import { coerceScene, needsReask, normalizeMeta, normalizeStyle, validateSchema } from './schema.ts';

const headline = (id?: string) => ({ id, t: 'hook_headline', slots: { headline: 'Why now?' } });
const bars = [
  { label: 'a', value: 1 },
  { label: 'b', value: 2 },
];
const assets: VideoAsset[] = [
  { id: 'a1', kind: 'image', path: '/p.png', label: 'p' },
  { id: 'a2', kind: 'video', path: '/c.mp4', label: 'c' },
];

describe('a scene', () => {
  test('takes what a model meant', () => {
    const written = {
      template: 'Hook-Headline',
      p: '1',
      src: 'f1, F2 f2 x9',
      slots: { headline: ' Why  now? ', accent: 'fast' },
      vo: 'spoken',
    };
    const scene = { id: 's1', t: 'hook_headline', p: 1, slots: { headline: 'Why now?' }, src: ['f1', 'f2'] };
    expect(coerceScene(written, 0)).toEqual({ scene });
    expect(coerceScene(written, 0, { voiceover: true })).toEqual({ scene: { ...scene, vo: 'spoken' } });
  });

  test.each([
    ['chip_row', { headline: 'h', chips: 'a, b، c; d · e · f' }, { chips: ['a', 'b', 'c', 'd', 'e'] }],
    ['stat', { value: '$1.2bn', label: 5 }, { value: 1_200_000_000, label: '5' }],
    ['stat', { value: '٥ مليون', label: 'l' }, { value: 5_000_000 }],
    ['spotlight', { name: 'n', strength: 's', rank: '#3', accent: 'ABC' }, { rank: 3, accent: '#aabbcc' }],
    ['spotlight', { name: 'n', strength: 's', rank: 1000 }, { rank: undefined }],
    ['bar_chart', { title: 't', bars, highlight: '1' }, { highlight: 1 }],
    ['bar_chart', { title: 't', bars, highlight: 2 }, { highlight: undefined }],
    ['clip', { video: 'A2', from: 1, to: 4 }, { video: 'a2' }],
    ['image_focus', { image: 'a1', closer: ['0.1', 0, 0.5, 1] }, { closer: [0.1, 0, 0.5, 1] }],
    ['image_focus', { image: 'a1', closer: [0.5, 0, 0.1, 1] }, { closer: undefined }],
  ])('%s %j is read as %j', (t, slots, expected) => {
    const read = coerceScene({ t, slots }, 0, { assets }).scene?.slots;
    expect(read).toBeDefined();
    for (const [name, value] of Object.entries(expected)) expect(read?.[name]).toEqual(value);
  });

  test.each([
    [{ t: 'image_focus', slots: { image: 'a1' }, sec: '5' }, { sec: 5 }],
    [
      { t: 'image_focus', slots: { image: 'a1' }, sec: -1, ground: 'E53935' },
      { sec: undefined, ground: '#e53935' },
    ],
    [
      { t: 'clip', slots: { video: 'a2', from: 2, to: 4 }, sec: 5 },
      { slots: { from: 2, to: 7 }, sec: undefined },
    ],
  ])('%j is seen as it says', (raw, expected) => {
    const { scene } = coerceScene(raw, 0, { assets });
    expect({ sec: undefined, ...scene }).toMatchObject(expected);
  });

  test.each([
    [null, 'scene 1 is not an object'],
    [{ t: 'Pie' }, 's1: unknown template "Pie"'],
    [{ t: 'end_card' }, 's1: end_card is an overlay, not a scene'],
    [{ t: 'stat', slots: { value: 'about 5', label: 'l' } }, 's1 (stat): value: not a number'],
    [
      { t: 'chip_row', slots: { headline: 'h', chips: ['x'] } },
      's1 (chip_row): chips: needs 2–5 items, has 1',
    ],
    [
      { t: 'compare_split', slots: { a: { label: 'A', points: [] } } },
      's1 (compare_split): a: points: needs 1–3 items, has 0',
    ],
    [
      {
        t: 'bar_chart',
        slots: { title: 't', bars: Array.from({ length: 13 }, (_, value) => ({ label: 'Week', value })) },
      },
      's1 (bar_chart): bars: at most 12 items, has 13',
    ],
    [{ t: 'clip', slots: { video: 'a1', from: 0, to: 1 } }, 's1 (clip): video: asset a1 is not a video'],
    [{ t: 'clip', slots: { video: 'a9', from: 0, to: 1 } }, 's1 (clip): video: asset a9 is not in ASSETS'],
  ])('%j is refused: %s', (raw, error) => {
    expect(coerceScene(raw, 0, { assets })).toMatchObject({ error });
  });
});

test('the frame of a storyboard always has every field', () => {
  expect(normalizeMeta({ lang: 'EN-gb', target_sec: '90', format: '16:9' })).toEqual({
    title: 'Untitled',
    lang: 'en-gb',
    dir: 'ltr',
    format: '16:9',
    target_sec: 90,
    shape: 'explainer',
    arc: 'explainer',
    overflow: 'none',
  });
  expect(normalizeMeta({ title: 'تقرير المبيعات' })).toMatchObject({
    lang: 'ar',
    dir: 'rtl',
    target_sec: 40,
  });
  expect(
    [2, 5000, undefined].map((target_sec) => normalizeMeta({ target_sec, format: '16:9' }).target_sec),
  ).toEqual([5, 1800, 60]);
  expect(
    normalizeMeta({ subjects: { a1: [0.2, '0.8'], a2: [0.8, 0.2], a3: [0, 1.4], a4: 'all' } }).subjects,
  ).toEqual({ a1: [0.2, 0.8] });
  expect(normalizeStyle({ alts: ['midnight', 'midnight', 'nope'] }).alts).toEqual([
    'midnight',
    'clean_product',
  ]);
  expect(normalizeStyle({ preset: 'midnight', energy: '3' })).toEqual({
    preset: 'midnight',
    mode: 'dark',
    seed: null,
    energy: 3,
    alts: ['clean_product', 'glossy_grid'],
  });
  expect(['BarChart3', 'arrow_right', ' a  b! '].map(kebab)).toEqual(['bar-chart-3', 'arrow-right', 'a-b']);
});

describe('an answer', () => {
  test('keeps its good scenes under ids of their own', () => {
    const { storyboard, errors, total, rejected } = validateSchema({
      scenes: [headline('a'), headline('a'), 7],
    });
    expect(storyboard.scenes.map(({ id }) => id)).toEqual(['a', 's2_1']);
    expect({ errors, total, rejected }).toEqual({
      errors: ['scene 3 is not an object'],
      total: 3,
      rejected: 1,
    });
  });

  test('shows a list that is too short for its template as plain points, unless it would lose some', () => {
    const items = [{ text: 'A chair', icon: 'star' }, { text: 'Something for the grill' }];
    const rows = [
      { name: 'Yara', value: 31 },
      { name: 'Adam', value: 27 },
    ];
    const { storyboard, refused } = validateSchema({
      scenes: [
        { t: 'index_list', slots: { title: 'Bring', items } },
        { t: 'ranking_ladder', slots: { title: 'Winners', rows } },
      ],
    });
    const points = items.map(({ text }) => text);
    expect(storyboard.scenes).toMatchObject([{ t: 'bullets', slots: { title: 'Bring', points } }]);
    expect(refused).toMatchObject([{ t: 'ranking_ladder' }]);
  });

  test('is asked for again when more than three in ten scenes are refused', () => {
    const answer = (refused: number) => ({
      scenes: Array.from({ length: 10 }, (_, at) => (at < refused ? {} : headline())),
    });
    expect([answer(3), answer(4), {}, null].map((value) => needsReask(validateSchema(value)))).toEqual([
      false,
      true,
      true,
      true,
    ]);
  });

  const whole = JSON.stringify({
    v: 1,
    meta: { title: 'A "quoted" {title}, cut: here', part: { total: 2 } },
    style: { preset: 'midnight' },
    scenes: [headline('a'), headline('b'), headline('c')],
  });

  test('is found inside prose', () => {
    expect(parseOrSalvage(`Here is the plan: ${whole} Enjoy`)).toEqual({
      value: JSON.parse(whole),
      salvaged: false,
    });
    expect(parseOrSalvage('No plan today.')).toEqual({ value: null, salvaged: false });
  });

  test('gives its complete scenes wherever it was cut off', () => {
    const closed = [...whole.matchAll(/"Why now\?"\}\}/g)].map(({ index, 0: end }) => index + end.length);
    for (let length = 0; length < whole.length; length++) {
      const { value } = parseOrSalvage(`\`\`\`json\n${whole.slice(0, length)}`);
      const complete = closed.filter((end) => end <= length).length;
      const { storyboard } = validateSchema(value);
      expect(storyboard.scenes).toHaveLength(complete);
      if (complete > 0) expect(storyboard).toMatchObject({ style: { preset: 'midnight' } });
    }
  });

  test('may hold anything', async () => {
    const slots = fc.dictionary(fc.constantFrom('title', 'items', 'value', 'a', '__proto__'), fc.jsonValue());
    const scene = fc.record({ id: fc.jsonValue(), t: fc.constantFrom('stat', 'bullets', 'x'), slots });
    const answer = fc.record({ meta: fc.jsonValue(), style: fc.jsonValue(), scenes: fc.array(scene) });
    await fc.assert(
      fc.property(fc.oneof(fc.jsonValue(), answer), (value) => {
        const { storyboard } = validateSchema(parseOrSalvage(JSON.stringify(value)).value);
        const ids = storyboard.scenes.map(({ id }) => id);
        expect(new Set(ids).size).toBe(ids.length);
      }),
    );
  });
});
