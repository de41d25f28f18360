// The agent's calls. Measuring is stood in for here, because it needs a page; measuring.test.ts has the real one.
import { existsSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { useAgent } from '../../../../test/support/agent/use-agent.ts';
import { soundEntry, soundFeatures } from '../../../../test/support/sound/entries.ts';
import { knownRecording } from '../../../../test/support/video/known-recording.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { cleanScopes } from '../../../shared/agent/safety/scopes.ts';
import { findTool } from '../../agent/tools/registry.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { openForEdit } from '../footage/plan/open-for-edit.ts';
import { loadWords, saveEdl } from '../footage/store/edl-store.ts';
import { cacheDir, isFetched } from '../footage/store/fetched-music.ts';
import { removePrivateFolders } from '../video-projects/projects/private-folders.ts';
import type { Features } from './analysis/features.ts';
import { soundId } from './library/entry.ts';
import { allEntries, setScanning, upsertEntry } from './library/library.ts';
import { measureFile } from './measuring/measure-file.ts';
import { probeMotion } from './measuring/motion.ts';
import { pickMusicForEdl } from './music/choose.ts';
import { stopScan } from './service/scanning.ts';
import { tasteEvents } from './taste/events.ts';
import { judgeMusic } from './taste/judge-music.ts';
import { soundToolSpecs } from './tools.ts';

vi.mock('./measuring/measure-file.ts', async (original) => ({
  ...(await original<typeof import('./measuring/measure-file.ts')>()),
  measureFile: vi.fn(),
}));
vi.mock('./measuring/motion.ts', async (original) => ({
  ...(await original<typeof import('./measuring/motion.ts')>()),
  probeMotion: vi.fn(),
}));

const api = useAgent();
const folder = () => path.join(api().host.app.paths.videos, 'SFX');
const video = () => path.join(api().host.app.paths.videos, 'talk.mp4');

beforeEach(() => {
  withTools(...soundToolSpecs);
  mkdirSync(folder(), { recursive: true });
  measured({});
  onTestFinished(stopScan);
});

function measured(features: Partial<Features>): void {
  vi.mocked(measureFile).mockReset().mockResolvedValue(soundFeatures(features));
}

const call = (verb: string, args: UnknownRecord = {}, context = {}) =>
  findTool(`sound.${verb}`)!.run(args, toolContext(context));
const textOf = async (verb: string, args: UnknownRecord = {}, context = {}) =>
  (await call(verb, args, context)).text;

function put(name: string): string {
  const file = path.join(folder(), name);
  writeFileSync(file, name);
  return file;
}

/** Every outside address leads to this server. */
async function serve(listener: RequestListener): Promise<void> {
  const server = createServer(listener);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', `http://127.0.0.1:${(server.address() as AddressInfo).port}`);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    server.closeAllConnections();
    server.close();
  });
}

/** The free catalogue, and the files that it names. */
function serveCatalogue(results: unknown[]): Promise<void> {
  return serve((request, response) => {
    if (request.url?.includes('/v1/audio/')) return response.end(JSON.stringify({ results }));
    response.setHeader('content-type', 'audio/mpeg').end('a track');
  });
}

test('a folder is added, measured in the background, searched and removed', async () => {
  const slam = put('DOORWood_Heavy Slam.wav');
  expect(await textOf('library')).toMatch(/^No sound folders yet\./);
  expect(await textOf('library', { add: slam })).toBe('FAILED: That is not a folder.');
  expect(await textOf('library', { add: `${folder()}/none` })).toBe('FAILED: That folder does not exist.');
  expect(await textOf('library', { add: folder() })).toBe(
    `Added ${folder()}; measuring its sounds in the background.`,
  );
  await vi.waitFor(async () => expect(await textOf('library')).toMatch(/^1 sounds, 1 measured\.\n- /));
  const found = await textOf('find', { what: 'heavy door slam', where: 'mine', moment: 'door' });
  expect(found).toMatch(/^Rule: A door is the handle, the swing and the close\./);
  expect(found).toContain(`  1. ${slam} (`);
  expect(found).toContain('why: named for "heavy", "door", "slam" (doors/wood)');
  expect(await textOf('library', { remove: folder() })).toBe(
    `Removed ${folder()} from the sound folders (the files are untouched).`,
  );
  expect(await allEntries()).toEqual([]);
});

test('services are kept by name, and come first among the links', async () => {
  expect(await textOf('library', { services: ['Splice', 'epidemic'] })).toBe(
    "The user's sound services: Epidemic Sound, Splice. They are searched first.",
  );
  await serveCatalogue([{ id: 'r', url: 'https://a.example/r.mp3', title: 'Rain', license: 'cc0' }]);
  const found = await textOf('find', { what: 'glass hit' });
  expect(found).toContain('The user has no sound folders added yet (sound.library add).');
  expect(found).toContain('  1. "Rain" by Unknown — CC0 1.0 — preview https://a.example/r.mp3');
  expect(found).toMatch(
    /- Epidemic Sound \(user has it\) \[subscription\]: \S+term=glass%20hit — filters: mood,/,
  );
  expect(await textOf('library', { services: [] })).toBe('No sound services recorded.');
  expect(await textOf('find')).toBe('FAILED: say what sound is needed in "what"');
});

test('a mix is checked against its target, and measured again once it was saved again', async () => {
  const mix = put('mix.wav');
  measured({ lufs: -20, peakDb: -3, lra: 5 });
  expect(await textOf('check', { path: mix })).toBe(
    [
      'mix.wav for YouTube: -20 LUFS (target -14), peak -3 dBFS.',
      'Change the level by +2 dB.',
      '- Fix: 6 dB quieter than YouTube plays (-20 vs -14 LUFS).',
      '- Watch: The peaks only allow 2 dB of that; a limiter is needed for the rest.',
    ].join('\n'),
  );
  await textOf('check', { path: mix });
  expect(measureFile).toHaveBeenCalledTimes(1);
  writeFileSync(mix, 'a corrected mix');
  measured({ lufs: -14.4, peakDb: -1.5, lra: 5, durationSec: 900 });
  expect(await textOf('check', { path: mix })).toContain(
    '- OK: Nothing to fix in its first 10 minutes.\n- Watch: Only its first 10 minutes were measured.',
  );
  expect(await textOf('check', { path: mix, target: 'Netflix' })).toBe(
    'FAILED: target is one of youtube, tiktok, spotify, apple, podcast, broadcast-eu, broadcast-us, cinema',
  );
  expect(await textOf('check')).toBe('FAILED: give "path"');
  vi.mocked(measureFile).mockRejectedValue(new Error("this audio format can't be read here"));
  expect(await textOf('measure', { path: put('odd.wav') })).toBe(
    "FAILED: this audio format can't be read here",
  );
  const missing = path.join(folder(), 'none.wav');
  expect(await textOf('measure', { path: missing })).toBe(`FAILED: no such file: ${missing}`);
});

test('a preview on the web is measured, and whatever is no sound is refused', async () => {
  await serve(({ url = '' }, response) => {
    if (url.includes('gone')) return response.writeHead(404).end();
    response.setHeader('content-type', url.includes('page') ? 'text/html' : 'audio/mpeg');
    if (!url.includes('endless')) return response.end('a sound');
    const pour = () => {
      if (response.write(Buffer.alloc(1024 * 1024))) setImmediate(pour);
    };
    response.on('drain', pour);
    pour();
  });
  const measure = (name: string) => textOf('measure', { url: `https://a.example/${name}` });
  expect(await measure('preview.mp3')).toMatch(/^https:\/\/a\.example\/preview\.mp3\n3 s · -18 LUFS/);
  expect(vi.mocked(measureFile).mock.calls[0]![0]).toMatch(/dorvane-\w+-sound-/);
  expect(await measure('page')).toBe('FAILED: that address is a page, not a sound file');
  expect(await measure('endless')).toBe('FAILED: that file is too large to measure');
  expect(await measure('gone')).toBe('FAILED: that address answered 404');
  expect(readdirSync(api().host.app.paths.temp).filter((name) => name.startsWith('dorvane-sound'))).toEqual(
    [],
  );
});

test('a reference finds the sounds that are like it', async () => {
  const close = soundEntry('near.wav', { centroidHz: 2100 });
  await upsertEntry(soundEntry('far.wav', { centroidHz: 200, durationSec: 40, kind: 'music' }));
  await upsertEntry(close);
  const text = await textOf('like', { path: put('reference.wav') });
  expect(text).toMatch(/^Reference: 3 s · -18 LUFS, peak -3 dBFS · /);
  expect(text).toContain(`  1. ${close.path} (9`);
  expect(await textOf('like', { path: put('reference.wav'), kind: 'music' })).not.toContain('near.wav');
});

/** Twenty seconds, of which the middle is cut out. */
async function openedEdit() {
  const said = [
    [1, 5, 'Good morning to all.'],
    [14, 18, 'We sold many cakes.'],
  ] as const;
  await knownRecording(video(), said, 20);
  const { edl } = await openForEdit(video());
  const cuts = [{ sourceId: edl.sources[0]!.id, startMs: 6000, endMs: 12_000, reason: 'user' as const }];
  return saveEdl({ ...edl, cuts });
}

test('a flash after a cut has its cue where the finished video shows it', async () => {
  expect(await textOf('spot')).toBe('FAILED: no video is open; pass media with a video file path');
  const missing = path.join(folder(), 'none.mp4');
  expect(await textOf('spot', { media: [missing] })).toBe(`FAILED: no such file: ${missing}`);
  await openedEdit();
  const flashes = [8, 13];
  const samples = Array.from({ length: 500 }, (_, index) => index / 25).map((t) => ({
    t,
    m: flashes.includes(t) ? 80 : 0.5,
  }));
  vi.mocked(probeMotion).mockResolvedValue(samples);
  const text = await textOf('spot', { look: true });
  expect(vi.mocked(probeMotion).mock.calls[0]!.slice(0, 2)).toEqual([video(), expect.closeTo(20, 0)]);
  expect(text).toMatch(/c\d 0:07\.\d\d Impact — sudden movement in the picture/);
  expect(text.match(/sudden movement/g)).toHaveLength(1);
  expect(text).toContain('transient: nothing in the folders — needs the contact: sharp and short');
});

test('a free track comes with the service that the user pays for, which may have a better one', async () => {
  await textOf('library', { services: ['epidemic'] });
  const track = { title: 'Slow Light', creator: 'Ana', license: 'cc0', duration: 90_000 };
  await serveCatalogue([{ ...track, id: 'free', url: 'https://a.example/free.mp3' }]);
  measured({ kind: 'music', durationSec: 90 });
  const text = await textOf('music', { what: 'calm' });
  expect(text).toMatch(/From the free library[^]*- Epidemic Sound \(user has it\)/);
  expect(text).not.toContain('Artlist');
});

test('music under a spoken video is quiet, free to use, and names its maker', async () => {
  const edl = await openedEdit();
  expect(edl.captions.enabled).toBe(false);
  const track = { title: 'Slow Light', creator: 'Ana', license_version: '4.0', duration: 90_000 };
  await serveCatalogue([
    { ...track, id: 'nc', license: 'by-nc', url: 'https://a.example/nc.mp3' },
    { ...track, id: 'free', license: 'by', url: 'https://a.example/free.mp3' },
  ]);
  setScanning({ root: folder(), done: 0, total: 1 });
  const soon = expect.stringMatching(/^No music that fits .* still being measured/);
  expect(await pickMusicForEdl(edl, { online: false })).toEqual({ ok: false, message: soon });
  setScanning(null);
  measured({ kind: 'music', durationSec: 90, bands: { ...soundFeatures().bands, presence: -9 } });
  const pick = await pickMusicForEdl(edl, { words: loadWords(edl), request: 'add music' });
  expect(pick).toMatchObject({
    ok: true,
    title: 'Slow Light',
    gainDb: -20,
    license: 'CC BY 4.0',
    attribution: '“Slow Light” by Ana (CC BY 4.0)',
  });
  expect((await allEntries()).map(({ name, root }) => [name, root])).toEqual([['Slow Light', 'catalog']]);

  const text = await textOf('music', { what: 'calm', climax: '0:32', where: 'mine' });
  expect(text).toMatch(
    /^Brief: calm; energy 0\.2; steady, climax 32 s; instrumental \(no singing under speech\)\./,
  );
  expect(text).toContain('bed -20 dB');
  expect(await textOf('music', { for: 'fireworks' })).toBe(
    'FAILED: no video is open; pass media with a video file path',
  );
});

test('a saved video speaks for its music, and asking for another gives another', async () => {
  const edl = await openedEdit();
  const tracks = ['calm piano one.mp3', 'calm piano two.mp3'].map((name) => {
    const file = put(name);
    const features = { kind: 'music', durationSec: 90 } as const;
    return soundEntry(name, features, { id: soundId(file), path: file });
  });
  for (const track of tracks) await upsertEntry(track);
  const options = { words: {}, request: 'calm piano', online: false };
  const first = await pickMusicForEdl(edl, options);
  const path = first.ok ? first.path : '';
  await judgeMusic(path, 'use');
  await judgeMusic(path, 'use');
  expect(tasteEvents()).toMatchObject([{ entryId: soundId(path), context: 'music', verdict: 'use' }]);

  const heard = { ...edl, audio: { ...edl.audio, music: { path, gainDb: -20, duck: true } } };
  const second = await pickMusicForEdl(heard, options);
  expect(second).toMatchObject({ ok: true, path: tracks.find((track) => track.path !== path)?.path });
  expect(tasteEvents().at(-1)).toMatchObject({ entryId: soundId(path), verdict: 'skip' });
});

test('incognito adds no folder, and what it fetches is forgotten', async () => {
  const edl = await openedEdit();
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  put('slam.wav');
  expect(await textOf('library', { add: folder() })).toMatch(/^FAILED: .*incognito/);
  const track = { title: 'Slow Light', creator: 'Ana', license_version: '4.0', duration: 90_000 };
  await serveCatalogue([{ ...track, id: 'free', license: 'by', url: 'https://a.example/free.mp3' }]);
  measured({ kind: 'music', durationSec: 90 });
  const pick = await pickMusicForEdl(edl, { words: loadWords(edl), request: 'add music' });
  expect(pick).toMatchObject({ ok: true, title: 'Slow Light' });
  expect(pick.ok && isFetched(pick.path) && existsSync(pick.path)).toBe(true);
  expect(existsSync(dataPath('sound'))).toBe(false);
  removePrivateFolders();
  expect(pick.ok && existsSync(pick.path)).toBe(false);
});

test('an edit is found under the limits of a named agent', async () => {
  await openedEdit();
  const scopes = cleanScopes({ files: false, folders: ['elsewhere'] });
  const bounds = { scopes: { scopes, folderPaths: [path.join(folder(), 'elsewhere')] } };
  expect(await textOf('spot', {}, { bounds })).toMatch(/^FAILED: .*is outside this agent's folders/);
});

test('a named agent finds the sounds of its folders, and keeps an edit with music that was fetched', async () => {
  const edl = await openedEdit();
  const [own, other] = [folder(), '/elsewhere'].map((dir) => {
    const file = path.join(dir, 'heavy slam.wav');
    return soundEntry('heavy slam.wav', {}, { id: soundId(file), path: file });
  });
  await upsertEntry(own!);
  await upsertEntry(other!);
  // Its paths are written as on this system.
  api().host.app.os = process.platform;
  const scopes = cleanScopes({ files: false, folders: ['videos'] });
  const bounds = { scopes: { scopes, folderPaths: [api().host.app.paths.videos] } };
  const found = await textOf('find', { what: 'heavy slam', where: 'mine' }, { bounds });
  expect(found).toContain(own!.path);
  expect(found).not.toContain('/elsewhere');

  const playing = (file: string) =>
    saveEdl({ ...edl, audio: { ...edl.audio, music: { path: file, gainDb: -20, duck: true } } });
  playing(path.join(cacheDir(), 'track.mp3'));
  expect(await textOf('spot', {}, { bounds })).toMatch(/^(?:Spotted|Cue sheet for) "/);
  playing(other!.path);
  expect(await textOf('spot', {}, { bounds })).toMatch(/^FAILED: .*is outside this agent's folders/);
});
