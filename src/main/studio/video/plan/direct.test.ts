// Planning as a whole, through the real local API with a scripted provider behind it.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { stopDocuments } from '../../../abilities/documents/register.ts';
import { resetStalls } from '../../../agent/model/routes.ts';
import { editStoryboard } from '../edit/edit-storyboard.ts';
import { createTelemetry } from '../model/telemetry.ts';
import { readTable } from '../reading/read-table.ts';
import { buildFacts } from '../sources/build-facts.ts';
import { direct, type DirectOptions } from './direct.ts';

const api = useLocalApi();
const chat = () => api().provider.chat;
beforeEach(() => {
  resetStalls();
  consoleLines();
});
afterEach(stopDocuments);

const hook = { id: 's1', t: 'hook_headline', p: 1, slots: { headline: 'Why they answer' }, src: [] };
const payoff = { id: 's8', t: 'insight', p: 1, slots: { statement: 'Answer every call' }, src: ['f1'] };
const cta = { id: 's9', t: 'cta_outro', p: 1, slots: { line: 'Call us', button: 'Call' }, src: [] };
const point = (id: string, strength = 'They call back') => ({
  id,
  t: 'spotlight',
  p: 2,
  slots: { name: 'Acme', strength },
  src: ['f1'],
});
const answer = (...scenes: unknown[]) =>
  JSON.stringify({ v: 1, meta: { title: 'Calls', target_sec: 20 }, style: { preset: 'midnight' }, scenes });

const facts = {
  facts: [{ id: 'f1', entity: '-', kind: 'num', text: '48% of callers buy, so answer every call' } as const],
  factsText: 'f1|-|num|48% of callers buy, so answer every call',
  assets: [],
  lang: 'en',
};
const plan = (request = 'a video about calls', options: Partial<DirectOptions> = {}) =>
  direct(facts, { request, env: {}, projectId: 'v1', ...options });
const idsOf = ({ storyboard }: Awaited<ReturnType<typeof plan>>) => storyboard.scenes.map(({ id }) => id);

describe('an answer of the model', () => {
  test('is shown scene by scene while it arrives, and its unfounded numbers never are', async () => {
    const seen: string[] = [];
    const half = Promise.withResolvers<void>();
    const text = answer(hook, point('s2'), point('s3', 'Seventeen shops, 900 calls'), payoff, cta);
    const cut = text.indexOf('{"id":"s3"');
    async function* chunks() {
      yield text.slice(0, cut);
      await half.promise;
      yield text.slice(cut);
    }
    chat().next({ chunks: chunks() });
    const onScene: DirectOptions['onScene'] = ({ id }, index, { style }) => {
      seen.push(`${index} ${id} ${style.preset}`);
      if (id === 's2') half.resolve();
    };
    const directed = await plan(undefined, { onScene });
    expect(seen).toEqual([
      '0 s1 midnight',
      '1 s2 midnight',
      '2 s3 midnight',
      '3 s8 midnight',
      '4 s9 midnight',
    ]);
    expect(JSON.stringify(directed.storyboard)).not.toMatch(/seventeen|900 calls/i);
    expect(directed.telemetry).toMatchObject({ firstTryValid: true, counts: { director: 1, reask: 0 } });
    const [call] = chat().calls;
    expect(call?.system).toContain('# CATALOG — scene templates');
    expect(call?.user).toContain('FACTS:\nf1|-|num|48%');
  });

  test('is taken out of the prose around it', async () => {
    chat().next(`Here you are: ${answer(hook, point('s2'))} Enjoy!`);
    expect(idsOf(await plan())).toEqual(['s1', 's2']);
    expect(chat().calls).toHaveLength(1);
  });

  test('that was cut off keeps its whole scenes when there are enough', async () => {
    const whole = answer(hook, point('s2'), point('s3'), point('s4'), point('s5'), point('s6'));
    chat().next({ text: whole.slice(0, -40), finishReason: 'length' });
    const directed = await plan();
    expect(idsOf(directed)).toEqual(['s1', 's2', 's3', 's4', 's5']);
    expect(directed.issues[0]?.message).toBe('answer cut off at the cap: kept 5 complete scenes');
    expect(chat().calls).toHaveLength(1);
  });

  test('that is too short or broken is asked for again, and the better one counts', async () => {
    const whole = answer(hook, point('s2'), point('s3'));
    chat().next({ text: whole.slice(0, -40), finishReason: 'length' }, answer(hook));
    expect(idsOf(await plan())).toEqual(['s1', 's2']);
    expect(chat().calls[1]?.user).toMatch(/\n- the answer was cut off: fewer, shorter scenes$/);
    expect(chat().calls[1]?.messages.map(({ role }) => role)).toEqual([
      'system',
      'user',
      'assistant',
      'user',
    ]);

    chat().next(answer(hook, { t: 'pie' }, { t: 'stat' }), answer(hook, point('s2')));
    expect(idsOf(await plan())).toEqual(['s1', 's2']);
    expect(chat().calls.at(-1)?.user).toContain('- s2: unknown template "pie"\n- s3 (stat): value: missing');
  });

  test('with a scene that cannot be taken tells what it would have shown', async () => {
    const items = [{ text: 'Monday to Friday, 7 to 6' }, { text: 'Saturday, 8 to 2' }];
    const hours = { id: 's3', t: 'index_list', slots: { title: 'Open', items } };
    chat().next(answer(hook, point('s2'), hours, payoff, cta));
    expect((await plan()).leftOut).toEqual(['Open', ...items.map(({ text }) => text)]);
  });

  test('that never comes ends the plan within three calls', async () => {
    chat().always('I cannot do that.');
    await expect(plan()).rejects.toThrow('the video plan came back empty');
    expect(chat().calls).toHaveLength(2);
  });

  test('of which the checks leave nothing is no plan', async () => {
    const lone = { id: 's1', t: 'stat', p: 2, slots: { value: 17, label: '17 shops' }, src: [] };
    chat().always(answer(lone));
    await expect(plan()).rejects.toThrow('the video plan came back empty');
  });
});

test('a request for three minutes comes in two parts, with one ending', async () => {
  const part = answer(hook, point('s2'), payoff, cta);
  chat().next(part, part);
  const seen: number[] = [];
  const directed = await plan('a 3 minute video', {
    env: { targetSec: 180 },
    onScene: (_, index) => seen.push(index),
  });
  expect(idsOf(directed)).toEqual(['s1', 's2', 's8', 'p2s1', 'p2s2', 'p2s8', 'p2s9']);
  expect(directed.storyboard.meta).toMatchObject({ target_sec: 180 });
  expect(directed.storyboard.meta.part).toBeUndefined();
  expect(seen).toEqual([0, 1, 2, 3, 3, 4, 5, 6]);
  expect(chat().calls[0]?.user).toContain('scenes≈26, part=1/2');
  expect(chat().calls[1]?.user).toContain('earlier_parts="Why they answer / Acme');
});

test('a length that was asked for holds, and a plan that takes far less is asked for again', async () => {
  const many = Array.from({ length: 8 }, (_, at) => ({ ...facts.facts[0]!, id: `f${at + 1}` }));
  const more = Array.from({ length: 7 }, (_, at) => point(`s${at + 2}`));
  chat().next(answer(hook, payoff), answer(hook, ...more, payoff));
  const asked = { request: 'a 40 second video', env: { targetSec: 40 }, projectId: 'v1' };
  const { storyboard } = await direct({ ...facts, facts: many }, asked);
  expect(storyboard.meta).toMatchObject({ target_sec: 40, length_asked: true });
  expect(storyboard.scenes).toHaveLength(9);
  expect(chat().calls[1]?.user).toContain(
    '40 seconds were asked for, and these scenes take about 6: tell more',
  );
  // There is nothing more to tell than the request does.
  chat().next(answer(hook, payoff));
  await direct({ ...facts, facts: many, factsText: '' }, asked);
  expect(chat().calls).toHaveLength(3);
});

test('where nobody names a length, the plan says whether the request does', async () => {
  const planned = (meta: object) => JSON.stringify({ ...JSON.parse(answer(hook, payoff, cta)), meta });
  const metaOf = async (request: string) => (await direct(facts, { request, env: {} })).storyboard.meta;
  chat().next(planned({ target_sec: 12 }));
  expect(await metaOf('a pancake recipe: rest it for 20 minutes')).toMatchObject({ length_asked: false });
  expect(chat().calls).toHaveLength(1);
  chat().next(planned({ target_sec: 8, length_asked: true }));
  expect(await metaOf('eight seconds about calls')).toMatchObject({ length_asked: true, target_sec: 8 });
});

test('the words of a voice decide how long a plan takes, in both directions', async () => {
  const spoken = (id: string, words: number) => ({ ...point(id), vo: 'word '.repeat(words) });
  const few = [hook, spoken('s2', 33), spoken('s3', 33), { ...payoff, vo: 'Answer every call' }];
  const asked = { request: 'a 30 second video', env: { voiceover: true, targetSec: 30 }, projectId: 'v1' };
  chat().next(answer(...few));
  expect((await direct(facts, asked)).storyboard.scenes).toHaveLength(4);
  expect(chat().calls).toHaveLength(1);
  expect(chat().calls[0]?.user).toMatch(/scenes≈9, words≈8\d/);
  // The second answer is shorter, and taken all the same.
  chat().next(answer(...few, spoken('s4', 33), cta), answer(...few));
  expect((await direct(facts, asked)).storyboard.scenes).toHaveLength(4);
  expect(chat().calls[2]?.user).toMatch(
    /30 seconds were asked for, and these scenes take about 3\d: tell less/,
  );
});

test('a page that would long be read in silence is to be read out, unless the plan says how long it stays', async () => {
  const items = ['Ring the bell', 'Books on the trolley', 'Computers and copier off', 'Windows shut'];
  const list = {
    id: 's2',
    t: 'index_list',
    p: 1,
    src: ['f1'],
    slots: { title: 'Closing up, in order', items: items.map((text) => ({ text })) },
    vo: 'Here it is.',
  };
  const spoken = { ...list, vo: items.join('. ') };
  const narrated = { env: { voiceover: true } };
  const opening = { ...hook, vo: 'Why they answer' };
  chat().next(answer(opening, list), answer(opening, spoken));
  expect((await plan('how to close up', narrated)).storyboard.scenes[1]?.vo).toBe(spoken.vo);
  expect(chat().calls[1]?.user).toMatch(/- s2 is silent for \d s, while people read: let its `vo` say/);
  for (const fine of [spoken, { ...list, sec: 8 }]) {
    chat().next(answer(opening, fine));
    await plan('how to close up', narrated);
  }
  expect(chat().calls).toHaveLength(4);
});

test("every picture of the user's is shown, also one whose caption has a number that nothing carries", async () => {
  const assets = ['a1', 'a2', 'a3'].map(
    (id) => ({ id, kind: 'image', path: `/${id}.jpg`, label: id }) as const,
  );
  const shown = {
    id: 's2',
    t: 'image_focus',
    p: 2,
    slots: { image: 'a2', caption: 'Two wheels in 2019' },
    src: [],
  };
  chat().next(answer(hook, shown, payoff, cta));
  const { storyboard } = await direct({ ...facts, assets }, { request: 'a video of these', env: {} });
  expect(storyboard.scenes.map(({ slots }) => slots.image)).toEqual([
    undefined,
    'a2',
    'a1',
    'a3',
    undefined,
    undefined,
  ]);
  expect(storyboard.scenes[1]?.slots.caption).toBeUndefined();
});

test('a logo has a place of its own, and a video of exactly these words gets no others', async () => {
  const assets = [{ id: 'a1', kind: 'image', path: '/logo.png', label: 'logo' } as const];
  const scenes = [point('s2'), { ...cta, slots: { line: 'Low Tide', button: 'Come in' } }];
  const planned = (meta: object, style: object) =>
    JSON.stringify({ v: 1, meta: { title: 'Tide', ...meta }, style, scenes });
  const textsOf = async (text: string) => {
    chat().next(text);
    const { storyboard, leftOut } = await direct(
      { ...facts, assets },
      { request: 'a story', env: {}, projectId: 'v1' },
    );
    return [storyboard.scenes.map(({ t }) => t), storyboard.style.logo, leftOut];
  };
  expect(await textsOf(planned({ only_words: true }, { logo: { at: 'end', image: 'a1' } }))).toEqual([
    ['spotlight', 'cta_outro'],
    { at: 'end', image: 'a1' },
    [],
  ]);
  const [usual] = await textsOf(planned({}, { logo: { at: 'middle', image: 'a1' } }));
  expect(usual).toContain('hook_headline');
});

test('a smaller copy of a picture is not missed', async () => {
  const picture = (id: string, path: string, width: number) =>
    ({ id, kind: 'image', path, label: id, width, height: width / 2 }) as const;
  const assets = [picture('a1', '/IMG 2130.jpg', 4000), picture('a2', '/IMG 2130 (1).jpg', 640)];
  chat().next(answer(hook, { id: 's2', t: 'image_focus', p: 1, slots: { image: 'a1' }, src: [] }, payoff));
  const { storyboard } = await direct({ ...facts, assets }, { request: 'a video of my bike', env: {} });
  expect(new Set(storyboard.scenes.map(({ slots }) => slots.image))).toEqual(new Set(['a1', undefined]));
});

test('a clip that the plan forgot is named, since nobody can tell which part of it was meant', async () => {
  const clip = (id: string) => ({ id, kind: 'video', path: `/films/${id}.mp4`, label: id }) as const;
  chat().next(answer(hook, { id: 's2', t: 'clip', p: 1, slots: { video: 'a1', from: 0, to: 3 }, src: [] }));
  const assets = [clip('a1'), clip('a2')];
  const { leftOut } = await direct({ ...facts, assets }, { request: 'a video of these', env: {} });
  expect(leftOut).toEqual(['a2.mp4']);
});

test('what the checks add is named, and a plan that they leave alone needs no word', async () => {
  const photo = { id: 'a1', kind: 'image', path: '/photos/shop.jpg', label: 'shop' } as const;
  const own = { id: 's2', t: 'image_focus', p: 1, slots: { image: 'a1' }, src: [] };
  chat().next(answer(own, hook, payoff));
  const asked = { request: 'a video of my shop, the photo first', env: {} };
  expect((await direct({ ...facts, assets: [photo] }, asked)).rearranged).toEqual([]);
  chat().next(answer(hook, own, payoff));
  const second = { ...photo, id: 'a2', path: '/photos/door.jpg' };
  expect((await direct({ ...facts, assets: [photo, second] }, asked)).rearranged).toEqual([
    '"door.jpg" was added',
  ]);
});

test('a plan that was stopped is none', async () => {
  await expect(plan(undefined, { signal: AbortSignal.abort() })).rejects.toThrow(
    'the video plan was cancelled',
  );
  chat().always({ status: 400, text: 'no such model' });
  await expect(plan()).rejects.toThrow('no such model');
});

describe('a storyboard is made', () => {
  const board = answer(hook, { ...point('s2'), src: ['f2'] });
  const FIXTURES = join(import.meta.dirname, '../../../abilities/documents/fixtures');

  test.each(['report.docx', 'report.pdf'])('from %s, with English and Arabic in it', async (name) => {
    const built = await buildFacts({ kind: 'file', path: join(FIXTURES, name) });
    expect(built.factsText).toMatch(/num\|.*2024/);
    expect(built.factsText).toContain('وقعت الشركة');
    chat().next(board);
    const { storyboard } = await direct(built, { request: 'فيديو عن العقد', env: { lang: 'ar' } });
    expect(storyboard.meta).toMatchObject({ lang: 'ar', dir: 'rtl' });
    expect(storyboard.scenes.map(({ t }) => t)).toEqual(['hook_headline', 'spotlight']);
  });

  test('from a table', async () => {
    const file = join(api().host.app.paths.userData, 'sales.csv');
    writeFileSync(file, 'Region,Sales\nNorth,10\nSouth,20');
    const read = await readTable({ file, title: 'Sales' });
    const bars = [
      { label: 'North', value: 10 },
      { label: 'South', value: 20 },
    ];
    chat().next(
      answer(hook, { id: 's2', t: 'bar_chart', slots: { title: 'Sales', bars }, src: ['f3', 'f4'] }),
    );
    const { storyboard } = await direct(
      { ...facts, facts: read },
      { request: 'a video of our sales', env: {} },
    );
    expect(storyboard.scenes[1]?.slots.bars).toEqual(bars);
  });

  test('from a report of 20,000 words in at most seven digest calls, although some fail', async () => {
    const sentence = (at: number) =>
      `In region ${at} Acme Foods sold ${at * 37} boxes in May ${2000 + (at % 25)}.`;
    const text = Array.from({ length: 1900 }, (_, at) => sentence(at)).join('\n');
    const path = join(api().host.app.paths.userData, 'report.txt');
    writeFileSync(path, text);
    let calls = 0;
    chat().always(() =>
      ++calls % 2 ? 'There are no facts here.' : `f1|Region ${calls}|num|It sold ${calls} boxes`,
    );
    const telemetry = createTelemetry('v1');
    const built = await buildFacts({ kind: 'file', path }, { telemetry });
    expect(built.source).toMatchObject({ kind: 'txt', digested: true });
    expect(built.facts.length).toBeGreaterThan(2);
    expect(telemetry.counts.digest).toBe(7);
    expect(chat().calls).toHaveLength(7);
  });
});

test('a change of looks makes no model call, in English or Arabic', async () => {
  chat().next(answer(hook, point('s2')));
  const { storyboard } = await plan();
  for (const text of ['square, blue', 'مربع، أزرق']) {
    const edited = await editStoryboard(storyboard, facts.facts, text, { projectId: 'v1' });
    expect(edited).toMatchObject({
      routed: true,
      did: 'seed:#2f6bff, format:1:1',
      timeline: { width: 1080, height: 1080 },
    });
  }
  expect(chat().calls).toHaveLength(1);

  chat().next({
    json: { ops: [{ op: 'replace', path: '/scenes/0/slots/headline', value: 'Who answers?' }] },
  });
  const edited = await editStoryboard(storyboard, facts.facts, 'open with a question', { projectId: 'v1' });
  expect(edited.storyboard.scenes[0]?.slots.headline).toBe('Who answers?');
});
