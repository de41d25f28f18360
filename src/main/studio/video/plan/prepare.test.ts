import * as fc from 'fast-check';
import { describe, expect, test } from 'vitest';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { SlotSpec } from '../../../../shared/video/scenes/slots.ts';
import { STORYBOARD_TEMPLATE_IDS, TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import { extraNumbersFor, traceNumbers } from '../checks/trace-numbers.ts';
import { renumber } from '../facts/fact-lists.ts';
import type { Ask, AskRequest } from '../model/ask.ts';
import { createTelemetry } from '../model/telemetry.ts';
import { validateSchema } from '../storyboard/schema.ts';
import { fixText, prepare } from './prepare.ts';

const FACTS: Fact[] = renumber([
  { id: '', entity: 'Acme', kind: 'num', text: 'Users reached 5 million in 2024', value: 5e6 },
  { id: '', entity: '-', kind: 'claim', text: 'They answer every call', tags: ['summary'] },
]);

/** Unlike others, these may follow each other. */
const portrait = (strength: string, id = 's2') => ({
  id,
  t: 'spotlight',
  src: ['f1'],
  slots: { name: 'Acme', strength },
});
const hook = { id: 's1', t: 'hook_headline', slots: { headline: 'Why they win' } };
const long = 'a point that goes on and on until it has far more words than any slide should have';

function board(...scenes: unknown[]) {
  return validateSchema({ meta: { title: 'Calls', lang: 'en', target_sec: 40 }, scenes }).storyboard;
}

describe('the length of a video', () => {
  test('follows the material when nobody asked for one', () => {
    const { storyboard, timeline, issues } = prepare(board(hook, portrait('They call back')), FACTS, {
      projectId: 'v1',
    });
    const note = 'kept it to 5s: that is what the material supports (planned 40s)';
    expect(storyboard.meta.target_sec).toBe(5);
    expect(timeline.notes).toEqual([note]);
    expect(issues).toContainEqual({ check: 10, message: note, fixed: true });
  });

  test.each([
    ['the plan says so', { length_asked: true }, ''],
    ['its request names it', {}, 'a video about them in 40 seconds'],
  ])('stays as it was asked for when %s', (_when, meta, request) => {
    const asked = board(hook, portrait('They call back'));
    Object.assign(asked.meta, meta);
    const { storyboard, timeline } = prepare(asked, FACTS, { projectId: 'v1', request });
    expect(storyboard.meta.target_sec).toBe(40);
    expect(timeline.notes).toEqual([expect.stringMatching(/^shorter than the 40s target/)]);
  });
});

describe('texts that break a limit', () => {
  const scenes = Array.from({ length: 15 }, (_, at) => portrait(long, `b${at}`));

  function answering(text: string) {
    const requests: AskRequest[] = [];
    const ask: Ask = async (request) => {
      requests.push(request);
      return { ok: true, text, usage: null, ms: 1 };
    };
    return { ask, requests };
  }

  test('are reworded by the model, twelve at most, and cut where it gives nothing', async () => {
    const { ask, requests } = answering('{"r": {"b0.strength": "They call back", "b1.strength": 7}}');
    const telemetry = createTelemetry('v1');
    const { storyboard } = await fixText(board(hook, ...scenes), FACTS, { projectId: 'v1', ask, telemetry });
    const strengthOf = (id: string) => storyboard.scenes.find((scene) => scene.id === id)?.slots.strength;
    expect(strengthOf('b0')).toBe('They call back');
    expect(strengthOf('b14')).toBe('a point that goes on and on until it has far');
    expect(requests.map(({ user }) => user?.split('\n').length)).toEqual([13]);
    expect(telemetry).toMatchObject({ microFixes: 1, finalSec: expect.any(Number) });
  });

  test('are cut when the answer is no JSON, and none means no call', async () => {
    const prose = answering('I would rather not.');
    const { storyboard } = await fixText(board(hook, portrait(long)), FACTS, {
      projectId: 'v1',
      ask: prose.ask,
    });
    expect(JSON.stringify(storyboard)).toContain('until it has far"');
    const unasked = answering('{}');
    await fixText(board(hook, portrait('They call back')), FACTS, { projectId: 'v1', ask: unasked.ask });
    expect(unasked.requests).toEqual([]);
  });
});

/** What a model may put into a slot: mostly what belongs there, with numbers that no fact has. */
function anySlot(spec: SlotSpec): fc.Arbitrary<unknown> {
  const words = fc.constantFrom(
    '17',
    'five million',
    'unlock',
    'In this video',
    'x'.repeat(50),
    '٣',
    'a, b, c',
    '',
  );
  switch (spec.kind) {
    case 'number':
    case 'int':
      return fc.constantFrom(5, 17, 2024, -1, '5 million', 'none');
    case 'list':
      return fc.array(anySlot(spec.of), { minLength: spec.min, maxLength: spec.max + 1 });
    case 'group':
      return fc.record(
        Object.fromEntries(Object.entries(spec.fields).map(([name, field]) => [name, anySlot(field)])),
      );
    case 'index':
      return fc.nat(6);
    case 'asset':
      return fc.constant(spec.media === 'image' ? 'a1' : 'a2');
    default:
      return fc.array(words, { minLength: 1, maxLength: 4 }).map((parts) => parts.join(' '));
  }
}

test("a person's name stays whole where it is longer than others", () => {
  const name = 'Magdalena Wintersteiner-Okafor';
  const wall = { id: 's2', t: 'grid_wall', slots: { title: 'All of us', tiles: Array(6).fill({ name }) } };
  const { storyboard, rewrites } = prepare(board(hook, wall), FACTS, { projectId: 'v1' });
  expect(storyboard.scenes[1]?.slots.tiles).toContainEqual({ name });
  expect(rewrites).toEqual([]);
});

test('whatever the scenes hold, no number stays that nothing carries', async () => {
  const scene = fc.constantFrom(...STORYBOARD_TEMPLATE_IDS).chain((t) =>
    fc.record({
      t: fc.constant(t),
      p: fc.integer({ min: 1, max: 3 }),
      slots: anySlot({ kind: 'group', fields: TEMPLATE_DEFS[t].slots }),
      src: fc.subarray(['f1', 'f2', 'f3']),
    }),
  );
  const assets = [
    { id: 'a1', kind: 'image', path: '/p.png', label: 'p' },
    { id: 'a2', kind: 'video', path: '/c.mp4', label: 'c' },
  ] as const;
  await fc.assert(
    fc.property(fc.array(scene, { maxLength: 8 }), (scenes) => {
      const written = validateSchema({ meta: { title: 'Seventeen' }, scenes }, { assets }).storyboard;
      const { storyboard, timeline } = prepare(written, FACTS, { projectId: 'v1' });
      const extra = extraNumbersFor(written);
      for (const shown of storyboard.scenes) expect(traceNumbers(shown, FACTS, extra)).toEqual([]);
      expect(timeline.scenes.length).toBeLessThanOrEqual(storyboard.scenes.length);
    }),
    { numRuns: 200 },
  );
});
