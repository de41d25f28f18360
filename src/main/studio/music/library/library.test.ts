// The index of the user's music, with its real worker. Only the page that decodes is played.
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { EarPage } from '../../../../../test/support/music/ear-page.ts';
import { hum, tune } from '../../../../../test/support/music/tunes.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { registerMusic, stopMusic } from '../register.ts';
import {
  indexLibrary,
  libraryLayer,
  libraryMissNote,
  libraryStatus,
  songFromHum,
  stopLibrary,
} from './library.ts';

const host = useFakeHost();
const NOTES = [60, 64, 62, 67, 65, 60, 59, 62, 64, 60];

let ear: EarPage;
let folder = '';
let unregister = () => {};

beforeEach(() => {
  consoleLines();
  unregister = registerMusic();
  ear = new EarPage(host());
  // A file's first byte says which tune it holds.
  ear.decode = ([first = 0]) => (first === 0 ? null : first === 9 ? hum(NOTES) : tune(first, 20));
  folder = path.join(host().app.paths.documents, 'Music');
  mkdirSync(path.join(folder, 'Album'), { recursive: true });
  writeFileSync(path.join(folder, 'The Waves - Blue River.mp3'), Uint8Array.of(1));
  writeFileSync(path.join(folder, 'Album', '02. Night Drive.flac'), Uint8Array.of(2));
  writeFileSync(path.join(folder, 'Hummed.ogg'), Uint8Array.of(9));
  writeFileSync(path.join(folder, 'broken.mp3'), Uint8Array.of(0));
  writeFileSync(path.join(folder, 'cover.jpg'), Uint8Array.of(1));
  setSettings({ songLibraryFolder: folder });
});
afterEach(() => {
  stopMusic();
  unregister();
});

const excerpt = (seed: number) => tune(seed, 20).slice(5 * 16_000, 15 * 16_000);
const recognise = (pcm: Float32Array) =>
  libraryLayer.run({
    heard: { pcm, source: 'loopback', ms: 10_000, level: 0.1 },
    hint: '',
  });

it('indexes a folder, names its tracks, and knows them after a restart', async () => {
  expect(fillPlaceholders((await libraryLayer.ready()).note)).toContain('being fingerprinted now');
  await expect.poll(async () => (await libraryStatus()).indexing).toBe(false);
  expect(await libraryStatus()).toEqual({ folder, tracks: 3, indexing: false, done: 4, total: 4 });
  expect(await recognise(excerpt(1))).toMatchObject({
    title: 'Blue River',
    artist: 'The Waves',
    source: 'library',
  });
  expect(await recognise(excerpt(50))).toBeNull();

  stopLibrary();
  expect(await recognise(excerpt(2))).toMatchObject({ title: 'Night Drive' });
  expect(libraryMissNote(true)).toContain('among the 3 tracks');

  const hummed = (notes: number[]) => songFromHum(hum(notes), new AbortController().signal);
  expect((await hummed(NOTES.slice(1, 9).map((note) => note + 3))).match).toMatchObject({ title: 'Hummed' });
  const reasons = [
    [[60, 69, 60, 69, 60, 69, 60], /does not match any of the 3 tracks .* closest/],
    [[60, 69], /too short/],
  ] as const;
  for (const [notes, reason] of reasons)
    expect(fillPlaceholders((await hummed([...notes])).reason)).toMatch(reason);
});

it('reads only what is new, drops what is gone, and keeps all when the drive is not there', async () => {
  await indexLibrary(folder);
  const decoded: number[] = [];
  const { decode } = ear;
  ear.decode = (bytes) => (decoded.push(bytes[0] ?? -1), decode(bytes));

  const away = `${folder} away`;
  renameSync(folder, away);
  await indexLibrary(folder);
  expect((await libraryStatus()).tracks).toBe(3);
  mkdirSync(folder);
  await indexLibrary(folder);
  expect((await libraryStatus()).tracks).toBe(3);
  rmSync(folder, { recursive: true });
  renameSync(away, folder);

  rmSync(path.join(folder, 'Album'), { recursive: true });
  writeFileSync(path.join(folder, 'New.wav'), Uint8Array.of(3));
  await indexLibrary(folder);
  expect(new Set(decoded)).toEqual(new Set([0, 3]));
  const stored: unknown = JSON.parse(readFileSync(dataPath('song-library.json'), 'utf8'));
  expect(stored).toHaveLength(3);
  expect(stored).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ title: 'Blue River', artist: 'The Waves', tune: expect.any(String) }),
      expect.objectContaining({ title: 'Hummed' }),
      expect.objectContaining({ title: 'New', packed: expect.arrayContaining([expect.any(Number)]) }),
    ]),
  );
});

it('sets a damaged index aside, with what can be read of it kept', async () => {
  await indexLibrary(folder);
  stopLibrary();
  const file = dataPath('song-library.json');
  writeFileSync(file, readFileSync(file).subarray(0, -1000));
  expect((await libraryStatus()).tracks).toBe(2);
  await indexLibrary(folder);
  expect((await libraryStatus()).tracks).toBe(3);
  expect(readdirSync(path.dirname(file)).join()).toContain('song-library.json.damaged-');
});
