// The real browser helper on a stand-in for Shazam's site, which listens and then shows a song.
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { StandInWeb } from '../../../../../test/support/browser/stand-in-web.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { shazamInBrowser } from './browser.ts';

useFakeHost();
const browser = useUserBrowser();

const HOME = `<title>Shazam - Music Discovery</title><button aria-label="Tap to Shazam"
  onclick="this.ariaLabel = 'Listening'; setTimeout(() => (location = '/song/12/blue-river'), 300)">go</button>`;
const SONG = `<title>Blue River - The Waves: Song Lyrics, Music Videos &amp; Concerts</title>
  <a href="https://open.spotify.com/track/0123456789abcdefghijAB">Open</a>`;

beforeEach(() => void consoleLines());

it('presses the listen button, reads the song that is found, and closes the tab', async () => {
  const web = await StandInWeb.start();
  onTestFinished(() => web.close());
  web.pages = ({ pathname }) => (pathname === '/' ? HOME : SONG);
  const paired = await browser.paired([
    ...web.browserArgs('www.shazam.com'),
    '--use-fake-ui-for-media-stream',
  ]);
  await paired.context.grantPermissions(['microphone'], { origin: 'https://www.shazam.com' });
  const before = paired.context.pages().length;

  const { match, note } = await shazamInBrowser();
  expect(note).toBe('Shazam: "Blue River" by The Waves');
  expect(match?.spotifyTrackUrl).toBe('https://open.spotify.com/track/0123456789abcdefghijAB');
  await vi.waitUntil(() => paired.context.pages().length === before);
}, 60_000);
