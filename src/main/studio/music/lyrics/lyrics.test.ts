import { describe, expect, it } from 'vitest';
import { alignWords, bestFuzzyMatch, lyricTokens, wordLikeness } from './fuzzy.ts';
import { isSurelyInvented, lyricsMissNote } from './lyrics-layer.ts';
import { readTitleLine } from './title-line.ts';
import { readNamed, searchablePhrase } from './web-search.ts';

it.each([
  ['The Waves - Blue River Lyrics | Genius Lyrics', { title: 'Blue River', artist: 'The Waves' }],
  ['Blue River by The Waves', { title: 'Blue River', artist: 'The Waves' }],
  ['• فيروز – نسم علينا الهوا', { title: 'نسم علينا الهوا', artist: 'فيروز' }],
  ['The Waves - Blue River (Official Video) - YouTube', { title: 'Blue River', artist: 'The Waves' }],
  ['Blue River - song and lyrics by The Waves | Spotify', { title: 'Blue River', artist: 'The Waves' }],
  ['Blue River Lyrics - The Waves', { title: 'Blue River', artist: 'The Waves' }],
  ['Stand by Me by The Waves', { title: 'Stand by Me', artist: 'The Waves' }],
  ['Blue River (The Waves song) - Wikipedia', null],
  ['Blue River - Lyrics', null],
  ['A - '.padEnd(130, 'b'), null],
])('a result called "%s"', (line, named) => {
  expect(readTitleLine(line)).toEqual(named);
});

it.each([
  ['```json\n{"title":"Blue River","artist":"The Waves","confidence":0.9}\n```', 'Blue River'],
  ['{"title":"Unknown","confidence":0.9}', undefined],
  ['{"title":"Blue River","artist":"The Waves","confidence":0.5}', undefined],
  ['{"title":"Down By The Water","confidence":0.9}', undefined],
  [null, undefined],
])('the model answers %s', (answer, title) => {
  expect(readNamed(answer, ' down by the water')?.title).toBe(title);
});

describe('words heard through noise', () => {
  it('are alike when they are nearly the same', () => {
    const pairs = [
      ['love', 'lover'],
      ['cat', 'car'],
      ['going', 'gone'],
      ['a', 'a'],
      ['a', 'b'],
    ] as const;
    expect(pairs.map(([one, other]) => wordLikeness(one, other))).toEqual([0.8, 0.6, 0, 1, 0]);
    expect(alignWords(['a', 'b'], [])).toEqual({ matched: 0, heard: 2, coverage: 0, score: 0 });
  });

  it('find the song that they come from, unless two would do', () => {
    const heard = "[Music] don't take me down the blue river tonigt";
    expect(lyricTokens(heard)[0]).toBe('dont');
    const song = { item: 1, text: 'oh take me down the blue river tonight and stay' };
    const other = { item: 2, text: 'nothing that is like it at all' };
    expect(bestFuzzyMatch(heard, [other, song])?.item).toBe(1);
    expect(bestFuzzyMatch(heard, [song, { ...song, item: 3 }])).toBeNull();
    expect(bestFuzzyMatch('the blue river', [song])).toBeNull();
  });

  it('are not trusted when the recogniser invents them', () => {
    expect(['Thank you for watching!', 'You are the one'].map(isSurelyInvented)).toEqual([true, false]);
  });

  it('are searched by their middle', () => {
    const words = (count: number) => Array.from({ length: count }, (_, index) => `w${index + 1}`).join(' ');
    expect(searchablePhrase(words(30))).toMatch(/^w11 .* w19$/);
    expect(searchablePhrase(words(12))).toMatch(/^w4 .* w12$/);
    expect(lyricsMissNote({ captured: true, ready: true, transcript: 'la la land' }, 'ready').values).toEqual(
      {
        words: 'la la land',
      },
    );
  });
});
