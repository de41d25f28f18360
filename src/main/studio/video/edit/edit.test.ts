import * as fc from 'fast-check';
import { describe, expect, test } from 'vitest';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import type { Ask, AskReply } from '../model/ask.ts';
import { createTelemetry } from '../model/telemetry.ts';
import { prepare } from '../plan/prepare.ts';
import { validateSchema } from '../storyboard/schema.ts';
import { applyPatch } from './apply-patch.ts';
import { editStoryboard } from './edit-storyboard.ts';
import { routeEdit } from './route-edit.ts';

const FACTS: Fact[] = [{ id: 'f1', entity: 'Acme', kind: 'num', text: 'Users reached 5 million in 2024' }];
const ASSETS: VideoAsset[] = [{ id: 'a1', kind: 'image', path: '/p.png', label: 'p' }];

const scenes = [
  { id: 's1', t: 'hook_headline', slots: { headline: 'Why they win' }, vo: 'Listen to this' },
  { id: 's2', t: 'image_focus', slots: { image: 'a1', caption: 'The office' } },
  { id: 's3', t: 'stat', slots: { value: 5, suffix: 'M', label: 'users' }, src: ['f1'] },
];
const { storyboard } = validateSchema(
  { meta: { title: 'Acme', lang: 'en', target_sec: 15 }, scenes },
  { assets: ASSETS, voiceover: true },
);

test.each([
  ['calmer', 'energy:1'],
  ['smoother, punchier!', 'energy:3, fps:60'],
  ['punchier, blue', 'energy:3, seed:#2f6bff'],
  ['square, blue', 'seed:#2f6bff, format:1:1'],
  ['مربع، أزرق', 'seed:#2f6bff, format:1:1'],
  ['أسرع', 'energy:3'],
  ['make it light', 'unchanged'],
  ['make it calmer', null],
  ['punchier, and add a chart', null],
  ['5 seconds each', null],
  ['make each picture 5 seconds', null],
  ['كل صورة 5 ثواني', null],
])('%j needs no model when it is only %j', (text, did) => {
  expect(routeEdit(storyboard, text)?.did ?? null).toBe(did);
});

test('another length needs a model only where a voice has to say less or more', () => {
  const silent = { ...storyboard, scenes: storyboard.scenes.map(({ vo: _, ...scene }) => scene) };
  expect([silent, storyboard].map((board) => routeEdit(board, '30 seconds')?.did)).toEqual([
    'target_sec:30',
    undefined,
  ]);
});

describe('a patch', () => {
  test('changes what it names, and leaves out what it may not or cannot', () => {
    const {
      storyboard: patched,
      applied,
      skipped,
    } = applyPatch(storyboard, [
      { op: 'replace', path: '/scenes/0/slots/headline', value: 'Why Acme wins' },
      { op: 'move', from: '/scenes/2', path: '/scenes/0' },
      { op: 'add', path: '/scenes/-', value: { t: 'bullets' } },
      { op: 'remove', path: '/scenes/9' },
      { op: 'add', path: '/scenes/9', value: {} },
      { op: 'remove', path: '/style/nothing' },
      { op: 'replace', path: '/version', value: 2 },
      { op: 'replace', path: 'scenes', value: [] },
      { op: 'move', from: '/scenes/0', path: '/scenes/9' },
      { op: 'copy', path: '/scenes/0' },
    ]);
    expect(applied).toBe(3);
    expect(patched.scenes).toMatchObject([{ id: 's3' }, { slots: { headline: 'Why Acme wins' } }, {}, {}]);
    expect(skipped).toEqual([
      'no item /scenes/9',
      'no item /scenes/9',
      'nothing at /style/nothing',
      'may not touch /version',
      'bad path scenes',
      'no item /scenes/9',
      'unknown op copy',
    ]);
  });

  test('may concern every text, as when a video is translated', () => {
    const last = { op: 'replace', path: '/scenes/2/slots/label', value: 'مستخدم' };
    const others = Array.from({ length: 60 }, () => ({ ...last, value: 'users' }));
    expect(applyPatch(storyboard, [...others, last]).storyboard).toMatchObject({
      scenes: [{}, {}, { slots: { label: 'مستخدم' } }],
    });
  });

  test.each(['/meta/__proto__/spoilt', '/meta/constructor/prototype/spoilt', '/style/__proto__'])(
    'cannot reach beyond the record by %s',
    (path) => {
      const value = { spoilt: true };
      applyPatch(storyboard, [
        { op: 'add', path, value },
        { op: 'replace', path, value },
        { op: 'move', from: path, path: '/meta/title' },
        { op: 'remove', path: '/meta/__proto__/toString' },
      ]);
      expect('spoilt' in {}).toBe(false);
      expect(typeof {}.toString).toBe('function');
    },
  );

  test('may say anything', async () => {
    const steps = fc.constantFrom(
      'meta',
      'style',
      'scenes',
      '0',
      '1',
      '-',
      'slots',
      '__proto__',
      'id',
      't',
      '',
    );
    const path = fc.array(steps, { maxLength: 4 }).map((parts) => `/${parts.join('/')}`);
    const op = fc.constantFrom('add', 'remove', 'replace', 'move', 'test');
    const operations = fc.array(fc.record({ op, path, from: path, value: fc.jsonValue() }), { maxLength: 6 });
    await fc.assert(
      fc.property(operations, (patch) => {
        const { storyboard: checked } = validateSchema(applyPatch(storyboard, patch).storyboard);
        prepare(checked, FACTS, { projectId: 'v1' });
      }),
    );
  });
});

describe('an edit by a model', () => {
  function answering(...replies: (string | Partial<AskReply>)[]) {
    const answers = replies.map((reply): AskReply => {
      const answer = { ok: true, text: '', usage: null, ms: 1 };
      return typeof reply === 'string' ? { ...answer, text: reply } : { ...answer, ...reply };
    });
    const ask: Ask = async () => answers.shift() ?? { ok: false, text: '', usage: null, ms: 1 };
    const telemetry = createTelemetry('v1');
    const edit = (text: string) =>
      editStoryboard(storyboard, FACTS, text, { projectId: 'v1', ask, telemetry, assets: ASSETS });
    return { edit, telemetry };
  }
  const ops = (...operations: unknown[]) => JSON.stringify({ ops: operations });

  test('keeps the pictures and the spoken lines that it did not touch', async () => {
    const { edit, telemetry } = answering(
      'Hm.',
      ops({ op: 'replace', path: '/scenes/2/slots/label', value: 'people, and 300 teams' }),
    );
    const edited = await edit('say that there are 300 teams');
    expect(edited).toMatchObject({ did: '1 change', routed: false });
    expect(edited.storyboard.scenes).toMatchObject([
      { vo: 'Listen to this' },
      { slots: { image: 'a1' } },
      { slots: { label: 'people, and 300 teams' } },
    ]);
    expect(telemetry).toMatchObject({ edits: 1, editCalls: 2 });
  });

  test('shows a scene for as long as was wished, whatever the length of the video', async () => {
    const { edit } = answering(ops({ op: 'add', path: '/scenes/1/sec', value: 7 }));
    const { timeline } = await edit('show the office for 7 seconds');
    expect(timeline.scenes[1]?.dur).toBe(30 * (7 + 0.5));
  });

  test('may end in a question, which changes nothing', async () => {
    const edited = await answering('{"ask": " Which scene? "}').edit('make that one better');
    expect(edited).toMatchObject({ ask: 'Which scene?', did: '' });
    expect(edited.storyboard.scenes).toHaveLength(3);
  });

  test('tells what no scene can show, with the rest of it or alone', async () => {
    const change = { op: 'replace', path: '/scenes/2/slots/label', value: 'people here' };
    const { edit } = answering(
      JSON.stringify({ ops: [change], not_done: ['falling snow'] }),
      JSON.stringify({ not_done: 'falling snow' }),
    );
    expect(await edit('say "people here", and let it snow')).toMatchObject({
      did: '1 change',
      notDone: ['falling snow'],
    });
    expect(await edit('let it snow')).toMatchObject({ did: '', notDone: ['falling snow'] });
  });

  test('tells what of a change has no place in the plan', async () => {
    const { edit } = answering(
      ops(
        { op: 'replace', path: '/scenes/2/slots/label', value: 'people here' },
        { op: 'add', path: '/scenes/2/slots/font', value: 'Arial' },
        { op: 'add', path: '/scenes/2/sec', value: 4 },
        { op: 'replace', path: '/scenes/0/vo', value: null },
        { op: 'remove', path: '/scenes/9' },
      ),
    );
    expect(await edit('say "people here" in Arial for 4 seconds')).toMatchObject({
      did: '4 changes',
      notDone: ['no item /scenes/9', 's3 slots font: "Arial"'],
    });
  });

  test.each([
    ['nothing of it applies', [ops({ op: 'remove', path: '/scenes/9' })]],
    ['it leaves no scene', [ops({ op: 'replace', path: '/scenes', value: [] })]],
    ['the model says nothing twice', ['{}', 'prose']],
  ])('fails when %s', async (_, replies) => {
    await expect(answering(...replies).edit('swap the charts')).rejects.toThrow(
      'That change could not be made this time.',
    );
  });

  test('fails with the reason of the model', async () => {
    await expect(answering({ ok: false, error: 'it is offline' }).edit('swap')).rejects.toThrow(
      'it is offline',
    );
  });
});
