// Putting songs on, with a scripted Windows helper and a scripted browser helper.
import { beforeEach, describe, expect, it } from 'vitest';
import { fillPlaceholders, said, type Sayable } from '../../../../shared/language/said.ts';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { speedUpClock } from '../../../../../test/support/fast-clock.ts';
import { decodeHelperArg } from '../../../../../test/support/helper-peer/helper-peer.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { setSettings } from '../../../core/store/settings.ts';
import type { SongMatch } from '../match.ts';
import { playsNamedSong } from '../spoken/take-requests.ts';
import { playAfterNaming } from './after-naming.ts';
import { playFavorites } from './favorites.ts';
import { playSong } from './play-song.ts';
import { favoritesTarget, searchPage } from './players.ts';
import { sameTrack } from './track-title.ts';

useFakeHost();
const peer = useHelperPeer();

beforeEach(() => {
  consoleLines();
  speedUpClock();
});

const SONG: SongMatch = { title: 'Blue Morning', artist: 'The Waves', source: 'shazam', confidence: 0.95 };
const button = (ref: number, name: string) => ({ ref, role: 'Button', name, rect: null, disabled: false });
const playing = (title: string) => ({
  supported: true,
  ok: true,
  after: { app: 'Spotify', title, artist: '', status: 'playing' },
});
/** A web address may be the argument of the browser that the helper is in. */
const targetOf = (argument: string) => argument.split('|').filter(Boolean).map(decodeHelperArg).at(-1) ?? '';
const launched = () => peer().sent('launch').map(targetOf);

describe('in the Spotify app', () => {
  beforeEach(() => {
    peer().always('fg', { hwnd: 7, process: 'Spotify', title: 'Spotify' });
    peer().always('uitree', { hwnd: 7, elements: [button(1, 'Play'), button(2, 'Play Blue Morning')] });
  });

  it('opens the very track, presses its button, and says that it plays', async () => {
    peer().always('uiact', () => {
      peer().always('media', playing('Blue Morning - 2011 Remaster'));
      return { ok: true, did: 'invoke' };
    });
    const spotifyTrackUrl = 'https://open.spotify.com/track/0123456789abcdefghijAB';
    const result = await playSong({ ...SONG, artist: undefined, spotifyTrackUrl });
    expect(result).toMatchObject({
      started: true,
      via: 'desktop',
      message: said('playing in the {player} app', { player: 'Spotify' }),
    });
    expect(launched()).toEqual(['spotify:track:0123456789abcdefghijAB']);
    expect(peer().sent('uiact')[0]).toMatch(/^2\|invoke/);
  });

  it('gives back what it paused when another song plays, or none', async () => {
    peer().always('mediapause', { paused: ['chrome'] });
    const shown: string[] = [];
    await playAfterNaming(SONG, {
      autoPlay: false,
      intent: 'play',
      player: 'spotify',
      preferBrowser: false,
      status: (text, phase) => shown.push(`${phase}: ${fillPlaceholders(text)}`),
    });
    expect(shown).toEqual([
      'working: This is Blue Morning by The Waves — putting it on',
      expect.stringMatching(/^done: .* play was pressed, but nothing is coming through yet$/),
    ]);
    expect(peer().sent('mediaresume')).toEqual(['chrome']);
  });
});

it('leaves alone what a player plays already, and what was not to be played', async () => {
  peer().always('media', playing('Blue Morning'));
  const session: SongMatch = { ...SONG, source: 'session' };
  const shown: string[] = [];
  const status = (text: Sayable) => void shown.push(fillPlaceholders(text));
  const options = { autoPlay: true, player: 'spotify', preferBrowser: false, status } as const;
  await playAfterNaming(session, options);
  expect(shown.at(-1)).toBe('This is Blue Morning by The Waves — it is already playing');
  await playAfterNaming(SONG, { ...options, intent: 'dont-play' });
  expect(shown.at(-1)).toBe('This is Blue Morning by The Waves');
  expect([peer().sent('mediapause'), launched()]).toEqual([[], []]);
});

it("presses play in the player's own new tab, whatever a tab of the user's holds", async () => {
  const helper = await withScriptedHelper();
  const tabs = [{ tabId: 1, url: 'https://music.youtube.com/search?q=mine' }];
  peer().always('launch', ({ argument }) => {
    tabs.push({ tabId: 2, url: targetOf(argument) });
    return { ok: true };
  });
  helper
    .on('tabs.list', () => tabs)
    .on('page.waitFor', () => ({}))
    .on('page.locate', () => ({}))
    .on('page.click', () => {
      peer().always('media', playing('صباح أزرق'));
      return {};
    });
  const song = { title: 'صباح أزرق', source: 'vibe', confidence: 1 } as const;
  const result = await playSong(song, { player: 'ytmusic' });
  expect(result).toMatchObject({ started: true, via: 'browser', message: said('playing in your browser') });
  expect(helper.sent('page.click')).toEqual([expect.objectContaining({ tabId: 2, text: 'Play صباح أزرق' })]);
});

it('plays a song that is asked for by name where the user wants songs to play', async () => {
  setSettings({ songPlayWhere: 'browser' });
  expect(await playsNamedSong('Play Blue Morning on Spotify')).toBe(true);
  expect(launched()).toEqual(['https://open.spotify.com/search/Blue%20Morning']);
});

it('opens the liked songs, where a service has a page for them', async () => {
  expect(favoritesTarget('spotify', 'app')).toMatchObject({ uri: 'spotify:collection:tracks', kind: 'app' });
  expect(favoritesTarget('spotify', 'app', false)).toMatchObject({ kind: 'web' });
  expect(searchPage('soundcloud', 'a & b')).toBe('https://soundcloud.com/search/sounds?q=a%20%26%20b');
  const result = await playFavorites({ player: 'deezer', where: 'app', canDriveApps: true });
  expect(result.message).toBe(
    'opened Deezer in your browser — Deezer has no fixed page for liked songs, so pick them there',
  );
  expect(launched()).toEqual(['https://www.deezer.com/']);
});

it('takes no lecture that plays already for the liked songs', async () => {
  const lecture = { ...playing('Cells, part two').after, app: 'chrome' };
  peer().always('media', { supported: true, ok: true, after: lecture });
  for (const where of ['app', 'browser'] as const) {
    const result = await playFavorites({ player: 'spotify', where, canDriveApps: true });
    expect(result).toMatchObject({ ok: true, started: false });
  }
});

it.each([
  ['Blue Morning', 'Blue Morning (feat. Somebody)', true],
  ['صباح أزرق', 'صباح أزرق - Official Video', true],
  ['صباح أزرق', 'ليل أحمر', false],
  ['Live Forever', 'Live Forever', true],
  ['Video Games', 'Live Forever', false],
  ['Long Live', 'Long Road', false],
  ['Blue Morning The Waves', 'Blue Morning - 2011 Remaster', true],
  ['Blue Morning The Waves', 'The Waves - Blue Morning (Official Video)', true],
])('"%s" and "%s" are one track: %s', (one, other, same) => {
  expect(sameTrack(one, other)).toBe(same);
});
