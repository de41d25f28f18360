// Opening a recording, what is kept of it, and where. Only the measuring is stood in for: it needs a real page.
import {
  appendFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { edlFor, openForEdit } from '../plan/open-for-edit.ts';
import {
  exportPath,
  forgetPrivateEdits,
  latestEdlFor,
  listEdls,
  loadEdl,
  loadWords,
  saveEdl,
} from '../store/edl-store.ts';
import { newEdl } from '../store/new-edl.ts';
import { forgetPrivateCaches, readCache } from '../store/footage-cache.ts';
import { openFootage, type OpenFootageOptions, type OpeningStage } from './open-footage.ts';
import { probeFootage } from './probe-footage.ts';

vi.mock('./probe-footage.ts', () => ({ probeFootage: vi.fn() }));

const host = useFakeHost();

const PROBED = { durationMs: 4000, width: 1920, height: 1080, fps: 29.97, hasAudio: true, ms: 1 };
const envelope = Array.from({ length: 400 }, (_, hop) => (hop > 100 && hop < 200 ? -20.4 : -100));
const transcribe = vi.fn<NonNullable<OpenFootageOptions['transcribe']>>();
const videoFile = () => path.join(host().app.paths.videos, 'talk.mp4');

beforeEach(() => {
  vi.mocked(probeFootage)
    .mockReset()
    .mockResolvedValue({ ...PROBED, envelope });
  transcribe.mockReset().mockResolvedValue({ segments: [{ start: 900, end: 2100, text: 'Good morning' }] });
  writeFileSync(videoFile(), 'the video');
});
afterEach(() => {
  setIncognito(false);
  forgetPrivateEdits();
  forgetPrivateCaches();
});

test('a recording is heard once, also when it is moved with its cache, until it changes', async () => {
  const stages: OpeningStage[] = [];
  const cache = await openFootage(videoFile(), { transcribe, onStage: (stage) => stages.push(stage) });
  expect(stages).toEqual(['reading', 'listening', 'timing', 'done']);
  expect(cache.words.map(({ w, s, e }) => [w, s, e])).toEqual([
    ['Good', 1010, 1399],
    ['morning', 1399, 2000],
  ]);
  expect(await openFootage(videoFile(), { transcribe })).toEqual(cache);

  const copied = path.join(host().app.paths.documents, 'copy');
  cpSync(host().app.paths.videos, copied, { recursive: true, preserveTimestamps: true });
  const there = await openForEdit(path.join(copied, 'talk.mp4'), { transcribe });
  expect(there.edl.sources[0]?.path).toBe(path.join(copied, 'talk.mp4'));
  expect(exportPath(there.edl)).toBe(path.join(copied, 'talk (edited 16x9).mp4'));
  expect(transcribe).toHaveBeenCalledTimes(1);

  utimesSync(videoFile(), 1000, 1000);
  await openFootage(videoFile(), { transcribe });
  expect(transcribe).toHaveBeenCalledTimes(2);
  const kept = readCache(videoFile());
  writeFileSync(`${videoFile()}.dorvane.json`, JSON.stringify({ ...kept, words: 'all' }));
  expect(readCache(videoFile())).toBeNull();
});

test.each([
  [
    'a piece that failed',
    { segments: [], missing: [{ from: 0, to: 4000, reason: 'no line' }] },
    /^The words of 0:00–0:04 \(no line\) are missing/,
  ],
  ['a stop', { segments: [] }, /^stopped before/],
])('%s leaves no cache, and the next opening is whole', async (name, heard, reason) => {
  const stop = new AbortController();
  transcribe.mockImplementationOnce(async () => {
    if (name === 'a stop') stop.abort();
    return heard;
  });
  await expect(openFootage(videoFile(), { transcribe, signal: stop.signal })).rejects.toThrow(reason);
  expect(readdirSync(host().app.paths.videos)).toEqual(['talk.mp4']);
  expect((await openFootage(videoFile(), { transcribe })).segments).toHaveLength(1);
});

test('without a sound nothing is transcribed, and without a file nothing is opened', async () => {
  vi.mocked(probeFootage).mockResolvedValue({ ...PROBED, hasAudio: false, envelope: [] });
  const { edl, cache } = await openForEdit(videoFile(), { transcribe });
  expect(transcribe).not.toHaveBeenCalled();
  expect([cache.words, cache.code.speechMs, edl.captions]).toEqual([
    [],
    0,
    { enabled: false, lang: 'en', dir: 'ltr' },
  ]);
  const missing = path.resolve('/nowhere.mp4');
  await expect(openFootage(missing)).rejects.toThrow(`there is no file at ${missing}`);
});

test('a folder that cannot be written leaves the cache to the data folder', async () => {
  const taken = `${videoFile()}.dorvane.json`;
  mkdirSync(path.join(taken, 'a folder in its place'), { recursive: true });
  await openFootage(videoFile(), { transcribe });
  expect(readdirSync(dataPath('footage/cache'))).toHaveLength(1);
  expect(readCache(videoFile())?.words).toHaveLength(2);
});

test('in incognito the cache and the edit live in memory only', async () => {
  setIncognito(true);
  const { edl } = await openForEdit(videoFile(), { transcribe });
  expect(readdirSync(host().app.paths.videos)).toEqual(['talk.mp4']);
  expect(existsSync(dataPath('footage'))).toBe(false);
  setIncognito(false);
  saveEdl({ ...edl, name: 'still private' });
  expect(existsSync(dataPath('footage'))).toBe(false);
  expect([(await edlFor('f…'))?.name, loadWords(edl).v1]).toEqual(['still private', expect.any(Array)]);
});

test('an edit belongs to its recording, and a new recording under the old name gets its own', async () => {
  const { edl, cache } = await openForEdit(videoFile(), { transcribe });
  saveEdl({ ...edl, id: `${edl.id}0`, parent: edl.id });
  expect((await latestEdlFor(videoFile().toUpperCase()))?.id).toBe(edl.id);
  expect((await openForEdit(videoFile(), { transcribe })).edl.id).toBe(edl.id);
  appendFileSync(videoFile(), ', quite another');
  const other = await openForEdit(videoFile(), { transcribe });
  expect(other.edl.id).not.toBe(edl.id);
  expect((await openForEdit(videoFile(), { transcribe })).edl.id).toBe(other.edl.id);

  for (const name of ['edl.json', 'edl.json.bak']) writeFileSync(dataPath('footage', edl.id, name), '{');
  expect([loadEdl(edl.id), loadEdl('../x'), await edlFor('f00')]).toEqual([null, null, null]);
  expect((await listEdls()).map(({ id }) => id)).toEqual([other.edl.id, `${edl.id}0`]);
  expect(() => saveEdl({ ...edl, id: 'a/b' })).toThrow('not an edit id');

  const shapeOf = (width: number, height: number, fps: number) => {
    const { output } = newEdl({ ...cache, width, height, fps });
    return `${output.format} ${output.fps}`;
  };
  expect([shapeOf(1080, 1920, 59.94), shapeOf(1440, 1080, 0), shapeOf(1080, 1350, 25)]).toEqual([
    '9:16 60',
    '1440x1080 30',
    '4:5 30',
  ]);
  const named = { ...other.edl, name: ' ??? ' };
  writeFileSync(exportPath(named), '');
  expect(path.basename(exportPath(named))).toBe('video (edited 16x9) 2.mp4');
});
