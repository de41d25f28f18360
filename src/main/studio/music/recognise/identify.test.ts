// Whole identifications: the signatures are real, while the page that listens and Shazam's service are played.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { crc32 } from 'node:zlib';
import { json } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { EarPage } from '../../../../../test/support/music/ear-page.ts';
import { hum, tune } from '../../../../../test/support/music/tunes.ts';
import { installToyWhisper, TOY_TRANSCRIPT } from '../../../../../test/support/speech/toy-whisper.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { TINY_MODEL } from '../../../../shared/transcription/local-models.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { whenLocalReady } from '../../../speech/transcription/offline/recogniser.ts';
import { shutdownLocal, warmLocal } from '../../../speech/transcription/offline/service.ts';
import { songHistory } from '../history/history.ts';
import { indexLibrary } from '../library/library.ts';
import { lyricsHeard } from '../lyrics/lyrics-layer.ts';
import { registerMusic, stopMusic } from '../register.ts';
import { describeSong, identifySong, resetShazamPause } from './identify.ts';

const host = useFakeHost();

const BLUE_RIVER = {
  matches: [{ id: '1' }],
  track: {
    title: 'Blue River ',
    subtitle: 'The Waves',
    sections: [{ metadata: [{ title: 'ALBUM', text: 'Deltas' }] }],
    hub: { providers: [{ type: 'SPOTIFY', actions: [{ uri: 'spotify:track:0123456789abcdefghijAB' }] }] },
  },
};

let ear: EarPage;
let unregister = () => {};

beforeEach(() => {
  consoleLines();
  unregister = registerMusic();
  ear = new EarPage(host());
  resetShazamPause();
});
afterEach(() => {
  stopMusic();
  unregister();
  setIncognito(false);
});

/** Shazam's service. Each answer is a status or the answer's body; the last one goes on. */
async function serveShazam(...answers: unknown[]) {
  const asked: { path: string; body: Record<string, unknown> }[] = [];
  const server = await serveOnLoopback(async (request, response) => {
    const answer = answers.length > 1 ? answers.shift() : answers[0];
    asked.push({ path: request.url ?? '', body: asRecord(await json(request)) });
    response.writeHead(typeof answer === 'number' ? answer : 200).end(JSON.stringify(answer));
  });
  onTestFinished(() => server.close());
  vi.stubEnv('DORVANE_ADDRESS_SHAZAM_TAGS', server.origin);
  onTestFinished(() => void vi.unstubAllEnvs());
  return asked;
}

it('names what the computer plays from a real signature, and remembers it', async () => {
  const asked = await serveShazam(BLUE_RIVER);
  ear.heard = { loopback: tune(1, 10), microphone: 'Permission denied' };
  const { match, tried } = await identifySong();
  expect(match).toMatchObject({
    title: 'Blue River',
    artist: 'The Waves',
    album: 'Deltas',
    source: 'shazam',
  });
  expect(match?.spotifyTrackUrl).toBe('https://open.spotify.com/track/0123456789abcdefghijAB');
  expect(match && describeSong(match)).toBe('Blue River — The Waves (Shazam)');
  expect(tried.at(-1)).toMatchObject({ source: 'shazam', ok: true });
  expect(songHistory()).toMatchObject([{ title: 'Blue River', album: 'Deltas', source: 'shazam' }]);

  expect(asked).toHaveLength(1);
  expect(asked[0]?.path).toMatch(
    /^\/en-US\/US\/iphone\/-\/tag\/[\dA-F-]{36}\/[\dA-F-]{36}\?sync=true&webv3=true/,
  );
  const { uri, samplems } = asRecord(asked[0]?.body.signature);
  const signature = Buffer.from(asString(uri).split('base64,')[1] ?? '', 'base64');
  expect(signature.readUInt32LE(0)).toBe(0xcafe2580);
  expect(signature.readUInt32LE(4)).toBe(crc32(signature.subarray(8)));
  expect(samplems).toBeGreaterThanOrEqual(3900);
});

it('tells why nothing was named, and asks nobody when look-ups are off', async () => {
  const asked = await serveShazam({ matches: [] });
  ear.heard = { loopback: new Float32Array(160_000), microphone: 'Permission denied' };
  expect((await identifySong()).reason).toEqual(
    said('Nothing is playing on this PC, and the microphone could not be opened'),
  );
  expect(asked).toEqual([]);

  ear.heard = { microphone: tune(1, 10).map((sample) => sample * 0.05) };
  const progress: string[] = [];
  const missed = await identifySong({ onProgress: (text) => progress.push(fillPlaceholders(text)) });
  expect(fillPlaceholders(missed.reason ?? '')).toBe(
    'Shazam did not recognise it. Play it louder or closer to the microphone',
  );
  expect(progress).toEqual(['Play it louder or closer to the microphone']);
  const { length } = asked;
  expect(length).toBeGreaterThan(0);

  setSettings({ songWebLookup: false });
  const { tried, reason } = await identifySong();
  expect(tried.map(({ note }) => note)).toContain('web lookups are switched off in Settings');
  expect(reason).toEqual(said('no music folder — skipped'));
  expect(asked).toHaveLength(length);
});

it('hands a service that refuses over to the web page, at once the next time, and leaves no tab', async () => {
  const asked = await serveShazam(429);
  const helper = await withScriptedHelper();
  const open = new Set<unknown>([1]);
  helper
    .on('tabs.current', () => ({ tabId: 1 }))
    .on('tabs.list', () => [{ tabId: 1, url: 'https://www.shazam.com/song/77/an-old-answer' }])
    .on('tabs.open', () => (open.add(2), { tabId: 2 }))
    .on('tabs.close', ({ tabId }) => open.delete(tabId))
    .on('shazam.start', () => ({ clicked: true }))
    .on('shazam.probe', () => ({
      url: 'https://www.shazam.com/song/5/blue-river',
      tabUrl: 'https://www.shazam.com/song/5/blue-river',
      title: 'Blue River - The Waves: Song Lyrics, Music Videos & Concerts',
    }));
  ear.heard = { loopback: tune(1, 10) };
  for (const attempt of [1, 2]) {
    const { match, tried } = await identifySong();
    expect(match).toMatchObject({ title: 'Blue River', artist: 'The Waves', confidence: 0.95 });
    expect(tried.filter(({ source }) => source === 'shazam')).toHaveLength(attempt === 1 ? 2 : 1);
  }
  expect(asked).toHaveLength(1);
  expect([...open]).toEqual([1]);
});

it('stops when it is told to, and stores nothing while incognito is on', async () => {
  await serveShazam(BLUE_RIVER);
  ear.heard = { loopback: tune(1, 10) };
  const stop = new AbortController();
  const stopped = identifySong({ signal: stop.signal });
  await vi.waitUntil(() => ear.listened.length > 0);
  stop.abort();
  expect(await stopped).toMatchObject({ match: null, reason: 'cancelled' });

  setIncognito(true);
  expect((await identifySong()).match?.title).toBe('Blue River');
  expect(songHistory()).toEqual([]);
});

/** It always hears the same two words, which are too few to search by. */
async function loadToyWhisper(): Promise<void> {
  onTestFinished(shutdownLocal);
  installToyWhisper(host().app.paths.userData, TINY_MODEL);
  setSettings({ songWebLookup: false, localModel: TINY_MODEL });
  warmLocal(TINY_MODEL);
  await whenLocalReady(60_000);
}

it("finds a song of one's own by its tune, hummed in the room, and names none for music that plays here", async () => {
  await loadToyWhisper();
  const notes = [60, 64, 62, 67, 65, 60, 59, 62, 64, 60, 67, 65, 71, 69, 60, 62, 57, 59];
  ear.decode = () => hum(notes);
  const folder = path.join(host().app.paths.documents, 'Music');
  mkdirSync(folder, { recursive: true });
  writeFileSync(path.join(folder, 'The Waves - Blue River.mp3'), 'sound');
  setSettings({ songLibraryFolder: folder });
  await indexLibrary(folder);

  const hummed = hum(
    notes.slice(1).map((note) => note + 3),
    0.5,
  );
  ear.heard = { microphone: hummed };
  expect((await identifySong()).match).toMatchObject({ title: 'Blue River', source: 'library' });
  for (const heard of [{ loopback: hummed }, { microphone: tune(1, 10) }]) {
    ear.heard = heard;
    expect((await identifySong()).match).toBeNull();
  }
});

it('starts without the words that it heard the time before', async () => {
  await loadToyWhisper();
  ear.heard = { loopback: tune(1, 10) };
  await identifySong();
  expect(lyricsHeard().transcript).toBe(TOY_TRANSCRIPT);

  await shutdownLocal();
  await identifySong();
  expect(lyricsHeard().transcript).toBe('');
});
