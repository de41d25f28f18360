// The build scripts, run against small stand-ins for their editors.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { parse } from 'acorn';
import * as fc from 'fast-check';
import { beforeEach, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { editToHandOff, HAND_OFF_NAME } from '../../../../../test/support/video/edit-to-hand-off.ts';
import { playAfterEffects } from '../../../../../test/support/video/stand-in-after-effects.ts';
import { asList, asRecord, parseJson } from '../../../../shared/basics/records.ts';
import { loadWords } from '../../footage/store/edl-store.ts';
import {
  exportInterchange,
  type InterchangeOptions,
  type InterchangePackage,
} from '../package/export-interchange.ts';
import { aeJsx } from './after-effects.ts';
import { resolveLua } from './resolve.ts';

const STAND_IN = path.resolve('test/support/video/stand-in-resolve.lua');

const host = useFakeHost();
let folder: string;

beforeEach(() => {
  folder = path.join(host().app.paths.videos, 'package');
});

async function packageFor(
  app: 'davinci' | 'aftereffects',
  more: Partial<InterchangeOptions> = {},
): Promise<InterchangePackage> {
  const edl = await editToHandOff(host().app.paths.videos);
  const overlays = ['o1', 'o2'].map((id) => {
    return { id, dir: path.join(folder, 'overlays', id), pattern: 'f_%04d.png', first: 3, count: 50 };
  });
  return exportInterchange(edl, folder, { app, overlays, words: loadWords(edl), ...more });
}

const receiptOf = ({ files }: InterchangePackage) => parseJson(readFileSync(files.result!, 'utf8'));

/** "ok connect", "FAILED music" and so on. */
const outcomes = (receipt: unknown) =>
  asList(asRecord(receipt).steps)
    .map(asRecord)
    .map(({ name, ok }) => `${ok === true ? 'ok' : 'FAILED'} ${String(name)}`);

function inResolve({ files }: InterchangePackage, ...faults: string[]) {
  if (files.result) rmSync(files.result, { force: true });
  const { stdout, stderr } = spawnSync('luajit', [STAND_IN, files.lua!, ...faults], { encoding: 'utf8' });
  expect([stderr, stdout]).toEqual(['', expect.not.stringContaining('NO SUCH CALL')]);
  const items = stdout.split('\n').filter((line) => line.startsWith('item'));
  return { stdout, items: items.map((line) => line.split('\t').slice(1, 7).join(' ').trim()) };
}

test('Resolve gets the whole edit, however much of it can be imported', async () => {
  const render = { dir: folder, name: 'Trip (DaVinci Resolve)', burnCaptions: true };
  const pack = await packageFor('davinci', { render });
  const imported = inResolve(pack);
  expect(imported.stdout).toContain(`render to ${folder} as Trip (DaVinci Resolve), BurnIn`);
  expect(receiptOf(pack)).toMatchObject({
    ok: true,
    product: 'DaVinci Resolve Studio',
    version: '19.1.3',
    project: `Dorvane - ${HAND_OFF_NAME}`,
    timeline: HAND_OFF_NAME,
    route: pack.files.fcpxml,
    captions: 1,
    render: { JobStatus: 'Complete', CompletionPercentage: 100 },
  });
  expect(outcomes(receiptOf(pack))).toEqual(
    ['connect', 'project', 'settings', 'timeline', 'reframe', 'overlays', 'music', 'captions', 'render'].map(
      (name) => `ok ${name}`,
    ),
  );
  expect(imported.items.filter((item) => /^video [23]/.test(item))).toEqual([
    'video 2 0 49 108030',
    'video 3 0 49 108060',
  ]);

  inResolve(pack, 'misreads-fcpxml', 'name-taken');
  expect(receiptOf(pack)).toMatchObject({
    ok: true,
    route: pack.files.xml,
    project: `Dorvane - ${HAND_OFF_NAME} 2`,
  });
  const byClip = inResolve(pack, 'no-fcpxml', 'misreads-xml');
  expect(receiptOf(pack)).toMatchObject({ ok: true, route: 'clips' });
  const { clips, totalFrames } = pack.timeline;
  const pieces = clips.map(({ inMs, outMs, recIn }) =>
    // Resolve counts in the recording's own frames, of which the stand-in has 25 a second.
    ['video 1', Math.round(inMs / 40), Math.round(outMs / 40) - 1, 108_000 + recIn, 853.33].join(' '),
  );
  expect(byClip.items.filter((item) => item.startsWith('video 1'))).toEqual(pieces);
  expect(byClip.items).toContain(`audio 2 0 ${Math.min(180, totalFrames) - 1} 108000`);
});

test('whatever Resolve refuses, the script ends with a receipt that says so', async () => {
  const render = { dir: folder, name: 'Trip', burnCaptions: false };
  const pack = await packageFor('davinci', { render });
  const failing = (...faults: string[]) => {
    inResolve(pack, ...faults);
    const receipt = receiptOf(pack);
    return [asRecord(receipt).ok, ...outcomes(receipt).filter((step) => step.startsWith('FAILED'))];
  };
  expect(failing('closed')).toEqual([false, 'FAILED connect']);
  expect(failing('names-taken')).toEqual([true]);
  expect(failing('names-taken', 'no-project')).toEqual([false, 'FAILED project']);
  expect(failing('no-settings', 'no-properties')).toEqual([true, 'FAILED settings']);
  expect(failing('no-fcpxml', 'no-xml', 'no-empty-timeline')).toEqual([false, 'FAILED timeline']);
  const unplaced = ['FAILED timeline', 'FAILED overlays', 'FAILED music', 'FAILED captions'];
  for (const fault of ['no-media', 'media-breaks'])
    expect(failing('no-fcpxml', 'no-xml', fault)).toEqual([false, ...unplaced]);
  expect(failing('no-more-tracks', 'no-mp4')).toEqual([
    false,
    'FAILED overlays',
    'FAILED captions',
    'FAILED render',
  ]);
});

test('After Effects gets one composition with everything in its place', async () => {
  const render = { dir: folder, name: 'Trip', burnCaptions: true };
  const pack = await packageFor('aftereffects', { render });
  const script = readFileSync(pack.files.jsx!, 'utf8');
  expect(() => parse(script, { ecmaVersion: 3 })).not.toThrow();
  const { comp, layers, ...built } = playAfterEffects(script, { isOpen: false });
  const { timeline, files } = pack;
  expect(built).toEqual({
    saved: [files.aep],
    rendered: ['H.264 - Match Source', files.render],
    conformed: [30, 30],
    undoGroups: 0,
    unknown: [],
  });
  expect(comp).toEqual([HAND_OFF_NAME, 1080, 1920, 1, timeline.totalFrames / 30, 30]);
  expect(receiptOf(pack)).toEqual({
    ok: true,
    steps: [
      { name: 'composition', ok: true, detail: '1080x1920 @ 30' },
      { name: 'pieces', ok: true, detail: '3 of 3' },
      { name: 'music', ok: true, detail: '-20 dB' },
      { name: 'overlays', ok: true, detail: '2 of 2' },
      { name: 'captions', ok: true, detail: `${timeline.captions.length} caption layers` },
      { name: 'save', ok: true, detail: files.aep },
      { name: 'render', ok: true, detail: `H.264 - Match Source -> ${files.render}` },
    ],
  });

  const captions = layers.splice(0, timeline.captions.length).toReversed();
  expect(captions.map(({ source }) => source)).toEqual(timeline.captions.map(({ text }) => text));
  expect(captions[0]).toMatchObject({
    name: 'Caption 1',
    inPoint: timeline.captions[0]!.startMs / 1000,
    values: { 'Source Text': { fontSize: 65, strokeWidth: 7 }, Position: [540, 1536] },
  });
  expect(layers.splice(0, 2)).toMatchObject([{ startTime: 2 }, { startTime: 1, outPoint: (30 + 50) / 30 }]);
  expect(layers.pop()).toMatchObject({ source: expect.stringContaining('bed'), outPoint: 6 });
  for (const [at, { inMs, recIn, frames, path: source }] of timeline.clips.toReversed().entries()) {
    expect(layers[at]).toMatchObject({ source, inPoint: recIn / 30, outPoint: (recIn + frames) / 30 });
    expect(layers[at]?.startTime).toBeCloseTo(recIn / 30 - inMs / 1000);
    expect(layers[at]?.values).toEqual({ Scale: [177.778, 177.778], Position: [540 + 853.33, 960] });
  }

  // What it cannot import is counted, and the rest is made and saved.
  rmSync(files.aep!);
  const refuses = (file: string) => /bed|f_0003/.test(file);
  playAfterEffects(script, { refuses, templates: ['Lossless'] });
  expect(outcomes(receiptOf(pack))).toEqual([
    'ok composition',
    'ok pieces',
    'FAILED music',
    'FAILED overlays',
    'ok captions',
    'ok save',
    'ok render',
  ]);
  rmSync(files.result!);
  playAfterEffects(script, { canWrite: false });
  expect([existsSync(files.result!), existsSync(files.aep!)]).toEqual([false, true]);
});

test('no name, path or caption runs as code, or comes back changed', async () => {
  const { timeline } = await packageFor('aftereffects');
  mkdirSync(folder, { recursive: true });
  const [script, receipt] = [path.join(folder, 'a.lua'), path.join(folder, 'receipt.json')];
  const hostile = fc.constantFrom(
    '"); os.exit(1) --',
    '\u2028throw 1//',
    '\r\nthrow 1//',
    ']]',
    '\\',
    '\\"',
    '\u001a',
  );
  const text = fc.array(fc.oneof(hostile, fc.string({ unit: 'binary' }))).map((parts) => parts.join(''));
  const stamp = '2026-01-31T09:05:07.123Z';
  await fc.assert(
    fc.property(text, (given) => {
      const clips = timeline.clips.map((clip) => ({ ...clip, path: given }));
      const captions = [{ startMs: 0, endMs: 1000, text: given }];
      const edit = { ...timeline, name: given, clips, captions, overlays: [], music: null };

      const options = { resultPath: receipt, aepPath: path.join(folder, 'a.aep'), render: null };
      const jsx = aeJsx(edit, options, stamp);
      parse(jsx, { ecmaVersion: 3 });
      const { comp, layers } = playAfterEffects(jsx);
      expect([comp[0], ...layers.map(({ source }) => source)]).toEqual([
        given,
        given,
        ...clips.map(() => given),
      ]);

      const files = { fcpxml: null, xml: null, srt: null, resultPath: receipt, render: null };
      writeFileSync(script, resolveLua(edit, { ...files, project: given }, stamp));
      rmSync(receipt, { force: true });
      const { status } = spawnSync('luajit', [STAND_IN, script]);
      const { project, timeline: name } = asRecord(parseJson(readFileSync(receipt, 'utf8')));
      expect([status, project, name]).toEqual([0, given, given]);
    }),
    { numRuns: 40 },
  );
});
