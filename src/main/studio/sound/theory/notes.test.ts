import { expect, test } from 'vitest';
import { normaliseKey } from './notes.ts';

test('a key is read however it is written', () => {
  const keys: Record<string, string | null> = {
    '8A': 'A minor',
    '08 b': 'C major',
    '1d': 'C major',
    '1m': 'A minor',
    '12B': 'E major',
    Bbm: 'A# minor',
    'B♭_minor': 'A# minor',
    'F# Minor': 'F# minor',
    'fis moll': 'F# minor',
    Eb: 'D# major',
    'Cb maj.': 'B major',
    CM: 'C major',
    'C-': 'C minor',
    '13A': null,
    '13d': null,
    atonal: null,
    CB: null,
    'A lovely tune': null,
    '': null,
  };
  for (const [text, key] of Object.entries(keys)) expect(normaliseKey(text), text).toBe(key);
  expect(normaliseKey(8)).toBeNull();
});
