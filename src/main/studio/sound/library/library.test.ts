// Scanning real folders. Only the measuring is stood in for: it needs a page.
import {
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { soundFeatures } from '../../../../../test/support/sound/entries.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import type { Features } from '../analysis/features.ts';
import { CATALOG_ROOT, soundId } from './entry.ts';
import { readIndex } from './index-file.ts';
import {
  addRoot,
  allEntries,
  dropFiles,
  libraryState,
  listRoots,
  removeRoot,
  upsertEntry,
} from './library.ts';
import { scanRoot } from './scan.ts';

const host = useFakeHost();
const measure = vi.fn<(file: string) => Promise<Features>>();
let folder: string;

beforeEach(() => {
  measure.mockReset().mockImplementation(async () => soundFeatures());
  folder = path.join(host().app.paths.videos, 'SFX');
});

function put(...names: string[]): void {
  for (const name of names) {
    mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    writeFileSync(path.join(folder, name), name);
  }
}
const names = async () => (await allEntries()).map(({ name }) => name).toSorted();
const scan = (more = {}) => scanRoot(folder, { measure, ...more });

test('a folder is measured once, and then only what has changed', async () => {
  put(
    'Doors/Old House/DOORWood_Heavy Slam.wav',
    'tone.aiff',
    '.hidden.wav',
    'notes.txt',
    '__MACOSX/a.wav',
    'bad.mp3',
  );
  symlinkSync(path.join(folder, 'tone.aiff'), path.join(folder, 'link.aiff'));
  await addRoot(folder);
  measure.mockImplementation(async (file) => {
    if (file.endsWith('bad.mp3')) throw new Error("this audio format can't be read here");
    return soundFeatures();
  });
  expect(await scan()).toEqual({ added: 3, updated: 0, removed: 0, failed: 2 });
  const [slam, tone] = ['DOORWood', 'tone'].map((start) => async () => {
    return (await allEntries()).find(({ name }) => name.startsWith(start));
  });
  expect(await slam!()).toMatchObject({ ucs: 'DOORS/WOOD', root: folder });
  expect((await slam!())!.words).toEqual(expect.arrayContaining(['heavy', 'slam', 'old', 'house', 'door']));
  expect(await tone!()).toMatchObject({ features: null, error: "can't be measured here" });

  measure.mockClear();
  expect(await scan()).toEqual({ added: 0, updated: 0, removed: 0, failed: 0 });
  expect(measure).not.toHaveBeenCalled();
  rmSync(path.join(folder, 'tone.aiff'));
  writeFileSync(path.join(folder, 'bad.mp3'), 'another sound');
  expect(await scan()).toEqual({ added: 0, updated: 1, removed: 1, failed: 1 });
  expect((await listRoots())[0]).toMatchObject({ path: folder, files: 2, measured: 1 });
  const { entries } = await readIndex(dataPath('sound', 'index.json'));
  expect([...entries.values()]).toEqual(await allEntries());
  expect(JSON.parse(readFileSync(dataPath('sound', 'index.json'), 'utf8')).entries).toHaveLength(2);
});

test('nothing is taken out that may still be there', async () => {
  put('a.wav', 'sub/b.wav');
  await addRoot(folder);
  await scan();
  const before = (await listRoots())[0]!.scannedAt;
  renameSync(folder, `${folder}-away`);
  expect((await scan()).removed).toBe(0);
  expect(await names()).toEqual(['a.wav', 'b.wav']);
  renameSync(`${folder}-away`, folder);
  rmSync(path.join(folder, 'a.wav'));
  expect((await scan({ maxFiles: 1, signal: AbortSignal.abort() })).removed).toBe(0);
  expect((await listRoots())[0]!.scannedAt).toBe(before);
  expect((await scan()).removed).toBe(1);
});

test('a stop stores no error of its own, and the next scan carries on', async () => {
  put(...Array.from({ length: 8 }, (_, index) => `${index}.wav`));
  const stop = new AbortController();
  let measured = 0;
  measure.mockImplementation(async () => {
    if (++measured > 4) {
      stop.abort();
      throw new Error('its window closed');
    }
    return soundFeatures();
  });
  await scan({ signal: stop.signal });
  const entries = await allEntries();
  expect(entries.length).toBeGreaterThanOrEqual(3);
  expect(entries.filter(({ error }) => error)).toEqual([]);
  measure.mockImplementation(async () => soundFeatures());
  expect((await scan()).added).toBe(8 - entries.length);
  expect((await libraryState()).scanning).toBeNull();
});

test('a folder is forgotten with its sounds, but not those of the catalogue', async () => {
  put('a.wav');
  await addRoot(folder);
  await addRoot(path.join(folder, 'a.wav'));
  await addRoot(`${folder}/`);
  expect(await listRoots()).toHaveLength(1);
  await scan();
  const [own] = await allEntries();
  const cached = '/cache/c.mp3';
  await upsertEntry({ ...own!, id: soundId(cached), path: cached, name: 'c.mp3', root: CATALOG_ROOT });
  await scan();
  expect(await names()).toEqual(['a.wav', 'c.mp3']);
  expect(await removeRoot(folder)).toEqual([]);
  expect(await names()).toEqual(['c.mp3']);
  await dropFiles([cached]);
  expect(await names()).toEqual([]);
});

test('a damaged index is set aside, and never written over', async () => {
  const file = dataPath('sound', 'index.json');
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, '{"v":1,"entries":[\n{"id":"a","pa');
  expect(await allEntries()).toEqual([]);
  put('a.wav');
  await scan();
  expect(readdirSync(path.dirname(file)).filter((name) => name.includes('damaged'))).toHaveLength(1);
  expect((await readIndex(file)).entries.size).toBe(1);
  expect(readdirSync(path.dirname(file)).filter((name) => name.endsWith('.tmp'))).toEqual([]);
});
