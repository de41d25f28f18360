import { describe, expect, test } from 'vitest';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import type { TemplateId } from '../../../../shared/video/scenes/templates.ts';
import type { StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { renumber } from '../facts/fact-lists.ts';
import { factsFromTable } from '../facts/from-table.ts';
import { validateSchema } from '../storyboard/schema.ts';
import { extraNumbersFor, traceNumbers } from './trace-numbers.ts';
import { runValidators } from './validators.ts';
import { applyRewrites } from './wording.ts';
import { namedNumbers, wordNumbers, writtenNumbers } from './word-numbers.ts';

const claim = (text: string, more: Partial<Fact> = {}): Fact => ({
  id: '',
  entity: '-',
  kind: 'claim',
  text,
  ...more,
});

const FACTS = renumber([
  claim('Users reached 5 million in 2024'),
  claim('48% of buyers compare prices'),
  claim('They sell in red, green and blue'),
  claim('Answering every call is what grew them', { tags: ['summary', 'common_thread'] }),
  claim('Go for tea', { place: 3 }),
  claim('Change, Q1 to Q2: -5.64%'),
  claim('Cups change first to last row: +103.66%', { value: 103.66, unit: '%', tags: ['computed'] }),
]);

function scene(t: TemplateId, slots: SlotValues, more: Partial<StoryboardScene> = {}): StoryboardScene {
  return { id: t, t, p: 2, slots, src: [], ...more };
}

const hook = scene('hook_headline', { headline: 'Why they win' }, { p: 1 });
const payoff = scene('insight', { statement: 'They answer every call' }, { p: 1, src: ['f4'] });
const cta = scene('cta_outro', { line: 'Call them today', button: 'Call' });

function check(scenes: StoryboardScene[], options: Parameters<typeof runValidators>[2] = {}) {
  const { storyboard } = validateSchema({ meta: { title: 'Why they win', lang: 'en' } });
  const result = runValidators({ ...storyboard, scenes }, FACTS, options);
  return { ...result, messages: result.issues.map(({ message }) => message) };
}

test('a video may say how many points it numbers', () => {
  const { storyboard } = validateSchema({});
  const points = ['Rule 1: knock', 'Rule two: wait', 'Rule 3: smile'];
  const scenes = points.map((title) => scene('title_card', { title }));
  const extra = extraNumbersFor({ ...storyboard, scenes });
  const traced = (headline: string) => traceNumbers(scene('hook_headline', { headline }), [], extra);
  expect([traced('3 rules for guests'), traced('5 rules for guests')]).toEqual([[], ['headline=5']]);
});

test.each([
  ['twenty five of three hundred thousand', [25, 300_000]],
  ['two million three hundred thousand', [2_300_000]],
  ['one hundred and five', [100, 5]],
  ['twice as many, 5 million, half a dozen', [2, 0.5, 12]],
  ['ثلاثة فرق', [3]],
])('%j counts %j', (text, numbers) => {
  expect(wordNumbers(text)).toEqual(numbers);
});

test.each([
  ['her seventh birthday', 7],
  ['her fortieth', 40],
  ['48% of buyers', 0.48],
  ['open until 17:00', 5],
  ['الساعة ٦ ونص', 30],
  ['a quarter of the price', 25],
  ['عيد ميلادها السابع', 7],
])('%j lets a video say %j', (text, number) => {
  expect(namedNumbers(text)).toContain(number);
});

test.each([
  ['200g flour', 200],
  ['7-9am', 9],
  ['my 5k', 5],
  ['1.150 € a month', 1150],
  ['4,5 stars', 4.5],
])('%j has %j written in it', (text, number) => {
  expect(writtenNumbers(text)).toContain(number);
});

test.each<[string, StoryboardScene, string[]]>([
  [
    'the unit stands in another slot',
    scene('stat', { value: 5, label: 'million users' }, { src: ['f1'] }),
    [],
  ],
  ['the unit is a suffix', scene('stat', { value: 5, suffix: 'M', label: 'users' }, { src: ['f1'] }), []],
  ['no cited fact holds it', scene('stat', { value: 17, label: 'users' }, { src: ['f1'] }), ['value=17']],
  ['it is written as a word', scene('insight', { statement: 'Twelve teams did it' }), ['statement=12']],
  [
    'a change that was worked out makes it',
    scene('insight', { statement: 'Twice as many as in May' }, { src: ['f7'] }),
    [],
  ],
  ['"one" counts nothing', scene('insight', { statement: 'One of the best' }), []],
  ['a cited fact lists as many', scene('insight', { statement: 'All 3 colours' }, { src: ['f3'] }), []],
  [
    'the list is as long',
    scene('index_list', { title: '4 reasons', items: ['a', 'b', 'c', 'd'].map((text) => ({ text })) }),
    [],
  ],
  [
    'a rank needs a fact of its own',
    scene('spotlight', { name: 'Acme', strength: 'Calls', rank: 4 }, { src: ['f2'] }),
    ['rank=4'],
  ],
  [
    'a fact stands at that place',
    scene('spotlight', { name: 'Tea', strength: 'Calms', rank: 3 }, { src: ['f5'] }),
    [],
  ],
  [
    'the points of a list are numbered',
    scene('spotlight', { name: '12. Skip coffee', tag: 'Tip 5', strength: 'Tip 3: Go for tea' }),
    [],
  ],
  ['a number in a point is none', scene('title_card', { title: 'Step five – Walk 9 km' }), ['title=9']],
  ['there are not so many points', scene('title_card', { title: 'Day 30: nothing hurts' }), ['title=30']],
  [
    'a label covers its bar',
    scene(
      'ranking_ladder',
      { title: 'Buyers', rows: [{ name: 'a', value: 900, display: '48%' }] },
      { src: ['f2'] },
    ),
    [],
  ],
  [
    'what a picture shows can be counted in it',
    scene('image_focus', { image: 'a1', caption: 'The three of us in 2019' }),
    ['caption=2019'],
  ],
  [
    'what has a unit cannot',
    scene('image_focus', { image: 'a1', caption: 'Sales up 8%', kicker: 'Only $7.50 a month' }),
    ['caption=8', 'kicker=7.5'],
  ],
  [
    'a cubic metre is no million',
    scene('stat', { value: 48, suffix: 'm³', label: 'not 44 m² or 17 m/s' }, { src: ['f2'] }),
    ['label=44', 'label=17'],
  ],
  ['words tell of a fall', scene('insight', { statement: 'Down 6% in summer' }, { src: ['f6'] }), []],
  [
    'a bar needs the sign',
    scene('bar_chart', { title: 'Q2', bars: [{ label: 'Irbid', value: 6 }] }, { src: ['f6'] }),
    ['bars.0.value=6'],
  ],
  [
    'a point is named and not counted, unless its name has a unit',
    scene(
      'line_chart',
      { title: 'Buyers', points: [48, 48, 48], x_labels: ['Q7', 'ت١٧', '77 kg'] },
      { src: ['f2'] },
    ),
    ['x_labels.2=77'],
  ],
  ['a clip is timed, not counted', scene('clip', { video: 'a1', from: 77, to: 88 }), []],
])('a number is traced or not: %s', (_, shown, untraced) => {
  expect(traceNumbers(shown, FACTS, { values: [4], places: 6, isList: true })).toEqual(untraced);
});

describe('numbers that no fact carries', () => {
  const rows = [48, 48, 17, 48].map((value, at) => ({ name: `n${at}`, value }));

  test('are cited when a fact does carry them', () => {
    const { storyboard, messages } = check([
      hook,
      scene('stat', { value: 48, suffix: '%', label: 'compare' }),
    ]);
    expect(storyboard.scenes[1]?.src).toEqual(['f2']);
    expect(messages).toContain('cited f2 for 48');
  });

  test('leave a list that can spare them', () => {
    const ladder = scene('ranking_ladder', { title: 'Buyers', rows }, { src: ['f2'] });
    const { storyboard, messages } = check([hook, ladder]);
    expect(storyboard.scenes[1]?.slots.rows).toHaveLength(3);
    expect(messages).toContain('removed untraced numbers rows.2.value=17');
  });

  test('take a chart with them, which would be wrong without one of its points', () => {
    const points = [48, 17, 48, 48];
    const line = scene(
      'line_chart',
      { title: 'Buyers', points, x_labels: ['a', 'b', 'c', 'd'] },
      { src: ['f2'] },
    );
    const bars = points.map((value, at) => ({ label: `b${at}`, value }));
    const chart = scene('bar_chart', { title: 'Buyers', bars, highlight: 2 }, { src: ['f2'] });
    expect(check([hook, line, chart]).storyboard.scenes.map(({ t }) => t)).toEqual(['hook_headline']);
  });

  test('turn the scene into another, or go with it', () => {
    const items = [48, 17, 48].map((value) => ({ value, label: 'of buyers' }));
    const trio = scene('stat_trio', { items }, { src: ['f2'] });
    const ladder = scene('ranking_ladder', { title: 'Buyers', rows: rows.slice(1) }, { src: ['f2'] });
    const { storyboard, messages } = check([hook, ladder, trio]);
    expect(storyboard.scenes.map(({ t }) => t)).toEqual(['hook_headline', 'index_list']);
    expect(messages).toEqual([
      'swapped ranking_ladder → index_list: rows.1.value=17 not in FACTS',
      'dropped: items.1.value=17 not in FACTS',
    ]);
  });
});

test('a share may follow from two facts, and no figure passes for one beside it', () => {
  const trip = renumber([
    claim('دينار: 92', { entity: 'الأكل', kind: 'num', value: 92 }),
    claim('Total دينار: 372', { kind: 'num', value: 372 }),
    claim('إحنا أربعة.'),
  ]);
  const citedFor = (value: number, src: string[]) => {
    const share = scene('stat', { value, suffix: 'دينار', label: 'على كل وحدة' }, { src });
    const { storyboard } = validateSchema({ meta: { title: 'الرحلة', lang: 'ar' } });
    const { scenes } = runValidators({ ...storyboard, scenes: [hook, share] }, trip).storyboard;
    return scenes.find(({ t }) => t === 'stat')?.src;
  };
  expect(citedFor(93, ['f3'])).toEqual(['f3', 'f2']);
  expect(citedFor(93, ['f2'])).toEqual(['f2', 'f3']);
  expect(citedFor(95, ['f3'])).toBeUndefined();
  expect(citedFor(124, ['f2', 'f3'])).toBeUndefined();
});

test('a scene may add up rows that it names, and say how much of the total they are', () => {
  const survey = factsFromTable([
    ['Answer', 'Customers'],
    ['Very happy', 212],
    ['Happy', 148],
    ['Unhappy', 66],
  ]);
  const idOf = (text: string) =>
    survey.find((fact) => `${fact.entity} ${fact.text}`.includes(text))?.id ?? '';
  const src = [idOf('Very happy Customers'), idOf('Happy Customers: 148'), idOf('Total')];
  const untraced = (value: number, cited: string[]) =>
    traceNumbers(scene('stat', { value, label: 'are happy' }, { src: cited }), survey).length;
  expect([360, 84.5, 85].map((value) => untraced(value, src))).toEqual([0, 0, 0]);
  expect([untraced(360, src.slice(0, 1)), untraced(85, src.slice(0, 2)), untraced(72, src)]).toEqual([
    1, 1, 1,
  ]);
});

test.each(['Revenue (£k)', 'Sales (thousand EGP)', 'المبيعات (ألف جنيه)'])(
  'the figures of "%s" are thousands, as its heading says',
  (heading) => {
    const sales = factsFromTable([
      ['Month', heading],
      ['May', 180],
      ['June', 210],
    ]);
    const src = sales.filter(({ value }) => value === 180 || value === 210).map(({ id }) => id);
    const untraced = (value: number, suffix: string) =>
      traceNumbers(scene('stat', { value, suffix, label: 'sold' }, { src }), sales).length;
    expect([untraced(210, 'k'), untraced(390, 'k'), untraced(210, 'M')]).toEqual([0, 0, 1]);
  },
);

test('a comparison whose figures no fact carries leaves no empty headings behind', () => {
  const sides = { a: { label: 'Up', points: ['Aqaba: 17%'] }, b: { label: 'Down', points: ['Irbid: 31%'] } };
  expect(check([hook, scene('compare_split', sides)]).storyboard.scenes.map(({ t }) => t)).toEqual([
    'hook_headline',
  ]);
});

describe('the order of a video', () => {
  test('an opening may count what the video shows, and measure nothing by it', () => {
    const list = scene('insight', { statement: '200 g flour\n3 eggs\n400 ml milk\na pinch of salt' });
    const opening = (headline: string) =>
      check([scene('hook_headline', { headline }), list], {
        request: '200 g flour, 3 eggs, 400 ml milk, a pinch of salt',
      }).storyboard.scenes.some(({ slots }) => slots.headline === headline);
    expect([opening('Pancakes from four things'), opening('Ready in four minutes')]).toEqual([true, false]);
  });

  test('a closing line without a button needs no payoff', () => {
    const { storyboard } = check([hook, scene('cta_outro', { line: 'Well done, all of you' })]);
    expect(storyboard.scenes.map(({ t }) => t)).toEqual(['hook_headline', 'cta_outro']);
  });

  test('stays as it was planned, and a call to action at its end follows a payoff', () => {
    const card = scene('title_card', { title: 'Colours' });
    const { storyboard, messages } = check([{ ...hook, p: 2 }, cta, card, { ...cta, id: 'end' }]);
    expect(storyboard.scenes.map(({ id, p }) => [id, p])).toEqual([
      ['hook_headline', 1],
      ['cta_outro', 2],
      ['title_card', 2],
      ['payoff', 1],
      ['end', 2],
    ]);
    expect(messages).toEqual(['hook promoted to p1', 'no payoff: added one from f4']);
  });

  test('without a hook it opens with its title', () => {
    const { storyboard } = check([payoff]);
    expect(storyboard.scenes[0]).toMatchObject({ id: 'hook', slots: { headline: 'Why they win' } });
    const untitled = { ...validateSchema({}).storyboard, scenes: [payoff] };
    expect(runValidators(untitled, FACTS)).toMatchObject({
      storyboard: { scenes: [{ id: 'insight' }] },
      issues: [{ message: 'no hook and no usable title', fixed: false }],
    });
  });

  test.each([
    ['clip', scene('clip', { video: 'a1', from: 0, to: 5 })],
    ['picture', scene('image_focus', { image: 'a1' })],
  ])("the user's own %s opens it where the plan begins with it", (_, own) => {
    expect(check([own, hook, payoff]).storyboard.scenes.map(({ t }) => t)).toEqual([
      own.t,
      'hook_headline',
      'insight',
    ]);
    expect(check([own, payoff]).storyboard.scenes.map(({ t }) => t)).toEqual([own.t, 'insight']);
  });

  test('a title card that opens it is not said twice', () => {
    const card = scene('title_card', { title: 'Why they win' });
    expect(check([card, payoff]).storyboard.scenes.map(({ t }) => t)).toEqual(['title_card', 'insight']);
  });

  test('three of a kind in a row are broken up', () => {
    const bars = [
      { label: 'Now', value: 48 },
      { label: 'Then', value: 48 },
    ];
    const charts = ['a', 'b', 'c'].map((id) =>
      scene('bar_chart', { title: 'Buyers', bars }, { id, src: ['f2'] }),
    );
    const { storyboard, messages } = check([hook, ...charts, payoff]);
    expect(storyboard.scenes[2]).toMatchObject({ id: 'b', t: 'chip_row', slots: { chips: ['Now', 'Then'] } });
    expect(messages).toContain('three bar_chart in a row: middle one is now chip_row');
  });

  test('a countdown, and scenes that the plan wants alike, stay as they are', () => {
    const countdown = [5, 4, 3, 2, 1].map((value) => scene('figure', { value }, { id: `n${value}` }));
    const alike = ['a', 'b', 'c'].map((id) =>
      scene('title_card', { title: 'Go' }, { id, variant: 'center' }),
    );
    const coloured = ['d', 'e', 'f'].map((id) =>
      scene('title_card', { title: 'Go' }, { id, ground: '#e53935' }),
    );
    const { storyboard, messages } = check([...countdown, ...alike, ...coloured]);
    expect(storyboard.scenes.slice(0, 5).map(({ id }) => id)).toEqual(['n5', 'n4', 'n3', 'n2', 'n1']);
    expect(storyboard.scenes.slice(5)).toEqual([...alike, ...coloured]);
    expect(messages).toEqual(['hook promoted to p1']);
  });

  test('unknown citations and icons go, and the direction follows the language', () => {
    const items = ['rocket', 'dragon hat', 'BarChart3'].map((icon) => ({ text: 'point', icon }));
    const { storyboard } = check([
      hook,
      scene('index_list', { title: 'Points', items }, { src: ['f9', 'f1'] }),
    ]);
    expect(storyboard.scenes[1]?.src).toEqual(['f1']);
    expect(JSON.stringify(storyboard.scenes[1]?.slots)).toContain('"circle"');
    storyboard.meta.lang = 'ar';
    expect(runValidators(storyboard, FACTS).storyboard.meta.dir).toBe('rtl');
  });
});

describe('wording', () => {
  const reword = (shown: StoryboardScene, answers?: Map<string, string>) => {
    const { storyboard, rewrites } = check([shown, payoff], { banned: ['Cheap'] });
    const { scenes } = applyRewrites(storyboard, rewrites, answers);
    return scenes.find(({ id }) => id === shown.id)?.slots;
  };
  const label = (text: string, p: 1 | 2 = 2) => scene('stat', { value: 48, label: text }, { src: ['f2'], p });

  test.each([
    [
      'a stock opening goes',
      { ...hook, slots: { headline: 'In this video, we will explain pricing' } },
      'Explain pricing',
    ],
    ['a spare word goes', { ...hook, slots: { headline: 'A revolutionary tool, truly' } }, 'A tool, truly'],
    [
      'a word inside another stays',
      { ...hook, slots: { headline: 'The game-changers' } },
      'The game-changers',
    ],
    ['a must-keep loses the word', { ...hook, slots: { headline: 'Cheap growth' } }, 'growth'],
  ])('%s', (_, shown, text) => {
    expect(reword(shown)?.headline).toBe(text);
  });

  test('a scene that cannot spare the word goes, and an optional line goes alone', () => {
    expect(reword(label('unlock growth'))).toBeUndefined();
    const kicker = { ...hook, slots: { headline: 'Why they win', kicker: 'unlock growth' } };
    expect(reword(kicker)).toEqual({ headline: 'Why they win' });
  });

  test("the user's own words stay as they are, however long, but for those that their brand avoids", () => {
    const line = 'Welcome home: unlock the gate, doctor Yara, and come in to Mum, Dad and Karim';
    const shown = [scene('hook_headline', { headline: line }), scene('cta_outro', { line, button: line })];
    const faults = (request: string, banned: string[] = []) =>
      check(shown, { request, banned }).rewrites.length;
    const request = `Make a video that says: ${line}`;
    expect([faults(request), faults('Make a video'), faults(request, ['gate'])]).toEqual([0, 3, 3]);
  });

  test('a row keeps the name that its table gives it', () => {
    const fair = factsFromTable([
      ['What', 'Euros'],
      ['Books for the library', 480],
      ['New swings', 1250],
    ]);
    const bars = ['Books for the library', 'Swings for all of the children'].map((label) => ({
      label,
      value: 480,
    }));
    const chart = scene('bar_chart', { title: 'Bought', bars }, { src: fair.map(({ id }) => id) });
    const { storyboard } = validateSchema({});
    const { rewrites } = runValidators({ ...storyboard, scenes: [chart] }, fair);
    expect(rewrites.map(({ text }) => text)).toEqual(['Swings for all of the children']);
  });

  test('long texts are cut between words, and a scale keeps its meaning', () => {
    const long = scene(
      'stat',
      {
        value: 5,
        suffix: 'million',
        label: 'people who use it on most days of the week, and on some of their holidays too',
      },
      { src: ['f1'] },
    );
    expect(reword(long)).toMatchObject({ suffix: 'M', label: 'people who use it on most days of the' });
    expect(reword(label('people who use it on most days of the week'))?.label).toMatch(/week$/);
  });

  test("a model's words are used unless they are banned too", () => {
    const answers = (text: string) => new Map([['stat.label', text]]);
    expect(reword(label('a cheap way'), answers('a fair way'))?.label).toBe('a fair way');
    expect(reword(label('a cheap way'), answers('the cheapest way'))).toBeUndefined();
  });
});
