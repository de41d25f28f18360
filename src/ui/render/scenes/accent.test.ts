import { expect, test } from 'vitest';
import { accentIndex } from './accent.ts';

test('only a word that the plan names is accented', () => {
  const accented = (text: string, accent?: string) => {
    const words = text.split(' ');
    return words[accentIndex(words, accent)];
  };
  expect(accented('Every drop counts')).toBeUndefined();
  expect(accented('Every drop counts', 'water')).toBeUndefined();
  expect(accented('أنا ويارا وكريم', 'ويارا')).toBe('ويارا');
  expect(accented('Our AI-powered desk', 'ai')).toBe('AI-powered');
});
