import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { forgetSongs, rememberSong, songHistory } from './history.ts';
import { scoreSong, searchSongs } from './search.ts';

useFakeHost();

it('keeps one entry for a song, with what each naming knew of it', () => {
  rememberSong({ title: 'song a', source: 'session', confidence: 1, app: 'Spotify', heard: 'some words' }, 1);
  rememberSong({ title: 'Other', source: 'shazam', confidence: 1 }, 2);
  rememberSong({ title: 'Song A ', artist: 'X', source: 'shazam', confidence: 1 }, 3);
  expect(songHistory()).toEqual([
    { title: 'Song A', artist: 'X', source: 'session', heard: 'some words', at: 3 },
    { title: 'Other', source: 'shazam', at: 2 },
  ]);
  for (let at = 0; at < 400; at++) rememberSong({ title: `Song ${at}`, source: 'shazam', confidence: 1 }, at);
  expect(songHistory()).toHaveLength(400);
  expect(songHistory().some(({ title }) => title === 'Song A')).toBe(false);
  forgetSongs();
  expect(songHistory()).toEqual([]);
  expect(readFileSync(dataPath('songs.json'), 'utf8')).not.toContain('Song');
});

it('sets a damaged history aside', () => {
  consoleLines();
  writeFileSync(dataPath('songs.json'), '{"songs": [');
  rememberSong({ title: 'New', source: 'shazam', confidence: 1 }, 1);
  expect(songHistory()).toHaveLength(1);
  expect(readdirSync(dataPath('.')).filter((name) => name.startsWith('songs.json.damaged-'))).toHaveLength(1);
});

it('finds a song by its words, and by when it played', () => {
  const now = 1000 * HOUR_MS;
  const summer = { title: 'Summer Love', source: 'shazam', at: now - 30 * HOUR_MS } as const;
  const sung = {
    title: 'Else',
    heard: 'a summer long ago',
    source: 'lyrics',
    at: now - 3 * HOUR_MS,
  } as const;
  const scores = (query: string) => [summer, sung].map((song) => scoreSong(song, query, now).score);
  expect(scores('summer love')).toEqual([1, 0.225]);
  expect(scores('yesterday')).toEqual([0.25, 0]);
  expect(scores('that song')).toEqual([0, 0]);
  expect(searchSongs('summer', [sung, summer], { now }).map(({ song }) => song.title)).toEqual([
    'Summer Love',
    'Else',
  ]);
});
