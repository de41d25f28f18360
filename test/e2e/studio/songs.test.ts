// Naming songs with the built program: real sound devices, the real helper in a browser, and stand-ins for the services.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { json } from 'node:stream/consumers';
import { crc32 } from 'node:zlib';
import type { Page } from '@playwright/test';
import { asRecord, asString } from '../../../src/shared/basics/records.ts';
import { EXTENSION_FOLDER } from '../../../src/shared/browser/protocol.ts';
import type { SongLibraryStatus } from '../../../src/shared/song/library.ts';
import { StandInWeb } from '../../support/browser/stand-in-web.ts';
import { UserBrowser } from '../../support/browser/user-browser.ts';
import { bridgeOf } from '../../support/e2e/browser-bridge.ts';
import { Loudspeakers } from '../../support/e2e/loudspeakers.ts';
import { until } from '../../support/e2e/processes.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { RATE, spoken, writeWav } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { PROJECT_ROOT } from '../../support/fake-host/fake-app.ts';
import { mix, noise, tune } from '../../support/music/tunes.ts';

const SONG_KEY = 'ctrl+alt+shift+s';
const TRACK = 'https://open.spotify.com/track/0123456789abcdefghijAB';
const BLUE_RIVER = {
  matches: [{ id: '1' }],
  track: {
    title: 'Blue River',
    subtitle: 'The Waves',
    hub: { options: [{ actions: [{ uri: TRACK }] }] },
  },
};
/** It listens, and then shows a song. */
const SHAZAM = `<title>Shazam - Music Discovery</title><button aria-label="Tap to Shazam"
  onclick="this.ariaLabel = 'Listening'; setTimeout(() => (location = '/song/12/night-drive'), 300)">go</button>`;
const SHAZAM_SONG = '<title>Night Drive - The Owls: Song Lyrics, Music Videos &amp; Concerts</title>';
const PLAYER = `<h1>Songs</h1><button onclick="document.title = 'pressed'">Play Blue River</button>`;

const circleOf = async (app: RunningApp) => (await app.page('song-circle')).getByRole('status');
const ask = (page: Page, sentence: string) =>
  page.evaluate(`void dorvane.agent.start(${JSON.stringify(sentence)})`);

test('names the song that the computer plays and puts it on, and finds it again by a description', async ({
  desktop,
  launch,
  outside,
  provider,
}) => {
  test.slow();
  const asked: Record<string, unknown>[] = [];
  let answer: unknown = BLUE_RIVER;
  outside.answer('amp.shazam.com', async (request, response) => {
    asked.push(asRecord(await json(request)));
    if (answer !== 'nothing') response.writeHead(answer ? 200 : 429).end(JSON.stringify(answer));
  });
  const web = await StandInWeb.start();
  web.pages = ({ hostname, pathname }) => {
    if (hostname === 'www.shazam.com') return pathname === '/' ? SHAZAM : SHAZAM_SONG;
    return PLAYER;
  };
  const browser = await UserBrowser.start({
    extension: path.join(PROJECT_ROOT, EXTENSION_FOLDER),
    profile: path.join(desktop.home, 'browser-profile'),
    args: [
      ...web.browserArgs('www.shazam.com', 'open.spotify.com', 'mine.test'),
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
    ],
  });
  await browser.context.grantPermissions(['microphone'], { origin: 'https://www.shazam.com' });
  const sound = await Loudspeakers.start(desktop);
  const app = await launch({
    signedIn: true,
    realSound: true,
    env: {
      DORVANE_ADDRESS_SHAZAM_SITE: 'https://www.shazam.com',
      DORVANE_ADDRESS_SPOTIFY_PLAYER: 'https://open.spotify.com',
    },
  });
  const page = await app.page();
  const { port, code } = await bridgeOf(app);
  await browser.pairByCode(port, code);
  const mine = await browser.open('https://mine.test/');
  const tabs = browser.context.pages().length;
  await app.hearsKeys();
  void sound.play(tune(1, 120), 'speakers').catch(() => {});

  await desktop.xdotool('key', SONG_KEY);
  const circle = await circleOf(app);
  await expect(circle).toHaveText('This is Blue River by The Waves — putting it on');
  const { uri, samplems } = asRecord(asked[0]?.signature);
  const signature = Buffer.from(asString(uri).split('base64,')[1] ?? '', 'base64');
  expect(signature.readUInt32LE(0)).toBe(0xcafe2580);
  expect(signature.readUInt32LE(4)).toBe(crc32(signature.subarray(8)));
  // A busy machine has heard more by the time that it asks.
  expect(samplems).toBeGreaterThan(3000);
  // The desktop's opener only records, so the browser is led there by hand.
  await expect.poll(() => desktop.opened()).toEqual([TRACK]);
  const player = await browser.open(TRACK);
  await expect(player).toHaveTitle('pressed');
  await expect(circle).toHaveText(
    'This is Blue River by The Waves — opened in your browser, where play was pressed',
  );
  await player.close();

  answer = 'nothing';
  await desktop.xdotool('key', SONG_KEY);
  await expect.poll(() => asked.length).toBe(2);
  await desktop.xdotool('key', SONG_KEY);
  await expect(circle).toHaveText('Stopped');

  answer = null;
  await ask(page, "what song is this, don't play it");
  await expect(circle).toHaveText('This is Night Drive by The Owls', { timeout: 20_000 });
  await expect.poll(() => browser.context.pages()).toHaveLength(tabs);
  expect(desktop.opened()).toEqual([TRACK]);

  await ask(page, 'play Blue River on Spotify');
  await expect.poll(() => desktop.opened()).toHaveLength(2);
  const results = await browser.open(desktop.opened()[1]!);
  expect(results.url()).toBe('https://open.spotify.com/search/Blue%20River');
  await expect(results).toHaveTitle('pressed');
  expect(await mine.title()).toBe('');
  expect(provider.chat.calls).toEqual([]);
  await browser.close();
  web.close();
  await app.quit();

  const again = await launch({ settings: { songAutoPlay: false }, realSound: true });
  await ask(await again.page(), 'what song is this, the one by the waves');
  await expect(await circleOf(again)).toHaveText('This might be Blue River by The Waves');
});

const TRACKS = 22;
const SECONDS = 14;
/** The index is saved after so many. */
const SAVED = 20;

function writeMusic(folder: string): void {
  mkdirSync(folder, { recursive: true });
  const formats = ['mp3', 'flac', 'opus'];
  for (let number = 1; number <= TRACKS; number++) {
    const wav = writeWav(path.join(folder, '../track.wav'), tune(number, SECONDS));
    const file = path.join(folder, `The Waves - Tune ${number}.${formats[number % formats.length]}`);
    execFileSync('ffmpeg', ['-v', 'error', '-i', wav, file]);
  }
  writeFileSync(path.join(folder, 'broken.mp3'), 'no sound');
}

test('names a track of the user’s own music from the room, and keeps its index through a crash', async ({
  desktop,
  launch,
}) => {
  test.slow();
  const folder = path.join(desktop.home, 'Music/Collection');
  writeMusic(folder);
  const sound = await Loudspeakers.start(desktop);
  const settings = { songLibraryFolder: folder, songWebLookup: false, songAutoPlay: false };
  const first = await launch({ signedIn: true, realSound: true, settings });
  await (await first.page()).evaluate('dorvane.song.indexLibrary()');
  const index = path.join(first.userData, 'song-library.json');
  await until('the first tracks to be saved', () => existsSync(index));
  await first.quit('SIGKILL');
  const kept: unknown[] = JSON.parse(readFileSync(index, 'utf8'));
  expect(kept.length).toBeGreaterThanOrEqual(SAVED);

  const again = await launch({ realSound: true });
  const page = await again.page();
  const library = () => page.evaluate<SongLibraryStatus>('dorvane.song.library()');
  expect((await library()).tracks).toBe(kept.length);
  await showRoute(page, 'settings/agent');
  await page.getByRole('button', { name: 'More settings' }).first().click();
  await page.getByRole('button', { name: 'Look for new songs' }).click();
  await expect.poll(library).toMatchObject({ tracks: TRACKS, indexing: false });

  const excerpt = tune(7, SECONDS).slice(2 * RATE);
  const played = sound.play(mix(excerpt, noise(SECONDS, 0.1)), 'voice');
  await ask(page, 'what song is this');
  const circle = await circleOf(again);
  await expect(circle).toHaveText('This is Tune 7 by The Waves', { timeout: 20_000 });
  await played;

  const speech = spoken('the water in the river was very high this winter. '.repeat(6));
  void sound.play(speech, 'voice').catch(() => {});
  await ask(page, 'what song is this');
  await expect.poll(() => again.output).toContain(`no match among the ${TRACKS} tracks`);
});
