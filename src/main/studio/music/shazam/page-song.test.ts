import { expect, it } from 'vitest';
import { bestSongFromProbe, readShazamNotices, titleFromSlug } from './page-song.ts';
import { spotifyTrack } from './spotify-track.ts';

const url = 'https://www.shazam.com/en-us/song/123/blue-river-song#top';
const recording = (fields: object) =>
  JSON.stringify({ '@graph': [{ '@type': ['MusicRecording'], ...fields }] });

it.each([
  ['its title', { title: 'Blue River - The Waves | Shazam' }, 'Blue River', 'The Waves', true],
  [
    'its structured data, which knows a title with a hyphen',
    { ld: ['{', recording({ name: 'Blue - River' })], title: 'Blue - River - The Waves: Song Lyrics' },
    'Blue - River',
    'The Waves',
    true,
  ],
  [
    'its description',
    {
      ogTitle: 'x',
      ld: [recording({ name: 'Blue River' })],
      ogDescription: 'Listen to Blue River by The Waves. See lyrics and more.',
    },
    'Blue River',
    'The Waves',
    true,
  ],
  ['its performers', { ld: [recording({ name: 'B', byArtist: [{ name: 'X' }, 'Y'] })] }, 'B', 'X, Y', true],
  ['its address, when the page says nothing', { title: 'Shazam' }, 'Blue River Song', undefined, false],
])('reads a song off %s', (_, reading, title, artist, exact) => {
  const found = bestSongFromProbe({ url, ...reading });
  expect(found).toMatchObject({ exact, song: { title, url: url.replace('#top', '') } });
  expect(found?.song.artist).toBe(artist);
});

it('takes no other page for a song', () => {
  for (const other of [
    'https://www.shazam.com/',
    'https://notshazam.com/song/1/x',
    'https://shazam.com.evil.test/song/1/x',
  ])
    expect(bestSongFromProbe({ url: other, title: 'A - B | Shazam' })).toBeNull();
  expect(titleFromSlug('late-night_drive+2')).toBe('Late Night Drive 2');
});

it.each([
  ["Sorry, we couldn't quite recognize that", 'no-match'],
  ['Your microphone is currently blocked', 'mic-blocked'],
  ['Listening for music', 'listening'],
  ['Charts', null],
])('understands "%s"', (notice, meaning) => {
  expect(readShazamNotices([notice])).toBe(meaning);
});

it.each([
  ['spotify:track:0123456789abcdefghijAB', true],
  ['https://open.spotify.com/intl-pt-br/track/0123456789abcdefghijAB?si=1', true],
  ['https://open.spotify.com/search/blue%20river', false],
  ['https://open.spotify.com.evil.test/track/0123456789abcdefghijAB', false],
])('%s names a track: %s', (link, isTrack) => {
  const track = 'https://open.spotify.com/track/0123456789abcdefghijAB';
  expect(spotifyTrack(link)).toBe(isTrack ? track : undefined);
});
