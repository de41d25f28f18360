// The free catalogue, as a real server on this computer answers for it.
import { mkdirSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { cacheDir } from '../../footage/store/fetched-music.ts';
import { enforceCacheCap } from './cache.ts';
import { downloadHit } from './download.ts';
import { type CatalogHit, creditFor, licenseName, parseHit } from './hits.ts';
import { searchCatalog } from './search.ts';

useFakeHost();

/** Every outside address leads to this server. */
async function serve(listener: RequestListener): Promise<void> {
  const server = createServer(listener);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', `http://127.0.0.1:${port}`);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    server.closeAllConnections();
    server.close();
  });
}

const raw = (id: string, license = 'by', more = {}) => ({
  id,
  title: ' Rain on Tin ',
  creator: 'Sam',
  license,
  license_version: '4.0',
  url: `https://sounds.example/${id}.mp3`,
  foreign_landing_url: 'https://sounds.example/rain',
  duration: 61_234,
  tags: [{ name: 'Rain' }, 'rain', { name: ' ' }],
  source: 'Free/Sounds',
  ...more,
});
const hitOf = (id: string, more = {}): CatalogHit => ({ ...parseHit(raw(id))!, ...more });

test('a hit has a readable licence and names its maker', () => {
  const hit = hitOf('a1');
  expect(hit).toMatchObject({
    title: 'Rain on Tin',
    license: 'CC BY 4.0',
    durationSec: 61.234,
    tags: ['rain'],
  });
  expect(creditFor(hit)).toMatchObject({
    line: '“Rain on Tin” by Sam (CC BY 4.0) — https://sounds.example/rain',
    needsCredit: true,
  });
  expect(parseHit(raw('a2', 'by', { url: 'file:///etc/passwd' }))).toBeNull();
  expect([licenseName('cc0'), licenseName('PDM', '1.0'), licenseName('nc-sampling+', '1.0')]).toEqual([
    'CC0 1.0',
    'Public domain',
    'NC-Sampling+ 1.0',
  ]);
  expect(creditFor({ license: 'CC0 1.0' }).needsCredit).toBe(false);
});

test('a search leaves out what may not be used, and says why it failed', async () => {
  const asked: string[] = [];
  let status = 200;
  await serve((request, response) => {
    asked.push(request.url ?? '');
    const results = [raw('one'), raw('two', 'by-nc'), raw('three', 'nc-sampling+'), { id: 'no file' }];
    response.writeHead(status).end(JSON.stringify({ results }));
  });
  expect(await searchCatalog('   ')).toEqual({ ok: true, results: [] });
  const found = await searchCatalog(' calm rain ', { category: 'music', pageSize: 99 });
  expect(found.results.map(({ id }) => id)).toEqual(['one']);
  expect(asked).toEqual([
    '/api.openverse.org/v1/audio/?q=calm+rain&license_type=commercial&category=music&page_size=50&mature=false',
  ]);
  expect((await searchCatalog('rain', { commercial: false })).results).toHaveLength(3);
  expect((await searchCatalog('rain', { minDurationSec: 120 })).results).toEqual([]);
  status = 429;
  expect((await searchCatalog('rain')).error).toBe('The free sound library is busy. Try again in a minute.');
  status = 500;
  expect((await searchCatalog('rain')).error).toBe("The free sound library can't be reached right now.");
  expect((await searchCatalog('rain', { signal: AbortSignal.abort() })).error).toBe('Stopped.');
});

test('a sound is downloaded once, with its credit, and no failure leaves a part of it', async () => {
  let fetched = 0;
  await serve(({ url = '' }, response) => {
    fetched++;
    if (url.includes('page')) return response.setHeader('content-type', 'text/html').end('<p>');
    if (url.includes('empty')) return response.setHeader('content-type', 'audio/mpeg').end();
    if (url.includes('gone')) return response.writeHead(404).end();
    response.setHeader('content-type', 'application/octet-stream');
    if (!url.includes('endless')) return response.end('sound');
    const pour = () => {
      if (response.write(Buffer.alloc(64 * 1024))) setImmediate(pour);
    };
    response.on('drain', pour);
    pour();
  });
  const dir = cacheDir();
  const get = (id: string, more = {}) => downloadHit(hitOf(id, more), { dir, maxBytes: 1024 * 1024 });
  const file = path.join(dir, 'free_sounds-rain.wav');
  const both = await Promise.all([get('rain', { filetype: 'wav' }), get('rain', { filetype: 'wav' })]);
  expect(both).toEqual([
    { ok: true, path: file },
    { ok: true, path: file },
  ]);
  expect([fetched, readFileSync(file, 'utf8')]).toEqual([1, 'sound']);
  expect(JSON.parse(readFileSync(`${file}.credit.json`, 'utf8'))).toMatchObject({ creator: 'Sam' });

  const failures = {
    page: "That link isn't an audio file.",
    empty: 'The sound came back empty.',
    gone: "The sound couldn't be downloaded.",
    endless: 'That file is too big to download.',
  };
  for (const [id, error] of Object.entries(failures)) expect(await get(id), id).toEqual({ ok: false, error });
  expect(readdirSync(dir)).toHaveLength(2);
});

test('whoever is told of a sound that made room can forget it', async () => {
  await serve((_request, response) => void response.setHeader('content-type', 'audio/mpeg').end('sound'));
  const onRemoved = vi.fn(async () => {});
  let kept: string[] = [];
  const options = { dir: cacheDir(), maxCacheBytes: 10, onRemoved, inUse: async () => kept };
  const first = await downloadHit(hitOf('first'), options);
  kept = first.ok ? [first.path] : [];
  const second = await downloadHit(hitOf('second'), options);
  expect(onRemoved).not.toHaveBeenCalled();
  await downloadHit(hitOf('third'), options);
  expect(onRemoved.mock.calls).toEqual([[[second.ok && second.path]]]);
});

test('the cache gives up what was used longest ago, with its credit, but nothing that is spared', async () => {
  const dir = cacheDir();
  mkdirSync(dir, { recursive: true });
  const make = (name: string, bytes: number, age: number) => {
    const file = path.join(dir, name);
    writeFileSync(file, Buffer.alloc(bytes));
    utimesSync(file, new Date(Date.now() - age), new Date(Date.now() - age));
    return file;
  };
  // Made in the order of their ages: Wine does not take back when a file was used.
  const inUse = make('in-use.mp3', 40, 9e6);
  const old = make('old.mp3', 60, 8e6);
  make('old.mp3.credit.json', 5, 8e6);
  const recent = make('recent.mp3', 30, 1000);
  expect(await enforceCacheCap(dir, 80, new Set([inUse]))).toEqual([old]);
  expect(readdirSync(dir)).toEqual(['in-use.mp3', 'recent.mp3']);
  expect(statSync(recent).size).toBe(30);
});
