import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { queryFor, rankSources, SOURCES } from '../sources.ts';
import { guessKind, requestedKey } from './find.ts';

useFakeHost();

test('the kind and the key of a request are read from its words', () => {
  const kinds = {
    'vocal chop': 'samples',
    'vocal samples': 'sfx',
    'rain on a tin roof': 'ambience',
    'Lofi beat': 'music',
    'drum loop': 'loops',
    'مزيكا هادية': 'music',
    'door slam': 'sfx',
  };
  for (const [words, kind] of Object.entries(kinds)) expect(guessKind(words), words).toBe(kind);
  const keys: Record<string, ReturnType<typeof requestedKey>> = {
    'F#m': { key: 'F#', mode: 'minor' },
    'F#': { key: 'F#', mode: null },
    Eb: { key: 'D#', mode: null },
    'F Minor': { key: 'F', mode: 'minor' },
    'in C major, please': { key: 'C', mode: 'major' },
    '8A': { key: 'A', mode: 'minor' },
    happy: { key: null, mode: null },
  };
  for (const [text, key] of Object.entries(keys)) expect(requestedKey(text), text).toEqual(key);
});

test('outside libraries come in the order in which they help', () => {
  const order = (...given: Parameters<typeof rankSources>) => rankSources(...given).map(({ id }) => id);
  expect(order('sfx')).toEqual(
    `mixkit freesound zapsplat soundsnap pixabay uppbeat youtube-audio-library epidemic artlist envato splice bbc`.split(
      ' ',
    ),
  );
  expect(order('music').slice(0, 4)).toEqual(['pixabay', 'tiktok-cml', 'uppbeat', 'youtube-audio-library']);
  expect(order('music', { mine: ['fma'] })[0]).toBe('fma');
  const sourceOf = (wanted: string) => SOURCES.find(({ id }) => id === wanted)!;
  const [splice, envato] = [sourceOf('splice'), sourceOf('envato')];
  expect(queryFor(splice, ['cinematic', 'corporate'], 'samples')).toBe('whoosh');
  expect(envato.search('Heavy Door Slam!', 'sfx')).toBe(
    'https://elements.envato.com/sound-effects/heavy-door-slam',
  );
});
